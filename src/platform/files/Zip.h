#pragma once

#include <QString>
#include <QStringList>
#include <functional>
#include <memory>

// A ZIP archive. Names inside use "/"; "\" is accepted when reading. A name that would leave the target folder, a link
// or an archive that unpacks to an absurd size is refused with EFileError.
class TZipFile
{
public:
  enum TMode { Read, Create };
  TZipFile(const QString &fileName, TMode mode); // throws EFileError when it cannot be read
  ~TZipFile();
  Q_DISABLE_COPY(TZipFile)

  static bool IsZip(const QString &fileName);
  QStringList Names() const;
  QByteArray ReadEntry(const QString &name) const;

  void AddFile(const QString &fileName, const QString &nameInside);
  void AddBytes(const QByteArray &content, const QString &nameInside);
  void AddFolder(const QString &folder, const QString &prefixInside,
                 const std::function<bool(const QString &)> &accept = {});
  void Finish(); // writes the archive under its name, as a whole or not at all; without it nothing is written

  void ExtractAll(const QString &folder, const std::function<void(const QString &)> &progress = {}) const; // overwrites

private:
  std::unique_ptr<class TZipFileImpl> d;
};
