#include "platform/tables/Repair.h"

#include "platform/tables/Collation.h"
#include "platform/tables/FileLocks.h"
#include "platform/tables/Layout.h"
#include "platform/tables/PageReader.h"
#include "platform/tables/Schema.h"
#include "platform/tables/Sqlite.h"
#include "platform/tables/SystemCalls.h"

#include <QFileInfo>
#include <QScopeGuard>
#include <QSet>
#include <deque>

namespace {
constexpr int SchemaPage = 1, TablesPage = 2, ChangesPage = 5; // as every file is created

// Part of the file cannot be read, because of its content or of the disk below it.
bool IsDamage(const ETableError &error)
{
  return error.Code == ETableError::Corrupt || error.Code == ETableError::NoFolder || error.Code == ETableError::Other;
}

void CheckPages(TConnection &file, QStringList &found)
{
  constexpr int StepsPerCall = 10'000, StepsPerByte = 20; // pages that point at each other would never let it end
  qint64 calls = 100 + QFileInfo(file.FileName).size() * StepsPerByte / StepsPerCall;
  sqlite3_progress_handler(
      file.Handle(), StepsPerCall, [](void *left) { return int(--*static_cast<qint64 *>(left) < 0); }, &calls);
  const auto reset = qScopeGuard([&] { sqlite3_progress_handler(file.Handle(), 0, nullptr, nullptr); });
  for (TStatement check = file.Prepare("PRAGMA integrity_check(10)"); check.Step();)
    if (check.Str(0) != "ok")
      found.append(check.Str(0));
}

// Takes out what would keep the table from opening; false when there was nothing.
bool Mend(TTableDef &def, qint64 &localeId)
{
  const TLayout layout(def);
  const auto isBroken = [&](const TIndexDef &index) {
    const QStringList fields = index.Fields.split(';', Qt::SkipEmptyParts);
    return std::any_of(fields.begin(), fields.end(),
                       [&](const QString &name) { return layout.IndexOf(name.trimmed()) < 0; });
  };
  const bool isUnknown = !TCollation::Find(int(localeId));
  if (isUnknown)
    localeId = 0;
  return def.Indexes.removeIf(isBroken) > 0 || isUnknown;
}

void CheckTables(TConnection &file)
{
  CheckFileSchema(file);
  for (TStatement tables = file.Prepare("SELECT Name, Def, Locale FROM _tables"); tables.Step();) {
    TTableDef def = DefFromText(tables.Str(0), tables.Str(1));
    if (qint64 localeId = tables.Int(2); Mend(def, localeId))
      throw ETableError(ETableError::Corrupt, def.Name, def.Name + ": Index oder Sortierordnung unbekannt");
    CheckTableSchema(file, def);
    for (TStatement all = file.Prepare("SELECT * FROM " + Quoted(def.Name)); all.Step();)
      ;
  }
}

QStringList Check(const QString &fileName)
{
  QStringList found;
  bool isNewer = false;
  try {
    TConnection file(fileName, QFileInfo(fileName).completeBaseName());
    isNewer = IsNewerFormat(file);
    CheckPages(file, found);
    if (found.isEmpty())
      CheckTables(file);
  } catch (const ETableError &error) {
    if (!IsDamage(error) || isNewer)
      throw;
    found.append(error.Message);
  }
  return found;
}

void TakeExclusively(const QString &table, TFileLocks &locks)
{
  if (locks.IsReadOnly()) // as the system makes a drive that fails
    throw ETableError(ETableError::NoFolder, table, "Der Ordner ist nur zum Lesen");
  if (!locks.Take(table, TFileLocks::Open, TFileLocks::Exclusive))
    throw ETableError(ETableError::ExclusiveNeeded, table, "Die Tabelle ist auch anderswo geoeffnet");
}

// Moves the records that can be read into a new file.
class TSalvage
{
public:
  TSalvage(const QString &fileName, const QString &newName, TFileLocks &locks)
      : FPages(fileName),
        FLocks(locks),
        FSound(newName, QFileInfo(fileName).completeBaseName(), TConnection::Private)
  {
  }

