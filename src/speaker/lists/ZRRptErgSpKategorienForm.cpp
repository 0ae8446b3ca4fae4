/*
 * Ranks the runners of a class at the finish or at one of its radio controls, and prints and
 * exports their times and places at the chosen controls. FKategorien holds the chosen controls and
 * the sort column by class: the selection list fills it, the bottom panel changes it, and
 * DoAfterLoad stores it. LoadRecord collects the runners of a class in FStand, ranks them column
 * by column and prints them. The exports take times and places from FStand, so they need a build
 * before them. Column number 0 is the finish, and n is the control at index n - 1.
 */
#include "speaker/lists/ZRRptErgSpKategorienForm.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/exchange/IOFXml.h"
#include "foundation/exchange/XMLText.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/FieldText.h"

static const TFormRegistration<TZRRptErgSpKategorienForm> Registration;

// Goes in front of a field's text, as PostenFelder does for the ranking column; it is a mark for
// the output and not part of the value.
static const QString Fett = "\001";

// --- controls

void TZRRptErgSpKategorienForm::InitReport()
{
  TRptErgBaseForm::InitReport();
  HelpContext = 6120;
  UseErgListen({{6120001, "Zwischenergebnis nach Kategorien", "Zwischenergebnis", elMitTeams}});
  IsTeamReport = WKDaten->IsTeamWK();
  HideLabels();
  UseTable(SpKatDB, Tabelle::SpKat);
  UseTable(SpPunchDB, Tabelle::SpPunch);
  fld_Etappe->setEnabled(false);

  // The class selection is the starting point, but its table, filter and accept check are dropped:
  // the rows come from the memory table that FillAuswahl fills, and the choice of classes happens
  // there.
  TAuswahl auswahl = KatTypAuswahl();
  auswahl.Tabelle.clear();
  auswahl.Filter.clear();
  auswahl.Accept = {};
  auswahl.MemDef = {"SpKatMem",
                    {{"KatNr"}, {"KatKurz", TFieldType::Text, 12}, {"KatLang", TFieldType::Text, 60}, {"KatTyp1"}},
                    {{"", "KatNr", true}}};
  // The last two columns are unbound: the memory table has no such fields, and their text is
  // worked out from FKategorien whenever it is asked for. A change of the controls therefore needs
  // no refill of the list.
  auswahl.Columns = {{"KatNr", "Nr", 55, {}, coNone, 1},
                     {"KatKurz", "Kurz", 90},
                     {"KatLang", "Lang", 180},
                     {"SortIndex", "Sortierung", 90, {}, coUnbound},
                     {"ChipZeit", "Funkpostens", 420, {}, coUnbound}};
  auswahl.Texte.clear();
  auswahl.Texte["SortIndex"] = [this](const TGridRecord &kat, TAuswahlDaten &) {
    const TKatPosten posten = FKategorien.value(kat.Int("KatNr"));
    // SortIndex counts from 1 because 0 means the finish: 2 shows the control at index 1. value()
    // returns an empty control instead of failing when the index is past the end.
    return posten.SortIndex == 0 ? MLTranslate("Zeit") : posten.Posten.value(posten.SortIndex - 1).Bezeichnung();
  };
  auswahl.Texte["ChipZeit"] = [this](const TGridRecord &kat, TAuswahlDaten &) {
    QStringList texte;
    for (const TFunkposten &posten : FKategorien.value(kat.Int("KatNr")).Posten)
      texte += posten.Bezeichnung();
    return texte.join("   ");
  };
  auswahl.Fill = [this](TTable &list, TAuswahlDaten &daten) { FillAuswahl(list, daten); };
  UseAuswahl(auswahl);
  UseXMLResultList();
  // Has to follow UseAuswahl, since it tags the columns SortIndex and ChipZeit that the selection
  // defines.
  BuildPostenWahl();
}

TBaseReportForm::TReportIds TZRRptErgSpKategorienForm::ReportIds() const
{
  // The team offset gives the team version of a list a report id of its own.
  return {Liste().ReportId + (IsTeamReport ? TeamIdOffset : 0), 0};
}

