#pragma once
// Whole events and archives, each with its log folder: backup, restore, copy and deletion. What cannot be done throws
// EFileError or EDatabaseError. Whoever overwrites or deletes asks IsFolderInUse first.

#include <QStringList>
#include <QTemporaryDir>
#include <memory>

inline const QString BackupExtension = QStringLiteral(".vnb");

// The data as it is at one moment, whoever works on it meanwhile. An older file stays until the new one is complete.
// Answers the links in the folder, which were left out.
QStringList WriteBackup(const QString &folder, const QString &backupFile);

// For a whole copy of the data, in the folder "Backup".
class TCopyFolder : public QTemporaryDir
{
public:
  TCopyFolder(); // throws EFileError

private:
  std::shared_ptr<class TFileLocks> FUse;
};
void RemoveKilledCopies(); // those whose program was killed

// A backup in a folder of its own, where it can be opened and checked before anything is overwritten.
class TUnpackedBackup
{
public:
  explicit TUnpackedBackup(const QString &backupFile);
  ~TUnpackedBackup();
  Q_DISABLE_COPY(TUnpackedBackup)

  QString Folder() const { return FTemp.path(); }         // stays empty for a file that is no backup
  void RestoreTo(const QString &folder) const;            // an event that is overwritten keeps the cards in its log
  const QStringList &LeftOut() const { return FLeftOut; } // files that belong into no event and were not unpacked

private:
  const TCopyFolder FTemp;
  QStringList FLeftOut;
};

// As a restore does it: files that only the target has stay, its logs are replaced.
void CopyWKFolder(const QString &folder, const QString &target);
QStringList DeleteWKFolder(const QString &folder); // answers the folders that could not be deleted completely
