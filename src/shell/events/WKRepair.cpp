#include "shell/events/WKRepair.h"

#include "eventdb/event/UrWKDaten.h"
#include "platform/files/FileError.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"
#include "platform/tables/Repair.h"

namespace {
// A table that the program does not know, such as that of a newer version, keeps its layout.
void Rebuild(const QString &folder, const QString &name, const QList<TWKTable> &known, int localeId)
{
  const auto layout = std::find_if(known.begin(), known.end(), [&](const TWKTable &table) {
    return table.Name.compare(TableNameOhneEtappe(name), Qt::CaseInsensitive) == 0;
  });
  if (layout == known.end())
    return RebuildTable(folder, ReadTableDef(folder, name), localeId);
  const TTableDef def{name, layout->Fields, layout->Indexes};
  if (!TableExists(folder, name))
    return CreateTable(folder, def, localeId);
  RebuildTable(folder, def, localeId, [&](TTable &record) {
    for (const auto &[field, value] : layout->Defaults)
      record.Set(field, value);
  });
}

// Those that the folder must have, in their order, then all others that it has.
QStringList TablesToRebuild(const QString &folder, const QList<TWKTable> &known)
{
  TTable wkCfg(folder, "WKCfg");
  wkCfg.Open();
  const int etappen = wkCfg.HasField("WKIstEtappenAnz") ? std::clamp(wkCfg.Int("WKIstEtappenAnz"), 1, MaxEtappen) : 1;
  QStringList names;
  for (const TWKTable &table : known)
    if (table.Ort == TWKTable::Ordner)
      names += table.Name;
    else if (table.Ort == TWKTable::JeEtappe)
      for (int etappe = 1; etappe <= etappen; ++etappe)
        names += table.Name + QString::number(etappe);
  for (const QString &name : TableNames(folder))
    if (!names.contains(name, Qt::CaseInsensitive))
      names += name;
  return names;
}

// What the user has lost, in his language. What was wrong with which page of the file would tell him nothing.
QStringList DescribeRepair(const QStringList &found)
{
  if (found.isEmpty())
    return {MLTranslate("Die Datei ist unbeschaedigt.")};
  const QList<MLText> losses{"Nicht alle Tabellen sind lesbar", "die Tabelle ist nicht lesbar",
                             "nicht alle Datensaetze sind lesbar"};
  QStringList lines{MLTranslate("Die Datei war beschaedigt. Alles, was lesbar war, wurde gerettet.")};
  for (const QString &line : found)
    for (const MLText &loss : losses)
      if (line.endsWith(loss))
        lines += "*** " + line.chopped(loss.size()) + MLTranslate(loss);
  return lines;
}
} // namespace

// Nothing opens a folder without the one record of its settings. Answers whether it had to begin anew.
static bool RenewWKCfg(const QString &folder, TDatenArt art)
{
  const auto layouts = art.NewDaten();
  if (!TableExists(folder, "WKCfg"))
    layouts->CreateDB(folder, "WKCfg");
  TTable wkCfg(folder, "WKCfg");
  wkCfg.Open();
  if (wkCfg.RecordCount() > 0)
    return false;
  int etappen = 1;
  while (etappen < MaxEtappen && TableExists(folder, "Chip" + QString::number(etappen + 1)))
    ++etappen;
  wkCfg.Append();
  layouts->InitRec(wkCfg);
  wkCfg.Set("WKApp", art.WKapp());
  wkCfg.Set("WKDBVersion", layouts->aktDBVersion);
  if (!art.IsArchiv())
    wkCfg.Set("WKIstEtappenAnz", etappen);
  wkCfg.Post();
  return true;
}

bool IsDamagedFolder(const QString &folder)
{
  if (!IsDataFolder(folder))
    return false;
  try {
    TTable(folder, "WKCfg").Open();
  } catch (const ETableError &error) {
    return error.Code == ETableError::Corrupt && HasTablesToSave(JoinPath(folder, "WKCfg.Dat"));
  } catch (const EDatabaseError &) {
  }
  return false;
}

QStringList SaveDamagedFolder(const QString &folder, TDatenArt art)
{
  if (!IsDataFolder(folder))
    throw EFileError(JoinPath(folder, DataFileName), ENOENT);
  QStringList lines = DescribeRepair(RepairDataFolder(folder));
  if (RenewWKCfg(folder, art))
    lines +=
        "*** " + MLTranslate("Die Einstellungen waren nicht lesbar. Bitte geben Sie Name, Datum und Nullzeit neu ein!");
  return lines;
}

void RepairWKFolder(const QString &folder, TDatenArt art, int localeId, const TRepairProtocol &protocol)
{
  protocol.Heading("Aktualisiere die Struktur");
  for (const QString &line : SaveDamagedFolder(folder, art))
    protocol.Line(line);

  protocol.Heading("Aktualisiere die Daten");
  const QList<TWKTable> known = art.NewDaten()->Tables();
  const QStringList names = TablesToRebuild(folder, known);
  TBatch batch(folder);
  for (int i = 0; i < names.size(); ++i) {
    protocol.Table(names[i], i + 1, names.size());
    if (!TableExists(folder, names[i]))
      protocol.Line("*** " + names[i] + ": " + MLTranslate("Die Tabelle fehlte und wurde leer angelegt"));
    Rebuild(folder, names[i], known, localeId);
  }
  batch.Commit();
}
