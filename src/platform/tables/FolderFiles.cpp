// Work on the files of whole folders: copy, check, repair.
#include "platform/tables/DataFile.h"
#include "platform/tables/Folder.h"
#include "platform/tables/Repair.h"
#include "platform/tables/Table.h"

#include "platform/files/Paths.h"
#include "platform/tables/SystemCalls.h"
#include "platform/tables/Waiting.h"

#include <QDeadlineTimer>
#include <QDir>

namespace {
// The tables that stand for the files of a folder.
QStringList FileTables(const QString &folder)
{
  if (IsDataFolder(folder))
    return {"WKCfg"};
  QStringList tables;
  for (const QString &name : QDir(folder).entryList({"*.dat"}, QDir::Files))
    if (!IsForeignLink(JoinPath(folder, name)))
      tables.append(QFileInfo(name).completeBaseName());
  return tables;
}

// Page by page; false when that takes too long.
bool CopyPages(TDataFile &file, TConnection &copy, const QDeadlineTimer &end)
{
  constexpr int AtOnce = 64;
  sqlite3_backup *backup = sqlite3_backup_init(copy.Handle(), "main", file.Db().Handle(), "main");
  int result = backup ? SQLITE_OK : sqlite3_errcode(copy.Handle());
  while (result == SQLITE_OK && !end.hasExpired())
    result = sqlite3_backup_step(backup, end.isForever() ? -1 : AtOnce);
  sqlite3_backup_finish(backup); // which counts it as success when another computer was in the way
  EndWaiting();
  if (result != SQLITE_OK && result != SQLITE_DONE)
    ThrowSqlite(nullptr, result, copy.Name);
  return result == SQLITE_DONE;
}

// As it was at one moment, whoever works on it meanwhile. Pages are quick and take damage along, but the others cannot
// store a card while they are being read.
void CopyFile(TDataFile &file, const QString &newName)
{
  constexpr int QuickMs = 100;
  const QString unfinished = newName + ".$$$";
  const auto start = [&] {
    QFile::remove(unfinished);
    return std::make_unique<TConnection>(unfinished, file.Db().Name, TConnection::Private);
  };
  if (!CopyPages(file, *start(), QDeadlineTimer(QuickMs)))
    try {
      file.WriteCopy(*start());
    } catch (const ETableError &error) {
      if (error.Code != ETableError::Corrupt)
        throw;
      CopyPages(file, *start(), QDeadlineTimer(QDeadlineTimer::Forever));
    }
  RenameOver(unfinished, newName);
}
} // namespace

QStringList TableNames(const QString &folder)
{
  return folder == MemoryFolder || IsDataFolder(folder) ? TDataFile::Of(folder, "WKCfg")->TableNames()
                                                        : FileTables(folder);
}

bool IsEngineFile(const QString &name)
{
  return name.endsWith(JournalEnding, Qt::CaseInsensitive) || name.endsWith(".$$$") || name == "ini.lck" ||
         name.endsWith(TFileLocks::FileName, Qt::CaseInsensitive);
}

void CopyDataFolder(const QString &folder, const QString &newFolder)
{
  if (!QDir().mkpath(newFolder))
    throw ETableError(ETableError::NoFolder, {}, "Ordner kann nicht erstellt werden: " + newFolder);
  CloseDataFolder(newFolder);
  for (const QString &table : FileTables(folder)) {
    const auto file = TDataFile::Of(folder, table);
    CopyFile(*file, JoinPath(newFolder, QFileInfo(file->FileName).fileName()));
  }
}

QStringList RepairDataFolder(const QString &folder)
{
  QStringList found;
  for (const QString &table : FileTables(folder)) {
    const QString fileName = TDataFile::NameOf(folder, table);
    CloseDataFolder(folder); // the file may be replaced
    found += RepairFile(fileName);
  }
  return found;
}

void RepairIfDamaged(const QString &folder, const QString &table)
{
  const auto isSound = [](const std::function<void()> &step) {
    try {
      step();
      return true;
    } catch (const ETableError &error) {
      if (error.Code != ETableError::Corrupt)
        throw;
      return false;
    }
  };
  const auto open = [&] {
    if (TableExists(folder, table))
      TTable(folder, table).Open();
  };
  if (isSound(open))
    return;
  isSound([&] { TDataFile::Of(folder, table)->CloseAll(); }); // the other logs stay open
  const QString fileName = TDataFile::NameOf(folder, table);
  if (!isSound([&] { RepairFile(fileName); }))
    KeepDamaged(fileName);
}