void TZRRptErgSpKategorienForm::BuildSettings(TBuild &panel)
{
  AddWieviele(panel, "pro Kategorie");
  Optionen.Add(panel.Container()->window()->findChild<TVNIntegerEdit *>("fld_ErgAnz"), "Display", "Number", 10);
  // On the first stage the checkbox is not created and its pointer stays null, which MitGesamt
  // reads as "no totals".
  if (FormEtappe > 1)
    panel.Panel("gb_MT", "Mehrtage-OL").Add(VN(fld_ShowGesamtzeit), "Gesamtzeiten", "Gesamtzeiten ausgeben");
  Automatik.Build(panel);
}

void TZRRptErgSpKategorienForm::BuildPostenWahl()
{
  TBuild(spAuswahl->AuswahlMenu).Add<TVNButton>("btn_Posten", "Funkpostens", "Funkposten auswaehlen", [this] {
    if (const int row = tvReportAuswahl->FocusedRow(); row >= 0)
      ShowPostenWahl(tvReportAuswahl->Value(row, "KatNr").toInt());
  });
  // A click on them chooses them, too, and leaves the class selected.
  for (const char *spalte : {"SortIndex", "ChipZeit"})
    tvReportAuswahl->Column(spalte)->Tag = TVNAuswahlView::ReactsOnlyTag;
  // The tag set above tells these two columns from the others, so a click elsewhere in the row
  // does not open the panel.
  Connect(tvReportAuswahl, &TGridView::CellClicked, this, [this](int row, const TGridColumn *column) {
    if (column->Tag == TVNAuswahlView::ReactsOnlyTag)
      ShowPostenWahl(tvReportAuswahl->Value(row, "KatNr").toInt());
  });
  TBuild wahl = TBuild(BottomPanel).Panel(VN(ControlsPanel), "Funkpostens").Row();
  wahl.Add(VN(fld_FunkPosten), "", "Spalten, die fuer diese Kategorie angezeigt werden sollen");
  wahl.Add(VN(fld_SortIndex), "Sortierung", "Spalte, nach der die Kategorie sortiert werden soll");
  wahl.Add(VN(btn_SaveFunkPosten), "OK", "", &TZRRptErgSpKategorienForm::btn_SaveFunkPostenClick);
  wahl.Add(VN(btn_CancelFunkPosten), "Abbrechen", "", [this] { BottomPanel->hide(); });
  wahl.Stretch();
}

void TZRRptErgSpKategorienForm::FillAuswahl(TTable &list, TAuswahlDaten &daten)
{
  TTable &kat = daten.Table("Kat"), &spKat = daten.Table("SpKat#");
  for (kat.First(); !kat.Eof(); kat.Next()) {
    const int katNr = kat.Int("KatNr");
    if (katNr == ReserveKatNr || !UseKatInAuswahl(kat))
      continue;
    // A class that is already known is not read again: a refill of the list must not overwrite
    // controls that were changed in the panel but not yet stored by a build.
    if (!FKategorien.contains(katNr))
      FKategorien[katNr] = ReadSpResult(katNr, FormEtappe, spKat);
    list.Append();
    for (const char *feld : {"KatNr", "KatKurz", "KatLang", "KatTyp1"})
      list.Set(feld, kat.Value(feld));
    list.Post();
  }
}

QString TZRRptErgSpKategorienForm::GetSelections() const
{
  // Unless the form has its own choice, nothing goes into its settings; the choice is kept as
  // Gewaehlt with the classes and stored by DoAfterLoad.
  return HatEigeneAuswahl ? TRptErgBaseForm::GetSelections() : QString();
}

// From the event folder; when nothing was chosen there: all.
void TZRRptErgSpKategorienForm::SetSelections(const QString &eigene)
{
  if (HatEigeneAuswahl)
    return TRptErgBaseForm::SetSelections(eigene);
  // With the classes 3, 7 and 9, of which 3 and 7 are chosen, the text holds "3;" and "7;" in the
  // order of the hash. If all are chosen the text is left empty, and if none is chosen it is empty
  // anyway, so both cases select the same.
  QString text;
  bool isAlle = true;
  for (const auto &[katNr, kat] : FKategorien.asKeyValueRange())
    if (kat.Gewaehlt)
      text += QString::number(katNr) + ';';
    else
      isAlle = false;
  spAuswahl->SetSelections(isAlle ? QString() : text);
}

