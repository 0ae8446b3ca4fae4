/*
 * Checks the lists made from the cards read at the finish, several of which also correct results.
 * A test puts runners with given punches at the finish, opens a list and compares its rows, its
 * log and the results; then it changes cards, courses or settings and refreshes the same list. The
 * open list is shared through List, on which the helpers for rows and log work. In the score tests
 * on this fixture, 31 gives 10 points, 32 gives 20 and 33 gives 30.
 */
#include "finish/ZielTest.h"
#include "kit/GridKit.h"
#include "kit/MainTest.h"
#include "kit/PdfKit.h"

namespace {

class ChipListenTest : public TZielTest
{
protected:
  // The answer is laid ready first, because opening the list and refreshing it both ask for the
  // control. The first call opens the list named in PostenWerten and later ones refresh it; to
  // change to another list, List has to be null. afterDialog runs behind the click on OK.
  void Werten(
      int codeNr, const std::function<void()> &afterDialog = [] {})
  {
    OnNextDialog([&](QWidget &dialog) {
      Control<QComboBox>(dialog, "fld_CodeNr")->setCurrentText(QString::number(codeNr));
      Click(Control<QWidget>(dialog, "btn_OK"));
      afterDialog();
    });
    if (List)
      Click(List->miRefresh);
    else
      List = OpenList(PostenWerten);
  }
  QString PostenWerten = "TTolvaRptZielChipsPostenWertenForm";
  QString LastLog() const { return LogText(List).trimmed().section('\n', -1); }
  // Sets how far apart the members of a team may punch a control for it to count. With 1:00,
  // punches at 0:10:00 and 0:11:00 still count, and 0:11:01 is too late.
  void AllowSpread(const QString &zeit)
  {
    WKDaten->MAxTeamStempelDiff = Zeit(zeit);
    WKDaten->WriteWKCfg();
  }
};

TEST_F(ChipListenTest, AStolenControlCountsOnceForRunnersAndTeams)
{
  AllowSpread("1:00");
  ImZiel("Frueh", "31 32 33");
  ImZiel("Spaet", "31 33");
  ChangeChip(ImZiel("Alt", "31"), [](TChipSatz &satz) { satz.ChipVersion = 5; });
  ImZiel("Leer", "");
  Laeufer("Draussen");
  Team("Keiner", HE, {ImZiel("Keiner1", "31"), ImZiel("Keiner2", "31")});
  // Both were at 33 within 30 seconds, which gives 30; 32 has just one of them and gives nothing
  // yet.
  Team("Einer", HE, {ImZiel("Einer1", "33@0:20:00"), ImZiel("Einer2", "33@0:20:30 32@0:30:00")});
  // At 32 the first two are 20 minutes apart and the third is missing; 31 has only the third. So
  // the team has 0.
  Team("Weit", HE, {ImZiel("Weit1", "32@0:10:00"), ImZiel("Weit2", "32@0:30:00"), ImZiel("Weit3", "31")});
  ASSERT_EQ(Ergebnis(), "1 Frueh 60, 2 Spaet 40, 3 Einer1 30, 4 Alt 10, 4 Keiner1 10, 6 Leer 0, 6 Weit1 0");

  Werten(32);
  // Corrected are the cards without 32, also when the team gains nothing: Weit3 gets it, but the
  // other two are still too far apart. The empty card of Leer is left alone.
  const QString korrigiert = "Spaet 60, Alt 30, Keiner1 30, Keiner2 30, Einer1 50, Weit3 0";
  const QString ergebnis = "1 Frueh 60, 1 Spaet 60, 3 Einer1 50, 4 Alt 30, 4 Keiner1 30, 6 Leer 0, 6 Weit1 0";
  EXPECT_EQ(Zeilen({fidNachname, fidScoreErgebnis}), korrigiert);
  EXPECT_TRUE(LogText(List).contains("  Posten 32(20)\n+++ Anzahl korrigierte Teilnehmer: 6")) << LogText(List);
  EXPECT_EQ(Ergebnis(), ergebnis);
  const int ohneBahn = ImZiel("Gast", "31");
  // The new category names no course, and the export below has to cope with that.
  Aendern("Teiln", ohneBahn, {{"KatNr", Kat("Gaeste", {{"KatDoResult", true}})}});
  const QPointer splits = OpenList("TTolvaRptErgKategorienForm", 5500004);
  // Controls are a free choice here, so none is reported as missing, though Keiner1 never punched
  // 33.
  EXPECT_FALSE(ReadTextFile(WriteOutput(splits, TOutput::XML, Folder("Out"))).contains("\"Missing\""));
  CloseWindow(splits);

  for (const int codeNr : {32, 77}) { // again, and one that is on no course
    // 32 is counted already, so nobody is corrected twice. Gast, who came later with 31 alone, is
    // not corrected either.
    Werten(codeNr);
    EXPECT_EQ(LastLog(), "+++ Anzahl korrigierte Teilnehmer: 0");
  }
  // The dialog is left without an answer, which cancels the run: rows and results stay as after
  // the first one.
  OnNextDialog([](QWidget &) {});
  Click(List->miRefresh);
  EXPECT_EQ(LastLog(), "+++ Aktion abgebrochen");
  EXPECT_EQ(Zeilen({fidNachname, fidScoreErgebnis}), korrigiert);
  EXPECT_EQ(Ergebnis(), ergebnis);
  Picture("PostenWerten");
}

TEST_F(ChipListenTest, AStolenControlCountsAlsoWhenItsStationStoodElsewhere)
{
  // The two stations are swapped, so a punch of 31 counts as 32 and the card has 20 + 30 = 50.
  // Counting 31 must add its 10 although the card already shows that code.
  for (const auto &[posten, reserve] : {std::pair(31, 32), {32, 31}})
    Neu("PosReserv1", {{"CodeNr", posten}, {"ReserveCodeNr", reserve}});
  ImZiel("Einer", "31 33");
  ASSERT_EQ(Ergebnis(), "1 Einer 50"); // 32 and 33
  Werten(31);
  EXPECT_EQ(Ergebnis(), "1 Einer 60");
}

// Where the controls have an order, and time alone counts.
TEST_F(ChipListenTest, ARaceCountsAStolenControlAndChecksAllCardsAgainWhenItsCourseWasWrong)
{
  const TWerte fehlstempel{{"NCKen1", int(ncFehlstempel)}};
  ImZiel("Vorn", "31 32 33");
  ImZiel("Ohne", "31 99@0:20:00 33", fehlstempel);
  ImZiel("Verkehrt", "32 31 33", fehlstempel);
  ImZiel("Disqu", "31 33", {{"NCKen1", int(ncDisqualifiziert)}});
  ImZiel("Zwei", "31", fehlstempel);
  Laeufer("Draussen");

  Open("TZRRptZielChipsFehlstempelForm");
  // Vorn is complete and Draussen has no card, so neither is listed; the disqualified runner is.
  EXPECT_EQ(Zeilen({fidNachname, fidZeit}), "Ohne Fehlst, Verkehrt Fehlst, Disqu Disqu, Zwei Fehlst");
  // The row follows the course, with dashes for the missing 32, and the foreign 99 comes last with
  // a star. Times count from the start at 0:05:00, so 99 at 0:20:00 shows 15:00.
  EXPECT_EQ(Zeilen({fidStempel}, 2).remove('\2').section(", ", 0, 1).simplified(),
            "1(31) 2(32) 3(33) Z_Finishpunch *99, 1:00 ----- 16:00 40:00 15:00");
  Picture("Fehlstempel");

  // Makes Werten open the other list instead of refreshing this one.
  List = nullptr;
  PostenWerten = "TZRRptZielChipsPostenWertenForm";
  Werten(32);
  // Ohne and Verkehrt now have 32 in its place. A disqualification stays even on a complete card,
  // and Zwei still lacks 33.
  EXPECT_EQ(Zeilen({fidNachname, fidZeit}), "Ohne 40:00, Verkehrt 40:00, Disqu Disqu, Zwei Fehlst");
  Werten(32);
  EXPECT_EQ(LastLog(), "+++ Anzahl korrigierte Teilnehmer: 0");

  Aendern("Bahnen1", 1, {{"CodeNr3", QVariant()}}); // 33 was never there
  List = OpenList("TZRRptZielChipsCodeKontrolleForm");
  // Opening this list checks the cards again. Zwei has 31 and the counted 32, which is now the
  // whole course; the others do not change and are not listed.
  EXPECT_EQ(Zeilen({fidNachname, fidZeit}), "Zwei 40:00");
  Aendern("Bahnen1", 1, {{"CodeNr3", 34}});
  Click(List->miRefresh);
  // Nobody has 34, so the four valid cards lose their time. Disqu, the fourth runner entered,
  // keeps his status and is not among them.
  EXPECT_EQ(LastLog(), "+++ Anzahl korrigierte Teilnehmer: 4");
  EXPECT_EQ(Wert("Teiln", 4, "NCKen1"), int(ncDisqualifiziert));
  Picture("CodeKontrolle");
}

TEST_F(ChipListenTest, TeamsThatShareOutACourseAreCheckedTogether)
{
  WKDaten->WKArt = 2;
  WKDaten->WriteWKCfg();
  Aendern("Bahnen1", 1, {{"CodeCheckTyp", 10}, {"PNrEnde1", 31}}); // 32 and 33 need one of the team
  const int anna = ImZiel("Anna", "31 32"), otto = ImZiel("Otto", "31"), eva = ImZiel("Eva", "31 33 32");
  Team("Duo", HE, {anna, otto});
  List = OpenList("TZRRptZielChipsCodeKontrolleForm");
  // The team lacks 33. It is listed once, under its first member, but both get the status; Eva has
  // everything herself, and 33 before 32 is allowed.
  EXPECT_EQ(Zeilen({fidNachname, fidZeit}), "Anna Fehlst");
  EXPECT_EQ(Wert("Teiln", otto, "NCKen1"), int(ncFehlstempel));
  EXPECT_EQ(Wert("Teiln", eva, "NCKen1"), int(ncOK));
  // With 33 on Otto's card and 32 on Anna's, the two have the course together.
  Auslesen(otto, "31 33", Start);
  Click(List->miRefresh);
  EXPECT_EQ(Wert("Teiln", otto, "NCKen1"), int(ncOK));
}

TEST_F(ChipListenTest, AStolenControlCountsOnAnEmitCardBehindItsReading)
{
  // On this card 250 follows the punches, at the very time of the reading.
  ChangeChip(ImZiel("Emil", "31 33 250@0:50:00"), [](TChipSatz &satz) {
    satz.ChipVersion = EmitChip;
    satz.LeseZeit.Time = QTime(10, 50);
    satz.LastPostenStempel = {EmitLastCode, 0, Zeit("0:45:00")};
  });
  ASSERT_EQ(Ergebnis(), "1 Emil 40");
  // The second run must find 32 already counted and leave the 60 as they are.
  for (int run = 0; run < 2; ++run) {
    Werten(32);
    EXPECT_EQ(Ergebnis(), "1 Emil 60");
  }
}

TEST_F(ChipListenTest, AHiddenCodeIsCountedByItsReserveAndAFailureIsNotCounted)
{
  WKDaten->HiddenCodeMode = true;
  WKDaten->WriteWKCfg();
  // In this mode the punch of 132 counts for 32 and that of 32 itself does not: Hat needs no
  // correction, but Braucht does.
  Neu("PosReserv1", {{"CodeNr", 32}, {"ReserveCodeNr", 132}});
  ImZiel("Hat", "132");
  ImZiel("Braucht", "31 32");
  std::optional<TFullDisk> full;
  // The disk gets full only after OK, so it is the saving of the correction that fails. The runner
  // is then named in the log and not counted.
  Werten(32, [&] { full.emplace(); });
  full.reset();
  EXPECT_TRUE(LogText(List).contains("Nicht korrigiert: A Braucht")) << LogText(List);
  EXPECT_EQ(LastLog(), "+++ Anzahl korrigierte Teilnehmer: 0");
  Werten(32);
  EXPECT_EQ(Zeilen({fidNachname, fidScoreErgebnis}), "Braucht 30");
}

TEST_F(ChipListenTest, TheChipListShowsPunchesFinishAndMissingControls)
{
  const int anna = ImZiel("Anna", "32 99");
  ImZiel("Lang", QString("31 ").repeated(15) + "32 33");
  Laeufer("Draussen");
  Open("TTolvaRptZielChipsForm");
  // Each 1 is a runner and each 2 a line below. Codes and times take two lines for Anna; the 17
  // punches and the finish of Lang need four.
  EXPECT_EQ(ListShape(List), "_?122?12222_");
  // The star marks controls that were not punched, and they have no time; 99 has no points in
  // brackets.
  EXPECT_EQ(Zeilen({fidStempel}, 2).remove('\2').section(", ", 0, 1).simplified(),
            "32(20) 99 Z_Finishpunch *31 *33, 10:06:00 10:07:00 10:45:00");
  EXPECT_EQ(Zeilen({fidLesezeit, fidManuellZeit}), "12:00:00, 12:00:00");

  Control<QAbstractButton>(*List, "fld_NurBearbeitet")->setChecked(true);
  Click(List->miRefresh);
  EXPECT_EQ(LastLog(), " - Keine Chips gefunden -");
  // A time set by hand, a minute after the reading at 12:00:00, makes the card an edited one.
  ChangeChip(anna, [](TChipSatz &satz) { satz.ManuellZeit = satz.LeseZeit.DateTime().addSecs(60); });
  // With every column of the punches hidden, their lines must vanish too instead of staying empty.
  TRptLabelListe &columns = List->ReportWriter.RptLabelListe[2];
  for (int i = 0; i < columns.Count(); ++i)
    columns.Edit(i).ShowField = false;
  Click(List->miRefresh);
  EXPECT_EQ(Zeilen({fidNachname, fidManuellZeit}), "Anna 12:01:00");
  EXPECT_FALSE(ListShape(List).contains('2'));
}

TEST_F(ChipListenTest, CheckPunchesOutsideTheToleranceAreListed)
{
  // 3:00 and 5:00 are still within the tolerance, 2:59 and 5:01 are not. The time also serves as
  // card number, by which the station's record is matched below.
  for (const QString check : {"0:02:59", "0:03:00", "0:05:00", "0:05:01", "0:04:00"})
    ChangeChip(ImZiel(check, "31", {{"ChipNr1", Zeit(check)}}),
               [&](TChipSatz &satz) { satz.CHeckStempel.CodeZeit = Zeit(check); });
  ImZiel("Ohne", "31");
  // The card's own 0:04:00 would pass, but the station has 0:01:00 for it; that time is listed,
  // marked with #.
  Station(Zeit("0:04:00"), 10, "0:01:00");
  const int vorher = ImZiel("Vor der Nullzeit", "31", {{"Start1", Zeit("0:00:30")}, {"ChipNr1", 77}});
  // A negative time lies before the zero time: 9:59:00, one and a half minutes before this start.
  ChangeChip(vorher, [](TChipSatz &satz) { satz.CHeckStempel = {1, -1, -ZeitMinute}; });
  // A day less a minute is 9:59:00 again, one day later. Only the time of day may count, so this
  // runner is not listed.
  Station(77, 10, ZeitTag - ZeitMinute); // the station's date is wrong
  Open("TTolvaRptZielChipsPruefStempelForm");
  EXPECT_EQ(Zeilen({fidCheckStempel}), "10:02:59, 10:05:01, 10:01:00#");
  EXPECT_EQ(LastLog(), "+++ Anzahl Chips: 3");
  Picture("Pruefstempel");
}

TEST_F(ChipListenTest, Code99IsCountedByControl)
{
  ImZiel("SI", "31 32@0:10:00 99@0:10:01");
  Open("TTolvaRptZielChipsEmit99Form");
  // A 99 on an SI card is not counted, even one second after a control.
  EXPECT_EQ(Zeilen({fidText}, TZeile::Kopf), "Keine Code 99 aufgetreten");
  for (const auto &[name, stempel] : {std::pair{"Spaet", "32@0:20:00 99@0:20:03 31@0:25:00 99@0:25:04"},
                                      {"Frueh", "32@0:15:00 99@0:15:01 33@0:16:00 99@0:16:00"}})
    ChangeChip(ImZiel(name, stempel), [](TChipSatz &satz) { satz.ChipVersion = EmitChip; });
  Click(List->miRefresh);
  // 32 was punched three times, the SI card included, and two of these have a 99 behind them. It
  // belongs to the control before it up to 3 seconds later, so the one 4 seconds after 31 is left
  // out.
  EXPECT_EQ(Zeilen({fidCodeNr, fidAnzahl, fidSumme}, 2).section(", ", 1), "32 2 3, 33 1 1");
  EXPECT_EQ(Zeilen({fidStempelCode, fidStempel, fidNachname, fidPunkte}),
            "32 10:15:00 Frueh 50, 32 10:20:00 Spaet 30, 33 10:16:00 Frueh 50");
  Picture("Emit99");
}

TEST_F(ChipListenTest, TeamsAreListedWithTheControlsOverTheSpread)
{
  AllowSpread("1:00");
  Team("Knapp", HE, {ImZiel("K1", "31@0:10:00"), ImZiel("K2", "31@0:11:00")});
  // A punch at 0:00:00 has no usable time and cannot be compared, so this team is no error.
  Team("Ohne Zeit", HE, {ImZiel("O1", "31@0:00:00"), ImZiel("O2", "31@0:11:00")});
  Open("TTolvaRptZielTeamStempelDiffForm");
  EXPECT_EQ(LastLog(), "\1***** Keine Fehler");
  Team("Weit", HE, {ImZiel("W1", "31@0:11:01 32@0:20:00"), ImZiel("W2", "31@0:10:00 32@0:20:00")});
  Click(List->miRefresh);
  EXPECT_EQ(List->spAuswahl->fld_Anz->text(), "3/3");
  // The members are 1:01 apart at 31, which is lost, while 32 gives its 20.
  EXPECT_EQ(Zeilen({fidMannschaft, fidName, fidScoreErgebnis}), "Weit A W1 / A W2 20");
  EXPECT_EQ(Zeilen({fidCodeNr, fidStartzeit, fidZielzeit, fidDifferenz}, 2), "31 10:10:00 10:11:01 1:01");
}

TEST_F(ChipListenTest, SlipsAreForReadCardsInTheFormatThatWasChosenLast)
{
  ImZiel("Anna", "31");
  Laeufer("Draussen");
  Open("TTolvaRptZielChipsSchnellwertungAuswahlForm");
  EXPECT_EQ(Zeilen({fidNachname}), "Anna");
  EXPECT_EQ(List->LabelLayout.ReportId, 5500902);
  Control<QAbstractButton>(*List, "fld_SplitExt")->setChecked(true);
  // The choice takes effect at once and is still there when the list is opened anew.
  EXPECT_EQ(List->LabelLayout.ReportId, 5500903);
  CloseWindow(List);
  Open("TTolvaRptZielChipsSchnellwertungAuswahlForm");
  EXPECT_EQ(List->LabelLayout.ReportId, 5500903);
  EXPECT_TRUE(PdfPages(WriteOutput(List, TOutput::LabelPdf, Folder("Out"))).join("").contains("A Anna"));
}

class PostenWertenTest : public TMainTest
{
};

TEST_F(PostenWertenTest, BeginsAtTheEvaluationOfCardsWhichThenShowsTheNewScore)
{
  Auslesen(1, "31@0:10:00");
  Start();
  Run("miZielChipsAuswerten");
  TWindowForm *auswerten = Forms().first();
  const TGridView *grid = Control<TGridView>(*auswerten, "tvWorkGridDB");
  int row = 0;
  // The row is looked up by its id, so the order of the grid does not matter.
  while (row < grid->RowCount() && grid->Value(row, "IdNr") != 1)
    ++row;
  EXPECT_EQ(grid->Text(row, "Ergebnis"), "20");
  // This event has other values: 31 gives 20, then 33 adds 40 and 32 adds 30.
  for (const auto &[codeNr, ergebnis] : {std::pair{"33", "60"}, {"32", "90"}}) { // the second time the list is open
    // The copy in the capture is needed because before C++20 a lambda cannot capture a structured
    // binding.
    OnNextDialog([codeNr = codeNr](QWidget &dialog) {
      Control<QComboBox>(dialog, "fld_CodeNr")->setCurrentText(codeNr);
      Click(Control<QWidget>(dialog, "btn_OK"));
    });
    Click(Control<QWidget>(*auswerten, "miPostenWerten"));
    // The wait lets events run until the grid, which nobody touches, shows the new score by
    // itself.
    EXPECT_TRUE(QTest::qWaitFor([&, soll = ergebnis] { return grid->Text(row, "Ergebnis") == soll; }, 60'000));
  }
}

} // namespace
