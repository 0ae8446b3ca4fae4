/*
 * Opens a data folder and moves its settings between the record of WKCfg and the members of the
 * object; it also creates, checks and rebuilds the tables. The rows of CfgFields carry the
 * settings in both directions, and FStored keeps the values last read or written, so that
 * WriteWKCfg can tell what changed here. Table layouts and defaults come from Tables() by way of
 * FindTable. Open has to set aktWKVerz first, because the steps after it reach their tables
 * through that path. The static functions at the end read folders without opening them as the
 * current one.
 */
#include "eventdb/event/UrWKDaten.h"

#include "eventdb/tables/DBTable.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/messages/Wartebox.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/NetworkCheck.h"
#include "foundation/settings/SystemHelpers.h"
#include "foundation/text/FieldText.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"
#include "platform/tables/FolderUse.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Feedback.h"

#include <QDir>

QPointer<QWidget> LastWorkForm;

// --- opening

void TUrWKDaten::Open(const QString &folder)
{
  // The use of the new folder is registered as the last step, so this object holds none of its own
  // while CheckDBVersion asks whether the folder is in use.
  FFolderUse.reset();
  aktWKVerz = WithoutSlash(folder);
  try {
    SetDirectories();
    CheckSharing(aktWKVerz);
    // Comes before CheckDBVersion, which compares the DBVersion that the settings bring.
    ReadWKCfg();
    InitWKDBList();
    CheckDBVersion();
    CheckWKTables();
    GetAktLogVerz();
    FFolderUse = UseFolder(aktWKVerz);
  } catch (...) {
    // With the path cleared, IsOpen says false and LinkDB binds nothing; the caller still gets the
    // exception.
    aktWKVerz.clear();
    throw;
  }
}

void TUrWKDaten::SetDirectories()
{
  if (!FolderExists(aktWKVerz))
    FehlerDlgAbort(nullptr, MLTranslate("Wettkampf wurde nicht gefunden:") + " " + aktWKVerz);
}

void TUrWKDaten::InitWKDBList()
{
  WKDBList.clear();
  // WKCfg is left out because ReadWKCfg has opened it by then. Tables that exist once per stage
  // are for an override to add.
  for (const TWKTable &table : Tables())
    if (table.Ort == TWKTable::Ordner && table.Name != "WKCfg")
      WKDBList += table.Name;
}

// A file from elsewhere can declare a field as anything.
static bool HasTypesOf(const TTable &table, const TFields &fields)
{
  // A field that is absent passes here; what fails is a field that exists with another type.
  return std::all_of(fields.begin(), fields.end(), [&](const TFieldDef &field) {
    return !table.HasField(field.Name) || table.FieldDef(field.Name).Type == field.Type;
  });
}

void TUrWKDaten::CheckWKTables() const
{
  QStringList tables;
  for (const QString &name : WKDBList)
    tables += NameOf(name);
  const int count = int(tables.size());
  TLateWartebox box(nullptr, MLTranslate("Die Daten werden gelesen:") + "\r\n" + aktWKVerz);
  // LoadTables reports how many tables are left: with 20 tables and 15 left the box shows 5 of 20.
  // The lower bound keeps the progress from falling below 0.
  RunDBStep([&] { LoadTables(aktWKVerz, tables, [&](int left) { box.Show(std::max(0, count - left), count); }); });
  for (const QString &name : WKDBList) {
    box.Show(count, count);
    TTable table = CreateWKTable(name);
    if (!RunGuarded([&] { OpenDBTable(table); }) || !HasTypesOf(table, FindTable(name).Fields))
      FehlerDlgAbort(nullptr, GetIncompleteDataText());
    if (!table.CanModify())
      FehlerDlgAbort(nullptr,
                     MLTranslate("Unzureichende Zugriffsrechte auf Programmdaten") + ": \r\n" + WithSlash(aktWKVerz));
  }
}

// --- settings

