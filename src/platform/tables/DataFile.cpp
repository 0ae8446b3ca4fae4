#include "platform/tables/DataFile.h"

#include "platform/files/Paths.h"
#include "platform/tables/Repair.h"
#include "platform/tables/Schema.h"
#include "platform/tables/SystemCalls.h"
#include "platform/tables/Table.h"
#include "platform/tables/Waiting.h"
#include "platform/windows/Undisturbed.h"

#include <QCoreApplication>
#include <QDir>
#include <QPointer>
#include <QRandomGenerator>
#include <QScopeGuard>
#include <QTimer>
#include <ctime>

namespace {
const QString OwnFileEnding = QStringLiteral(".DAT");
constexpr size_t IdleFiles = 8; // stay open for the next cursor ...
constexpr int IdleMs = 10'000;  // ... but not for long: a drive with an open file cannot be ejected
constexpr qint64 KeptChanges = 50'000;
// For so long a card of another computer may have to wait until it can be stored. Over a network a table takes seconds.
constexpr int PortionMs = 100;

using TDataFilePtr = std::shared_ptr<TDataFile>;

struct TRegistry {
  std::vector<std::unique_ptr<TDataFile>> Left; // to be closed when their server answers
  std::vector<TDataFilePtr> Files;
  std::map<QString, int> Batches; // how many are open, by folder
  QHash<QString, QString> Names;  // of folders that were found since a batch began
};
TRegistry &Registry()
{
  static TRegistry registry;
  return registry;
}

// Closing a file waits for its server. Whoever closes a window or the program does not.
void CloseLater(TDataFile *file)
{
  std::unique_ptr<TDataFile> left(file);
  if (!IsReachable(file->Folder))
    Registry().Left.push_back(std::move(left));
}

// The one name that the folder has here, however a caller came to it.
QString CleanFolder(const QString &folder)
{
  if (folder == MemoryFolder || folder.isEmpty())
    return folder;
  TRegistry &registry = Registry();
  if (std::ranges::none_of(registry.Batches, [](const auto &batch) { return batch.second > 0; }))
    registry.Names.clear();
  // Each of a batch's thousand steps asks again, and its end must find the folder also when its server has gone.
  if (const auto known = registry.Names.constFind(folder); known != registry.Names.cend())
    return *known;
  const QString real = IsReachable(folder) ? QFileInfo(folder).canonicalFilePath() : QString();
  return real.isEmpty() ? QDir::cleanPath(QDir(folder).absolutePath()) : registry.Names[folder] = real;
}

void CheckReachable(const QString &folder, const QString &table)
{
  if (!IsReachable(folder))
    throw ETableError(ETableError::NoFolder, table, "Der Server antwortet nicht: " + folder);
}

TFileIdentity ExistingFile(const QString &folder, const QString &fileName, const QString &table)
{
  const TFileIdentity identity = FileIdentity(fileName);
  if (!identity)
    throw QDir(folder).exists() ? ETableError(ETableError::NoTable, table, "Datei nicht gefunden: " + fileName)
                                : ETableError(ETableError::NoFolder, table, "Ordner nicht gefunden: " + folder);
  return identity;
}

// What a killed program has left in a journal must not stay there when the file is packed or replaced. The journal
// itself stays: other computers may be using it.
void FinishKilledChanges(const QString &folder)
{
  for (const QString &journal : QDir(folder).entryList({'*' + JournalEnding}, QDir::Files))
    try {
      const QString fileName = JoinPath(folder, journal.chopped(JournalEnding.size()));
      if (!FileIdentity(fileName))
        QFile::remove(fileName + JournalEnding);
      else if (HasUnfinishedChange(fileName))
        TDataFile(folder, fileName, false);
    } catch (const EDatabaseError &) { // damaged, whatever happened to it
    }
}

void RefuseWhileWaiting(const QString &table)
{
  if (IsWaitShown())
    throw ETableError(ETableError::Busy, table, "Eine andere Aenderung ist noch nicht beendet");
}

qint64 SecondsAsleep()
{
  timespec all, awake;
  clock_gettime(CLOCK_BOOTTIME, &all);
  clock_gettime(CLOCK_MONOTONIC, &awake);
  return all.tv_sec - awake.tv_sec;
}
} // namespace

