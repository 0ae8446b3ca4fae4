#include "results/lists/RptErgBaseForm.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/text/FieldText.h"
#include "foundation/text/LocaleFormats.h"
#include "scoring/ScoreAuswertung.h"

namespace {
constexpr int VorlaeufigLabelId = 5500900, ErgebnisLabelId = 5500901, TeamLabelId = 5500951;
constexpr int MaxSplitColumns = 40;

bool IsLayoutShipped(int reportId, bool alleEtappen)
{
  TVNReportWriter writer;
  writer.IsSpecialFormat = alleEtappen;
  writer.SetReportId(reportId);
  return writer.IsLayoutAvailable();
}
} // namespace

TRptErgBaseForm::TRptErgBaseForm(QWidget *owner, TWertungsArt wertung, TErgUmfang umfang)
    : TTeilnReportForm(owner),
      Wertung(wertung(umfang))
{
  IsSpecialFormat = umfang == AlleEtappen;
  Regeln = Wertung->Eigenheiten().Regeln;
  Automatik.Takt.SetRollTick(Wertung->Eigenheiten().RollTakt);
}

// --- the window

void TRptErgBaseForm::InitReport()
{
  TTeilnReportForm::InitReport();
  HelpContext = 5500;
  gb_Settings->SetCaption("Ergebnis");
  ReportWriter.WirdAusgefuellt = false;
  EtappenSpalten = {{fidEtappeZeit, "E_Stage"}, {fidEtappePlatz, ""}};
}

// The first three of each class were for the newspaper; the next event's result is for all again.
void TRptErgBaseForm::ReadSettings()
{
  TTeilnReportForm::ReadSettings();
  if (IsAushang && !AreSelectionsOfThisEvent())
    Wieviele.NimmAlle();
}

void TRptErgBaseForm::UseErgListen(const TListen &listen)
{
  UseListen(listen);
  const int teamId = Liste().ReportId + TeamIdOffset + Wertung->Eigenheiten().LayoutOffset;
  IsTeamReport = Ist(elMitTeams) && WKDaten->IsTeamWK() && IsLayoutShipped(teamId, IsSpecialFormat);
  if (Ist(elSplits))
    HideLabels();
  if (IsTeamReport && Ist(elSplits)) // its members stand in the first
    rpt_ztExport = rpt_ztLabel = ztList + int(azZweite);
  if (Ist(elPresse))
    UsePresseExport();
  else if (!Ist(elFunkzeiten))
    UseCSVExport();
}

TBaseReportForm::TReportIds TRptErgBaseForm::ReportIds() const
{
  const int offset = Wertung->Eigenheiten().LayoutOffset;
  if (IsTeamReport)
    return {Liste().ReportId + TeamIdOffset + offset, TeamLabelId + offset};
  return {Liste().ReportId + offset, (Ist(elVorlaeufig) ? VorlaeufigLabelId : ErgebnisLabelId) + offset};
}

void TRptErgBaseForm::BuildSettings(TBuild &panel)
{
  if (Wertung->Eigenheiten().MitLaufzeiten && !Ist(elSieger) && HatKatOhneWertung()) {
    panel.Panel("gb_Beginner", "Kategorien ohne Wertung").Add(VN(fld_BeginnerShowTime), "Laufzeiten anzeigen");
    Optionen.Add(fld_BeginnerShowTime, "Beginner", "ShowTime", false);
  }
  if (HatMtPunkte())
    MtPunkte.Build(panel, Optionen);
  if (!IsTeamReport || Ist(elSplits))
    return;
  panel.Panel("gb_Teams", "Mannschaften").Add(VN(fld_MitNamen), "Laeufer mit ausgeben");
  Optionen.Add(fld_MitNamen, "Teams", "ShowTeamMates", true);
}

bool TRptErgBaseForm::HatMtPunkte() const
{
  return IsSpecialFormat && WKDaten->IsMTWK() && !Ist(elVorlaeufig) && !IsGruppiertNach(*Wertung->Eigenheiten().Bahnen);
}

void TRptErgBaseForm::AddWieviele(TBuild &panel, const MLText &proGruppe)
{
  Wieviele.Build(panel, Optionen, "Display", "Wieviele Teilnehmer?", proGruppe);
}