void TZRRptErgSpKategorienForm::ShowPostenWahl(int katNr)
{
  // Remembers the class for btn_SaveFunkPostenClick, which has no other way to know whose controls
  // the panel shows.
  aktAuswKatNr = katNr;
  const TKatPosten &kat = FKategorien[katNr];
  fld_FunkPosten->clear();
  fld_SortIndex->clear();
  fld_SortIndex->addItem(MLTranslate("Zeit"));
  // Taken as text, because the sort box lists all controls of the class while SortIndex counts
  // only the chosen ones.
  const QString sortiert = kat.SortIndex == 0 ? QString() : kat.Posten.value(kat.SortIndex - 1).Bezeichnung();
  RunWithTables([&] {
    ControlsPanel->SetCaption(QString(GetKatKurzStr(katNr, KatDB)));
    for (const TFunkposten &posten : GetFunkposten(katNr, SpKatDB)) {
      const QString text = posten.Bezeichnung();
      fld_FunkPosten->AddCheckItem(
          text, std::ranges::any_of(kat.Posten, [&](const TFunkposten &p) { return p.Bezeichnung() == text; }));
      fld_SortIndex->addItem(text);
    }
  });
  // An empty or vanished control is not found and gives -1, which qMax turns into entry 0, the
  // finish time.
  fld_SortIndex->setCurrentIndex(qMax(0, fld_SortIndex->findText(sortiert)));
  BottomPanel->show();
}

void TZRRptErgSpKategorienForm::btn_SaveFunkPostenClick()
{
  // Starts from the old entry so that Gewaehlt survives; only the controls and the sort column are
  // built anew.
  TKatPosten neu = FKategorien.value(aktAuswKatNr);
  neu.Posten.clear();
  neu.SortIndex = 0;
  for (int row = 0; row < fld_FunkPosten->count(); ++row) {
    if (!fld_FunkPosten->IsChecked(row))
      continue;
    const TPostenNr posten = ParsePostenStr(fld_FunkPosten->Caption(row));
    neu.Posten += TFunkposten{posten.PNr, posten.CodeNr};
    // The box has "Zeit" at entry 0, so row r of the list is entry r + 1. With rows 1 and 3
    // checked and entry 4 chosen, row 3 matches when two controls are collected, and SortIndex
    // becomes 2. If the sort control is not checked, SortIndex stays 0 and the finish ranks.
    if (fld_SortIndex->currentIndex() == row + 1)
      neu.SortIndex = int(neu.Posten.size());
  }
  // Checked before FKategorien is changed. The CSV label has columns for MaxAnz controls, so a
  // longer list would give values without a label.
  if (neu.Posten.size() > TKatPosten::MaxAnz)
    FehlerDlgAbort(this, "Es koennen nur max. 10 Funkposten angezeigt werden.");
  FKategorien[aktAuswKatNr] = neu;
  FPostenGeaendert = true;
  BottomPanel->hide();
  // A repaint is enough, as the texts of both columns are worked out from FKategorien.
  tvReportAuswahl->viewport()->update();
}

// --- a build

void TZRRptErgSpKategorienForm::DoBeforeLoad()
{
  TRptErgBaseForm::DoBeforeLoad();
  // Runners of an earlier build would otherwise stay in the map and could still be found by the
  // exports.
  FStand.clear();
}

TWKZeit TZRRptErgSpKategorienForm::RechneSpTagesErgebnisse(int etappe)
{
  QList<TErgZeiten> etappen;
  // Collects the times of stages 1 to etappe for the entry on which TeilnDB stands; the caller
  // must have located it. With etappe 0 the loop does not run and the result is an empty time,
  // which StandOf relies on for the time before the first stage.
  for (int i = 1; i <= etappe; ++i)
    etappen += WKDaten->CalcErgZeiten(true, TeilnDB, RefTeilnDB, RefTeamDB, i, TErgRegeln::NachZeit);
  const bool hasKat = KatDB.Locate("KatNr", TeilnDB.Value("KatNr"));
  return etappe > 0 && hasKat ? TZRWKDaten::GesamtErgZeit(etappen, KatDB) : TWKZeit();
}

