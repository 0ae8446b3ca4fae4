/*
 * Writes entries as report lines, labels, CSV and XML, by runner or by team with the members
 * below. A build puts the entries into groups; each group gets a header and numbered lines, for
 * which TeilnDB is moved from entry to entry. The functions for lines read that current record, so
 * it must be located before they are called. The report id tells whether the lines are those of
 * teams, and the checkbox whether members are printed.
 */
#include "entries/lists/LaeuferReportForm.h"

#include "entries/WKCursor.h"
#include "entries/lists/RangFelder.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/export/OLExport.h"
#include "foundation/report/VNLabelPrintBase.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"

#include <QScopedValueRollback>

namespace {
constexpr int azTeiln = 1, azMitglied = 3;

QString ChipNr2(const TTable &teiln, int etappe)
{
  return VarToIntStrZero(teiln.Value(Feld::ChipNrBck[etappe]), false);
}
} // namespace

// --- the window

void TLaeuferReportForm::BuildSettings(TBuild &panel)
{
  // The checkbox exists only where teams can be listed. WithTeams goes by its existence, not by
  // its tick, so it must not be created for other lists.
  if (!HatTeams())
    return;
  panel.Panel("gb_Teams", "Mannschaften").Add(VN(fld_MitNamen), "Laeufer mit ausgeben");
  Optionen.Add(fld_MitNamen, {}, "ShowTeamMates", true);
}

TAuswahl TLaeuferReportForm::EinzelAuswahl()
{
  TAuswahl auswahl = TeilnAuswahl();
  auswahl.Columns += TGridColumns{
      {"Rang", "Rang", 50},
      {"RangPunkte", "Ranglistenpunkte", 110},
      {"RangIOF", "IOF Rang", 70},
      {"RangPunkteIOF", "IOF Ranglistenpunkte", 130},
      {"MldKatNr", "Melde-Kategorie", 110},
  };
  auswahl.Texte["MldKatNr"] = [](const TGridRecord &teiln, TAuswahlDaten &daten) {
    return GetKatKurzStr(teiln.Value("MldKatNr"), daten.Table("Kat"));
  };
  return auswahl;
}

bool TLaeuferReportForm::HatTeams() const
{
  return Ist(mlMitTeams) && WKDaten->IsTeamWK();
}

bool TLaeuferReportForm::IsTeamReport() const
{
  // Asks the writer which layout it holds, while WithTeams says what the window would choose for
  // the next build.
  return ReportWriter.ReportId == Liste().ReportId + TeamIdOffset;
}

TBaseReportForm::TReportIds TLaeuferReportForm::ReportIds() const
{
  if (WithTeams())
    return {Liste().ReportId + TeamIdOffset, Liste().LabelId + TeamLabelIdOffset};
  return TZRRptMldBaseForm::ReportIds();
}

void TLaeuferReportForm::WriteCaption()
{
  if (IsTeamReport() && !TeamCaption.isEmpty())
    setWindowTitle(MLTranslate(TeamCaption));
  else
    TZRRptMldBaseForm::WriteCaption();
}

// --- a build

void TLaeuferReportForm::UpdateColumnHeaders()
{
  TZRRptMldBaseForm::UpdateColumnHeaders();
  // Both follow the tick: without members their heading is dropped, and the team lines need no
  // colour to stand out from them.
  if (IsTeamReport())
    ReportWriter.HTMLColorZeile[azTeiln] = ReportWriter.RptLabelListe[azMitglied].HeaderAusgeben = MitNamen();
}

bool TLaeuferReportForm::NimmtTeil()
{
  // Where a team has one line, its leader stands for it; the other members are reached through
  // him.
  return TZRRptMldBaseForm::NimmtTeil() && (!JeTeamEinmal() || IsTeamLeaderOrEinzel(TeilnDB, RefTeamDB));
}

void TLaeuferReportForm::DoBeforeLoad()
{
  AnzMeldungen = 0;
  // These groups give the number of entries of a class that TeilnZeile prints. They are by class
  // whatever the list itself is grouped by, and a team counts once. The qualified call leaves out
  // what a derived list adds to NimmtTeil.
  FKatTeiln = Gruppieren(NachKategorien, [this] {
    return !TeilnDB.IsNull("KatNr") && TZRRptMldBaseForm::NimmtTeil() && IsTeamLeaderOrEinzel(TeilnDB, RefTeamDB);
  });
  if (IsTeamReport())
    RecalcReport(); // the captions of the members come and go
}