// --- the files of this program

QString TDataFile::NameOf(const QString &folder, const QString &table)
{
  const QString shared = JoinPath(folder, DataFileName), own = JoinPath(folder, table + OwnFileEnding);
  if (table.compare("WKCfg", Qt::CaseInsensitive) == 0)
    return shared;
  if (FileIdentity(shared)) // a single table that somebody copied into a data folder can be opened there
    return FileIdentity(own) && !Of(folder, "WKCfg")->HasTable(table) ? own : shared;
  if (!FileIdentity(own)) // as another computer may have written it
    for (const QString &name : QDir(folder).entryList(QDir::Files))
      if (name.compare(table + OwnFileEnding, Qt::CaseInsensitive) == 0)
        return JoinPath(folder, name);
  return own;
}

// Over a network each look at a name takes a millisecond, and the checks of one entry open a dozen tables.
std::shared_ptr<TDataFile> TDataFile::JustSeen(const QString &folderName, const QString &table)
{
  const QString folder = QDir::cleanPath(folderName);
  for (const TDataFilePtr &file : Registry().Files)
    if (file->FIsNetwork && !file->FHoldsOne && file->Folder == folder && file->FIdentity && file->IsUpToDate() &&
        file->Depth() == Registry().Batches[folder])
      if (table.isEmpty() || file->Known(table))
        return file;
  return {};
}

std::shared_ptr<TDataFile> TDataFile::Of(const QString &folderName, const QString &table)
{
  if (const TDataFilePtr seen = IsWaitShown() ? nullptr : JustSeen(folderName, table)) {
    seen->FWasUsed = true;
    return seen;
  }
  const QString folder = CleanFolder(folderName);
  if (folder != MemoryFolder) {
    RefuseWhileWaiting(table);
    CheckReachable(folder, table);
  }
  const QString fileName = folder == MemoryFolder ? QString() : NameOf(folder, table);
  const TFileIdentity identity = fileName.isEmpty() ? TFileIdentity() : ExistingFile(folder, fileName, table);
  TRegistry &registry = Registry();
  TDataFilePtr file;
  for (const TDataFilePtr &known : std::vector(registry.Files))
    if (known->FileName == fileName && !known->FindFile())
      known->CloseAll();
    else if (known->FIdentity == identity && known->IsMemory() == fileName.isEmpty())
      file = known;
  if (!file) {
    size_t idle =
        std::count_if(registry.Files.begin(), registry.Files.end(), [](auto &known) { return known->IsIdle(); });
    std::erase_if(registry.Files, [&](auto &known) { return idle > IdleFiles && known->IsIdle() && idle--; });
    file = TDataFilePtr(new TDataFile(folder, fileName, false), &CloseLater);
    registry.Files.push_back(file);
  }
  file->FWasUsed = true;
  WatchIdleFiles();
  while (file->Depth() < registry.Batches[folder])
    file->Begin();
  return file;
}

std::shared_ptr<TDataFile> TDataFile::Create(const QString &folderName, const QString &table)
{
  const QString folder = CleanFolder(folderName);
  if (folder != MemoryFolder) {
    CheckReachable(folder, table);
    if (!QDir().mkpath(folder))
      throw ETableError(ETableError::NoFolder, table, "Ordner kann nicht erstellt werden: " + folder);
    const QString fileName = NameOf(folder, table);
    const auto isUnfinished = [&] { return QFileInfo(fileName).size() == 0 || IsForeignLink(fileName); };
    try {
      if (!isUnfinished())
        return Of(folder, table);
    } catch (const ETableError &) { // opening has taken back what a killed program had begun
      if (!isUnfinished())
        throw;
    }
    TDataFile(folder, fileName, true);
  }
  return Of(folder, table);
}

