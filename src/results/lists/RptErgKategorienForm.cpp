/*
 * Writes the result list class by class and, in automatic mode, can leave out the classes whose
 * visible lines have not changed. LoadRecord has LoadKat and LoadGruppe write the lines of a
 * class, then gives their visible text to KatAutoListe, whose answer decides whether they stay.
 * FAlleKat gathers the lines of all classes meanwhile, and MitAllenKat puts them in place of the
 * reduced list for PDF, publishing and export text. DoBeforeLoad has to reset both sets and the
 * count AnzRptKat before the first class is loaded.
 */
#include "results/lists/RptErgKategorienForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/exchange/XMLText.h"
#include "foundation/messages/MessageDlg.h"

#include <QScopeGuard>

static const TFormVariant Registration[] = {
    FormVariant<TRptErgKategorienForm, NachPunkten>("TTolvaRptErgKategorienForm"),
};

static const TListen KategorienListen = {
    {5500003, "Ergebnis nach Kategorien", "Ergebnis", elMitTeams},
    {5500001, "Vorlaeufiges Ergebnis nach Kategorien", "Vorlaeufiges Ergebnis", elVorlaeufig},
    {5500002, "Vorlaeufiges Ergebnis nach Kategorien", "Vorlaeufiges Ergebnis", elVorlaeufig | elZweiZeilen},
    {5500004, "Zwischenzeiten nach Kategorien", "Zwischenzeiten Ergebnis", elMitTeams | elSplits},
    {5500005, "Zwischenzeiten nach Kategorien", "Zwischenzeiten Ergebnis", elSplits | elPostenPlaetze},
    {5500010, "Funkzeiten nach Kategorien", "", elSplits | elFunkzeiten},
};

void TRptErgKategorienForm::InitReport()
{
  TRptErgBaseForm::InitReport();
  UseErgListen(KategorienListen);
  UseGruppierung(NachKategorien);
  UseXMLResultList();
}

void TRptErgKategorienForm::BuildSettings(TBuild &panel)
{
  TRptErgBaseForm::BuildSettings(panel);
  AddWieviele(panel, "pro Kategorie");
  IsAushang = true;
  AddZweiZeilen(panel, 5500001, 5500002);
  AddPostenPlaetze(panel, 5500004, 5500005);
  TBuild automatik = Automatik.Build(panel);
  // The fields below exist for a preliminary list alone. In the others fld_AutoGeaendert stays
  // null, which IsAutoGeaendert takes as "not limited to changed classes".
  if (!Ist(elVorlaeufig))
    return;
  TBuild view = automatik.Panel("gb_AutoAnzeige", "Automatic_View");
  Optionen.AddInverted(view.Add(VN(fld_AutoGeaendert), "Nur geaenderte Kat."), "Automatic", "ShowAll", false);
  view.Add<TVNButton>("btn_resetDrAuto", "Zuruecksetzen", "Status fuer alle Kategorien zuruecksetzen",
                      &TRptErgKategorienForm::btn_resetDrAutoClick);
  // Reading the stored state at each turn drops what an undelivered turn had put into
  // KatAutoListe.
  Automatik.OnTurn = [this](bool) { ReadKatAutoListe(); };
  Automatik.OnDelivered = [this] { // what the printer did not take is still new at the next turn
    if (IsAutoGeaendert())
      KatAutoListe.Write();
  };
}

// --- a build

void TRptErgKategorienForm::DoBeforeLoad()
{
  TRptErgBaseForm::DoBeforeLoad();
  AnzRptKat = 0;
  // Lines that are there before the first class belong to both sets, so FAlleKat starts as a copy
  // of them.
  FAlleKat = ReportWriter.ZeilenListe;
}

void TRptErgKategorienForm::LoadRecord(int katNr)
{
  if (!KatDB.Locate("KatNr", katNr))
    return;
  const qsizetype first = ReportWriter.ZeilenListe.size();
  LoadKat(katNr);
  if (IsAutoGeaendert()) {
    FAlleKat += ReportWriter.ZeilenListe.sliced(first);
    if (!KatAutoListe.Update(katNr, Gezeigt(first)))
      ReportWriter.ZeilenListe.resize(first);
  }
  // Compared after the cut, so this adds 1 for a class that kept lines and 0 for one that was
  // empty or unchanged.
  AnzRptKat += ReportWriter.ZeilenListe.size() > first;
}

// What is to be seen of the lines from this one on, but for the time of the build.
QString TRptErgKategorienForm::Gezeigt(qsizetype first) const
{
  QString text;
  for (const TReportZeile &line : ReportWriter.ZeilenListe.sliced(first)) {
    const TRptLabelListe &columns = ReportWriter.LabelListeOf(line);
    // A line may hold fewer cells than its layout has columns. Hidden columns are skipped, so a
    // change in them does not bring the class out again.
    for (int i = 0; i < std::min<int>(columns.Count(), line.Zeilentext.size()); ++i)
      if (columns[i].ShowField)
        text += line.Zeilentext[i] + '\t';
  }
  // The class header carries the time of the build. Left in, it would make each class look changed
  // at each turn.
  return text.remove(StandText());
}