void TUrWKDaten::ReadWKCfg()
{
  ReadCfgFields({});
  AfterReadWKCfg();
  // Taken after AfterReadWKCfg, so that what the hook adjusts counts as stored and the next
  // WriteWKCfg does not take it for a change.
  FStored = CfgValues();
}

TCfgValues TUrWKDaten::CfgValues()
{
  TCfgValues values;
  for (const TCfgField &field : CfgFields())
    values.insert(field.Name, field.Value());
  return values;
}

void TUrWKDaten::TakeChanges(const TCfgValues &values, const TCfgValues &begun)
{
  // If the dialog began with 5 and gives back 7, the member becomes 7. If it gives back 5, the
  // member stays as it is, even when it has changed since. Read sets the member; the table is
  // written by WriteWKCfg.
  for (const TCfgField &field : CfgFields())
    if (const QVariant value = values.value(field.Name); value != begun.value(field.Name))
      field.Read(value);
}

void TUrWKDaten::ReadCfgFields(const QStringList &names)
{
  TTable wkCfg = CreateWKTable("WKCfg");
  OpenDBTable(wkCfg);
  RunDBStep([&] {
    for (const TCfgField &field : CfgFields())
      if (names.isEmpty() || names.contains(field.Name)) {
        field.Read(field.Missing.isValid() && !wkCfg.HasField(field.Name) ? field.Missing : wkCfg.Value(field.Name));
        // Taken back from the member and not from the table: a Null that reads as 0 is remembered
        // as 0 and so does not look changed later.
        FStored.insert(field.Name, field.Value());
      }
  });
}

void TUrWKDaten::WriteWKCfg(int context, int etappe)
{
  const QList<TCfgField> fields = CfgFields();
  const auto isOwn = [&](const TCfgField &field) { return field.Windows.contains(context); };
  const bool hasOwn = std::ranges::any_of(fields, isOwn);
  QStringList names;
  // If rows name context 7, a call with (7, 2) considers those of them with stage 0 or 2 and skips
  // those of stage 1. If no row names the context, the stage does not matter and all changed
  // fields are written.
  for (const TCfgField &field : fields)
    if ((!hasOwn || (isOwn(field) && (field.Etappe == 0 || field.Etappe == etappe))) &&
        field.Value() != FStored.value(field.Name))
      names += field.Name;
  if (names.isEmpty())
    return;
  WriteCfgFields(names);
  AfterWriteWKCfg(names);
}

void TUrWKDaten::WriteCfgFields(const QStringList &names)
{
  TTable wkCfg = CreateWKTable("WKCfg");
  OpenDBTable(wkCfg);
  const QList<TCfgField> fields = CfgFields();
  const auto write = [&] {
    wkCfg.Edit();
    for (const TCfgField &field : fields)
      if (names.contains(field.Name))
        wkCfg.Set(field.Name, field.Value());
    wkCfg.Post();
  };
  // When the record was changed elsewhere, the edit is cancelled, the record read afresh and the
  // same fields set again. Fields outside names thus keep what the other computer wrote. The fifth
  // such failure goes to the caller, other errors do so at once.
  RunDBStep([&] {
    for (int attempt = 1;; ++attempt)
      try {
        return write();
      } catch (const ETableError &error) { // another computer was quicker
        wkCfg.Cancel();
        if (error.Code != ETableError::RecordChanged || attempt == 5)
          throw;
        wkCfg.Refresh();
      }
  });
  // Reached after a successful write only; after an exception the fields still count as changed
  // and the next WriteWKCfg tries them again.
  for (const TCfgField &field : fields)
    if (names.contains(field.Name))
      FStored.insert(field.Name, field.Value());
}

// --- tables

void TUrWKDaten::LinkDB(TTable &table) const
{
  if (!IsOpen())
    return;
  LinkTableToFolder(table, aktWKVerz);
  table.SetTableName(NameOf(table.TableName()));
}

