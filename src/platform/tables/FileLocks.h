#pragma once
// Locks between programs and computers: bytes of the file "brenvol.vnlc" of a folder, locked by the operating system.
// They vanish with the program that holds them, however it ends.

#include <QString>
#include <fcntl.h>
#include <map>
#include <memory>
#include <set>

class TFileLocks
{
public:
  // One open file per folder and program.
  static std::shared_ptr<TFileLocks> Of(const QString &folder);
  explicit TFileLocks(const QString &folder);
  ~TFileLocks();
  Q_DISABLE_COPY(TFileLocks)

  enum TKind { None, Shared, Exclusive };
  enum TUse { Open, Write }; // a table has one byte for being open and one for being written
  bool Take(const QString &table, TUse use, TKind kind); // at once; false when another program is in the way
  bool IsFree(const QString &table, TUse use);           // would Shared be granted?
  bool IsAlone();                                        // nobody else holds a lock of any kind
  bool IsReadOnly() const { return FReadOnly; }          // so nothing is Exclusive
  void Renew();       // after the drive was away: opens the file anew and takes the locks that were held
  void ReleaseLate(); // what was given up while the server did not answer

  static inline const QString FileName = QStringLiteral("brenvol.vnlc");

private:
  void OpenFile();
  bool Change(qint64 place, short type);
  bool WouldGrant(const struct flock &wanted);

  const QByteArray FName;
  int FFile = -1;
  bool FReadOnly = false;
  std::map<qint64, short> FHeld; // their types, by place
  std::set<qint64> FLate;        // those that nobody here needs any more
};

// What a file is, however it is named; changes when it is replaced by another one.
struct TFileIdentity {
  quint64 Device = 0, Number = 0;
  explicit operator bool() const { return Number != 0; }
  bool operator==(const TFileIdentity &) const = default;
};
TFileIdentity FileIdentity(const QString &fileName); // false for a missing file