void TRptErgBaseForm::AddZweiZeilen(TBuild &panel, int reportId, int zweiZeilenId)
{
  if (!Ist(elVorlaeufig))
    return;
  auto *box = panel.Panel("gb_VorlErgGross", "Vorlaeufiges Ergebnis")
                  .Add<TVNCheckbox>("fld_VorlergGross", "2 Zeilen (extra gross)");
  UseUmschalter(box, elZweiZeilen, reportId, zweiZeilenId);
}

void TRptErgBaseForm::AddPostenPlaetze(TBuild &panel, int reportId, int mitPlaetzenId)
{
  if (!Ist(elSplits) || Ist(elFunkzeiten) || IsTeamReport || !Wertung->Eigenheiten().MitPostenPlaetzen)
    return;
  auto *box = panel.Panel("gb_SplitExt", "Zwischenzeiten").Add<TVNCheckbox>("fld_SplitExt", "Erweitertes Format");
  UseUmschalter(box, elPostenPlaetze, reportId, mitPlaetzenId);
  Optionen.Add(box, "Split", "Extended", Ist(elPostenPlaetze));
}

void TRptErgBaseForm::UseUmschalter(TVNCheckbox *box, TErgArt art, int ohneId, int mitId)
{
  box->setChecked(Ist(art));
  Connect(box, &TVNCheckbox::Changed, this, [=, this] {
    SwitchListe(box->isChecked() ? mitId : ohneId);
    Automatik.Restart(); // the other list has a printer and file names of its own
  });
}

void TRptErgBaseForm::miRefreshClick()
{
  if (IsAutoReport)
    Automatik.RunAutoReport();
  else
    TTeilnReportForm::miRefreshClick();
}

// --- a build

void TRptErgBaseForm::SetListTitel()
{
  TTeilnReportForm::SetListTitel();
  if (IsSpecialFormat && !Liste().Titel.isEmpty())
    ReportWriter.ListTitel = MLTranslate(Ist(elVorlaeufig) ? "Vorlaeufiges Gesamt-Ergebnis" : "Gesamt-Ergebnis");
  else if (!fld_MT->isHidden() && !Liste().Titel.isEmpty())
    ReportWriter.ListTitel += " - " + WKDaten->EtappeName[FormEtappe];
  ReportWriter.HTMLColorZeile[azTeiln] = Ist(elSplits) || MitNamen();
}

void TRptErgBaseForm::UpdateColumnHeaders()
{
  TTeilnReportForm::UpdateColumnHeaders();
  if (MtPunkte.IsAngewendet() && ReportWriter.IsDefaultHeader(azTeiln, fidGesamtzeit))
    ReportWriter.UpdateRptColumnHeader(azTeiln, MLTranslate("Gesamt"), fidGesamtzeit);
  ReportWriter.RptLabelListe[azTeiln].HeaderAusgeben = !Ist(elZweiZeilen);
  if (fld_MitNamen)
    ReportWriter.RptLabelListe[azMitglied].HeaderAusgeben = MitNamen();
  if (!Ist(elSplits))
    return;
  const int aznr = Wertung->SplitsAZNr();
  for (const int feldId : {fidStempel, fidZwischenPlatz, fidZwischenRueckstand})
    for (int index = 1; index <= MaxSplitColumns; ++index)
      if (ReportWriter.IsDefaultHeader(aznr, feldId, index))
        ReportWriter.UpdateRptColumnHeader(aznr, {}, feldId, index);
}

void TRptErgBaseForm::OpenDatabase()
{
  TTeilnReportForm::OpenDatabase();
  Wertung->Open(ErgAuftrag());
}

TErgAuftrag TRptErgBaseForm::ErgAuftrag() const
{
  return {.Etappe = FormEtappe,
          .ZeitFormat = ZeitFormat(),
          .Vorlaeufig = Ist(elVorlaeufig),
          .NachBahnen = IsGruppiertNach(*Wertung->Eigenheiten().Bahnen),
          .MitMtPunkten = MtPunkte.IsAngewendet(),
          .MitSplits = Ist(elSplits),
          .MitPostenPlaetzen = Ist(elPostenPlaetze),
          .NachFunk = Ist(elFunkzeiten),
          .MitLaufzeiten = fld_BeginnerShowTime && fld_BeginnerShowTime->isChecked()};
}

void TRptErgBaseForm::CloseDatabase()
{
  Wertung->Close();
  TTeilnReportForm::CloseDatabase();
}