void TDataFile::Forget(const QString &folderName)
{
  const QString folder = CleanFolder(folderName);
  for (const TDataFilePtr &file : std::vector(Registry().Files))
    if (!file->IsMemory() && (folder.isEmpty() || file->Folder == folder))
      file->CloseAll();
  if (!folder.isEmpty() && IsReachable(folder))
    FinishKilledChanges(folder);
}

void TDataFile::CloseAll()
{
  while (Depth() > 0)
    Rollback();
  for (const auto &[id, table] : std::map(FTables))
    Release(table);
  const TDataFilePtr self = shared_from_this();
  std::erase(Registry().Files, self);
}

void TDataFile::WatchIdleFiles()
{
  static QPointer<QTimer> timer;
  if (timer || !QCoreApplication::instance())
    return;
  timer = new QTimer(QCoreApplication::instance());
  timer->callOnTimeout([] {
    std::erase_if(Registry().Files, [](const TDataFilePtr &file) {
      if (file->FLocks)
        file->FLocks->ReleaseLate();
      return !std::exchange(file->FWasUsed, false) && file->IsIdle();
    });
    std::erase_if(Registry().Left, [](auto &file) { return IsReachable(file->Folder); });
  });
  timer->start(IdleMs);
}

// Closes every cursor on the table and forgets its records.
void TDataFile::Release(const TSharedTablePtr &table)
{
  const TSharedTablePtr last = table;
  for (TStoreGuest *guest : std::vector(last->Store.Guests))
    guest->TableGoes();
  FTables.erase(last->Id);
}

void TDataFile::BeginBatch(const QString &folderName)
{
  const QString folder = CleanFolder(folderName);
  TRegistry &registry = Registry();
  if (folder != MemoryFolder && registry.Batches[folder] == 0 && !JustSeen(folder, {}) && IsReachable(folder) &&
      FileIdentity(JoinPath(folder, DataFileName)))
    Of(folder, {}); // from now on nobody else writes
  const int depth = ++registry.Batches[folder];
  try {
    for (const TDataFilePtr &file : std::vector(registry.Files))
      if (file->Folder == folder)
        while (file->Depth() < depth)
          file->Begin();
  } catch (...) {
    EndBatch(folder, false);
    throw;
  }
}

void TDataFile::EndBatch(const QString &folderName, bool commit)
{
  const QString folder = CleanFolder(folderName);
  TRegistry &registry = Registry();
  const int depth = --registry.Batches[folder];
  std::exception_ptr failure;
  for (const TDataFilePtr &file : std::vector(registry.Files))
    if (file->Folder == folder && file->Depth() > depth) {
      if (!commit || failure)
        file->Rollback();
      else
        try {
          file->Commit();
        } catch (...) {
          failure = std::current_exception();
        }
    }
  if (failure)
    std::rethrow_exception(failure);
}

// --- one file

TDataFile::TDataFile(const QString &folder, const QString &fileName, bool create)
    : Folder(folder),
      FileName(fileName),
      FHoldsOne(!fileName.isEmpty() && !fileName.endsWith('/' + DataFileName))
{
  if (fileName.isEmpty())
    return;
  FDb = std::make_unique<TConnection>(fileName, QFileInfo(fileName).completeBaseName(),
                                      create ? TConnection::Create : TConnection::Existing);
  FIdentity = FileIdentity(fileName);
  FLocks = TFileLocks::Of(folder);
  FIsNetwork = IsNetworkFolder(folder);
  Prepare(create);
}

TDataFile::~TDataFile() = default;

