#pragma once
// A ZIP archive. Names inside use "/"; "\" is accepted when reading.
//
//     TZipFile zip(backupFile, TZipFile::Create);
//     zip.AddFolder(eventFolder, "");
//     zip.AddFolder(logFolder, "Logs");
//     zip.Finish();

#include <QString>
#include <QStringList>
#include <functional>
#include <memory>

class TZipFile
{
public:
  enum TMode { Read, Create };
  TZipFile(const QString &fileName, TMode mode); // throws EFileError when it cannot be read
  ~TZipFile();
  Q_DISABLE_COPY(TZipFile)

  static bool IsZip(const QString &fileName);
  QStringList Names() const; // the files

  void AddFile(const QString &fileName, const QString &nameInside);
  void AddBytes(const QByteArray &content, const QString &nameInside);
  // The files directly in the folder, those that accept takes by their name.
  void AddFolder(const QString &folder, const QString &prefixInside,
                 const std::function<bool(const QString &)> &accept = {});
  void Finish(); // writes the archive under its name, as a whole or not at all; without it nothing is written

  // Overwrites. Nothing in the folder changes before everything is unpacked and found intact. A name that would leave
  // the folder or comes twice, a link, or an archive that unpacks to an absurd size is refused with EFileError.
  void ExtractAll(const QString &folder, const std::function<void(const QString &)> &progress = {},
                  const std::function<bool(const QString &)> &accept = {}) const; // only those that it takes

private:
  std::unique_ptr<class TZipFileImpl> d;
};
