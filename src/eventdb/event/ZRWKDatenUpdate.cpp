// What changed in the data of events from version to version. Older programs marked their events with the names of two
// products, whose versions went different ways.

#include "eventdb/event/ZRWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "eventdb/tables/PostenHelpers.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"
#include "platform/windows/Abort.h"

#include <QDir>

namespace {
constexpr int OldFinishCode = 999;

void EditStages(const TZRWKDaten &wk, const TEtappeName &tableName, const std::function<void(TTable &)> &change)
{
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
    if (const QString name = tableName[etappe]; TableExists(wk.aktWKVerz, name))
      EditRecords(wk.aktWKVerz, name, change);
}

// Long courses and read-outs go on in further records.
void NumberFirstRecords(TZRWKDaten &wk)
{
  for (const TEtappeName &table : {Tabelle::Bahnen, Tabelle::Chip})
    EditStages(wk, table, [](TTable &record) {
      if (record.IsNull("TbNr"))
        record.Set("TbNr", 1);
    });
}

void ReadBirthDates(TZRWKDaten &wk)
{
  EditRecords(wk.aktWKVerz, "Teiln", [](TTable &teiln) {
    if (const QDate birth = DotStrToDate(teiln.Str("Text2")); birth.isValid())
      teiln.Set("GebDatum", birth);
  });
}

void ResetTeamPunches(TZRWKDaten &wk)
{
  wk.HiddenCodeMode = false;
  wk.MAxTeamStempelDiff = KeineZeit;
}

void ResetKind(TZRWKDaten &wk)
{
  wk.WKArt = 0;
}

// Entries named their team by the number of its leader.
void MakeTeams(TZRWKDaten &wk)
{
  struct TGroup {
    int Leader = 0;
    QVariant KatNr;
    QString Name; // empty as long as the leader was not met
    QVariant IdNr;
  };
  std::map<int, TGroup> groups;
  TTable teiln = wk.CreateWKTable("Teiln");
  teiln.SetIndexName("TeamIdNr");
  for (teiln.Open(); !teiln.Eof(); teiln.Next()) {
    if (teiln.IsNull("TeamIdNr"))
      continue;
    const int idNr = teiln.Int("IdNr"), leader = teiln.Int("TeamIdNr");
    TGroup &group = groups[leader];
    if (group.Leader == 0 || idNr == leader)
      group.KatNr = teiln.Value("KatNr");
    if (group.Name.isEmpty()) // without a leader it is the last one
      group.Leader = idNr;
    if (idNr == leader)
      group.Name = MLTranslate("Team") + ' ' + teiln.Str("Name");
  }

  wk.CreateDB(wk.aktWKVerz, "Team");
  TTable team = wk.CreateWKTable("Team");
  team.Open();
  int number = 0;
  for (auto &[leader, group] : groups) {
    const QString numberText = ' ' + QString::number(++number);
    if (group.Name.isEmpty())
      group.Name = MLTranslate("Team") + numberText;
    else if (team.Locate("Name", group.Name, loCaseInsensitive))
      group.Name += numberText;
    team.Append();
    wk.InitTeamRec(team);
    for (const auto &[field, value] :
         TDefaults{{"IdNr", number}, {"LeaderIdNr", group.Leader}, {"KatNr", group.KatNr}, {"Name", group.Name}})
      team.Set(field, value);
    team.Post();
    group.IdNr = number;
  }
  EditRecords(wk.aktWKVerz, "Teiln", [&](TTable &entry) {
    if (!entry.IsNull("TeamIdNr"))
      entry.Set("TeamIdNr", groups[entry.Int("TeamIdNr")].IdNr);
  });
}

// Start and finish are told by a field of their own, not by a control of a special number.
void MarkFinishPunches(TZRWKDaten &wk)
{
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe) {
    TTable spKat = wk.CreateWKTable(Tabelle::SpKat[etappe]);
    if (!TableExists(wk.aktWKVerz, spKat.TableName()))
      continue;
    for (spKat.Open(); !spKat.Eof(); spKat.Next())
      if (spKat.Int("PNr") == OldFinishCode)
        spKat.Delete();
  }
  EditStages(wk, Tabelle::SpPunch, [](TTable &punch) {
    punch.Set("opTyp", punch.Int("CodeNr") == OldFinishCode ? opFinish : opControl);
    punch.Set("TransOK", true);
  });
}

// Layouts of lists and labels say to which program they belong.
void MarkLayouts(TZRWKDaten &)
{
  const QDir folder(AppCfg->GetAppSettingsSubVerz("Report"));
  for (const QString &name : folder.entryList({"*.vnrpt", "*.vnlbl"}, QDir::Files)) {
    TIniFile layout(folder.filePath(name));
    if (layout.ReadInteger("General", "AppId", -1) != AppCfg->AppId)
      layout.WriteInteger("General", "AppId", AppCfg->AppId);
  }
}

