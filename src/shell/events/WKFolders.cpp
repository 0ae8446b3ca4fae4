#include "shell/events/WKFolders.h"

#include "eventdb/event/UrWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "platform/files/FileError.h"
#include "platform/files/Zip.h"
#include "platform/tables/Folder.h"
#include "platform/tables/FolderUse.h"
#include "platform/tables/TableError.h"

#include <QDir>
#include <QRegularExpression>

namespace {
const QString Logs = QStringLiteral("Logs");

// Locks, journals, unfinished files and the note to whom a log folder belongs mean something only where they are.
QStringList DataFiles(const QString &folder, bool areLinks = false)
{
  QStringList names = QDir(folder).entryList(QDir::Files | QDir::Hidden);
  names.removeIf([&](const QString &name) {
    return IsEngineFile(name) || name.endsWith(".owner") || IsForeignLink(JoinPath(folder, name)) != areLinks;
  });
  return names;
}

void CopyFiles(const QString &folder, const QString &target, const QStringList &names)
{
  for (const QString &name : names) {
    const QString copy = JoinPath(target, name);
    if (QFileInfo(copy).isSymLink()) // perhaps a foreign one, in a folder whose tables are still to come
      QFile::remove(copy);
    WriteFileAtomic(copy, ReadFileBytes(JoinPath(folder, name)));
  }
}

// The tables come last and in one step, so that a failure leaves those of the target as they were.
void CopyData(const QString &folder, const QString &target, const QString &leftOut = {})
{
  QStringList others = DataFiles(folder);
  others.removeIf([&](const QString &name) {
    return name == "WKCfg.Dat" || (!leftOut.isEmpty() && IsSamePath(JoinPath(folder, name), leftOut));
  });
  if (!IsDataFolder(folder))
    throw EFileError(JoinPath(folder, "WKCfg.Dat"), ENOENT);
  MakeFolder(target);
  CopyFiles(folder, target, others);
  CopyDataFolder(folder, target);
}

void CopyLogs(const QString &folder, const QString &target)
{
  QStringList others = DataFiles(folder);
  try {
    CopyDataFolder(folder, target);
    others.removeIf([](const QString &name) { return name.endsWith(".dat", Qt::CaseInsensitive); });
  } catch (const ETableError &error) { // a damaged log goes along as it is
    if (error.Code != ETableError::Corrupt)
      throw;
  }
  CopyFiles(folder, target, others);
}

void ReplaceWKFolder(const QString &folder, const QString &logs, const QString &target)
{
  CopyData(folder, target);
  const QString targetLogs = TUrWKDaten::CreateLogVerz(target);
  CopyLogs(logs, targetLogs);
  for (const QString &name : DataFiles(targetLogs))
    if (const QString old = JoinPath(targetLogs, name);
        !name.endsWith(".defekt") && !QFile::exists(JoinPath(logs, name)) && !QFile::remove(old))
      throw EFileError(old, errno);
}

void AddMissingCards(TTable &from, TTable &log)
{
  int nr = GetNextIdNr(log) - 1, missing = 0;
  TBatch batch(log.Folder());
  for (from.First(); !from.Eof(); from.Next()) {
    const int card = from.Int("RecordIdNr");
    if (from.Int("TbNr") == 1 &&
        !log.Locate("ChipNr;ChipLesezeit", QVariantList{from.Value("ChipNr"), from.Value("ChipLesezeit")})) {
      missing = card;
      ++nr;
    }
    if (card != missing) // else it goes on in further records
      continue;
    log.Append();
    CopyFieldsByName(from, log);
    log.Set("RecordIdNr", nr);
    log.Post();
  }
  batch.Commit();
}

// Where the reader has no memory, the log alone still has the cards that were read since the backup.
void KeepCardsOf(const QString &logs, const QString &restored)
{
  static const QRegularExpression cards(R"(\AChipLog\d+\z)");
  MakeFolder(restored);
  for (const QString &name : TableNames(logs).filter(cards)) {
    for (const QString &folder : {logs, restored}) // what has damaged the event may have hit its log, too
      RepairIfDamaged(folder, name);
    TTable from(logs, name), log(restored, name);
    if (TableExists(logs, name))
      from.Open();
    if (!from.Active() || from.RecordCount() == 0)
      continue;
    if (!TableExists(restored, name))
      CreateTable(restored, from.Def(), from.LocaleId());
    log.Open();
    if (from.HasField("TbNr") && log.HasField("TbNr")) // else an older version wrote it
      AddMissingCards(from, log);
  }
}

bool HasOnlyBackupNames(const TZipFile &zip)
{
  static const QRegularExpression plain(R"(\A(Logs[/\\])?(?!\.\.?\z)[^/\\]+\z)");
  const QStringList names = zip.Names();
  return std::all_of(names.begin(), names.end(), [](const QString &name) { return name.contains(plain); });
}

// Tables, and the documents, pictures and maps of the organiser: nothing that could be run, and no journal, whose
// changes would go into the tables.
bool BelongsIntoBackup(const QString &name)
{
  if (name == "SpResult.ini" || name == "SpClientIP.ini") // of the speaker
    return true;
  static const QStringList kinds = QString("dat defekt txt csv xml htm html css pdf png jpg jpeg gif bmp svg doc docx "
                                           "odt xls xlsx ods ocd omap ppen gpx vnrpt vnlbl")
                                       .split(' ');
  return kinds.contains(QFileInfo(name).suffix(), Qt::CaseInsensitive);
}

QString CopyTemplate()
{
  MakeFolder(AppCfg->GetAutoBackupVerz());
  return WithoutSlash(AppCfg->GetAutoTempVerz()) + "_XXXXXX";
}
} // namespace

