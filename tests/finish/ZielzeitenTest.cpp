/*
 * Types finish times into the entry form as an operator would and compares what is then stored,
 * listed, ranked and printed. OpenEingabe has to come first: it puts the form into List, on which
 * Type, Enter and Zeilen work. Type sends keypad keys to whatever has the focus, while Enter fills
 * the named fields. Stand then reads the runner's record from the event, so an entry that only
 * looks right on the screen does not pass. Where a question is due, its answer is handed to Script
 * before the entry that raises it.
 */
#include "finish/ZielTest.h"
#include "foundation/messages/MessageDlg.h"
#include "kit/PdfKit.h"

namespace {

class ZielzeitenTest : public TZielTest
{
protected:
  using TZielTest::TZielTest;

  void OpenEingabe()
  {
    UseFilePrinters(Folder("Out"), {"Test"});
    // The answer must be in place before the form opens and its mode is switched, as the dialog
    // would otherwise find nobody to deal with it.
    OnNextDialog([](QWidget &) {}); // printer and paper of the automatic slips
    Open("TZRZielZeitnahmeManuellForm");
    Control<QComboBox>(*List, "fld_SchnellwModus")->setCurrentIndex(1);
  }
  void Enter(const QString &startNr, const QString &ziel, int ncKen)
  {
    for (const auto &[name, text] : {std::pair{"fld_StartNr", startNr}, {"fld_Ziel", ziel}}) {
      auto *edit = Control<QLineEdit>(*List, name);
      // Typing an empty text sends no keys, so without the deletion the rest of a refused entry
      // would stay in the field.
      edit->selectAll();
      QTest::keyClick(edit, Qt::Key_Delete);
      QTest::keyClicks(edit, text);
    }
    Control<QComboBox>(*List, "fld_NcKen")->setCurrentIndex(ncKen);
    QTest::keyClick(Control<QWidget>(*List, "fld_NcKen"), Qt::Key_Return);
  }
  // Finish, running time and status of stage 1, as in "50:30/45:30/0"; a time that is missing
  // leaves its place empty, as in "//2".
  QString Stand(int idNr)
  {
    return QString("%1/%2/%3")
        .arg(TWKZeit(Wert("Teiln", idNr, "Ziel1").toInt()).RptText(),
             TWKZeit(Wert("Teiln", idNr, "Zeit1").toInt()).RptText(), Wert("Teiln", idNr, "NCKen1").toString());
  }
};

TEST_F(ZielzeitenTest, WhatIsTypedOnTheKeypadStandsInTheNextResult)
{
  const int anna = Laeufer("Anna"), otto = Laeufer("Otto"), eva = ImZiel("Eva", "31 32 33");
  Auslesen(anna, "31 32", Start);
  // This entry for a second card shares the number 101, yet typing 101 must still find Anna
  // without complaint.
  Laeufer("Zweitchip", {{"StartNr", 101}, {"ClubNr", BckChipClubNr}, {"KatNr", ReserveKatNr}});
  OpenEingabe();
  // The commas part hours, minutes and seconds of the clock: 10:50:30 is 50:30 after zero at
  // 10:00, and 45:30 after her start at 10:05.
  Type("101 10,50,30 ");
  // Each plus moves the status on by one, so two give 2 and the four for Eva give 4.
  Type("102 ++ ");
  Type("103 ++++ "); // from OK again
  EXPECT_EQ(Stand(anna), "50:30/45:30/0");
  EXPECT_EQ(Stand(otto), "//2"); // not the time that stood in the field
  EXPECT_EQ(Stand(eva), "45:00/40:00/4");
  EXPECT_EQ(Zeilen({fidNachname, fidZielzeit, fidZeit}),
            "Anna 10:50:30 45:30, Otto Aufg, Eva 10:45:00 Disqu, *** alte Zielzeit: 10:45:00 40:00");
  // Anna's card has the controls 31 and 32, worth 10 + 20 points. Eva keeps her finish time but
  // loses her place.
  EXPECT_EQ(Ergebnis(), "1 Anna 30, Eva Disqu, Otto Aufg");
  TakePicture(*List, "Zielzeiten");
  TakePdfPictures(WriteOutput(List, TOutput::Pdf, Folder("Out")), "Zielzeiten_page");

  // The three entries wait for their slips; printing the labels must bring the count back to zero.
  EXPECT_EQ(List->miLabel->text(), "Schnellwertung [3]");
  OnNextDialog([](QWidget &dialog) { Click(Control<QWidget>(dialog, "btn_OK")); });
  const QString labels = WriteOutput(List, TOutput::Labels, Folder("Out"));
  EXPECT_TRUE(PdfPages(labels).join("").contains(QRegularExpression("(?s)Anna.*45:30.*Otto.*Aufg.*Eva")))
      << PdfPages(labels).join("");
  EXPECT_EQ(List->miLabel->text(), "Schnellwertung [0]");
}

TEST_F(ZielzeitenTest, ATimeWithHundredthsMakesRoomForTheNextOne)
{
  const int anna = Laeufer("Anna"), otto = Laeufer("Otto");
  OpenEingabe();
  List->fld_ZeitFormat->SetWKZeitFormat(SSMMSSHH);
  Type("101 10,50,30,25 102 10,51,30,50 "); // each fills the field
  EXPECT_EQ(Wert("Teiln", anna, "Ziel1"), Zeit("0:50:30,25"));
  EXPECT_EQ(Wert("Teiln", otto, "Ziel1"), Zeit("0:51:30,50"));
}

TEST_F(ZielzeitenTest, WrongEntriesChangeNothingAndATimeIsLostOnlyWhenTheUserSaysSo)
{
  const int da = ImZiel("Da", "31"), ohneStart = Laeufer("OhneStart", {{"Start1", KeineZeit}});
  const int doppelt = Laeufer("Doppelt1", {{"StartNr", 7}});
  Laeufer("Doppelt2", {{"StartNr", 7}});
  const int leader = Laeufer("Team1", {{"StartNr", 8}});
  // Both runners with number 8 are in one team, which earns another message than the unrelated
  // pair with number 7.
  Team("Team", HE, {leader, Laeufer("Team2", {{"StartNr", 8}})});
  const QString vorher = "45:00/40:00/0";
  const struct {
    QString StartNr, Ziel;
    int NCKen, Antwort;
    QString Marke;
    int IdNr;
    // The rows run in order on the same event, so each starts from what the last one left.
    // 10:05:00 is refused although it equals the start, as no running time would remain. 10:30:00
    // raises no question because the row before has removed the old finish.
    QString Stand;
  } faelle[] = {
      {"", "10:30:00", ncOK, 0, "Eingabe fehlt", da, vorher},
      {"999", "10:30:00", ncOK, 0, "Startnummer unbekannt", da, vorher},
      {"7", "10:30:00", ncOK, 0, "Mehrere Teilnehmer haben diese Startnummer", doppelt, "//0"},
      {"8", "10:30:00", ncOK, 0, "Mehrfache Startnummer eines Teams", leader, "//0"},
      {"102", "", ncAufgegeben, 0, "Keine Startzeit eingetragen fuer diese Startnummer", ohneStart, "//0"},
      {"102", "", ncNichtAngetreten, 0, "", ohneStart, "//1"},
      {"102", "", ncNichtAngetreten, 0, "", ohneStart, "//1"},
      {"101", "10:05:00", ncOK, 0, "Zielzeit frueher als Startzeit", da, vorher},
      {"101", "", ncOK, mrNo, "", da, vorher},
      {"101", "", ncNichtAngetreten, mrNo, "", da, vorher},
      {"101", "", ncNichtAngetreten, mrYes, "", da, "//1"},
      {"101", "10:30:00", ncOK, 0, "", da, "30:00/25:00/0"},
      {"101", "", ncOK, mrYes, "", da, "//0"},
  };
  OpenEingabe();
  for (const auto &fall : faelle) {
    // The trace gives the index of the row, since all rows fail at the same lines.
    SCOPED_TRACE(&fall - faelle);
    if (fall.Antwort)
      Script.Expect("bereits eine gueltige Zielzeit", fall.Antwort);
    Enter(fall.StartNr, fall.Ziel, fall.NCKen);
    EXPECT_EQ(Marke(), fall.Marke);
    EXPECT_EQ(Stand(fall.IdNr), fall.Stand);
  }
  // 77 minutes are no time, and the status typed along with them must not be stored either.
  Enter("101", "10:77:00", ncDisqualifiziert);
  EXPECT_EQ(Stand(da), "//0");
}

TEST_F(ZielzeitenTest, AnEntryThatCannotBeStoredIsToldAndStaysInTheFields)
{
  const int anna = Laeufer("Anna");
  OpenEingabe();
  {
    // The disk is full only within this block, so the second try below can succeed.
    const TFullDisk full;
    Script.Expect("");
    Type("101 10,50,30 ");
  }
  EXPECT_EQ(Stand(anna) + Zeilen({fidName}), "//0");
  // Two Enters and no digits: they can store the time only if number and time are still in their
  // fields.
  Type("  ");
  EXPECT_EQ(Stand(anna), "50:30/45:30/0");
}

// Runs the same form on an event with two stages.
class ZielzeitenEtappenTest : public ZielzeitenTest
{
public:
  ZielzeitenEtappenTest()
      : ZielzeitenTest(2)
  {
  }
};

TEST_F(ZielzeitenEtappenTest, EachStageHasItsOwnTimesAndItsOwnMissingRunners)
{
  const int anna = Laeufer("Anna", {{"MldKen2", true}, {"Start2", Start}});
  // Otto is entered for stage 2 only, so he must not be missed in stage 1.
  Laeufer("Otto", {{"MldKen1", false}, {"MldKen2", true}});
  OpenEingabe();
  List->fld_Etappe->SetValue(2);
  EXPECT_TRUE(LogText(List).contains("Etappe wurde geaendert Etappe 2"));
  Enter("101", "10:30:00", ncOK);
  // Stand looks at stage 1, so the empty times show that the entry went to stage 2 alone, where
  // 10:30 less 10:05 gives 25:00.
  EXPECT_EQ(Stand(anna), "//0");
  EXPECT_EQ(Wert("Teiln", anna, "Zeit2"), Zeit("0:25:00"));

  Open("TZRRptZielReportsPruefenForm");
  EXPECT_EQ(Zeilen({fidNachname}), "Anna");
  List->fld_Etappe->SetValue(2);
  EXPECT_EQ(Zeilen({fidNachname, fidZeit}), "Otto, Anna 25:00");
}

TEST_F(ZielzeitenTest, ATypedFinishOutlastsAChangeOfTheSettings)
{
  const int anna = ImZiel("Anna", "31 32");
  // The card says 45:00 and the operator will type 50:00, so it shows at once if the check takes
  // the finish from the card.
  ChangeChip(anna, [](TChipSatz &satz) { satz.ZielStempel.CodeZeit = Zeit("0:45:00"); });
  OpenEingabe();
  Enter("101", "10:50:00", ncOK);
  for (const bool isPunched : {false, true}) {
    WKDaten->EtappeChipOptions[1].PunchZielzeit = isPunched;
    WKDaten->WriteWKCfg();
    WKDaten->CheckEtappeStempelZeiten(1);
    EXPECT_EQ(Stand(anna), "50:00/45:00/0");
  }
}

TEST_F(ZielzeitenTest, WhoGivesUpLeavesHisTeamOrEndsItsRun)
{
  const int anna = ImZiel("Anna", "31 32"), eva = ImZiel("Eva", "31 32"), udo = Laeufer("Udo");
  const int trio = Team("Trio", HE, {anna, eva, udo});
  OpenEingabe();
  Script.Expect("fuer die ganze Mannschaft", mrNo);
  Enter("103", "", ncAufgegeben);
  // With No only Udo is out, and the team keeps its 30 points under Anna.
  EXPECT_EQ(Ergebnis(), "1 Anna 30, Udo Aufg");
  Script.Expect("fuer die ganze Mannschaft", mrYes);
  Enter("102", "", ncAufgegeben);
  // With Yes Eva becomes the leader and her status ends the team's run; Anna's own status stays
  // OK.
  EXPECT_EQ(Wert("Team", trio, "LeaderIdNr"), eva);
  EXPECT_EQ(Wert("Teiln", anna, "NCKen1"), ncOK);
}

} // namespace