// Who came back, by name.
TRangfolge TRptErgKategorienForm::OhneWertung(int katNr)
{
  QList<int> teiln;
  {
    // The ids are collected before any result is asked for, because WertungOf may move TeilnDB and
    // the loop would lose its record. The block ends filter and index first, and the list keeps
    // the order by name.
    const auto byNumber = qScopeGuard([this] { TeilnDB.SetIndexName({}); });
    TeilnDB.SetIndexName("Name");
    const TFilterScope kat(TeilnDB, "KatNr=" + QString::number(katNr));
    for (TeilnDB.First(); !TeilnDB.Eof(); TeilnDB.Next())
      if (NimmtTeil() && (IsSpecialFormat || TeilnDB.Bool(Feld::MldKen[FormEtappe])))
        teiln += TeilnDB.Int("IdNr");
  }
  const TRangOptionen wahl = Wieviele.Wahl();
  TRangfolge rang;
  // The count goes on past the limit, only the lines stop. With Wieviele 3 and five who count,
  // three lines are written and MitErgebnis and Gemeldet are both 5.
  for (const TErgebnis &ergebnis : ErgebnisseOf(MitErgebnis(teiln)))
    if ((wahl.MitNichtAngetretenen || !ergebnis.IstNichtAngetreten()) && ++rang.MitErgebnis <= wahl.Wieviele)
      rang.Zeilen += {rang.Zeilen.size(), ergebnis.IdNr, KeinPlatz};
  rang.Gemeldet = rang.MitErgebnis;
  return rang;
}

void TRptErgKategorienForm::LoadKat(int katNr)
{
  LoadGruppe(katNr,
             KatInfo(katNr).DoResult ? Rangieren(ErgebnisseOf(KatTeiln(katNr)), Wieviele.Wahl()) : OhneWertung(katNr));
}

void TRptErgKategorienForm::LoadGruppe(int katNr, const TRangfolge &rang, const QString &suffix)
{
  // A group without results leaves no trace, not even a header, and so does not count in
  // AnzRptKat.
  if (rang.MitErgebnis == 0)
    return;
  const TKatInfo kat = KatInfo(katNr);
  if (!BeginSplits(kat.DoResult ? KatTeiln(katNr) : QList<int>(), katNr, kat.BahnIndividuell ? QVariant() : kat.BahnNr))
    return;
  // KatInfo may have moved KatDB, so the class is looked up again. If its text line is hidden the
  // text stays empty, and then neither the line nor the space for it is asked for.
  const bool showText = ReportWriter.RptLineisVisible(azKatText) && KatDB.Locate("KatNr", katNr);
  const QString text = showText ? KatDB.Str("KatTx") : QString();
  CheckKatPageBreak(kat.BahnNr.toInt(), !text.isEmpty());
  KatZeile(TZeile::Kopf, katNr, suffix + AnzahlText(rang, kat)).Set(fidZeit, StandText()).Write(katNr);
  if (!text.isEmpty())
    Zeile(azKatText).Set(fidKatText, text).Write();
  LoadPlatzListe(rang, kat.EtOK);
}

QString TRptErgKategorienForm::LoadExportXMLGroup(int katNr)
{
  if (ReportWriter.ExportTyp == TExportTyp::XML)
    return LoadExportXMLKat(katNr, KatDB, xmlListenTyp);
  TXMLText xml;
  xml.Add(LoadExportXMLV3KatExt(katNr, ListenEtappe(), KatDB));
  // One course can stand for the class only if it has one and its runners do not have courses of
  // their own.
  if (const TKatInfo kat = KatInfo(katNr); !IsSpecialFormat && !kat.BahnNr.isNull() && !kat.BahnIndividuell)
    xml.Add(Wertung->XMLBahn(kat.BahnNr.toInt(), kat.ZeitLimit));
  return xml.Text();
}

// --- changed classes only

void TRptErgKategorienForm::ReadKatAutoListe()
{
  KatAutoListe.Read(FormIniDateiName, WKDaten->aktWKVerz, FormEtappe);
}

void TRptErgKategorienForm::DoAfterLoad()
{
  if (!IsAutoGeaendert() || AnzRptKat > 0)
    return;
  WriteLeer();
  ReportWriter.WriteLog('\1' + ReportWriter.ListTitel + "  " + ZeitStr);
  ReportWriter.WriteLog('\1' + MLTranslate("+++ keine neuen Ergebnisse"));
}

// A page or a file takes the place of the one before: whoever opens it looks for all classes.
void TRptErgKategorienForm::MitAllenKat(const std::function<void()> &write)
{
  if (!IsAutoGeaendert())
    return write();
  ReportGrid->setUpdatesEnabled(false);
  ReportWriter.ZeilenListe.swap(FAlleKat);
  // The guard swaps the lists back and turns the painting on again even if write throws. Until
  // then FAlleKat holds the reduced list.
  const auto back = qScopeGuard([this] {
    ReportWriter.ZeilenListe.swap(FAlleKat);
    ReportGrid->setUpdatesEnabled(true);
  });
  write();
}

void TRptErgKategorienForm::PrintReportPdf()
{
  MitAllenKat([this] { TRptErgBaseForm::PrintReportPdf(); });
}

void TRptErgKategorienForm::PublishReport()
{
  MitAllenKat([this] { TRptErgBaseForm::PublishReport(); });
}

QString TRptErgKategorienForm::GetExportText()
{
  QString text;
  MitAllenKat([&] { text = TRptErgBaseForm::GetExportText(); });
  return text;
}

void TRptErgKategorienForm::btn_resetDrAutoClick()
{
  RunBusy([this] { // no turn comes meanwhile
    if (!FrageIstOKDlg(this, "Automatic_View",
                       "Bei der naechsten automatischen Aktualisierung werden wieder alle ausgewaehlten Kategorien "
                       "ausgegeben."))
      return;
    ReadKatAutoListe();
    // An empty text differs from whatever lines the class gets next, so it counts as changed.
    // Classes that are not selected keep their stored state.
    for (const QVariant &katNr : spAuswahl->SelectedKeys())
      KatAutoListe.Update(katNr.toInt(), {});
    KatAutoListe.Write();
  });
}