const TWKTable &TUrWKDaten::FindTable(const QString &tableName) const
{
  // Filled at the first call and kept, so the returned reference points into this cache. Keys are
  // in lower case and without the stage: "Bahnen2" finds the row of "Bahnen".
  if (FTables.isEmpty())
    for (const TWKTable &table : Tables())
      FTables.insert(table.Name.toLower(), table);
  const auto table = FTables.constFind(TableNameOhneEtappe(tableName).toLower());
  if (table == FTables.constEnd())
    throw EDatabaseError("unknown table " + tableName);
  return *table;
}

// The tables of a folder have one text order.
static int LocaleOf(const QString &folder)
{
  // Without a WKCfg to read from, as in a folder just being made, DBLocaleId applies.
  return IsDataFolder(folder) && TableExists(folder, "WKCfg") ? ReadTableLocale(folder, "WKCfg") : DBLocaleId;
}

void TUrWKDaten::CreateDB(const QString &folder, const QString &tableName) const
{
  const TWKTable &table = FindTable(tableName);
  // The new table keeps the name with its stage, while fields and indexes come from the row
  // without it.
  CreateTable(folder, {tableName, table.Fields, table.Indexes}, LocaleOf(folder));
}

void TUrWKDaten::CreateTables(const QString &folder, int etappenAnz, const TDefaults &settings) const
{
  if (!QDir().mkpath(folder))
    FehlerDlgAbort(nullptr, "Ordner kann nicht erstellt werden");
  RunDBStep([&] {
    CreateDataFolder(folder);
    TBatch batch(folder);
    for (const QString &table : TableNames(folder))
      DeleteTable(folder, table);
    for (const TWKTable &table : Tables())
      if (table.Ort == TWKTable::Ordner)
        CreateDB(folder, table.Name);
      else if (table.Ort == TWKTable::JeEtappe)
        for (int etappe = 1; etappe <= etappenAnz; ++etappe)
          CreateDB(folder, table.Name + QString::number(etappe));

    TTable wkCfg(folder, "WKCfg");
    wkCfg.Open();
    wkCfg.Append();
    // Defaults first, then the settings, which replace the defaults of the same fields.
    InitRec(wkCfg);
    for (const auto &[field, value] : settings)
      wkCfg.Set(field, value);
    wkCfg.Post();
    wkCfg.Close();
    batch.Commit();
  });
}

// An error is shown and not passed on, and the fields set before it keep their defaults. Posting
// the record is left to the caller.
void TUrWKDaten::InitRec(TTable &table, const QString &tableName) const
{
  try {
    for (const auto &[field, value] : FindTable(NameOf(tableName.isEmpty() ? table.TableName() : tableName)).Defaults)
      table.Set(field, value);
  } catch (const EDatabaseError &) {
    DatenbankFehlerDlg(nullptr, "Datenbank inkonsistent", table.TableName());
  }
}

void TUrWKDaten::RebuildTable(const QString &tableName) const
{
  const TWKTable &table = FindTable(tableName);
  // LocaleOf takes the text order from WKCfg, so the rebuilt table agrees with the rest of the
  // folder.
  if (TableExists(aktWKVerz, tableName))
    ::RebuildTable(aktWKVerz, {tableName, table.Fields, table.Indexes}, LocaleOf(aktWKVerz),
                   [&](TTable &record) { InitRec(record, tableName); });
}

int TUrWKDaten::GetLocaleId() const
{
  int id = 0;
  RunDBStep([&] { id = ReadTableLocale(aktWKVerz, "WKCfg"); });
  return id;
}

QString TUrWKDaten::InitCSVLabel(const QString &layoutId, int delimiter, QChar delimiterChar) const
{
  return App + layoutId + GetCSVDelimiter(delimiter, delimiterChar);
}

QString TUrWKDaten::InitCSVLine()
{
  return GetCSVDelimiter();
}