  QStringList Run()
  {
    FSound.Run(CreateFileSql().constData());
    FSound.Run("BEGIN");
    ReadDirectory();
    for (TSaved &table : FTables)
      ReadTable(table);
    ReadStrayRecords();
    Finish();
    FSound.Run("COMMIT");
    return FFound;
  }

private:
  struct TSaved {
    qint64 Id;
    TTableDef Def;
    TStatement Write;
    bool IsWhole = true;
    QSet<qint64> Ids = {};
    std::vector<TRawRecord> WithoutId = {};
    bool Fits(const TRawRecord &record) const { return record.Values.size() == Def.Fields.size() + 1; }
  };

  void ReadDirectory()
  {
    FRoots = {{"_tables", TablesPage}, {"_changes", ChangesPage}};
    FPages.ReadTree(SchemaPage, [this](const TRawRecord &entry) { // kind, name, table, first page, text
      if (entry.Values.value(0) == "table")
        FRoots[entry.Values.value(1).toString()] = entry.Values.value(3).toLongLong();
    });
    if (!FPages.ReadTree(FRoots["_tables"], [this](const TRawRecord &entry) { AddTable(entry); }))
      FFound.append("Nicht alle Tabellen sind lesbar");
    if (FTables.empty())
      throw ETableError(ETableError::Corrupt, FSound.Name, "Keine Tabelle ist lesbar");
  }

  void AddTable(const TRawRecord &entry) // name, definition, locale, last number
  {
    const QString name = entry.Values.value(1).toString();
    TakeExclusively(name, FLocks);
    try {
      TTableDef def = DefFromText(name, entry.Values.value(2).toString());
      qint64 localeId = entry.Values.value(3).toLongLong();
      Mend(def, localeId);
      FSound.Prepare(CreateTableSql(def)).Run();
      FSound.Prepare("INSERT INTO _tables(Name, Def, Locale, LastNumber) VALUES(?,?,?,?)")
          .With(name, DefToText(def), localeId, entry.Values.value(4).toLongLong())
          .Run();
      const QString values = QString(",?").repeated(def.Fields.size());
      FTables.push_back({entry.Id, def, FSound.Prepare("INSERT INTO " + Quoted(name) + " VALUES(?" + values + ')')});
    } catch (const ETableError &error) {
      if (error.Code != ETableError::Corrupt && error.Code != ETableError::Other)
        throw;
      FFound.append(name + ": die Tabelle ist nicht lesbar");
    }
  }

  void ReadTable(TSaved &table)
  {
    const bool isRead = FPages.ReadTree(FRoots.value(table.Def.Name), [&](const TRawRecord &record) {
      if (!table.Fits(record))
        table.IsWhole = false;
      else if (!Write(table, record))
        table.WithoutId.push_back(record);
    });
    table.IsWhole &= isRead;
  }

  // Pages that have lost their place still hold records. The log of changes tells whose, or else the number of fields.
  void ReadStrayRecords()
  {
    QHash<qint64, qint64> owners;
    FPages.ReadTree(FRoots["_changes"], [&](const TRawRecord &change) {
      owners[change.Values.value(2).toLongLong()] = change.Values.value(1).toLongLong();
    });
    FPages.ReadStrayPages([&](const TRawRecord &record) {
      std::vector<TSaved *> fitting;
      for (TSaved &table : FTables)
        if (!table.IsWhole && table.Fits(record) && owners.value(record.Id, table.Id) == table.Id)
          fitting.push_back(&table);
      const bool mayBeChange = record.Values.size() == 3 && !owners.contains(record.Id);
      if (fitting.size() == 1 && !mayBeChange)
        Write(*fitting[0], record);
    });
  }