void TLaeuferReportForm::CheckPlatz(int anz, int extraLines)
{
  // Two teams with names ask for 2 * 4 + 2 = 10 lines, three of them for 6. Without teams, four
  // runners ask for 6 lines and eight for 5, so a small group stays together and a large one may
  // run on.
  if (IsTeamReport())
    ReportWriter.WriteCondFF(extraLines + (MitNamen() && anz <= 2 ? anz * 4 + 2 : 6));
  else
    ReportWriter.WriteCondFF(extraLines + (anz <= 5 ? anz + 2 : 5));
}

void TLaeuferReportForm::LoadRecord(int key)
{
  const QList<int> teiln = TeilnDerGruppe();
  if (teiln.isEmpty() || GruppenFelder().isEmpty())
    return;
  CheckPlatz(teiln.size());
  LoadGruppe(key, teiln);
  WriteLeer(2);
}

void TLaeuferReportForm::LoadGruppe(int key, const QList<int> &teiln)
{
  Kopf().Add(GruppenFelder(AnzahlText(teiln.size()))).Write(key);
  LoadMeldungen(teiln);
}

void TLaeuferReportForm::LoadMeldungen(const QList<int> &teiln)
{
  WriteLeer();
  // Counts only the entries that are found, so the printed numbers have no gaps.
  int lfdNr = 0;
  for (const int idNr : teiln)
    if (TeilnDB.Locate("IdNr", idNr))
      LoadMeldung(++lfdNr);
}

void TLaeuferReportForm::LoadMeldung(int lfdNr)
{
  ++AnzMeldungen;
  // A team of three asks for 4 lines, its own and one for each member, so that it is not torn
  // apart by a page break. A runner without a team has one line below his own and asks for 2.
  if (MitNamen())
    ReportWriter.WriteCondFF(1 + qMax(1, CountMitglieder()));
  TeilnZeile(lfdNr).Write(TeilnDB.Int("IdNr"));
  if (!MitNamen())
    return;
  if (TeilnDB.IsNull("TeamIdNr"))
    LoadMitglied(TeilnDB); // else the export of the members would leave him out
  ForMitglieder([this] { LoadMitglied(RefTeilnDB); });
  WriteLeer();
}

void TLaeuferReportForm::LoadEinzeln(int idNr)
{
  // NimmtTeil reads the record of TeilnDB, so the entry has to be located first.
  if (TeilnDB.Locate("IdNr", idNr) && NimmtTeil())
    LoadMeldung(0);
}

// --- lines

QList<int> TLaeuferReportForm::Etappen(bool alle) const
{
  // The list of six is cut to the stages of the event; an event with more would need a longer one.
  return alle ? QList{1, 2, 3, 4, 5, 6}.first(WKDaten->IstEtappenAnz) : QList{FormEtappe};
}

// What stands before the name of somebody who is out of competition.
QString TLaeuferReportForm::AKText(bool alleEtappen, const QString &blanks) const
{
  const auto isAK = [this](int etappe) { return TeilnDB.Bool(Feld::AKKen[etappe]); };
  return std::ranges::any_of(Etappen(alleEtappen), isAK) ? MLTranslate("AK_notclass") + blanks : QString();
}

TWKZeit TLaeuferReportForm::Startzeit(int etappe)
{
  const int start = TZRWKDaten::CalcTeamStartzeit(TeilnDB, RefTeilnDB, etappe);
  return TWKZeit(start, ZeitFormat(), WKDaten->GetAktNullzeit(etappe), fld_ZeitAbs->WKZeitAbs());
}

TFelder TLaeuferReportForm::EtappenFelder(int etappe)
{
  return {{fidStartzeit, Startzeit(etappe).RptText()}};
}