// From memory: reading the pages of the file would hold up the others for as long as it takes.
void TDataFile::WriteCopy(TConnection &copy)
{
  struct TSaved {
    TSharedTablePtr Table;
    qint64 LastNumber;
  };
  std::vector<TSaved> tables;
  for (bool isComplete = false; !isComplete;) {
    for (const QString &name : TableNames())
      Table(name);
    const TReading reading(*this);
    if (!TakeOver(QDeadlineTimer(PortionMs)))
      continue;
    tables.clear();
    for (TStatement all = FDb->Prepare("SELECT Id, LastNumber FROM _tables"); all.Step();)
      if (const auto known = FTables.find(all.Int(0)); known != FTables.end())
        tables.push_back({known->second, all.Int(1)});
    isComplete = qsizetype(tables.size()) == TableNames().size();
  }
  copy.Run(CreateFileSql().constData());
  copy.Run(("PRAGMA application_id=" + QByteArray::number(FStamp) + ";BEGIN").constData());
  for (const auto &[table, lastNumber] : tables) {
    copy.Prepare("INSERT INTO _tables VALUES(?,?,?,?,?)")
        .With(table->Id, table->Store.Layout.Def.Name, DefToText(table->Store.Layout.Def),
              qint64(table->Store.LocaleId), lastNumber)
        .Run();
    table->WriteCopy(copy);
  }
  copy.Prepare("INSERT INTO _changes VALUES(?,0,0)").With(FLastChange.Number).Run(); // numbers of records come from it
  copy.Run("COMMIT");
}

void TDataFile::RemoveIfEmpty()
{
  if (!FHoldsOne || Depth() > 0 || !TableNames().isEmpty())
    return;
  CloseAll();
  QFile::remove(FileName);
  QFile::remove(FileName + JournalEnding);
}

bool TDataFile::IsIdle() const
{
  return !IsMemory() && Depth() == 0 &&
         std::all_of(FTables.begin(), FTables.end(), [](const auto &entry) { return entry.second->OpenCount() == 0; });
}

bool TDataFile::IsWritable() const
{
  const QFileInfo journal(FileName + JournalEnding);
  return QFileInfo(FileName).isWritable() && QFileInfo(Folder).isWritable() &&
         (journal.isWritable() || !journal.exists());
}

bool TDataFile::FindFile()
{
  if (IsMemory())
    return true;
  if (FIsNetwork)
    CheckReachable(Folder, FDb->Name);
  const TFileIdentity found = ExistingFile(Folder, FileName, FDb->Name);
  if (found == FIdentity && FLockFailures == LockFailures() && (FCanModify || !IsWritable()))
    return true;
  if (Depth() > 0)
    throw ETableError(ETableError::NoFolder, FDb->Name, "Die Verbindung zur Datei ist abgerissen");
  FIdentity = {}; // until all of this has succeeded
  Reopen();
  const qint64 stamp = FStamp;
  Prepare(false);
  if (FStamp != stamp || stamp == 0) {
    FStamp = 0;
    return false;
  }
  FLocks->Renew();
  {
    const TReading reading(*this);
    for (const auto &[id, table] : std::map(FTables))
      if (Find(table->Name).Id == id && DefToText(ReadDef(table->Name).first) == DefToText(table->Store.Layout.Def)) {
        table->Connect();
        table->StartLoading();
        FPending[id] = {};
      } else {
        Release(table);
      }
  }
  CatchUp();
  FIdentity = found;
  TellGuests();
  return true;
}

// The old connection goes first: a lock that it could not give back would be in the way of the new one for ever.
void TDataFile::Reopen()
{
  for (const auto &[id, table] : FTables)
    table->Disconnect();
  for (TStatement *statement : {&FReadVersion, &FReadChanges, &FWriteChange, &FFind})
    *statement = {};
  FLastLook.invalidate();
  FSeenCounter.clear();
  FDb->Reopen();
}

void TDataFile::CheckFile()
{
  if (!FindFile())
    throw ETableError(ETableError::RecordChanged, FDb->Name, "Die Datei wurde durch eine andere ersetzt");
}

void TDataFile::Prepare(bool create)
{
  FLockFailures = LockFailures();
  if (create)
    FDb->Run(CreateFileSql().constData());
  if (FIsNetwork)
    FJournal = PrepareJournalOnNetwork(FileName);
  FCanModify = !FDb->ReadOnly() && IsWritable();
  FDb->Run("BEGIN"); // one lock for all that is read here
  const auto endReading = qScopeGuard([this] { sqlite3_exec(FDb->Handle(), "COMMIT", nullptr, nullptr, nullptr); });
  FStamp = FDb->Number("PRAGMA application_id");
  CheckFileSchema(*FDb);
  FReadVersion = FDb->Prepare("PRAGMA data_version");
  FReadChanges = FDb->Prepare("SELECT Number, TableId, Record FROM _changes WHERE Number>=?");
  FWriteChange = FDb->Prepare("INSERT INTO _changes VALUES(?,?,?)");
  FFind = FDb->Prepare("SELECT Id, Name FROM _tables WHERE Name=? OR ?");
  FLastChange = LastInLog();
  FVersion = 0;
}

