#include "platform/tables/Repair.h"

#include "platform/tables/FileLocks.h"
#include "platform/tables/Schema.h"
#include "platform/tables/Sqlite.h"

#include <QFileInfo>

namespace {
// Part of the file cannot be read, because of its content or of the disk below it.
bool IsDamage(const ETableError &error)
{
  return error.Code == ETableError::Corrupt || error.Code == ETableError::NoFolder;
}

// Reads around the damaged pages of one table.
class TSalvage
{
public:
  TSalvage(TConnection &damaged, TConnection &sound, const QString &table)
      : FDamaged(damaged),
        FTable(Quoted(table)),
        FFirst(damaged.Prepare("SELECT rowid FROM " + FTable + " WHERE rowid>? ORDER BY rowid LIMIT 1"))
  {
    const int columns = damaged.Prepare("SELECT * FROM " + FTable).Columns();
    FWrite = sound.Prepare(QString("REPLACE INTO %1 VALUES(?%2)").arg(FTable, QString(",?").repeated(columns - 1)));
  }

  // False when something could not be read.
  bool Run()
  {
    bool isWhole = true;
    qint64 last = std::numeric_limits<qint64>::min();
    while (!Copy("rowid>? ORDER BY rowid", last)) {
      isWhole = false;
      const qint64 next = NextReadable(last);
      qint64 back = last;
      Copy("rowid>? ORDER BY rowid DESC", back, next);
      if (next == End)
        break;
      last = next;
    }
    return isWhole;
  }

private:
  static constexpr qint64 End = std::numeric_limits<qint64>::max();

  // Copies until the end or the damage; false for damage. last becomes the last record that was read.
  bool Copy(const char *condition, qint64 &last, qint64 upTo = End)
  {
    TStatement read = FDamaged.Prepare(QString("SELECT * FROM %1 WHERE rowid<=? AND %2").arg(FTable, condition));
    try {
      for (read.With(upTo, last); read.Step(); last = read.Int(0)) {
        FWrite.With();
        for (int i = 0; i < read.Columns(); ++i)
          FWrite.BindFrom(i + 1, read, i);
        FWrite.Run();
      }
      return true;
    } catch (const ETableError &error) {
      if (!IsDamage(error))
        throw;
      return false;
    }
  }

  // Looks behind the damage in growing steps.
  qint64 NextReadable(qint64 last)
  {
    const qint64 start = std::max<qint64>(last, 0);
    for (qint64 step = 1; step < End / 4; step *= 2)
      try {
        return FFirst.With(start + step).Step() ? FFirst.Int(0) : End;
      } catch (const ETableError &) { // still inside
      }
    return End;
  }

  TConnection &FDamaged;
  const QString FTable;
  TStatement FFirst, FWrite;
};

QStringList Check(TConnection &file)
{
  QStringList found;
  TStatement check = file.Prepare("PRAGMA integrity_check");
  try {
    while (check.Step())
      if (check.Str(0) != "ok")
        found.append(check.Str(0));
  } catch (const ETableError &error) {
    found.append(error.Message);
  }
  return found;
}

// Keeps everybody else from opening the tables for as long as it lives.
class TAllTables
{
public:
  TAllTables(TConnection &file, const QString &folder)
      : FLocks(folder)
  {
    Take(file.Name);
    try {
      TStatement tables = file.Prepare("SELECT Name FROM _tables");
      while (tables.Step())
        Take(tables.Str(0));
    } catch (const ETableError &error) {
      if (!IsDamage(error))
        throw;
    }
  }

private:
  void Take(const QString &table)
  {
    if (!FLocks.Take(table, TFileLocks::Open, TFileLocks::Exclusive))
      throw ETableError(ETableError::ExclusiveNeeded, table, "Die Tabelle ist auch anderswo geoeffnet");
  }

  TFileLocks FLocks;
};

QStringList CopyReadable(TConnection &damaged, const QString &newName)
{
  TConnection sound(newName, damaged.Name, true);
  sound.Run(CreateFileSql().constData());
  sound.Run("BEGIN");
  TSalvage(damaged, sound, "_tables").Run();
  TStatement tables = sound.Prepare("SELECT Name, Def FROM _tables");
  QStringList found;
  QStringList newest{"0"};
  while (tables.Step()) {
    const TTableDef def = DefFromText(tables.Str(0), tables.Str(1));
    sound.Run(CreateTableSql(def).toUtf8().constData());
    if (!TSalvage(damaged, sound, def.Name).Run())
      found.append(def.Name + ": nicht alle Datensaetze sind lesbar");
    newest.append("(SELECT ifnull(max(_id),0) FROM " + Quoted(def.Name) + ")");
  }
  if (newest.size() == 1)
    throw ETableError(ETableError::Corrupt, damaged.Name, "Keine Tabelle ist lesbar");
  // Numbers of records come from this log and must not begin anew.
  sound.Prepare(QString("INSERT INTO _changes VALUES(max(%1)+1,0,0)").arg(newest.join(','))).Run();
  sound.Run("COMMIT");
  return found;
}
} // namespace

void RenameOver(const QString &fileName, const QString &newName)
{
  if (std::rename(fileName.toUtf8().constData(), newName.toUtf8().constData()) != 0)
    throw ETableError(ETableError::NoFolder, QFileInfo(newName).completeBaseName(),
                      "Datei kann nicht geschrieben werden: " + newName);
}

QStringList RepairFile(const QString &fileName)
{
  const QString newName = fileName + ".$$$";
  const QFileInfo info(fileName);
  QFile::remove(newName);
  TConnection damaged(fileName, info.completeBaseName());
  QStringList found = Check(damaged);
  if (found.isEmpty())
    return {};
  const TAllTables exclusively(damaged, info.path());
  found += CopyReadable(damaged, newName);
  RenameOver(fileName, fileName + ".defekt");
  RenameOver(newName, fileName);
  return found;
}