  // False when its id is taken or absurd.
  bool Write(TSaved &table, const TRawRecord &record)
  {
    if (record.Id < 1 || record.Id > std::numeric_limits<int>::max() || table.Ids.contains(record.Id))
      return false;
    table.Ids.insert(record.Id);
    FLastId = std::max(FLastId, record.Id);
    WriteAs(record.Id, table, record);
    return true;
  }

  static void WriteAs(qint64 id, TSaved &table, const TRawRecord &record)
  {
    table.Write.With(id);
    for (int i = 1; i < record.Values.size(); ++i)
      if (const QVariant &value = record.Values[i]; value.typeId() == QMetaType::QString)
        table.Write.Bind(i + 1, value.toString());
      else if (value.typeId() == QMetaType::Double)
        table.Write.Bind(i + 1, value.toDouble());
      else if (value.isValid())
        table.Write.Bind(i + 1, value.toLongLong());
      else
        table.Write.BindNull(i + 1);
    table.Write.Run();
  }

  void Finish()
  {
    for (TSaved &table : FTables) {
      for (const TRawRecord &record : table.WithoutId)
        WriteAs(++FLastId, table, record);
      if (!table.IsWhole)
        FFound.append(table.Def.Name + ": nicht alle Datensaetze sind lesbar");
    }
    // Numbers of records come from this log and must not begin anew.
    FSound.Prepare("INSERT INTO _changes VALUES(?,0,0)").With(FLastId + 1).Run();
  }

  TPageReader FPages;
  TFileLocks &FLocks; // keep everybody else from opening the tables
  TConnection FSound;
  QHash<QString, qint64> FRoots;
  std::deque<TSaved> FTables;
  qint64 FLastId = 0;
  QStringList FFound;
};
} // namespace

void RenameOver(const QString &fileName, const QString &newName)
{
  if (std::rename(fileName.toUtf8().constData(), newName.toUtf8().constData()) != 0)
    throw ETableError(ETableError::NoFolder, QFileInfo(newName).completeBaseName(),
                      "Datei kann nicht geschrieben werden: " + newName);
}

bool HasUnfinishedChange(const QString &fileName)
{
  QFile journal(fileName + JournalEnding);
  char first = 0;
  return journal.open(QIODevice::ReadOnly) && journal.getChar(&first) && first != 0;
}

bool IsTableFile(const QString &fileName)
{
  QFile file(fileName);
  return file.open(QFile::ReadOnly) && (file.size() == 0 || file.read(16) == QByteArray("SQLite format 3\0", 16));
}

bool HasTablesToSave(const QString &fileName)
{
  bool hasTables = false;
  TPageReader(fileName).ReadTree(TablesPage, [&](const TRawRecord &entry) {
    hasTables |= entry.Values.value(1).toString() == QFileInfo(fileName).completeBaseName();
  });
  return hasTables;
}

void KeepDamaged(const QString &fileName)
{
  QString kept = fileName + ".defekt";
  for (int number = 2; QFileInfo::exists(kept); ++number) // one that an earlier repair has kept stays too
    kept = fileName + '.' + QString::number(number) + ".defekt";
  if (HasUnfinishedChange(fileName)) // it would be taken back in the new file
    RenameOver(fileName + JournalEnding, kept + JournalEnding);
  RenameOver(fileName, kept);
}

QStringList RepairFile(const QString &fileName)
{
  ForgetOtherFile(fileName + JournalEnding);
  if (Check(fileName).isEmpty())
    return {};
  TFileLocks locks(QFileInfo(fileName).path()); // until the new file has its name: others may find the same damage
  TakeExclusively(QFileInfo(fileName).completeBaseName(), locks);
  QStringList found = Check(fileName); // unless they have just repaired it
  if (found.isEmpty())
    return {};
  const QString newName = fileName + ".$$$";
  QFile::remove(newName);
  const auto tidy = qScopeGuard([&] {
    if (QFileInfo::exists(fileName))
      QFile::remove(newName);
  });
  found += TSalvage(fileName, newName, locks).Run();
  KeepDamaged(fileName);
  RenameOver(newName, fileName);
  return found;
}