void ExpandYears(TZRWKDaten &wk)
{
  EditRecords(wk.aktWKVerz, "Teiln", [](TTable &teiln) {
    if (!teiln.IsNull("Jgg"))
      teiln.Set("Jgg", ExpandYear(teiln.Int("Jgg")));
  });
}

// There were three kinds: the finish was not punched (1), at a radio control (2), or at a finish station.
void SetFinishControls(TZRWKDaten &wk)
{
  for (TChipOptions &options : wk.EtappeChipOptions) {
    options.StartpostenTyp = 0;
    options.PunchZielzeit = options.PunchZielzeit && options.ZielpostenTyp != 1;
    options.ZielpostenTyp = options.PunchZielzeit && options.ZielpostenTyp == 2;
  }
}

void MakeKatTypen(TZRWKDaten &wk)
{
  wk.UpdateKatTypen(
      [&wk](TTable &katTyp) { return wk.IsScoreWK() ? wk.InitKatTypDB(katTyp) : wk.TZRWKDaten::InitKatTypDB(katTyp); });
}

void ResetTimeFormat(TZRWKDaten &wk)
{
  for (TChipOptions &options : wk.EtappeChipOptions) {
    options.WKCalcZeitFormat = SSMMSS;
    options.ChipOptionsOK = false;
  }
}

enum TProduct { Both, Family, Score };
struct TVersionStep {
  const char *From, *To;
  TProduct Whose;
  QList<void (*)(TZRWKDaten &)> Changes; // none: only tables got another layout
};
const TVersionStep VersionSteps[] = {
    {"V110BC", "V110BD", Score, {NumberFirstRecords}},
    {"V110BD", "V120AA", Score, {ResetTeamPunches, ReadBirthDates}},
    {"V110BQ", "V120AA", Family, {NumberFirstRecords, ResetTeamPunches}},
    {"V120AA", "V120AB", Score, {ResetKind}},
    {"V120AA", "V120AB", Family},
    {"V120AB", "V120AC", Family, {ResetKind}},
    {"V120AB", "V120AD", Score, {MakeTeams}},
    {"V120AC", "V120AD", Family, {MakeTeams}},
    {"V120AD", "V120AE", Both, {MakeKatTypen}},
    {"V120AE", "V120AF", Score, {MarkLayouts}},
    {"V120AE", "V120AF", Family, {MarkFinishPunches}},
    {"V120AF", "V120AG", Both, {ExpandYears}},
    {"V120AG", "V120AH", Score, {MarkFinishPunches, SetFinishControls}},
    {"V120AG", "V120AH", Family, {SetFinishControls}},
    {"V120AH", "V120AI", Both, {ResetTimeFormat}},
    {"V120AI", "V120AK", Both},
    {"V120AK", "V120AL", Both},
    {"V120AL", "V120AM", Both},
    {"V120AM", "V120AN", Both},
    {"V120AN", "V120AO", Both},
    {"V120AO", "V120AP", Both},
    {"V120AP", "V120AQ", Both},
    {"V120AQ", "V120AR", Both},
    {"V120AR", "V120AS", Both},
};
} // namespace

// The mark of the folder decides, since the family's main window opens its events as those of the product.
QList<TUrWKDaten::TUpdateStep> TZRWKDaten::UpdateSteps()
{
  QList<TUpdateStep> steps;
  for (const TVersionStep &step : VersionSteps)
    if (step.Whose == Both || (step.Whose == Score) == IsScoreWK())
      steps += {step.From, step.To, [this, &step] {
                  for (const auto change : step.Changes)
                    change(*this);
                }};
  return steps;
}

void TZRWKDaten::RefuseDBVersion() const
{
  if (!DBVersion.startsWith("V110"))
    TOLWKDaten::RefuseDBVersion();
  MeldungDlg(nullptr, "Veraltete Version der Wettkampfdaten",
             IsScoreWK() ? MLText("Oeffnen Sie diesen Wettkampf mit der letzten Version von Tolvaro V.11.0, um ihn auf "
                                  "die richtige Datenbank-Version zu aktualisieren!")
                         : MLText("Oeffnen Sie diesen Wettkampf mit der letzten Version von RU2010 V.11.0, um ihn auf "
                                  "die richtige Datenbank-Version zu aktualisieren!"));
  Abort();
}

void TZRWKDaten::AfterDBUpdate(const QString &oldVersion)
{
  if (oldVersion < "V120AI")
    MeldungDlg(nullptr, "Neue Einstellung fuer das Chip-System",
               "Ueberpruefen Sie bitte die Genauigkeit der Zeitmessung!");
}
