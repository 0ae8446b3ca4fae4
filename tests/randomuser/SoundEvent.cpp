/*
 * Looks for broken records with plain SQL on the event's own file. Three sources give pairs of a
 * fault's name and a query: the unique indexes of the table definitions, the references between
 * tables, and the free rules. UnsoundIn spreads the last two over the stages, runs all queries in
 * one transaction and makes a line of each that finds something. A sound event gives an empty
 * list.
 */
#include "randomuser/SoundEvent.h"

#include "eventdb/tables/WKTables.h"
#include "platform/files/Paths.h"
#include "platform/tables/Sqlite.h"

namespace {
// A # is the stage.
constexpr struct {
  // A number in Field of Table has to occur as Key in Target.
  const char *Table, *Field, *Target, *Key;
} References[] = {
    {"Teiln", "KatNr", "Kat", "KatNr"},        {"Teiln", "MldKatNr", "Kat", "KatNr"},
    {"Teiln", "ClubNr", "Club", "ClubNr"},     {"Teiln", "TeamIdNr", "Team", "IdNr"},
    {"Teiln", "AdressIdNr", "Adress", "IdNr"}, {"Teiln", "BahnNr#", "Bahnen#", "BahnNr"},
    {"Team", "KatNr", "Kat", "KatNr"},         {"Club", "AdressIdNr1", "Adress", "IdNr"},
    {"Club", "AdressIdNr2", "Adress", "IdNr"}, {"Club", "AdressIdNr3", "Adress", "IdNr"},
    {"Kat", "KatTyp1", "KatTyp", "IdNr"},      {"Kat", "BahnNr#", "Bahnen#", "BahnNr"},
    {"Kat", "ScoRegel#", "ScoRegel#", "IdNr"}, {"SpMemo", "IdNr", "Teiln", "IdNr"},
    {"Chip#", "IdNr", "Teiln", "IdNr"},        {"SpPunch#", "TeilnIdNr", "Teiln", "IdNr"},
    {"SpKat#", "KatNr", "Kat", "KatNr"},
};

constexpr struct {
  // Records selects the faulty ones, with the number to report as its first column. Rows are whole
  // when TbNr runs from 1 to their count: 1 and 3 fail, since the highest is 3 and the count 2.
  const char *Fault, *Records;
} Rules[] = {
    {"an entry without a class", "SELECT IdNr FROM Teiln WHERE KatNr IS NULL"},
    {"a team whose leader is not in it",
     "SELECT IdNr FROM Team WHERE LeaderIdNr NOT IN (SELECT IdNr FROM Teiln WHERE TeamIdNr=Team.IdNr)"},
    {"a team in another class than its runner",
     "SELECT Team.IdNr FROM Team JOIN Teiln ON TeamIdNr=Team.IdNr WHERE Team.KatNr IS NOT Teiln.KatNr"},
    {"an address of nobody or of two",
     "SELECT IdNr FROM Adress WHERE (SELECT count(*) FROM Teiln WHERE AdressIdNr=Adress.IdNr)"
     "+(SELECT count(*) FROM Club WHERE Adress.IdNr IN (AdressIdNr1,AdressIdNr2,AdressIdNr3))<>1"},
    {"a read-out that is not whole", "SELECT IdNr FROM Chip# GROUP BY IdNr HAVING min(TbNr)<>1 OR max(TbNr)<>count(*)"},
    {"a course that is not whole",
     "SELECT BahnNr FROM Bahnen# GROUP BY BahnNr HAVING min(TbNr)<>1 OR max(TbNr)<>count(*)"},
};

// Every program keeps its own indexes, so the file itself refuses nothing.
QList<std::pair<QString, QString>> KeyRules(TConnection &file)
{
  QList<std::pair<QString, QString>> rules;
  for (const TWKTable &table : WKTables())
    for (const TIndexDef &index : table.Indexes)
      for (const QString &stage :
           table.Ort == TWKTable::JeEtappe ? QStringList{"1", "2", "3", "4", "5", "6"} : QStringList{""})
        if (index.Unique && file.Number("SELECT count(*) FROM sqlite_schema WHERE name='" + table.Name + stage + "'")) {
          // The fields of an index are separated by semicolons, while SQL wants commas. Records
          // whose first field is null are left out, as they have no key.
          const QString fields = QString(index.Fields).replace(';', ',');
          rules += {"two records of " + table.Name + stage + " have one key " + index.Fields,
                    QString("SELECT %1 FROM %2 WHERE %3 IS NOT NULL GROUP BY %1 HAVING count(*)>1")
                        .arg(fields, table.Name + stage, index.Fields.section(';', 0, 0))};
        }
  return rules;
}
} // namespace

QStringList UnsoundIn(const QString &folder)
{
  TConnection file(JoinPath(folder, "WKCfg.Dat"), "WKCfg");
  // Others may be writing, so a locked file is waited for up to ten seconds.
  sqlite3_busy_timeout(file.Handle(), 10'000);
  // All queries see the same state of the file. Without the transaction, a runner deleted between
  // two queries could look like a fault.
  file.Run("BEGIN");
  QList<std::pair<QString, QString>> rules = KeyRules(file);
  const auto stages = file.Number("SELECT WKIstEtappenAnz FROM WKCfg");
  const auto add = [&](const QString &fault, const QString &records) {
    // A text with # is repeated for each stage of the event, one without it is taken once.
    for (int stage = 1; stage <= (records.contains('#') ? stages : 1); ++stage)
      rules +=
          {QString(fault).replace('#', QString::number(stage)), QString(records).replace('#', QString::number(stage))};
  };
  for (const auto &[table, field, target, key] : References)
    add(QString("%1 whose %2 is gone").arg(table, field),
        QString("SELECT * FROM (SELECT %2 AS Nr FROM %1) WHERE Nr>=0 AND Nr NOT IN (SELECT %4 FROM %3)")
            .arg(table, field, target, key));
  for (const auto &[fault, records] : Rules)
    add(fault, records);
  QStringList faults;
  for (const auto &[fault, records] : std::as_const(rules)) {
    QStringList numbers;
    // Five records are enough to find the fault and keep the line short.
    for (TStatement found = file.Prepare(records + " LIMIT 5"); found.Step();)
      numbers += found.Str(0);
    if (!numbers.isEmpty())
      faults += fault + ": " + numbers.join(' ');
  }
  return faults;
}