bool TDataFile::Take(const QString &table, TFileLocks::TUse use, TFileLocks::TKind kind)
{
  return IsMemory() || FLocks->Take(table, use, kind);
}

// --- tables

TDataFile::TEntry TDataFile::Find(const QString &name)
{
  if (IsMemory()) {
    const TSharedTablePtr table = Known(name);
    return table ? TEntry{table->Id, table->Name} : TEntry();
  }
  if (!FFind.With(name, qint64(FHoldsOne)).Step())
    return {};
  const TEntry entry{FFind.Int(0), FFind.Str(1)};
  FFind.Reset();
  return entry;
}

bool TDataFile::HasTable(const QString &name)
{
  return Find(name).Id != 0;
}

QStringList TDataFile::TableNames()
{
  QStringList names;
  if (IsMemory()) {
    for (const auto &[id, table] : FTables)
      names.append(table->Name);
    return names;
  }
  TStatement all = FDb->Prepare("SELECT Name FROM _tables ORDER BY Id");
  while (all.Step())
    names.append(all.Str(0));
  return names;
}

std::pair<TTableDef, int> TDataFile::ReadDef(const QString &name)
{
  const TEntry entry = Find(name);
  if (entry.Id == 0)
    throw ETableError(ETableError::NoTable, name, "Tabelle nicht gefunden");
  if (IsMemory())
    return {FTables[entry.Id]->Store.Layout.Def, FTables[entry.Id]->Store.LocaleId};
  TStatement read = FDb->Prepare("SELECT Def, Locale FROM _tables WHERE Id=?");
  read.With(entry.Id).Step();
  return {DefFromText(entry.Name, read.Str(0)), int(read.Int(1))};
}

TSharedTablePtr TDataFile::Known(const QString &name) const
{
  for (const auto &[id, table] : FTables)
    if (FHoldsOne || table->Name.compare(name, Qt::CaseInsensitive) == 0)
      return table;
  return nullptr;
}

TSharedTablePtr TDataFile::Table(const QString &name)
{
  Sync();
  for (;;) { // others can replace it while it is being read
    const TSharedTablePtr table = Known(name);
    if (table && FPending.empty())
      return table;
    if (!table) {
      const TReading reading(*this);
      StartTable(name);
      TakeOver(Portion()); // with the same lock
    }
    if (!FPending.empty())
      CatchUp();
    if (Depth() == 0)
      TellGuests();
  }
}

void TDataFile::Load(const QStringList &names, const std::function<void(int left)> &tell)
{
  Sync();
  try {
    for (bool isDone = false; !isDone; tell(int(FPending.size()))) {
      const TReading reading(*this);
      for (const QString &name : names)
        if (!Known(name) && HasTable(name))
          StartTable(name);
      isDone = TakeOver(Portion());
    }
  } catch (const EDatabaseError &) { // whoever opens the damaged one is told
    for (const auto &[id, records] : FPending)
      if (const auto known = FTables.find(id); known != FTables.end() && known->second->OpenCount() == 0)
        Release(known->second);
  }
  if (Depth() == 0)
    TellGuests();
}

// Inside a reading.
void TDataFile::StartTable(const QString &name)
{
  const TEntry entry = Find(name);
  const auto [def, localeId] = ReadDef(name);
  CheckTableSchema(*FDb, def);
  const QString ownName = FHoldsOne ? FDb->Name : entry.Name;
  FTables[entry.Id] = std::make_shared<TSharedTable>(*this, entry.Id, ownName, def, localeId);
  FTables[entry.Id]->StartLoading();
  FPending[entry.Id] = {};
}

