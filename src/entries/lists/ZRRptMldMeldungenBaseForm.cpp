#include "entries/lists/ZRRptMldMeldungenBaseForm.h"

#include "entries/Rechnung.h"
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

void TZRRptMldMeldungenBaseForm::InitReport()
{
  TZRRptMldBaseForm::InitReport();
  EtappenSpalten = {{fidStartzeit, "Start"}, {fidGemeldet, "MTMld"}, {fidStartblock, "Block"}};
}

void TZRRptMldMeldungenBaseForm::UseGruppen(const TGruppierung &gruppierung, const TSubIndex &ownOrder)
{
  UseGruppierung(gruppierung);
  SetSubIndexes(
      {{"Eingabereihenfolge", ""}, {"Startnr", "StartNr"}, {"Name", "Name"}, ownOrder, {"Chipnr", "ChipNr#"}});
}

void TZRRptMldMeldungenBaseForm::BuildSettings(TBuild &panel)
{
  panel.Add(VN(fld_Rented), "Nur gemietete Chips", "Nur die Teilnehmer mit gemieteten Chips anzeigen");
  if (!HatTeams())
    return;
  TBuild teams = panel.Panel("gb_Teams", "Mannschaften");
  teams.Add(VN(fld_MitNamen), "Laeufer mit ausgeben");
  Optionen.Add(fld_MitNamen, {}, "ShowTeamMates", true);
  Connect(fld_Rented, &TVNCheckbox::Changed, this,
          [this, group = teams.Container()] { group->setEnabled(!NurGemietet()); });
}

bool TZRRptMldMeldungenBaseForm::HatTeams() const
{
  return Ist(mlMitTeams) && WKDaten->IsTeamWK();
}

bool TZRRptMldMeldungenBaseForm::IsTeamReport() const
{
  return ReportWriter.ReportId == Liste().ReportId + TeamIdOffset;
}

// Chips are rented by runners, not by teams.
TBaseReportForm::TReportIds TZRRptMldMeldungenBaseForm::ReportIds() const
{
  if (fld_MitNamen && !NurGemietet())
    return {Liste().ReportId + TeamIdOffset, TeamLabelId};
  return TZRRptMldBaseForm::ReportIds();
}

// --- a build

QString TZRRptMldMeldungenBaseForm::Titel() const
{
  return NurGemietet() ? FormCaption + " - " + MLTranslate("Gemietete Chips") : FormCaption;
}

void TZRRptMldMeldungenBaseForm::UpdateColumnHeaders()
{
  TZRRptMldBaseForm::UpdateColumnHeaders();
  if (IsTeamReport())
    ReportWriter.HTMLColorZeile[azTeiln] = ReportWriter.RptLabelListe[azMitglied].HeaderAusgeben = MitNamen();
}

bool TZRRptMldMeldungenBaseForm::IsEinzelOrLeader()
{
  return IsTeamLeaderOrEinzel(TeilnDB, RefTeamDB);
}

bool TZRRptMldMeldungenBaseForm::NimmtTeil()
{
  if (!TZRRptMldBaseForm::NimmtTeil())
    return false;
  return NurGemietet() ? TeilnDB.Bool("MietChip") : !Ist(mlMitTeams) || IsEinzelOrLeader();
}

void TZRRptMldMeldungenBaseForm::DoBeforeLoad()
{
  FAnzMeldungen = 0;
  FKatTeiln = Gruppieren(NachKategorien, [this] {
    return !TeilnDB.IsNull("KatNr") && TZRRptMldBaseForm::NimmtTeil() && IsEinzelOrLeader();
  });
  if (IsTeamReport())
    RecalcReport(); // the captions of the members come and go
}

void TZRRptMldMeldungenBaseForm::LoadRecord(int key)
{
  const QList<int> teiln = TeilnDerGruppe();
  const int anz = teiln.size();
  if (anz == 0 || GruppenFelder().isEmpty())
    return;
  if (IsTeamReport())
    ReportWriter.WriteCondFF(MitNamen() && anz <= 2 ? anz * 4 + 2 : 6);
  else
    ReportWriter.WriteCondFF(anz <= 5 ? anz + 2 : 5);
  LoadGruppe(key, teiln);
  WriteLeer(2);
}

void TZRRptMldMeldungenBaseForm::DoAfterLoad()
{
  if (!NurGemietet())
    return;
  WriteLeer();
  ReportWriter.WriteLog(MLTranslate("Anzahl Chips") + ": " + QString::number(FAnzMeldungen));
  WriteLeer();
}