TZeile TLaeuferReportForm::TeilnZeile(int lfdNr)
{
  // Only lines of runners spread over all stages. A team line stays with the stage of the window,
  // even in the format for all stages.
  const bool isTeam = IsTeamReport(), alleEtappen = IsSpecialFormat && !isTeam;
  TZeile zeile = Zeile(azTeiln).Add(TeilnFelder(Quelle(JeTeamEinmal()), FormEtappe));
  // In an event of three stages each of these fields is set under the indexes 1 to 3; a single
  // stage uses index 0.
  for (const int etappe : Etappen(alleEtappen))
    for (const TFeldWert &feld : EtappenFelder(etappe))
      zeile.Set(feld.FeldId, feld.Text, alleEtappen ? etappe : 0);
  if (lfdNr > 0)
    zeile.Set(fidNr, QString::number(lfdNr));
  zeile.Set(fidAnzahl, FKatTeiln[TeilnDB.Value("KatNr")].size());
  if (!isTeam)
    zeile.Add(PersonFelder(TeilnDB, FormEtappe))
        .Add(RangFelder(TeilnDB, KatDB))
        .Set(fidRangIOF, TeilnDB.Str("RangIOF"))
        .Set(fidRangPunkteIOF, VarToFloatStr(TeilnDB.Value("RangPunkteIOF"), 3))
        .Set(fidChipNr2, ChipNr2(TeilnDB, FormEtappe))
        .Set(fidGemietet, VarToBoolX(TeilnDB.Value("MietChip")));
  // The fields above carry the chip of one stage. In a list for all stages a runner without a chip
  // there gets the one that GetFirstChipNr finds.
  if (alleEtappen && zeile.Text(fidChipNr).isEmpty())
    zeile.Set(fidChipNr, VarToIntStrZero(TZRWKDaten::GetFirstChipNr(TeilnDB), false));
  // Has to come after the other fields, as the mark is put in front of the text that the line
  // already has. A team carries it at club and team name, a runner at his name.
  if (const QString ak = AKText(alleEtappen, isTeam ? "  " : " "); !ak.isEmpty())
    for (const int feldId : isTeam ? QList{fidVerein, fidMannschaft} : QList{fidName, fidNachname})
      zeile.Set(feldId, ak + zeile.Text(feldId));
  return zeile;
}

// The table is a parameter because a runner without a team is read from TeilnDB, the members of a
// team from RefTeilnDB.
void TLaeuferReportForm::LoadMitglied(const TTable &teiln)
{
  TZeile zeile = Zeile(azMitglied).Add(MitgliedFelder(teiln, FormEtappe, NameLayout()));
  zeile.Set(fidChipNr2, ChipNr2(teiln, FormEtappe)).Set(fidGemietet, VarToBoolX(teiln.Value("MietChip")));
  zeile.Write(teiln.Int("IdNr"));
}

// --- labels

void TLaeuferReportForm::DefineLabelFields()
{
  DefineTeilnLabelFields(LabelLayout, IsSpecialFormat);
  DefineAdressLabelFields(LabelLayout);
  WKDaten->DefineBahnLabelFields(LabelLayout);
  DefineClubLabelFields(LabelLayout);
}

void TLaeuferReportForm::ReplaceLabelFelder(const TFelder &felder)
{
  // All are deleted before the first is written. Deletion knows no index, so in a single loop a
  // field given twice with different indexes would lose its first text.
  for (const TFeldWert &feld : felder)
    LabelPrintout->DeleteFields(feld.FeldId);
  WriteLabelFelder(felder);
}