TZRRptErgSpKategorienForm::TStand TZRRptErgSpKategorienForm::StandOf(int idNr, const TKatPosten &kat)
{
  const TTeilnWertung &wertung = WertungOf(idNr);
  const TErgZeiten &zeiten = wertung.Zeiten;
  // Starts with the stage result. Posten is a copy, so the exports still match the times of this
  // build when the controls are changed afterwards.
  TStand stand{.Ergebnis = RangZeit(zeiten), .Posten = kat.Posten};
  if (zeiten.AKKen) // also on his way
    stand.Ergebnis.ncKen = ncAusserKonkurrenz;
  int vorher = 0;
  if (MitGesamt() && TeilnDB.Locate("IdNr", idNr)) {
    if (!stand.Ergebnis.IsNull()) // who is still out has no total yet, but places on his way
      stand.Ergebnis = RechneSpTagesErgebnisse(FormEtappe);
    // The total of the stages before this one is added to each time on the way, so that the places
    // at the controls also count for the total.
    vorher = RechneSpTagesErgebnisse(FormEtappe - 1).Wert;
  }
  for (const TFunkposten &posten : kat.Posten) {
    // Time since the start: a punch at 10:25:00 after a start at 10:00:00 gives 25 minutes, and
    // with 40 minutes from earlier stages 65. A negative difference becomes KeineZeit. Every
    // control gets an entry, even without a time, so that the same index fits Posten, Zeiten and
    // Plaetze.
    const int laufzeit = WKZeitSub(GetFunkzeit(idNr, posten, SpPunchDB), zeiten.Start);
    stand.Zeiten += laufzeit < 0 ? int(KeineZeit) : WKZeitAdd(laufzeit, vorher);
  }
  stand.Plaetze.fill(0, stand.Zeiten.size());
  return stand;
}

// Ranks one column for the given runners, who must already be in FStand. Only valid results take
// part; the others keep place 0, also at the controls they passed.
void TZRRptErgSpKategorienForm::Rangieren(const QList<int> &teiln, int nr)
{
  QList<TErgebnis> ergebnisse;
  for (const int idNr : teiln)
    if (const TStand &stand = FStand[idNr]; stand.Ergebnis.ncKen == ncOK) {
      TErgebnis ergebnis;
      ergebnis.IdNr = idNr;
      ergebnis.Zeit = nr == 0 ? stand.Ergebnis.Wert : stand.Zeiten[nr - 1];
      ergebnisse += ergebnis;
    }
  // The global function of the same name does the ranking; without the leading :: the method would
  // hide it.
  for (const TRangZeile &zeile : ::Rangieren(ergebnisse).Zeilen)
    (nr == 0 ? FStand[zeile.IdNr].Platz : FStand[zeile.IdNr].Plaetze[nr - 1]) = zeile.Platz;
}

