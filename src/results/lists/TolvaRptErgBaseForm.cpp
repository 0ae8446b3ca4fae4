/*
 * Shared ground of the result lists: it picks the layout, has Wertung evaluate the participants,
 * ranks them and writes their lines. A derived form calls UseErgListen in its InitReport, and
 * ReportIds and BuildSettings rely on what that sets. For each build DoBeforeLoad empties the
 * caches and collects the participants of each class. LoadRecord of the derived form then ranks a
 * group and passes it to LoadPlatzListe or LoadSieger, which both end in LoadTeiln. ReportMem
 * keeps the place shown for each participant, for exports and labels.
 */
#include "results/lists/TolvaRptErgBaseForm.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/text/FieldText.h"
#include "foundation/text/LocaleFormats.h"
#include "scoring/ScoreAuswertung.h"

namespace {
constexpr int VorlaeufigLabelId = 5500900, ErgebnisLabelId = 5500901, TeamLabelId = 5500951;
constexpr int MaxSplitColumns = 40;

// Asks through a writer of its own, so that the ReportWriter of the form keeps its layout.
bool IsLayoutShipped(int reportId)
{
  TVNReportWriter writer;
  writer.SetReportId(reportId);
  return writer.IsLayoutAvailable();
}
} // namespace

TTolvaRptErgBaseForm::TTolvaRptErgBaseForm(QWidget *owner, TWertungsArt wertung)
    : TTeilnReportForm(owner),
      Wertung(wertung())
{
}

// --- the window

void TTolvaRptErgBaseForm::InitReport()
{
  TTeilnReportForm::InitReport();
  HelpContext = 5500;
  gb_Settings->SetCaption("Ergebnis");
}

void TTolvaRptErgBaseForm::UseErgListen(const TListen &listen)
{
  UseListen(listen);
  // UseListen has to come before this, as Ist and Liste refer to the list in use. If the team
  // layout is not there, a team event gets the ordinary one.
  IsTeamReport = Ist(elMitTeams) && WKDaten->IsTeamWK() && IsLayoutShipped(Liste().ReportId + TeamIdOffset);
  if (Ist(elSplits))
    HideLabels();
  if (Ist(elPresse))
    UsePresseExport();
  else
    UseCSVExport();
}

TBaseReportForm::TReportIds TTolvaRptErgBaseForm::ReportIds() const
{
  if (IsTeamReport)
    return {Liste().ReportId + TeamIdOffset, TeamLabelId};
  return {Liste().ReportId, Ist(elVorlaeufig) ? VorlaeufigLabelId : ErgebnisLabelId};
}

void TTolvaRptErgBaseForm::BuildSettings(TBuild &panel)
{
  // fld_MitNamen stays null in this case, so code that uses it has to test the pointer.
  if (!IsTeamReport)
    return;
  panel.Panel("gb_Teams", "Mannschaften").Add(VN(fld_MitNamen), "Laeufer mit ausgeben");
  Optionen.Add(fld_MitNamen, "Teams", "ShowTeamMates", true);
}

void TTolvaRptErgBaseForm::AddWieviele(TBuild &panel, const MLText &proGruppe)
{
  Wieviele.Build(panel, Optionen, "Display", "Wieviele Teilnehmer?", proGruppe);
}

void TTolvaRptErgBaseForm::AddZweiZeilen(TBuild &panel, int reportId, int zweiZeilenId)
{
  if (!Ist(elVorlaeufig))
    return;
  auto *box = panel.Panel("gb_VorlErgGross", "Vorlaeufiges Ergebnis")
                  .Add<TVNCheckbox>("fld_VorlergGross", "2 Zeilen (extra gross)");
  // Set before the signal is connected, so that showing the present state does not switch the
  // list.
  box->setChecked(Ist(elZweiZeilen));
  Connect(box, &TVNCheckbox::Changed, this, [=, this] {
    SwitchListe(box->isChecked() ? zweiZeilenId : reportId);
    Automatik.Restart(); // the other list has a printer and file names of its own
  });
}