void TRptErgBaseForm::DoBeforeLoad()
{
  ZeitStr = LongTimeText();
  MtPunkte.ShowCfg(FormEtappe);
  ReportMem.clear();
  FWertungen.clear();
  FKatInfos.clear();
  FKatRangfolgen.clear();
  FKatPlaetze.clear();
  FKatTeiln.clear();
  KatAnzListe.clear();
  for (TeilnDB.First(); !TeilnDB.Eof(); TeilnDB.Next())
    if (TRptErgBaseForm::NimmtTeil() && !TeilnDB.IsNull("KatNr")) {
      FKatTeiln[TeilnDB.Int("KatNr")] += TeilnDB.Int("IdNr");
      KatAnzListe[TeilnDB.Int("KatNr")] += IsSpecialFormat || TeilnDB.Bool(Feld::MldKen[FormEtappe]);
    }
  RptAnzStempelSpalten = Ist(elSplits) ? ReportWriter.GetAnzReihenFelder(Wertung->SplitsAZNr(), fidStempel) : 0;
}

bool TRptErgBaseForm::NimmtTeil()
{
  return ZaehltInKat(TeilnDB, RefTeamDB);
}

bool TRptErgBaseForm::NimmtAnBahnTeil()
{
  const bool hasStart = ZeitFeld(TeilnDB, Feld::Start[FormEtappe]) != KeineZeit;
  return (IsSpecialFormat || hasStart || TeilnDB.Bool(Feld::MldKen[FormEtappe])) && ZaehltInKat(TeilnDB, RefTeamDB);
}

// --- results

const TTeilnWertung &TRptErgBaseForm::WertungOf(int idNr)
{
  auto wertung = FWertungen.find(idNr);
  if (wertung == FWertungen.end())
    wertung = FWertungen.insert(idNr, TeilnDB.Locate("IdNr", idNr) ? Wertung->Werten(TeilnDB)
                                                                   : TTeilnWertung{{{idNr, KeineZeit}, false}});
  return *wertung;
}

QList<TErgebnis> TRptErgBaseForm::ErgebnisseOf(const QList<int> &teiln)
{
  QList<TErgebnis> ergebnisse;
  for (const int idNr : teiln)
    ergebnisse += WertungOf(idNr).Ergebnis;
  if (IsSpecialFormat && IsGruppiertNach(*Wertung->Eigenheiten().Bahnen))
    VergleicheEtappen(ergebnisse);
  return ergebnisse;
}

void TRptErgBaseForm::VergleicheEtappen(QList<TErgebnis> &ergebnisse)
{
  const auto etappenOf = [this](const TErgebnis &ergebnis) {
    return ergebnis.ncKen == ncOK && ergebnis.Zeit < ZeitMarken ? KatOf(ergebnis.IdNr).Etappen : 0;
  };
  int meiste = 0;
  for (const TErgebnis &ergebnis : std::as_const(ergebnisse))
    meiste = std::max(meiste, etappenOf(ergebnis));
  for (TErgebnis &ergebnis : ergebnisse)
    if (const int etappen = etappenOf(ergebnis); etappen > 0 && etappen < meiste)
      ergebnis.ncKen = ncAusserKonkurrenz;
}

TKatInfo TRptErgBaseForm::KatInfo(const QVariant &katNr)
{
  if (katNr.isNull())
    return {};
  if (const auto known = FKatInfos.constFind(katNr.toInt()); known != FKatInfos.constEnd())
    return *known;
  if (!KatDB.Locate("KatNr", katNr))
    return {};
  TKatInfo kat = Wertung->Kat(KatDB);
  kat.Anzahl = KatAnzListe.value(katNr.toInt());
  kat.Felder += {fidAnzahl, QString::number(kat.Anzahl)};
  return FKatInfos[katNr.toInt()] = kat;
}

TKatInfo TRptErgBaseForm::KatOf(int idNr)
{
  return KatInfo(TeilnDB.Locate("IdNr", idNr) ? TeilnDB.Value("KatNr") : QVariant());
}

TKatInfo TRptErgBaseForm::KatDerBahn(const QList<int> &teiln)
{
  for (auto idNr = teiln.crbegin(); idNr != teiln.crend(); ++idNr)
    if (const TKatInfo kat = KatOf(*idNr); kat.EtOK)
      return kat;
  return teiln.isEmpty() ? TKatInfo() : KatOf(teiln.last());
}