void TZRRptErgSpKategorienForm::LoadRecord(int katNr)
{
  const TKatPosten kat = FKategorien.value(katNr);
  const TRangOptionen wahl = Wieviele.Wahl();
  QList<int> teiln;
  int alle = 0; // who is not entered for the stage counts only when there is something to tell of him
  for (const int idNr : KatTeiln(katNr)) {
    const bool istGemeldet = WertungOf(idNr).Ergebnis.IstGemeldet;
    if (MitGesamt() && !istGemeldet)
      continue;
    const TStand stand = StandOf(idNr, kat);
    // A runner counts as present as soon as there is anything to tell: a finish time, a status
    // other than valid, a start time or a time at one control.
    const bool isDa = stand.Ergebnis.Wert < ZeitMarken || stand.Ergebnis.ncKen != ncOK ||
                      WertungOf(idNr).Zeiten.Start < ZeitMarken ||
                      std::ranges::any_of(stand.Zeiten, [](int zeit) { return zeit < ZeitMarken; });
    // Who did not start has no valid result either, so he needs both options to be shown.
    if (!isDa || (stand.Ergebnis.ncKen == ncNichtAngetreten && !wahl.MitNichtAngetretenen) ||
        (stand.Ergebnis.ncKen != ncOK && !wahl.MitUnplatzierten)) {
      // Someone left out still counts in the total if he is entered for the stage. With 12 runners
      // kept and 3 entered ones left out, the header shows (12/15).
      alle += istGemeldet;
      continue;
    }
    ++alle;
    FStand[idNr] = stand;
    teiln += idNr;
  }
  if (teiln.isEmpty())
    return;
  // Runs once more than there are controls: three controls give the numbers 0 to 3, with the
  // finish first. All runners must be in FStand by now, since a place depends on the whole class.
  for (int nr = 0; nr <= kat.Posten.size(); ++nr)
    Rangieren(teiln, nr);

  // Who has no time there stands behind the others, and who has no valid result at the end.
  const auto platzOf = [&](int idNr) {
    const TStand &stand = FStand[idNr];
    return kat.SortIndex == 0 ? stand.Platz : stand.Plaetze[kat.SortIndex - 1];
  };
  const auto ordnung = [&](int idNr) {
    const TStand &stand = FStand[idNr];
    // false sorts before true, so runners with a place come first and among them the place
    // decides. Behind them the status decides. IdNr at the end gives equal places a fixed order
    // from build to build.
    return std::tuple(platzOf(idNr) == 0, stand.Ergebnis.ncKen == ncOK ? -1 : stand.Ergebnis.GetRptNCSort(),
                      platzOf(idNr), idNr);
  };
  std::ranges::sort(teiln, {}, ordnung);

  const TKatInfo info = KatInfo(katNr);
  const QString text =
      ReportWriter.RptLineisVisible(azKatText) && KatDB.Locate("KatNr", katNr) ? KatDB.Str("KatTx") : QString();
  CheckKatPageBreak(info.BahnNr.toInt(), !text.isEmpty());
  KatZeile(TZeile::Kopf, katNr, QString("  (%1/%2)").arg(teiln.size()).arg(alle))
      .Set(fidZeit, StandText())
      .Write(katNr);
  if (!text.isEmpty())
    Zeile(azKatText).Set(fidKatText, text).Write();
  // A line with the names of the controls above their times; the column numbers start at 1, as in
  // PostenFelder.
  if (!kat.Posten.isEmpty()) {
    TZeile namen = Zeile(azTeiln);
    for (qsizetype i = 0; i < kat.Posten.size(); ++i)
      namen.Set(fidStempel, kat.Posten[i].Bezeichnung(), int(i) + 1);
    namen.Write();
  }
  WriteLeer();
  bool warPlatziert = false;
  for (const int idNr : std::as_const(teiln)) {
    // The place in the ranking column decides on the limit and the blank line, while LoadTeiln
    // gets the place at the finish.
    const int platz = platzOf(idNr);
    if (platz > wahl.Wieviele)
      break;
    // The exchange keeps whether the runner before had a place. For the places 1, 2, 0, 0 a blank
    // line comes before the third runner only; a list that starts without places gets none.
    if (std::exchange(warPlatziert, platz > 0) && platz == 0)
      WriteLeer();
    LoadTeiln(idNr, FStand[idNr].Platz, PostenFelder(FStand[idNr], kat));
  }
  WriteLeer(3);
}

// The column that ranks is bold.
TFelder TZRRptErgSpKategorienForm::PostenFelder(const TStand &stand, const TKatPosten &kat) const
{
  const auto marke = [&](int nr) { return nr == kat.SortIndex ? Fett : QString(); };
  const bool isAK = stand.Ergebnis.ncKen == ncAusserKonkurrenz;
  const QString platz = isAK ? MLTranslate("AK_notclass") : VarToIntStrZero(stand.Platz, false);
  TFelder felder{
      {fidZeit,
       marke(0) + TWKZeit(stand.Ergebnis.Wert, isAK ? int(ncOK) : stand.Ergebnis.ncKen, ZeitFormat()).RptText()},
      {fidPlatz, marke(0) + platz}};
  for (int nr = 1; nr <= stand.Zeiten.size(); ++nr)
    if (const int zeit = stand.Zeiten[nr - 1]; zeit < ZeitMarken)
      felder += {{fidStempel, marke(nr) + ZeitText(zeit), nr},
                 {fidZwischenPlatz, marke(nr) + VarToIntStrZero(stand.Plaetze[nr - 1], false), nr}};
  return felder;
}

void TZRRptErgSpKategorienForm::DoAfterLoad()
{
  TRptErgBaseForm::DoAfterLoad();
  // Read and reset in one step, so that the change is stored once and not again after each later
  // build.
  const bool istGeaendert = std::exchange(FPostenGeaendert, false);
  if (!HatEigeneAuswahl) {
    const QVariantList gewaehlte = spAuswahl->SelectedKeys();
    for (auto kat = FKategorien.begin(); kat != FKategorien.end(); ++kat)
      kat->Gewaehlt = gewaehlte.contains(kat.key());
  }
  // A form with its own choice leaves Gewaehlt alone and writes only when its controls were
  // changed.
  if (!HatEigeneAuswahl || istGeaendert)
    WriteSpResult(FKategorien, FormEtappe);
}