void TTolvaRptErgBaseForm::miRefreshClick()
{
  if (IsAutoReport)
    Automatik.RunAutoReport();
  else
    TTeilnReportForm::miRefreshClick();
}

// --- a build

void TTolvaRptErgBaseForm::SetListTitel()
{
  TTeilnReportForm::SetListTitel();
  ReportWriter.HTMLColorZeile[azTeiln] = Ist(elSplits) || MitNamen();
}

void TTolvaRptErgBaseForm::UpdateColumnHeaders()
{
  ReportWriter.RptLabelListe[azTeiln].HeaderAusgeben = !Ist(elZweiZeilen);
  if (fld_MitNamen)
    ReportWriter.RptLabelListe[azMitglied].HeaderAusgeben = MitNamen();
  if (!Ist(elSplits))
    return;
  const int aznr = Wertung->Splits().AZNr;
  // Only default headers are blanked. One that has been given a text of its own stays.
  for (int index = 1; index <= MaxSplitColumns; ++index)
    if (ReportWriter.IsDefaultHeader(aznr, fidStempel, index))
      ReportWriter.UpdateRptColumnHeader(aznr, {}, fidStempel, index);
}

void TTolvaRptErgBaseForm::OpenDatabase()
{
  TTeilnReportForm::OpenDatabase();
  // Wertung is opened after the databases and closed before them.
  Wertung->Open(FormEtappe, ZeitFormat());
}

void TTolvaRptErgBaseForm::CloseDatabase()
{
  Wertung->Close();
  TTeilnReportForm::CloseDatabase();
}

void TTolvaRptErgBaseForm::DoBeforeLoad()
{
  ZeitStr = LongTimeText();
  ReportMem.clear();
  // The caches hold for one build. If one were kept, places and times from before a change in the
  // data would show up again.
  FWertungen.clear();
  FKatInfos.clear();
  FKatRangfolgen.clear();
  FKatPlaetze.clear();
  FKatTeiln.clear();
  KatAnzListe.clear();
  // The call names this class on purpose to get round the overrides: the course lists have a wider
  // or narrower NimmtTeil, but members and counts of a class must be the same in each list.
  for (TeilnDB.First(); !TeilnDB.Eof(); TeilnDB.Next())
    if (TTolvaRptErgBaseForm::NimmtTeil() && !TeilnDB.IsNull("KatNr")) {
      FKatTeiln[TeilnDB.Int("KatNr")] += TeilnDB.Int("IdNr");
      // Adds 1 or 0. Of three participants with the flag set for two, FKatTeiln gets three ids and
      // the count is 2.
      KatAnzListe[TeilnDB.Int("KatNr")] += TeilnDB.Bool(Feld::MldKen[FormEtappe]);
    }
  // Zero means that no split rows are written and no space is kept for them.
  RptAnzStempelSpalten = Ist(elSplits) ? ReportWriter.GetAnzReihenFelder(Wertung->Splits().AZNr, fidStempel) : 0;
}

bool TTolvaRptErgBaseForm::NimmtTeil()
{
  return ZaehltInKat(TeilnDB, RefTeamDB);
}

bool TTolvaRptErgBaseForm::NimmtAnBahnTeil()
{
  // For a course either a start time or the flag of the stage is enough, but the participant has
  // to count in the class as well.
  const bool hasStart = ZeitFeld(TeilnDB, Feld::Start[FormEtappe]) != KeineZeit;
  return (hasStart || TeilnDB.Bool(Feld::MldKen[FormEtappe])) && ZaehltInKat(TeilnDB, RefTeamDB);
}

// --- results

const TTeilnWertung &TTolvaRptErgBaseForm::WertungOf(int idNr)
{
  // Each participant is evaluated once per build. A first request moves TeilnDB to the participant
  // and a later one does not, so callers have to locate the record they need afterwards. The
  // reference points into FWertungen and is void once DoBeforeLoad clears it. An unknown id gets a
  // result without a time, so there is no null case to handle.
  auto wertung = FWertungen.find(idNr);
  if (wertung == FWertungen.end())
    wertung = FWertungen.insert(idNr, TeilnDB.Locate("IdNr", idNr) ? Wertung->Werten(TeilnDB, Ist(elSplits))
                                                                   : TTeilnWertung{{{idNr, KeineZeit}, false}});
  return *wertung;
}