TRangfolge TRptErgBaseForm::KatRangfolge(int katNr)
{
  if (const auto known = FKatRangfolgen.constFind(katNr); known != FKatRangfolgen.constEnd())
    return *known;
  const TKatInfo kat = KatInfo(katNr);
  TRangfolge rang = Rangieren(ErgebnisseOf(KatTeiln(katNr)), {.MitNichtAngetretenen = true});
  for (TRangZeile &zeile : rang.Zeilen) {
    if (!kat.HatPlaetze())
      zeile.Platz = KeinPlatz;
    FKatPlaetze[zeile.IdNr] = zeile.Platz;
  }
  return FKatRangfolgen[katNr] = rang;
}

int TRptErgBaseForm::KatPlatz(int idNr)
{
  if (!FKatPlaetze.contains(idNr) && TeilnDB.Locate("IdNr", idNr))
    KatRangfolge(TeilnDB.Int("KatNr"));
  return FKatPlaetze.value(idNr, KeinPlatz);
}

QList<int> TRptErgBaseForm::MitErgebnis(const QList<int> &teiln)
{
  QList<int> result = teiln;
  result.removeIf([this](int idNr) { return !WertungOf(idNr).Ergebnis.HatErgebnis(); });
  return result;
}

// --- headers

QString TRptErgBaseForm::AnzahlText(const TRangfolge &rang, const TKatInfo &kat, const QVariant &bahnNr) const
{
  if (Ist(elVorlaeufig))
    return QString("  (%1/%2)").arg(rang.MitErgebnis).arg(rang.Gemeldet);
  return TTeilnReportForm::AnzahlText(rang.MitErgebnis) + Wertung->Vermerk(kat, bahnNr);
}

QString TRptErgBaseForm::AnzahlText(const TRangfolge &rang, const TKatInfo &kat)
{
  const bool istEigene = kat.BahnIndividuell && !rang.Zeilen.isEmpty();
  return AnzahlText(rang, kat, istEigene ? WertungOf(rang.Zeilen.last().IdNr).BahnNr : kat.BahnNr);
}

QString TRptErgBaseForm::StandText() const
{
  return MLTranslate("RptErg_Stand") + ": " + ZeitStr;
}

TZeile TRptErgBaseForm::KatZeile(int aznr, int katNr, const QString &anzahlText)
{
  const TKatInfo kat = KatInfo(katNr);
  TZeile zeile = Zeile(aznr);
  if (KatDB.Locate("KatNr", katNr))
    zeile.Add(KatFelder(KatDB, anzahlText));
  return zeile.Add(Wertung->BahnKopf(kat.BahnNr, kat));
}

TZeile TRptErgBaseForm::BahnKopf(int bahnNr, const TRangfolge &rang, const TKatInfo &kat)
{
  return Kopf().Add(Wertung->BahnKopf(bahnNr, kat, AnzahlText(rang, kat, bahnNr)));
}

void TRptErgBaseForm::CheckKatPageBreak(int bahnNr, bool mitKatText)
{
  int lines = MitNamen() ? 6 : 5;
  if (RptAnzStempelSpalten > 0)
    lines = SplitRows(TZRWKDaten::ReadBahnPosten(bahnNr, BahnenDB).size() - 1) + 3;
  ReportWriter.WriteCondFF(lines + mitKatText);
}

// --- lines

void TRptErgBaseForm::LoadPlatzListe(const TRangfolge &rang, bool mitPlaetzen)
{
  const TSplitBlock kopf = std::exchange(FSplitKopf, {});
  for (const TSplitTeil teil : SplitZeilen(kopf))
    SplitZeile(azTeiln, teil).Write();
  WriteLeer();
  bool istGewertetDavor = false;
  for (const TRangZeile &zeile : rang.Zeilen) {
    if (std::exchange(istGewertetDavor, zeile.IstGewertet) && !zeile.IstGewertet)
      WriteLeer();
    LoadTeiln(zeile.IdNr, mitPlaetzen ? TPlatz(zeile.Platz, zeile.Rueckstand) : TPlatz());
  }
  WriteLeer(3);
}