bool TUrWKDaten::FillKatTypen(TTable &katTyp, const QString &prefix, int count)
{
  try {
    for (int nr = 1; nr <= count; ++nr) {
      const QString name = MLTranslate(prefix + QString::number(nr));
      if (name == QString::number(nr)) // the language has no more of them
        break;
      katTyp.Append();
      katTyp.Set("IdNr", nr);
      katTyp.Set("Name", name);
      katTyp.Post();
    }
    return true;
  } catch (const EDatabaseError &) {
    // Drops the record begun; those posted before it stay in the table.
    katTyp.Cancel();
    DatenbankFehlerDlg(nullptr, "Datenbank inkonsistent", katTyp.TableName());
    return false;
  }
}

// --- folders that are not open

QString TWKKopf::Text() const
{
  return (Bez + "  " + VarToDateStr(NzDatum)).trimmed();
}

// A folder that is no data folder and one that fails while being read both give an empty head, so
// callers need to look at App alone.
TWKKopf TUrWKDaten::LiesKopf(const QString &folder, bool keepQuiet)
{
  if (!IsDataFolder(folder))
    return {};
  TTable wkCfg(folder, "WKCfg");
  try {
    wkCfg.Open();
    const QString wkApp = wkCfg.Str("WKApp");
    const bool etappen = wkApp != "AM" && wkApp != "KT"; // archives and the sibling product have none
    TWKKopf found{.App = wkApp, .Bez = wkCfg.Str("WKBez")};
    found.NzDatum = wkCfg.Date(etappen ? "WKNzDatum1" : "WKNzDatum");
    if (etappen)
      found.EtappenAnz = wkCfg.Int("WKIstEtappenAnz");
    if (wkApp != "AM")
      found.Nullzeit = TWKZeit(wkCfg.Int(etappen ? "WKNullzeit1" : "WKNullzeit"), SSMM, 0, true);
    return found;
  } catch (const EDatabaseError &error) {
    if (!keepQuiet)
      ShowDatabaseError(error, "WKCfg");
    return {};
  }
}

bool TUrWKDaten::CHeckWKApp(const QString &folder, const QString &app, bool keepQuiet)
{
  // An empty app would match a folder without an event, since App is empty there too.
  return LiesKopf(folder, keepQuiet).App == app;
}

bool TUrWKDaten::TestWKDBVersion(const QString &folder, const QString &version)
{
  try {
    TTable wkCfg(folder, "WKCfg");
    if (folder.isEmpty() || !IsDataFolder(folder))
      return false;
    wkCfg.Open();
    // Asks for the exact version, whereas CheckDBVersion also accepts one that merely begins with
    // the current version.
    return wkCfg.Str("WKDBVersion") == version;
  } catch (const EDatabaseError &) {
    return false;
  }
}

TTableDef TUrWKDaten::WKListDef()
{
  using enum TFieldType;
  return {"WKListe",
          {{"WKBez", Text, 60},
           {"WKNzDatum", Date},
           {"WKNullzeit", Text, 12},
           {"WKIstEtappenAnz", Int16},
           {"WKOrdner", Text, 255}},
          {}};
}

void TUrWKDaten::ReadWKList(const QString &dataFolder, const QString &app, TTable &list)
{
  EmptyMemTable(list);
  for (const QString &name : QDir(dataFolder).entryList(QDir::Dirs | QDir::NoDotAndDotDot, QDir::Name)) {
    // Quiet by default, so an unreadable subfolder is passed over without a message.
    const TWKKopf kopf = LiesKopf(JoinPath(dataFolder, name));
    if (kopf.App != app)
      continue;
    list.Append();
    list.Set("WKBez", kopf.Bez);
    list.Set("WKNzDatum", kopf.NzDatum);
    // Padded in front to 8 characters, so that times of different length line up: a text of five
    // gets three blanks.
    list.Set("WKNullzeit", kopf.Nullzeit.RptText().rightJustified(8));
    list.Set("WKIstEtappenAnz", kopf.EtappenAnz);
    // The name alone; the path needs dataFolder in front.
    list.Set("WKOrdner", name);
    list.Post();
  }
  list.First();
}