TCopyFolder::TCopyFolder()
    : QTemporaryDir(CopyTemplate())
{
  if (!isValid())
    throw EFileError(AppCfg->GetAutoBackupVerz(), errorString());
  FUse = UseFolder(path());
}

void RemoveKilledCopies()
{
  static const QRegularExpression copy(R"(\A\d{8}_\d{6}_\w{6}\z)");
  const QDir backups(AppCfg->GetAutoBackupVerz());
  for (const QString &name : backups.entryList(QDir::Dirs | QDir::NoDotAndDotDot).filter(copy))
    if (const QString folder = backups.filePath(name); !IsFolderInUse(folder))
      DeleteWKFolder(folder);
}

QStringList WriteBackup(const QString &folder, const QString &backupFile)
{
  const TCopyFolder snapshot;
  CopyData(folder, snapshot.path(), backupFile);
  CopyLogs(TUrWKDaten::CreateLogVerz(folder), snapshot.filePath(Logs)); // later: they hold every card of the tables
  TZipFile zip(backupFile, TZipFile::Create);
  for (const QString &inside : {QString(), Logs + '/'})
    for (const QString &name : DataFiles(snapshot.filePath(inside)))
      zip.AddFile(snapshot.filePath(inside + name), inside + name);
  zip.Finish();
  return DataFiles(folder, true);
}

TUnpackedBackup::TUnpackedBackup(const QString &backupFile)
{
  if (!TZipFile::IsZip(backupFile))
    return;
  if (const TZipFile zip(backupFile, TZipFile::Read); HasOnlyBackupNames(zip))
    zip.ExtractAll(Folder(), {}, [this](const QString &name) {
      if (!BelongsIntoBackup(name) && !FLeftOut.contains(name) && name != "ini.lck") // which older versions packed
        FLeftOut += name;
      return BelongsIntoBackup(name);
    });
}

TUnpackedBackup::~TUnpackedBackup()
{
  RunGuarded([this] {
    CloseDataFolder(FTemp.filePath(Logs));
    DeleteWKFolder(Folder()); // opening it made a log folder
  });
}

void TUnpackedBackup::RestoreTo(const QString &folder) const
{
  const bool isNew = !QFileInfo::exists(folder);
  try {
    if (!isNew)
      KeepCardsOf(TUrWKDaten::GetLogVerzName(folder), FTemp.filePath(Logs));
    ReplaceWKFolder(Folder(), FTemp.filePath(Logs), folder);
  } catch (...) {
    if (isNew) // half an event would be in the way of the next try
      DeleteWKFolder(folder);
    throw;
  }
}

void CopyWKFolder(const QString &folder, const QString &target)
{
  ReplaceWKFolder(folder, TUrWKDaten::CreateLogVerz(folder), target);
}

QStringList DeleteWKFolder(const QString &folder)
{
  QStringList left;
  for (const QString &deleted : {TUrWKDaten::GetLogVerzName(folder), folder}) {
    CloseDataFolder(deleted);
    if (!DeleteFolder(deleted))
      left += deleted;
  }
  return left;
}