// Others can replace the table until it is open here, so what was found before counts only when it is still there.
TSharedTablePtr TDataFile::OpenTable(const QString &name, bool exclusive)
{
  for (;;) {
    const TSharedTablePtr table = Table(name);
    table->Open(exclusive);
    try {
      if (table->OpenCount() == 1)
        Sync(Now);
      if (Known(name) == table)
        return table;
    } catch (...) {
      table->Close();
      throw;
    }
    table->Close();
  }
}

TSharedTablePtr TDataFile::CreateTable(const TTableDef &def, int localeId)
{
  qint64 id = 0;
  WriteOut([&] {
    if (IsMemory()) {
      id = FTables.empty() ? 1 : FTables.rbegin()->first + 1;
      return;
    }
    FDb->Prepare("INSERT INTO _tables(Name, Def, Locale, LastNumber) VALUES(?,?,?,0)")
        .With(def.Name, DefToText(def), qint64(localeId))
        .Run();
    id = sqlite3_last_insert_rowid(FDb->Handle());
    FDb->Run(CreateTableSql(def).toUtf8().constData());
  });
  auto table = std::make_shared<TSharedTable>(*this, id, FHoldsOne ? FDb->Name : def.Name, def, localeId);
  OnUndo([this, id] { FTables.erase(id); });
  return FTables[id] = table;
}

void TDataFile::DropTable(const QString &name)
{
  const TEntry entry = Find(name);
  WriteOut([&] {
    LogChange(entry.Id, WholeTable);
    if (IsMemory())
      return;
    FDb->Run(("DROP TABLE " + Quoted(entry.Name)).toUtf8().constData());
    FDb->Prepare("DELETE FROM _tables WHERE Id=?").With(entry.Id).Run();
  });
  if (IsMemory())
    OnUndo([this, id = entry.Id, table = FTables[entry.Id]] { FTables[id] = table; });
  FTables.erase(entry.Id);
}

// --- what others changed

TDataFile::TReading::TReading(TDataFile &file)
    : FFile(file),
      FOpened(!file.IsMemory() && file.Depth() == 0)
{
  if (!FOpened)
    return;
  FFile.FDb->Run("BEGIN");
  try {
    FFile.ReadChanges();
  } catch (...) {
    sqlite3_exec(FFile.FDb->Handle(), "ROLLBACK", nullptr, nullptr, nullptr);
    throw;
  }
}

TDataFile::TReading::~TReading()
{
  if (!FOpened)
    return;
  sqlite3_exec(FFile.FDb->Handle(), "COMMIT", nullptr, nullptr, nullptr);
}

// Lists refresh thousands of times while they build; over a network each look takes many milliseconds.
bool TDataFile::IsUpToDate() const
{
  constexpr int NetworkPauseMs = 100;
  return Depth() > 0 ||
         (FIsNetwork && FPending.empty() && FLastLook.isValid() && !FLastLook.hasExpired(NetworkPauseMs));
}

void TDataFile::Sync(TLook look)
{
  if (IsMemory() || Depth() > 0 || IsWaitShown() || (look == MaySkip && IsUpToDate()))
    return;
  CheckFile();
  Try([this] {
    const QByteArray counter = FJournal ? FDb->ChangeCounter() : QByteArray();
    if (FJournal && FPending.empty() && counter == FSeenCounter)
      return; // with its locks and its look for a journal, SQLite would ask the server twenty times
    FReadVersion.With().Step();
    const bool isSame = FReadVersion.Int(0) == FVersion;
    FReadVersion.Reset();
    if (!isSame || !FPending.empty())
      CatchUp();
    // A half change that was taken back just now gives its number to the next one.
    FSeenCounter = FJournal && FDb->ChangeCounter() == counter ? counter : QByteArray();
  });
  TellGuests();
  FLastLook.start();
}

// What fails because the drive is gone gets a new connection the next time.
void TDataFile::Try(const std::function<void()> &step)
{
  try {
    step();
  } catch (const ETableError &error) {
    if (error.Code == ETableError::NoFolder)
      FIdentity = {};
    throw;
  }
}