// --- exports

QString TZRRptErgSpKategorienForm::ExportZeit(TWKZeit zeit) const
{
  zeit.WKZeitFormat = ZeitFormat();
  return AppCfg->ExcelFormat ? zeit.RptExcelText() : zeit.RptText();
}

QString TZRRptErgSpKategorienForm::LoadExportCSVLabel()
{
  TCSVLine line;
  line.Label("Gesamt");
  // Four columns for every possible control, whatever the classes use, because one label serves
  // all classes.
  for (int nr = 1; nr <= TKatPosten::MaxAnz; ++nr)
    for (const MLText &spalte : {MLText("Nr"), MLText("Posten"), MLText("Stempel"), MLText("Pl_Place")})
      line.Label(spalte, QString::number(nr));
  return WKDaten->InitCSVLabel("0016_V12") + LoadExportCSVLabelTeilnTag() + Wertung->CSVLabel() + QString(line);
}

QString TZRRptErgSpKategorienForm::LoadExportCSVLine(int idNr)
{
  const TStand stand = FStand.value(idNr);
  const QString platz =
      stand.Ergebnis.ncKen == ncAusserKonkurrenz ? MLTranslate("AK_notclass") : VarToIntStrZero(stand.Platz, false);
  TCSVLine line;
  // Besides the check for several stages, the Locate puts TeilnDB on the runner, which
  // RechneSpTagesErgebnisse needs.
  const bool isMT = WKDaten->IsMTWK() && TeilnDB.Locate("IdNr", idNr);
  line.Value(isMT ? ExportZeit(RechneSpTagesErgebnisse(FormEtappe)) : QString());
  // Same order as in LoadExportCSVLabel. Three controls give twelve values after the total; as
  // they end the line, the missing ones shift no other column.
  for (qsizetype i = 0; i < stand.Zeiten.size(); ++i)
    line.Value(VarToIntStrZero(stand.Posten[i].PNr, false))
        .Value(QString::number(stand.Posten[i].CodeNr))
        .Value(ExportZeit(TWKZeit(stand.Zeiten[i])))
        .Value(VarToIntStrZero(stand.Plaetze[i], false));
  return TUrWKDaten::InitCSVLine() + LoadExportCSVTeilnTag(idNr, FormEtappe, Quelle(true)) +
         Wertung->CSVZeile(WertungOf(idNr), KatOf(idNr), platz, Quelle(true)) + QString(line);
}

QString TZRRptErgSpKategorienForm::LoadExportXMLGroup(int katNr)
{
  if (ReportWriter.ExportTyp == TExportTyp::XML)
    return LoadExportXMLKat(katNr, KatDB, xmlListenTyp);
  QStringList codes;
  for (const TFunkposten &posten : FKategorien.value(katNr).Posten)
    codes += QString::number(posten.CodeNr);
  QString kat = LoadExportXMLV3KatExt(katNr, FormEtappe, KatDB);
  // The chosen codes go in as an XML comment before the first Id, for example "31,45"; without
  // controls or Id the text stays as it is.
  if (const qsizetype id = kat.indexOf("<Id"); id >= 0 && !codes.isEmpty())
    kat.insert(id, "<!-- SplitTimeControls: " + codes.join(',') + " -->\r\n");
  TXMLText xml;
  xml.Add(kat);
  // The course is added only when the class has one and its runners do not have individual courses
  // on this stage.
  if (const TKatInfo info = KatInfo(katNr);
      !info.BahnNr.isNull() && KatDB.Locate("KatNr", katNr) && !KatDB.Bool(Feld::BahnIndividuell[FormEtappe]))
    xml.Add(Wertung->XMLBahn(info.BahnNr.toInt()));
  return xml.Text();
}