QList<TErgebnis> TTolvaRptErgBaseForm::ErgebnisseOf(const QList<int> &teiln)
{
  QList<TErgebnis> ergebnisse;
  for (const int idNr : teiln)
    ergebnisse += WertungOf(idNr).Ergebnis;
  return ergebnisse;
}

TKatInfo TTolvaRptErgBaseForm::KatInfo(const QVariant &katNr)
{
  // No class, or one that is not found, gives an empty info, and that is not cached.
  if (katNr.isNull())
    return {};
  if (const auto known = FKatInfos.constFind(katNr.toInt()); known != FKatInfos.constEnd())
    return *known;
  if (!KatDB.Locate("KatNr", katNr))
    return {};
  TKatInfo kat{KatDB.Bool("KatDoResult"), KatDB.Bool(Feld::EtOK[FormEtappe]),
               ZeitFeld(KatDB, Feld::ZeitLimit[FormEtappe]), KatAnzListe.value(katNr.toInt()),
               KatDB.Value(Feld::BahnNr[FormEtappe])};
  // Comes last, as KatFelder works from the values filled in above. The count is that of
  // DoBeforeLoad, so this must not be asked for earlier in a build.
  kat.Felder = Wertung->KatFelder(kat) + TFelder{{fidAnzahl, QString::number(kat.Anzahl)}};
  return FKatInfos[katNr.toInt()] = kat;
}

TKatInfo TTolvaRptErgBaseForm::KatOf(int idNr)
{
  return KatInfo(TeilnDB.Locate("IdNr", idNr) ? TeilnDB.Value("KatNr") : QVariant());
}

TRangfolge TTolvaRptErgBaseForm::KatRangfolge(int katNr)
{
  if (const auto known = FKatRangfolgen.constFind(katNr); known != FKatRangfolgen.constEnd())
    return *known;
  const TKatInfo kat = KatInfo(katNr);
  // Those who did not start are ranked along, so that they too get an entry in FKatPlaetze.
  TRangfolge rang = Rangieren(ErgebnisseOf(KatTeiln(katNr)), {.MitNichtAngetretenen = true});
  for (TRangZeile &zeile : rang.Zeilen) {
    // The place is cleared before it is stored, so both caches agree that such a class has none.
    if (!kat.HatPlaetze())
      zeile.Platz = KeinPlatz;
    FKatPlaetze[zeile.IdNr] = zeile.Platz;
  }
  return FKatRangfolgen[katNr] = rang;
}

int TTolvaRptErgBaseForm::KatPlatz(int idNr)
{
  // The first request for a member ranks the whole class, and the others are then answered from
  // FKatPlaetze. Whoever is not in the ranking has no place.
  if (!FKatPlaetze.contains(idNr) && TeilnDB.Locate("IdNr", idNr))
    KatRangfolge(TeilnDB.Int("KatNr"));
  return FKatPlaetze.value(idNr, KeinPlatz);
}

QList<int> TTolvaRptErgBaseForm::MitErgebnis(const QList<int> &teiln)
{
  QList<int> result = teiln;
  // Works on a copy and keeps the order, so a list sorted by name stays sorted.
  result.removeIf([this](int idNr) { return !WertungOf(idNr).Ergebnis.HatErgebnis(); });
  return result;
}

// --- headers

QString TTolvaRptErgBaseForm::AnzahlText(const TRangfolge &rang, bool etOK) const
{
  // With 7 results from 12 entries this gives "  (7/12)". The other lists show the number of
  // results alone, with a note if the stage does not count.
  if (Ist(elVorlaeufig))
    return QString("  (%1/%2)").arg(rang.MitErgebnis).arg(rang.Gemeldet);
  return TTeilnReportForm::AnzahlText(rang.MitErgebnis) + (etOK ? QString() : "  " + MLTranslate("Anulliert"));
}