TDataFile::TChange TDataFile::LastInLog()
{
  TStatement last = FDb->Prepare("SELECT max(Number), Record FROM _changes");
  last.Step();
  return {last.Int(0), last.Int(1)};
}

void TDataFile::ReadChanges()
{
  FReadVersion.With().Step();
  const qint64 version = FReadVersion.Int(0);
  FReadVersion.Reset();
  if (version == FVersion)
    return;
  TChange last;
  bool isFirst = true, isGap = false;
  for (FReadChanges.With(FLastChange.Number); FReadChanges.Step(); isFirst = false) {
    last = {FReadChanges.Int(0), FReadChanges.Int(2)};
    isGap |= isFirst && FLastChange.Number > 0 && last != FLastChange;
    if (last.Number > FLastChange.Number)
      FPending[FReadChanges.Int(1)].insert(last.Record);
  }
  // So much has changed that the log no longer tells it, or somebody has copied another state of the file over this
  // one.
  if (isGap || last.Number < FLastChange.Number)
    for (const auto &[id, table] : FTables)
      FPending[id] = {WholeTable};
  FLastChange = last.Number > 0 ? last : LastInLog();
  FVersion = version;
}

// What a batch reads is held up by nobody, and holds up the others until its end.
QDeadlineTimer TDataFile::Portion() const
{
  return Depth() > 0 ? QDeadlineTimer(QDeadlineTimer::Forever) : QDeadlineTimer(PortionMs);
}

bool TDataFile::TakeOver(const QDeadlineTimer &portion)
{
  for (; !FPending.empty(); FPending.erase(FPending.begin())) {
    auto &[id, records] = *FPending.begin();
    const auto known = FTables.find(id);
    if (known == FTables.end())
      continue;
    const TSharedTablePtr table = known->second;
    if (records.contains(WholeTable)) {
      if (table->OpenCount() == 0 || Find(table->Name).Id != id) {
        Release(table);
        continue;
      }
      table->StartLoading();
      records.clear();
    }
    for (; !records.empty(); records.erase(records.begin())) {
      if (portion.hasExpired())
        return false;
      table->TakeOver(*records.begin());
    }
    if (!table->Load(portion))
      return false;
  }
  return true;
}

// In portions with a lock for each. What others change between them is in the log that the next one reads.
void TDataFile::CatchUp()
{
  for (bool isDone = false; !isDone;) {
    const TReading reading(*this);
    isDone = TakeOver(Portion());
  }
}

void TDataFile::TellLater(TSharedTablePtr table)
{
  if (std::find(FChanged.begin(), FChanged.end(), table) == FChanged.end())
    FChanged.push_back(std::move(table));
}

void TDataFile::TellGuests()
{
  const auto changed = std::exchange(FChanged, {});
  for (const TSharedTablePtr &table : changed)
    for (TStoreGuest *guest : std::vector(table->Store.Guests))
      if (const auto &guests = table->Store.Guests; std::find(guests.begin(), guests.end(), guest) != guests.end())
        guest->RecordsChanged();
}

// --- changes

void TDataFile::Write(const std::function<void()> &change)
{
  if (Depth() > 0) {
    if (IsDisturbing()) { // it would count as stored, and be taken back with the batch of somebody else
      ReportDisturbance("another window writes");
      throw ETableError(ETableError::Busy, {}, "Eine andere Aenderung ist noch nicht beendet");
    }
    if (FSpoiled)
      std::rethrow_exception(FSpoiled);
    if (!IsMemory() && !FDb->InTransaction()) // SQLite ended it when something could not be read
      throw ETableError(ETableError::NoFolder, FDb->Name, "Die Verbindung zur Datei ist abgerissen");
    change();
    return;
  }
  Begin();
  try {
    change();
  } catch (...) {
    Rollback();
    throw;
  }
  Commit();
}