void TZRRptMldMeldungenBaseForm::LoadGruppe(int key, const QList<int> &teiln)
{
  Kopf().Add(GruppenFelder(AnzahlText(teiln.size()))).Write(key);
  WriteLeer();
  int lfdNr = 0;
  for (const int idNr : teiln)
    if (TeilnDB.Locate("IdNr", idNr))
      LoadMeldung(++lfdNr);
}

void TZRRptMldMeldungenBaseForm::LoadMeldung(int lfdNr)
{
  ++FAnzMeldungen;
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

// --- lines

QList<int> TZRRptMldMeldungenBaseForm::Etappen(bool alle) const
{
  return alle ? QList{1, 2, 3, 4, 5, 6}.first(WKDaten->IstEtappenAnz) : QList{FormEtappe};
}

// What stands before the name of somebody who is out of competition.
QString TZRRptMldMeldungenBaseForm::AKText(bool alleEtappen, const QString &blanks) const
{
  const auto isAK = [this](int etappe) { return TeilnDB.Bool(Feld::AKKen[etappe]); };
  return std::ranges::any_of(Etappen(alleEtappen), isAK) ? MLTranslate("AK_notclass") + blanks : QString();
}

QString TZRRptMldMeldungenBaseForm::GetMietChipText() const
{
  if (IsSpecialFormat && TeilnDB.Bool("MietChip"))
    return QString("X(%1)").arg(GetMietChipEtappenAnz(TeilnDB));
  return VarToBoolX(TeilnDB.Value("MietChip"));
}

TFelder TZRRptMldMeldungenBaseForm::GeldFelder() const
{
  return {{fidStartgeld, VarToCurrStrEx(TeilnDB.Value("IstStartgeld"), true, true)},
          {fidBezahlt, VarToBoolX(TeilnDB.Value("Bezahlt"))}};
}

// What a runner has in his line, and a team has not.
TFelder TZRRptMldMeldungenBaseForm::LaeuferFelder() const
{
  return {
      {fidRangIOF, TeilnDB.Str("RangIOF")},
      {fidRangPunkteIOF, VarToFloatStr(TeilnDB.Value("RangPunkteIOF"), 3)},
      {fidChipNr2, ChipNr2(TeilnDB, FormEtappe)},
      {fidGemietet, GetMietChipText()},
  };
}

TFelder TZRRptMldMeldungenBaseForm::EtappenFelder(bool alleEtappen)
{
  TFelder felder;
  for (const int etappe : Etappen(alleEtappen)) {
    const int index = alleEtappen ? etappe : 0;
    const TWKZeit start(TZRWKDaten::CalcTeamStartzeit(TeilnDB, RefTeilnDB, etappe), ZeitFormat(),
                        WKDaten->GetAktNullzeit(etappe), fld_ZeitAbs->WKZeitAbs());
    felder += {fidStartzeit, start.RptText(), index};
    felder += {fidStartblock, TeilnDB.Str(Feld::StBlock[etappe]), index};
    felder += {fidGemeldet, VarToBoolX(TeilnDB.Value(Feld::MldKen[etappe])), index};
  }
  return felder;
}

TZeile TZRRptMldMeldungenBaseForm::TeilnZeile(int lfdNr)
{
  const bool isTeam = IsTeamReport(), alleEtappen = IsSpecialFormat && !isTeam;
  TZeile zeile = Zeile(azTeiln);
  zeile.Add(TeilnFelder(Quelle(isTeam), FormEtappe)).Add(GeldFelder()).Add(EtappenFelder(alleEtappen));
  zeile.Set(fidNr, VarToIntStrZero(lfdNr, false)).Set(fidAnzahl, FKatTeiln[TeilnDB.Value("KatNr")].size());
  if (!isTeam)
    zeile.Add(PersonFelder(TeilnDB, FormEtappe)).Add(RangFelder(TeilnDB, KatDB)).Add(LaeuferFelder());
  if (alleEtappen && zeile.Text(fidChipNr).isEmpty())
    zeile.Set(fidChipNr, VarToIntStrZero(TZRWKDaten::GetFirstChipNr(TeilnDB), false));
  if (const QString ak = AKText(alleEtappen, isTeam ? "  " : " "); !ak.isEmpty())
    for (const int feldId : isTeam ? QList{fidVerein, fidMannschaft} : QList{fidName, fidNachname})
      zeile.Set(feldId, ak + zeile.Text(feldId));
  return zeile;
}

void TZRRptMldMeldungenBaseForm::LoadMitglied(const TTable &teiln)
{
  TZeile zeile = Zeile(azMitglied).Add(MitgliedFelder(teiln, FormEtappe, NameLayout()));
  zeile.Set(fidChipNr2, ChipNr2(teiln, FormEtappe)).Set(fidGemietet, VarToBoolX(teiln.Value("MietChip")));
  zeile.Write(teiln.Int("IdNr"));
}

// --- labels

void TZRRptMldMeldungenBaseForm::DefineLabelFields()
{
  OfferLabelFelder({fidGemietet, fidStartgeld, fidBezahlt, fidStartblock});
  DefineTeilnLabelFields(LabelLayout, IsSpecialFormat);
  DefineAdressLabelFields(LabelLayout);
  WKDaten->DefineBahnLabelFields(LabelLayout);
  DefineClubLabelFields(LabelLayout);
}

void TZRRptMldMeldungenBaseForm::ReplaceLabelFelder(const TFelder &felder)
{
  for (const TFeldWert &feld : felder)
    LabelPrintout->DeleteFields(feld.FeldId);
  WriteLabelFelder(felder);
}

void TZRRptMldMeldungenBaseForm::LoadLabelPrint(int idNr)
{
  if (!LoadLabelTeiln(*LabelPrintout, idNr, FormEtappe, Quelle(), {fld_ZeitAbs->WKZeitAbs(), IsSpecialFormat, true}))
    return;
  WriteLabelFelder(GeldFelder() + TFelder{{fidGemietet, GetMietChipText()}});
  for (const int etappe : Etappen(IsSpecialFormat)) {
    const int index = IsSpecialFormat ? etappe : 0;
    WriteLabelFelder({{fidEtappe, WKDaten->IsMTWK() ? WKDaten->EtappeName[etappe] : QString(), index},
                      {fidStartblock, TeilnDB.Str(Feld::StBlock[etappe]), index}});
    LoadLabelBahn(etappe);
  }
  const QVariant clubNr = TeilnDB.Value("ClubNr");
  LoadLabelClub(*LabelPrintout, clubNr, ClubDB);

  const QString ak = AKText(IsSpecialFormat, " ");
  if (IsTeamReport()) {
    ReplaceLabelFelder({{fidVerein, ak + GetClubStr(clubNr, ClubDB, true)},
                        {fidMannschaft, ak + GetTeilnTeamName(TeilnDB, RefTeamDB)}});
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

void TZRRptMldMeldungenBaseForm::LoadLabelBahn(int etappe)
{
  const int bahnNr = NachEigenenBahnen.GruppeOf(Quelle(), etappe).toInt();
  if (bahnNr <= 0)
    return;
  TWKCursor bahnen(Tabelle::Bahnen[etappe]);
  ::LoadLabelBahn(*LabelPrintout, bahnNr, bahnen, IsSpecialFormat ? etappe : 0);
}

// --- export

QString TZRRptMldMeldungenBaseForm::GetExportText()
{
  const bool ofMembers =
      ReportWriter.ExportTyp == TExportTyp::CSV && ReportWriter.CountzTypRecords(ztList + azMitglied);
  const QScopedValueRollback<int> lines(rpt_ztExport, ofMembers ? ztList + azMitglied : rpt_ztExport);
  return TZRRptMldBaseForm::GetExportText();
}

QString TZRRptMldMeldungenBaseForm::LoadExportCSVLabel()
{
  if (IsSpecialFormat)
    return WKDaten->InitCSVLabel("0002_V12") + LoadExportCSVLabelTeilnGesamt();
  return WKDaten->InitCSVLabel("0001_V12") + LoadExportCSVLabelTeilnTag();
}

QString TZRRptMldMeldungenBaseForm::LoadExportCSVLine(int idNr)
{
  const TTeilnQuelle quelle = Quelle(rpt_ztExport == ztList + azTeiln);
  return TUrWKDaten::InitCSVLine() + (IsSpecialFormat ? LoadExportCSVTeilnGesamt(idNr, MaxEtappen, quelle)
                                                      : LoadExportCSVTeilnTag(idNr, FormEtappe, quelle));
}

QString TZRRptMldMeldungenBaseForm::LoadExportXMLLine(int idNr)
{
  return IsSpecialFormat ? LoadExportXMLV3TeilnGesamt(idNr, FormEtappe, Quelle())
                         : LoadExportXMLV3TeilnTag(idNr, FormEtappe, Quelle(), BahnenDB);
}