QString TTolvaRptErgBaseForm::StandText() const
{
  // ZeitStr is set once at the start of a build, so its headers all show the same time.
  return MLTranslate("RptErg_Stand") + ": " + ZeitStr;
}

TZeile TTolvaRptErgBaseForm::KatZeile(int aznr, int katNr, const QString &anzahlText)
{
  const TKatInfo kat = KatInfo(katNr);
  TZeile zeile = Zeile(aznr);
  // KatInfo moves KatDB only if the class is not cached yet, so the record is looked up here in
  // any case.
  if (KatDB.Locate("KatNr", katNr))
    zeile.Add(KatFelder(KatDB, anzahlText));
  return zeile.Add(Wertung->BahnKopf(kat.BahnNr, kat));
}

TZeile TTolvaRptErgBaseForm::BahnKopf(int bahnNr, const TRangfolge &rang, const TKatInfo &kat)
{
  return Kopf().Add(Wertung->BahnKopf(bahnNr, kat, AnzahlText(rang, kat.EtOK)));
}

int TTolvaRptErgBaseForm::SplitRows(int punches) const
{
  const int rows = int(Wertung->Splits().Zeilen.size());
  // Callers pass the number of splits less one, which rounds up. With 10 columns, 24 splits give
  // 23 / 10 + 1 = 3 blocks, or 6 rows if the layout has two rows to a block. Without columns there
  // is nothing to divide by, and the result is 0.
  return RptAnzStempelSpalten > 0 ? (punches / RptAnzStempelSpalten + 1) * rows : 0;
}

void TTolvaRptErgBaseForm::CheckKatPageBreak(int bahnNr, bool mitKatText)
{
  int lines = MitNamen() ? 6 : 5;
  // Keeps the header together with the first result below it. With 6 split rows that makes 9
  // lines, and 10 if a class text follows the header.
  if (RptAnzStempelSpalten > 0)
    lines = SplitRows(TZRWKDaten::ReadBahnPosten(bahnNr, BahnenDB).size() - 1) + 3;
  ReportWriter.WriteCondFF(lines + mitKatText);
}

// --- lines

void TTolvaRptErgBaseForm::LoadPlatzListe(const TRangfolge &rang, bool mitPlaetzen)
{
  int platzDavor = KeinPlatz;
  for (const TRangZeile &zeile : rang.Zeilen) {
    // Sets off the unplaced from the placed by an empty line. For the places 1, 2, none, none it
    // comes once, before the third. The start value keeps it away from a list that has no places
    // at all. The ranking decides here, even if mitPlaetzen hides the places.
    if (std::exchange(platzDavor, zeile.Platz) != KeinPlatz && zeile.Platz == KeinPlatz)
      WriteLeer();
    LoadTeiln(zeile.IdNr, mitPlaetzen ? zeile.Platz : KeinPlatz);
  }
  WriteLeer(3);
}

void TTolvaRptErgBaseForm::LoadSieger(const QList<int> &teiln, const QList<int> &nurBeimErsten, const TFelder &felder)
{
  TFelder leer;
  for (const int feldId : nurBeimErsten)
    leer += TFeldWert{feldId, {}};
  bool isErster = true;
  // The first winner gets the given fields, and those tied get the same kind of fields empty, so
  // that the data of the group appear once.
  for (const TRangZeile &zeile : Rangieren(ErgebnisseOf(teiln), {.Wieviele = 1, .MitUnplatzierten = false}).Zeilen)
    LoadTeiln(zeile.IdNr, zeile.Platz, std::exchange(isErster, false) ? felder : leer);
}

