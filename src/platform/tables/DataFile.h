#pragma once
// A SQLite file with the tables in it, opened once per program and shared by all cursors. What others commit is read
// from a log of changes, so that a refresh costs only what changed. The memory folder is such a file without SQLite.

#include "platform/tables/FileLocks.h"
#include "platform/tables/SharedTable.h"

#include <QDeadlineTimer>
#include <QElapsedTimer>
#include <QFile>
#include <functional>
#include <map>
#include <set>

class TDataFile : public std::enable_shared_from_this<TDataFile>
{
public:
  // --- the files of this program
  static std::shared_ptr<TDataFile> Of(const QString &folder, const QString &table);     // throws NoFolder, NoTable
  static std::shared_ptr<TDataFile> Create(const QString &folder, const QString &table); // an existing one stays
  static QString NameOf(const QString &folder, const QString &table);                    // where it is or would be made
  static void Forget(const QString &folder); // closes the files and every cursor on them; empty = all
  void CloseAll();                           // only this one
  // Begins a transaction in all files of the folder, also in those that are opened before it ends.
  static void BeginBatch(const QString &folder);
  static void EndBatch(const QString &folder, bool commit);

  TDataFile(const QString &folder, const QString &fileName, bool create); // empty file name = in memory
  ~TDataFile();
  Q_DISABLE_COPY(TDataFile)
  const QString Folder, FileName;
  bool IsMemory() const { return !FDb; }
  bool CanModify() const { return FCanModify; }
  TConnection &Db() { return *FDb; }
  TFileLocks &Locks() { return *FLocks; }
  bool Take(const QString &table, TFileLocks::TUse use, TFileLocks::TKind kind);

  // --- tables
  QStringList TableNames();
  TSharedTablePtr Table(const QString &name);                     // up to date; throws NoTable
  TSharedTablePtr OpenTable(const QString &name, bool exclusive); // for its Close
  // Reads them ahead, several with one lock. It tells between two locks how many are left.
  void Load(const QStringList &names, const std::function<void(int left)> &tell);
  bool HasTable(const QString &name);
  std::pair<TTableDef, int> ReadDef(const QString &name); // with the locale
  // Inside Write, and the caller holds a table of that name exclusively:
  TSharedTablePtr CreateTable(const TTableDef &def, int localeId);
  void DropTable(const QString &name);
  void WriteCopy(TConnection &copy); // of all tables as they are at one moment, into a new file
  void RemoveIfEmpty();              // the file of a single table that was dropped

  enum TLook { MaySkip, Now };
  void Sync(TLook look = MaySkip); // takes over what other computers changed

  // --- changes: a Write as a whole, and all of them inside a batch, happen or do not, in the file and in memory
  void Write(const std::function<void()> &change);
  void Begin();
  void Commit();
  void Rollback() noexcept;
  int Depth() const { return int(FLevels.size()); }
  quint64 Transaction() const { return FTransaction; }

  // --- for the tables
  void WriteOut(const std::function<void()> &statements);    // a failure in here spoils the transaction
  qint64 LogChange(qint64 table, qint64 record = NewRecord); // returns the record; a new one is numbered here
  void OnUndo(std::function<void()> undo) { FUndo.push_back(std::move(undo)); }
  void TellLater(TSharedTablePtr table); // its guests, when the outermost change is complete

private:
  static constexpr qint64 NewRecord = -1, WholeTable = 0, NoTable = 0;
  struct TChange { // in the log
    qint64 Number = 0, Record = 0;
    bool operator==(const TChange &) const = default;
  };
  struct TLevel {
    size_t Undo;
    TChange LastChange;
  };
  struct TEntry {
    qint64 Id = 0;
    QString Name;
  };

  // Holds one state of the file while several things are read from it, beginning with the log of what others changed.
  class TReading
  {
  public:
    explicit TReading(TDataFile &file);
    ~TReading();
    Q_DISABLE_COPY(TReading)

  private:
    TDataFile &FFile;
    const bool FOpened;
  };

  static std::shared_ptr<TDataFile> JustSeen(const QString &folder, const QString &table);
  bool IsUpToDate() const; // as far as it was looked at a moment ago
  void Prepare(bool create);
  void Reopen();
  bool IsWritable() const;
  bool FindFile();  // connects anew after the drive was away; false when another file has taken the place of this one
  void CheckFile(); // the same; throws RecordChanged
  void CheckStillMine();
  void Try(const std::function<void()> &step);
  static void WatchIdleFiles();
  void Release(const TSharedTablePtr &table);
  void BeginWriting();
  void SignChanges();
  TChange LastInLog();
  void ReadChanges();
  QDeadlineTimer Portion() const;
  bool TakeOver(const QDeadlineTimer &portion); // the changes that were read; false when there is more
  void CatchUp();                               // the same for all of them, while others may write
  void StartTable(const QString &name);
  void TellGuests();
  TEntry Find(const QString &name); // Id 0 when there is none
  TSharedTablePtr Known(const QString &name) const;
  bool IsIdle() const;

  std::unique_ptr<TConnection> FDb;
  std::shared_ptr<TFileLocks> FLocks;
  std::unique_ptr<QFile> FJournal; // held open on an SMB share
  TFileIdentity FIdentity;         // none when the connection is broken
  qint64 FStamp = 0;               // the same in copies of a file, another one in every new file
  const bool FHoldsOne;            // a file of its own for one table, whatever its name
  bool FCanModify = true, FIsNetwork = false, FWasUsed = false;
  int FLockFailures = 0; // as they stood when it was opened
  QElapsedTimer FLastLook;
  QByteArray FSeenCounter; // the file's count of commits at the last look; only kept on an SMB share
  std::map<qint64, TSharedTablePtr> FTables;
  TStatement FReadVersion, FReadChanges, FWriteChange, FFind;
  qint64 FVersion = 0;
  TChange FLastChange;
  std::map<qint64, std::set<qint64>> FPending; // records to take over, by table; none = all that are not yet loaded
  quint64 FTransaction = 0;
  qint64 FAsleep = 0;  // how long the computer had slept when the transaction began
  QByteArray FCounter; // and the file's count of commits
  std::vector<TLevel> FLevels;
  std::vector<std::function<void()>> FUndo;
  std::exception_ptr FSpoiled;
  std::vector<TSharedTablePtr> FChanged;
};