void TDataFile::Begin()
{
  if (!IsMemory())
    RefuseWhileWaiting(FDb->Name);
  if (Depth() == 0)
    CheckFile();
  if (!FCanModify)
    throw EReadOnlyError();
  if (Depth() == 0) {
    ++FTransaction;
    FAsleep = SecondsAsleep();
  }
  if (!IsMemory())
    Try([this] { Depth() == 0 ? BeginWriting() : FDb->Run("SAVEPOINT level"); });
  FLevels.push_back({FUndo.size(), FLastChange});
}

// A change begins with what the others have stored. When that is much, they can write again while it is being read.
void TDataFile::BeginWriting()
{
  for (;; CatchUp()) {
    FDb->Run("BEGIN IMMEDIATE");
    auto rollback = qScopeGuard([this] { sqlite3_exec(FDb->Handle(), "ROLLBACK", nullptr, nullptr, nullptr); });
    ReadChanges();
    if (!TakeOver(QDeadlineTimer(PortionMs)))
      continue;
    if (FIsNetwork)
      FCounter = FDb->ChangeCounter();
    rollback.dismiss();
    return;
  }
}

void TDataFile::Commit()
{
  try {
    if (FSpoiled)
      std::rethrow_exception(FSpoiled);
    if (Depth() == 1)
      CheckStillMine();
    if (!IsMemory())
      Try([this] {
        if (Depth() == 1)
          SignChanges();
        FDb->Run(Depth() == 1 ? "COMMIT" : "RELEASE level");
      });
  } catch (...) {
    Rollback();
    throw;
  }
  FLevels.pop_back();
  if (Depth() > 0)
    return;
  FUndo.clear();
  FLastLook.start(); // nobody else could write
  TellGuests();
}

// Two copies of a file may go on with the same kind of change. By this one each knows its own log.
void TDataFile::SignChanges()
{
  if (FDb->InTransaction() && FLastChange != FLevels.back().LastChange)
    LogChange(NoTable, QRandomGenerator::global()->bounded(1, std::numeric_limits<int>::max()));
}

// A file server gives the locks of a computer that sleeps or has lost its network to others.
void TDataFile::CheckStillMine()
{
  CheckFile();
  if (FIsNetwork && SecondsAsleep() > FAsleep + 1)
    throw ETableError(ETableError::Busy, FDb->Name, "Der Computer hat waehrend der Aenderung geschlafen");
  Try([this] {
    if (FIsNetwork && FDb->ChangeCounter() != FCounter)
      throw ETableError(ETableError::NoFolder, FDb->Name, "Die Verbindung zur Datei ist abgerissen");
  });
}

void TDataFile::Rollback() noexcept
{
  const TLevel level = FLevels.back();
  FLevels.pop_back();
  if (!IsMemory() && FDb->InTransaction()) { // SQLite itself ends a transaction that met a full disk
    const char *sql = Depth() == 0 ? "ROLLBACK" : "ROLLBACK TO level; RELEASE level";
    if (sqlite3_exec(FDb->Handle(), sql, nullptr, nullptr, nullptr) == SQLITE_OK)
      FSpoiled = nullptr;
  }
  while (FUndo.size() > level.Undo) {
    const auto undo = std::move(FUndo.back());
    FUndo.pop_back();
    undo();
  }
  FLastChange = level.LastChange;
  if (Depth() > 0)
    return;
  FSpoiled = nullptr;
  FLastLook.invalidate(); // another computer may have written after all
  TellGuests();
}

void TDataFile::WriteOut(const std::function<void()> &statements)
{
  try {
    Try(statements);
  } catch (...) {
    FSpoiled = std::current_exception();
    throw;
  }
}

qint64 TDataFile::LogChange(qint64 table, qint64 record)
{
  const qint64 number = FLastChange.Number + 1;
  if (record == NewRecord)
    record = number;
  FLastChange = {number, record};
  if (IsMemory())
    return record;
  FWriteChange.With(number, table, record).Run();
  if (number % KeptChanges == 0)
    FDb->Prepare("DELETE FROM _changes WHERE Number<?").With(number - KeptChanges).Run();
  return record;
}