QString TZRRptErgSpKategorienForm::XMLSplits(const TStand &stand) const
{
  const bool isXML2 = ReportWriter.ExportTyp == TExportTyp::XML;
  const auto format = TWKZeitFormat(ZeitFormat() | 1); // with hours
  TXMLText xml;
  for (qsizetype i = 0; i < stand.Zeiten.size(); ++i) {
    const int zeit = stand.Zeiten[i];
    TXMLAttributes attribute;
    if (isXML2)
      attribute = {{"sequence", QString::number(stand.Posten[i].PNr)}};
    else if (zeit >= ZeitMarken)
      attribute = {{"status", "Missing"}};
    xml.Element("SplitTime", attribute, [&] {
      xml.Tag("ControlCode", QString::number(stand.Posten[i].CodeNr));
      if (isXML2)
        xml.Tag("Time", TWKZeit(zeit, format).RptText());
      else if (zeit < ZeitMarken)
        xml.Tag("Time", WKZeitToSecText(zeit, format));
    });
  }
  return xml.Text();
}

// All stages, and the total with its place.
QString TZRRptErgSpKategorienForm::XMLGesamt(int idNr, const QString &splits)
{
  const bool isXML2 = ReportWriter.ExportTyp == TExportTyp::XML;
  const TStand stand = FStand.value(idNr);
  const QString platz = VarToIntStrZero(stand.Platz, false);
  const bool hasZeit = stand.Ergebnis.Wert < ZeitMarken;
  const QString status = hasZeit ? "OK" : "DidNotFinish";
  TXMLText gesamt;
  gesamt.Element("OverallResult", [&] {
    if (isXML2) {
      gesamt.Tag("Time", hasZeit ? TWKZeit(stand.Ergebnis.Wert, ZeitFormat()).RptExcelText() : QString());
      gesamt.Tag("ResultPosition", platz);
      gesamt.Add(XMLEmptyTagAttr("CompetitorStatus", "value", status));
      gesamt.Add(LoadExportXMLBahnLaenge(WertungOf(idNr).BahnNr, BahnenDB));
      gesamt.Add(splits);
      return;
    }
    gesamt.TagIfSet("Time", hasZeit ? WKZeitToSecText(stand.Ergebnis.Wert, ZeitFormat()) : QString());
    gesamt.TagIfSet("Position", platz);
    gesamt.Tag("Status", status);
  });
  // One call serves both formats, which works because both functions have the same signature.
  const auto load = isXML2 ? LoadExportXMLTeilnGesamt : LoadExportXMLV3TeilnGesamt;
  QString xml = load(idNr, FormEtappe, Quelle(true), nullptr);
  // The newer format takes the splits here, at the placeholder in the stage's text; the older one
  // has them inside OverallResult.
  SetXMLPlatzhalter(xml, XMLSplitTime, splits);
  return xml.replace(XMLTag("OverallResult", {}), gesamt.Text());
}

QString TZRRptErgSpKategorienForm::LoadExportXMLLine(int idNr)
{
  const TStand stand = FStand.value(idNr);
  const QString splits = XMLSplits(stand), platz = VarToIntStrZero(stand.Platz, false);
  if (MitGesamt())
    return XMLGesamt(idNr, splits);
  if (ReportWriter.ExportTyp == TExportTyp::XML) {
    TXMLText xml;
    xml.Add(LoadExportXMLTeilnTag(idNr, FormEtappe, Quelle(true)).replace(XMLPosition, platz));
    xml.Add(LoadExportXMLBahnLaenge(WertungOf(idNr).BahnNr, BahnenDB));
    xml.Add(splits);
    // The runner's text from above leaves these two elements open, because course and splits still
    // belong inside them.
    xml.Add(XMLEndTag("Result"));
    xml.Add(XMLEndTag("PersonResult"));
    return xml.Text();
  }
  QString xml = LoadExportXMLV3TeilnTag(idNr, FormEtappe, Quelle(true), BahnenDB);
  SetXMLPlatzhalter(xml, XMLPosition, platz);
  // Neither value is worked out here, so the placeholders are filled with nothing and do not end
  // up in the file.
  SetXMLPlatzhalter(xml, XMLTimeBehind, {});
  SetXMLPlatzhalter(xml, XMLScore, {});
  if (TeilnDB.Locate("IdNr", idNr)) // what a radio control tells holds for the whole team
    ForMitglieder([&] { SetXMLPlatzhalter(xml, XMLSplitTimeOf(RefTeilnDB.Int("IdNr")), splits); });
  // Comes after the members' own placeholders and fills the general one.
  SetXMLPlatzhalter(xml, XMLSplitTime, splits);
  return xml;
}