void TTolvaRptErgBaseForm::LoadTeiln(int idNr, int platz, const TFelder &eigene)
{
  // Fetched before Locate, because WertungOf may move TeilnDB.
  const QList<TSplit> splits = WertungOf(idNr).Splits;
  if (!TeilnDB.Locate("IdNr", idNr))
    return;
  if (!KatInfo(TeilnDB.Value("KatNr")).DoResult) // also in the list of its course
    platz = KeinPlatz;
  // Stored after the correction above, so exports and labels show the same place as the line.
  ReportMem[idNr] = platz;
  // The space asked for covers the participant's line and all that belongs to it: a team with 3
  // members to be named needs 4 lines.
  if (Ist(elSplits))
    ReportWriter.WriteCondFF(1 + SplitRows(splits.size() - 1));
  else if (Ist(elZweiZeilen))
    ReportWriter.WriteCondFF(2);
  else if (MitNamen())
    ReportWriter.WriteCondFF(1 + CountMitglieder());

  // The caller's fields come last, so that the empty ones from LoadSieger replace what TeilnZeile
  // has filled in.
  TeilnZeile(azTeiln, idNr, platz).Add(eigene).Write(idNr);
  if (Ist(elSplits)) {
    LoadSplits(splits);
  } else if (Ist(elZweiZeilen)) {
    TeilnZeile(azZweite, idNr, platz).Write(IdNrSample);
  } else if (MitNamen()) {
    ForMitglieder([this] {
      Zeile(azMitglied).Add(MitgliedFelder(RefTeilnDB, FormEtappe, NameLayout())).Write(RefTeilnDB.Int("IdNr"));
    });
    WriteLeer();
  }
}

TZeile TTolvaRptErgBaseForm::TeilnZeile(int aznr, int idNr, int platz)
{
  // TeilnDB has to stand on idNr already, as class and personal data are read from the current
  // record.
  const TTeilnWertung &wertung = WertungOf(idNr);
  const TKatInfo kat = KatInfo(TeilnDB.Value("KatNr"));
  TZeile zeile = Zeile(aznr);
  zeile.Add(TeilnFelder(Quelle(true), FormEtappe)).Add(kat.Felder).Add(Wertung->ErgebnisFelder(wertung, kat));
  if (kat.DoResult)
    zeile.Set(fidPlatz, PlatzText(idNr, platz));
  // What follows is data of a single person, which a team does not have.
  if (IsTeamReport)
    return zeile;
  zeile.Add(PersonFelder(TeilnDB, FormEtappe)).Set(fidRang, TeilnDB.Str("Rang"));
  zeile.Set(fidRangPunkte, VarToFloatStr(TeilnDB.Value("RangPunkte"), 3));
  return zeile.Set(fidWohnort, Wohnort());
}

QString TTolvaRptErgBaseForm::PlatzText(int idNr, int platz)
{
  // A place goes before the AK text, and whoever has neither gets an empty cell.
  if (platz != KeinPlatz)
    return QString::number(platz);
  return WertungOf(idNr).Zeiten.AKKen ? MLTranslate("AK_notclass") : QString();
}

QString TTolvaRptErgBaseForm::Wohnort()
{
  const bool hasAdresse = !TeilnDB.IsNull("AdressIdNr") && AdressDB.Locate("IdNr", TeilnDB.Value("AdressIdNr"));
  return hasAdresse ? AdressDB.Str("Ort") : QString();
}

void TTolvaRptErgBaseForm::LoadSplits(const QList<TSplit> &splits)
{
  const TSplitLayout layout = Wertung->Splits();
  // With 10 columns and 24 splits the blocks start at 0, 10 and 20, and the last fills 4 columns.
  // The number of blocks has to agree with SplitRows. The test for columns also matters for the
  // loop itself, which would not advance with a step of 0.
  for (int first = 0; RptAnzStempelSpalten > 0 && first < splits.size(); first += RptAnzStempelSpalten)
    for (const auto text : layout.Zeilen) {
      TZeile row = Zeile(layout.AZNr);
      // Columns of a field count from 1, the splits from 0.
      for (int i = 0; i < RptAnzStempelSpalten && first + i < splits.size(); ++i)
        row.Set(fidStempel, splits[first + i].*text, i + 1);
      row.Write();
    }
}