void TRptErgBaseForm::LoadSieger(const QList<int> &teiln, const QList<int> &nurBeimErsten, const TFelder &felder)
{
  TFelder leer;
  for (const int feldId : nurBeimErsten)
    leer += TFeldWert{feldId, {}};
  bool isErster = true;
  for (const TRangZeile &zeile : Rangieren(ErgebnisseOf(teiln), {.Wieviele = 1, .MitUnplatzierten = false}).Zeilen)
    if (zeile.Platz > 0 && WertungOf(zeile.IdNr).KannSiegen)
      LoadTeiln(zeile.IdNr, {zeile.Platz, zeile.Rueckstand}, std::exchange(isErster, false) ? felder : leer);
}

void TRptErgBaseForm::LoadTeiln(int idNr, TPlatz platz, const TFelder &eigene)
{
  WertungOf(idNr); // may move the table
  if (!TeilnDB.Locate("IdNr", idNr))
    return;
  if (!KatInfo(TeilnDB.Value("KatNr")).DoResult) // also in the list of its course
    platz = {};
  ReportMem[idNr] = platz;
  if (Ist(elSplits))
    return LoadTeilnMitSplits(idNr, platz);
  if (Ist(elZweiZeilen) || MtPunkte.IsAngewendet())
    ReportWriter.WriteCondFF(2);
  else if (MitNamen())
    ReportWriter.WriteCondFF(1 + CountMitglieder());

  TeilnZeile(azTeiln, idNr, platz).Add(eigene).Write(idNr);
  if (const TFelder punkte = Wertung->PunkteFelder(WertungOf(idNr)); !punkte.isEmpty())
    Zeile(azTeiln).Add(punkte).Write(IdNrSample);
  if (Ist(elZweiZeilen)) {
    TeilnZeile(azZweite, idNr, platz).Write(IdNrSample);
  } else if (MitNamen()) {
    ForMitglieder([this] {
      TZeile zeile = Zeile(azMitglied).Add(MitgliedFelder(RefTeilnDB, FormEtappe, NameLayout()));
      if (Wertung->Eigenheiten().NurNachname)
        zeile.Set(fidNachname, RefTeilnDB.Str("Name"));
      zeile.Write(RefTeilnDB.Int("IdNr"));
    });
    WriteLeer();
  }
}

TZeile TRptErgBaseForm::TeilnZeile(int aznr, int idNr, const TPlatz &platz)
{
  const TTeilnWertung &wertung = WertungOf(idNr);
  const TKatInfo kat = KatInfo(TeilnDB.Value("KatNr"));
  TZeile zeile = Zeile(aznr);
  zeile.Add(TeilnFelder(Quelle(true), FormEtappe)).Add(kat.Felder).Add(Wertung->ErgebnisFelder(wertung, kat, platz));
  if (kat.DoResult)
    zeile.Set(fidPlatz, PlatzText(idNr, platz.Platz));
  if (IsTeamReport)
    return zeile;
  zeile.Add(PersonFelder(TeilnDB, FormEtappe)).Set(fidRang, TeilnDB.Str("Rang"));
  zeile.Set(fidRangPunkte, VarToFloatStr(TeilnDB.Value("RangPunkte"), 3));
  if (NenntMannschaft())
    MannschaftZuerst(zeile);
  if (IsSpecialFormat && zeile.Text(fidChipNr).isEmpty()) // none at the last stage
    zeile.Set(fidChipNr, VarToIntStrZero(TZRWKDaten::GetFirstChipNr(TeilnDB), false));
  return zeile.Set(fidWohnort, Wohnort());
}

bool TRptErgBaseForm::NenntMannschaft() const
{
  const bool stehtDarunter = Ist(elSplits) && !Ist(elFunkzeiten) && Wertung->SplitsAZNr() == azTeiln;
  return WKDaten->IsTeamWK() && !stehtDarunter;
}

QString TRptErgBaseForm::PlatzText(int idNr, int platz)
{
  if (platz != KeinPlatz)
    return QString::number(platz);
  return !IsSpecialFormat && WertungOf(idNr).Zeiten.AKKen ? MLTranslate("AK_notclass") : QString();
}

QString TRptErgBaseForm::Wohnort()
{
  const bool hasAdresse = !TeilnDB.IsNull("AdressIdNr") && AdressDB.Locate("IdNr", TeilnDB.Value("AdressIdNr"));
  return hasAdresse ? AdressDB.Str("Ort") : QString();
}