void TLaeuferReportForm::LoadLabelPrint(int idNr)
{
  if (!LoadLabelTeiln(*LabelPrintout, idNr, FormEtappe, Quelle(), {fld_ZeitAbs->WKZeitAbs(), IsSpecialFormat, true}))
    return;
  for (const int etappe : Etappen(IsSpecialFormat)) {
    const int index = IsSpecialFormat ? etappe : 0;
    WriteLabelFelder({{fidEtappe, WKDaten->IsMTWK() ? WKDaten->EtappeName[etappe] : QString(), index}});
    // The course table differs from stage to stage. This cursor serves the fields of the derived
    // list and the course below, and is gone at the end of the turn.
    TWKCursor bahnen(Tabelle::Bahnen[etappe]);
    // The index is set here; one given by the derived list is not used.
    for (const TFeldWert &feld : EtappenLabelFelder(etappe, bahnen))
      WriteLabelFelder({{feld.FeldId, feld.Text, index}});
    // An empty group becomes 0 in toInt, and without a course number no course is written.
    if (const int bahnNr = NachEigenenBahnen.GruppeOf(Quelle(), etappe).toInt(); bahnNr > 0)
      LoadLabelBahn(*LabelPrintout, bahnNr, bahnen, index);
  }
  const QVariant clubNr = TeilnDB.Value("ClubNr");
  LoadLabelClub(*LabelPrintout, clubNr, ClubDB);

  // The marked texts replace those written so far, so the club has to be loaded before. Labels of
  // teams end inside the next block and get no address.
  const QString ak = AKText(IsSpecialFormat, " ");
  if (IsTeamReport()) {
    ReplaceLabelFelder({{fidVerein, ak + GetClubStr(clubNr, ClubDB, true)},
                        {fidMannschaft, ak + GetTeilnTeamName(TeilnDB, RefTeamDB)}});
    // Deleting each field without an index clears it for all members; writing it under index 1
    // brings back the first only.
    if (TeilnDB.IsNull("TeamIdNr")) // he takes the place of the first member, not those of all
      for (const TFeldWert &feld :
           PersonFelder(TeilnDB, FormEtappe) + TFelder{{fidName, GetLayoutName(TeilnDB, NameLayout())}})
        ReplaceLabelFelder({{feld.FeldId, feld.Text, 1}});
    return;
  }
  ReplaceLabelFelder(
      {{fidName, ak + GetTeamNamesStr(TeilnDB, RefTeilnDB, NameLayout())}, {fidNachname, ak + TeilnDB.Str("Name")}});
  LoadLabelAdress(*LabelPrintout, TeilnDB.Value("AdressIdNr"), AdressDB, NameLayout());
}

// --- export

QString TLaeuferReportForm::GetExportText()
{
  // If the build wrote lines of members, the CSV has a line for each of them, else for each entry.
  // Other formats keep the line type that is set.
  const bool ofMembers =
      ReportWriter.ExportTyp == TExportTyp::CSV && ReportWriter.CountzTypRecords(ztList + azMitglied);
  // The line type is changed only for this export and goes back on return, also after an
  // exception.
  const QScopedValueRollback<int> lines(rpt_ztExport, ofMembers ? ztList + azMitglied : rpt_ztExport);
  return TZRRptMldBaseForm::GetExportText();
}

QString TLaeuferReportForm::LoadExportCSVLabel()
{
  if (IsSpecialFormat)
    return WKDaten->InitCSVLabel("0002_V12") + LoadExportCSVLabelTeilnGesamt();
  return WKDaten->InitCSVLabel("0001_V12") + LoadExportCSVLabelTeilnTag();
}

QString TLaeuferReportForm::LoadExportCSVLine(int idNr)
{
  // A line exported from an entry may stand for a team and so bears its name; one from a member
  // bears that of the runner.
  return TeilnCSV(idNr, rpt_ztExport == ztList + azTeiln);
}

QString TLaeuferReportForm::TeilnCSV(int idNr, bool nameIsTeam)
{
  const TTeilnQuelle quelle = Quelle(nameIsTeam);
  return TUrWKDaten::InitCSVLine() + (IsSpecialFormat ? LoadExportCSVTeilnGesamt(idNr, MaxEtappen, quelle)
                                                      : LoadExportCSVTeilnTag(idNr, FormEtappe, quelle));
}

QString TLaeuferReportForm::LoadExportXMLTeiln(int idNr, int bisEtappe)
{
  // The last stage matters only to the formats for all stages. For a single one FormEtappe is
  // used, and version 3 also takes the courses.
  if (ReportWriter.ExportTyp == TExportTyp::XML3)
    return IsSpecialFormat ? LoadExportXMLV3TeilnGesamt(idNr, bisEtappe, Quelle())
                           : LoadExportXMLV3TeilnTag(idNr, FormEtappe, Quelle(), BahnenDB);
  return IsSpecialFormat ? LoadExportXMLTeilnGesamt(idNr, bisEtappe, Quelle())
                         : LoadExportXMLTeilnTag(idNr, FormEtappe, Quelle());
}
