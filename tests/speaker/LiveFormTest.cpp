// The windows of the speaker, with mouse and keys.
#include "entries/WKCursor.h"
#include "finish/ZielTest.h"
#include "foundation/controls/VNMemoEdit.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/FormIni.h"
#include "kit/GridKit.h"
#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"
#include "simulator/SimStation.h"
#include "speaker/FunkNetz.h"
#include "speaker/StempelAblage.h"
#include "speaker/windows/ZRSpBiografieForm.h"
#include "speaker/windows/ZRSpDisplayForm.h"
#include "speaker/windows/ZRSpPrewarnForm.h"
#include "speaker/windows/ZRSpSpeakerForm.h"

namespace {

// A second program on an event: it gets the event folder, a settings folder of its own and the
// port, and receives until the test kills it or ten minutes have gone.
const TProcessStep Server("Monitor", [](const QStringList &arguments) {
  const TMessageScript quiet;
  SetUserFoldersRoot(arguments[1]);
  const TTolvaAppCfg appCfg;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  const auto server = OpenWindow<TZRSpMonOnlineServerForm>();
  StartEmpfang(server->Empfang, arguments[2].toInt());
  return int(RunUntil([] { return false; }, 600'000));
});

class LiveFormTest : public TZielTest
{
protected:
  // The race runs now, so that the clock of the windows fits.
  void SetUp() override
  {
    TZielTest::SetUp();
    // An hour ago, with date and time taken from the same value, so that a run just after midnight
    // begins on the day before.
    const QDateTime start = QDateTime::currentDateTime().addSecs(-3600);
    WKDaten->EtappeNzDatum[1] = start.date();
    // Milliseconds to hundredths: 10:00 is 36000000 ms and becomes 3600000.
    WKDaten->EtappeNullZeit[1] = start.time().msecsSinceStartOfDay() / 10;
    WKDaten->WriteWKCfg();
    // 31 is visited twice, so one code makes two radio controls, at positions 1 and 3. A runner's
    // first punch there counts for 1 and the next for 3.
    const int kat = Kat("DE", {{"BahnNr1", Bahn("Schleife", {31, 32, 31})}});
    DE = kat;
    for (const int pNr : {1, 3})
      Neu("SpKat1", {{"KatNr", kat}, {"PNr", pNr}, {"CodeNr", 31}});
    // They start at 0:30:00 with the numbers 201 to 203, so a punch at 0:40:00 is a split of
    // 10:00. They share card 300; a test that sends a card number has to change it first.
    for (const char *name : {"Anna", "Berta", "Clara"})
      Laeuferinnen += Teiln(QString(name) + " Muster", kat, 1,
                            {{"StartNr", 201 + Laeuferinnen.size()}, {"Start1", Zeit("0:30:00")}, {"ChipNr1", 300}});
  }
  // Goes past card and network and stores a punch at 31 for the IdNr directly.
  void Funk(int idNr, const QString &zeit) { TStempelAblage(1).Eintragen(idNr, 31, Zeit(zeit), {}); }

  // At the first radio control of the class.
  QPointer<TZRSpDisplayForm> OpenAnzeigetafel(const QString &library)
  {
    // Set before the window loads the library, whose calls are then found in this file.
    qputenv("SCOREBOARD_LOG", AnzeigeLog().toUtf8());
    TIniFile ini(GetFormIniName(6100));
    ini.WriteString("DisplayDriver", "DisplayDLL", JoinPath(qApp->applicationDirPath(), library));
    ini.WriteString("DisplayDriver", "OutputFolder", Folder("Out"));
    ini.WriteString("TZRSpDisplayForm", "DisplayClass", "DE");
    ini.WriteInteger("TZRSpDisplayForm", "DisplayControl", 2);
    ini.Save();
    return OpenWindow<TZRSpDisplayForm>();
  }
  QString AnzeigeLog() const { return JoinPath(Folder("Out"), "calls"); }
  QString AnzeigeCalls() const // since it was asked last
  {
    const QString text = QFile::exists(AnzeigeLog()) ? ReadTextFile(AnzeigeLog()).replace('\r', "").trimmed() : "";
    // With the file gone, the next call sees new entries alone. No file gives an empty text.
    QFile::remove(AnzeigeLog());
    return text;
  }

  int DE = 0;
  QList<int> Laeuferinnen;
};

TEST_F(LiveFormTest, AWrongSplitTimeIsDeletedAndAnotherMoved)
{
  Funk(Laeuferinnen[0], "0:40:00");
  Funk(Laeuferinnen[1], "0:41:00");
  Aendern("Teiln", Laeuferinnen[0], {{"Ziel1", Zeit("0:55:00")}, {"Zeit1", Zeit("0:25:00")}});
  const auto form = OpenWindow<TZRSpSpeakerForm>();
  form->fld_AuswKat->setCurrentIndex(form->fld_AuswKat->findText("DE"));
  TGridView *grid = Control<TGridView>(*form, "tvKat");
  // A second split counts only with its place in brackets; anything else in the cell gives a dash.
  const auto zeiten = [&](int idNr) {
    const int row = grid->FindRow("IdNr", idNr);
    return grid->Text(row, "ZwZeit1") + " | " +
           (grid->Text(row, "ZwZeit2").contains('(') ? grid->Text(row, "ZwZeit2") : "-");
  };
  EXPECT_EQ(grid->Column("ZwZeit1")->Caption(), "1 (31)");
  EXPECT_EQ(zeiten(Laeuferinnen[0]), "10:00 (1) | -");
  EXPECT_EQ(zeiten(Laeuferinnen[1]), "11:00 (2) | -");
  EXPECT_GE(grid->CellRect(0, grid->Column("ZwZeit1")).width(), grid->fontMetrics().horizontalAdvance("1:10:00 (12)"))
      << "there is room for what is still to come";
  TakePicture(*form, "speaker");

  // The answer is prepared first. The menu item only arms the move, and the click on a split time
  // carries it out.
  Script.Expect("201  Anna Muster", mrYes);
  Click(form->miMovePunch);
  ClickCell(grid, grid->FindRow("IdNr", Laeuferinnen[0]), "ZwZeit1");
  // The time goes from position 1 to position 3, as both have code 31.
  EXPECT_TRUE(zeiten(Laeuferinnen[0]).endsWith(" | 10:00 (1)")) << zeiten(Laeuferinnen[0]);

  Click(form->miDeletePunch);
  ClickCell(grid, 0, "Name"); // no split time: nothing happens
  EXPECT_TRUE(form->miDeletePunch->isEnabled());
  Script.Expect("202  Berta Muster", mrYes);
  Click(form->miDeletePunch);
  ClickCell(grid, grid->FindRow("IdNr", Laeuferinnen[1]), "ZwZeit1");
  EXPECT_FALSE(zeiten(Laeuferinnen[1]).contains('(')) << zeiten(Laeuferinnen[1]);

  auto *ziel = Control<TVNWKZeitEdit>(*form, "fld_ZielIntervall");
  auto *zwischen = Control<TVNWKZeitEdit>(*form, "fld_ZwiIntervall");
  // In hundredths of a second: the second interval is raised to a multiple of the first, so 12 s
  // with 5 s gives 15 s. A first one of 0 becomes 3 s, and 9 s already fits that.
  for (const auto &[getippt, gilt] : {std::pair{std::pair{500, 1200}, std::pair{500, 1500}}, {{0, 900}, {300, 900}}}) {
    ziel->SetWert(getippt.first);
    zwischen->SetWert(getippt.second);
    Click(form->btn_OKView);
    EXPECT_EQ(std::pair(ziel->Wert(), zwischen->Wert()), gilt);
  }

  form->fld_SuchStartNr->setFocus();
  TypeText("203");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(grid->Value(grid->FocusedRow(), "IdNr"), Laeuferinnen[2]);

  // With positions 1 and 3 there are now six to choose from; the five that are kept end with 43.
  for (int code = 41; code <= 44; ++code)
    Neu("SpKat1", {{"KatNr", DE}, {"PNr", code}, {"CodeNr", code}, {"Show", false}});
  Click(form->miRefresh);
  EXPECT_EQ(grid->Value(grid->FocusedRow(), "IdNr"), Laeuferinnen[2]);
  for (int row = 0; row < form->fld_FunkPosten->count(); ++row)
    form->fld_FunkPosten->SetChecked(row, true);
  Script.Expect("Es koennen nur max. 5 Funkposten angezeigt werden.", mrOk);
  Click(form->btn_OKFunkPosten);
  EXPECT_EQ(grid->Column("ZwZeit5")->Caption(), "43 (43)");
}

TEST_F(LiveFormTest, APunchThatAnotherProcessReceivesIsOnTheBoardAndNew)
{
  // A card of her own, since the three share 300 and the punch could not be assigned.
  Aendern("Teiln", Laeuferinnen[1], {{"ChipNr1", 302}});
  TIniFile ini(GetFormIniName(6010));
  for (const char *interval : {"FinishInt", "PunchInt"})
    ini.WriteInteger("Speaker", interval, 20);
  ini.Save();
  const auto form = OpenWindow<TZRSpSpeakerForm>();
  form->fld_AuswKat->setCurrentIndex(form->fld_AuswKat->findText("DE"));
  TGridView *grid = Control<TGridView>(*form, "tvKat");

  const int port = FreePort();
  const auto server = TProcessStep::Start("Monitor", {EventFolder(), Folder("Server"), QString::number(port)});
  TStempelSender sender(TStempelArt::Chiffriert);
  bool isArrived = false;
  // A minute ago by the real clock, which lies within the race that SetUp let begin an hour ago.
  const QDateTime um = QDateTime::currentDateTime().addSecs(-60);
  sender.OnOpen = [&] {
    // Sent once the connection stands. Qt counts Sunday as 7, and % 7 makes it 0.
    sender.Send(1, {"Wald", opControl, 31, 302, um.date().dayOfWeek() % 7, um.time().msecsSinceStartOfDay() / 10});
  };
  sender.OnSent = [&](const QList<int> &) { isArrived = true; };
  sender.OnFailed = [](const QList<int> &) {};
  sender.OnStatus = [](TStempelSender::TStatus) {};
  sender.SetZiel({"127.0.0.1", port});
  sender.Open();
  // The other process may take a while to start, hence the long limit.
  EXPECT_TRUE(RunUntil([&] { return isArrived; }, 60'000));
  const auto text = [&] { return grid->Text(grid->FindRow("IdNr", Laeuferinnen[1]), "ZwZeit1"); };
  // Nothing in this process tells the window of the punch; it has to find it in the event by
  // itself.
  EXPECT_TRUE(RunUntil([&] { return text().endsWith(" (1)"); }, 60'000)) << text();
  TakePicture(*form, "speaker-neu");
  server->kill();
  server->waitForFinished(-1);
}

TEST_F(LiveFormTest, WhoChangesTheClassLeavesTheBoardAsTheSpeakerHasArrangedIt)
{
  TIniFile ini(GetFormIniName(6010));
  ini.WriteInteger("Speaker", "FinishInt", 20);
  ini.Save();
  const auto form = OpenWindow<TZRSpSpeakerForm>();
  form->fld_AuswKat->setCurrentIndex(form->fld_AuswKat->findText("DE"));
  TGridView *grid = Control<TGridView>(*form, "tvKat");
  for (const int nr : {0, 1})
    grid->SetValue(grid->FindRow("IdNr", Laeuferinnen[nr]), "Sel", true);
  grid->FocusRow(grid->FindRow("IdNr", Laeuferinnen[1]));
  // Changes Anna's class past the window and waits until it has noticed. The rows expected are the
  // blanks plus one: 202 203 are two. The numbers are sorted, as their order is not the point
  // here, and the row in use must still be Berta's.
  const auto mit = [&](int katNr, const QString &alle) {
    Aendern("Teiln", Laeuferinnen[0], {{"KatNr", katNr}});
    EXPECT_TRUE(RunUntil([&] { return grid->RowCount() == alle.count(' ') + 1; }, 20'000)) << alle;
    QStringList nummern = ShownTexts(grid, "StartNr").split(' ');
    nummern.sort();
    EXPECT_EQ(nummern.join(' '), alle);
    EXPECT_EQ(grid->Value(grid->FocusedRow(), "IdNr"), Laeuferinnen[1]);
  };
  mit(Kat("Andere"), "202 203");
  form->fld_ShowSel->setChecked(true);
  EXPECT_EQ(ShownTexts(grid, "StartNr"), "202") << "the marks stay";
  Aendern("Teiln", Laeuferinnen[0], {{"KatNr", DE}});
  // There should be no change to wait for, so some time is given in which a wrong one would show.
  RunUntil([] { return false; }, 600);
  EXPECT_EQ(ShownTexts(grid, "StartNr"), "202") << "who comes is not marked";
  form->fld_ShowSel->setChecked(false);
  mit(DE, "201 202 203");
  TWKCursor teiln("Teiln");
  ASSERT_TRUE(teiln.Locate("IdNr", Laeuferinnen[2]));
  // Clara goes without a wait of her own; the call below sees both changes together.
  teiln.Delete();
  mit(Kat("Dritte"), "202"); // the other one was deleted
}

TEST_F(LiveFormTest, ThePrewarningShowsTheClassOfTheRunnerInUse)
{
  Funk(Laeuferinnen[0], "0:55:00");
  Funk(Laeuferinnen[1], "0:54:00");
  TIniFile ini(GetFormIniName(6020));
  ini.WriteInteger("Prewarn", "UpdateInt", 20);
  ini.Save();
  const auto form = OpenWindow<TZRSpPrewarnForm>();
  form->fld_Posten->setCurrentIndex(form->fld_Posten->findText("31"));
  TGridView *grid = Control<TGridView>(*form, "tvPrewarn");
  EXPECT_EQ(ShownTexts(grid, "StartNr"), "202 201") << "the newest last";
  form->fld_ShowQuickResult->setChecked(true);
  ClickCell(grid, 1, "Name");
  EXPECT_EQ(ShownTexts(form->tvQR, "StartNr"), "202 201");
  EXPECT_EQ(ShownTexts(form->tvQR, "Pl"), "1 2");
  const int andere = Kat("Andere"); // in the middle of the race
  Click(form->miRefresh);
  // There and back, so that Anna's row changes its class in place both times while Berta's stays
  // DE.
  for (const auto &[kat, text] : {std::pair<int, QString>{andere, "DE Andere"}, {DE, "DE DE"}}) {
    Aendern("Teiln", Laeuferinnen[0], {{"KatNr", kat}});
    EXPECT_TRUE(RunUntil([&] { return ShownTexts(grid, "Kat") == text; }, 20'000)) << ShownTexts(grid, "Kat");
  }
  ClickCell(grid, 1, "Name");
  Aendern("Teiln", Laeuferinnen[0], {{"Name", "Meister"}});
  Click(form->miRefresh);
  EXPECT_EQ(grid->Text(grid->FocusedRow(), "Name"), "Anna Meister");
  const QRect name = grid->CellRect(1, grid->Column("Name"));
  QTest::mouseDClick(grid->viewport(), Qt::LeftButton, {}, name.center());
  // Close to the right edge, where the short name does not cover the background.
  EXPECT_EQ(grid->viewport()->grab().toImage().pixelColor(name.right() - 4, name.center().y()), QColor(0, 255, 255))
      << "a mark is seen in the row in use, too";
  TakePicture(*form, "vorwarnung");

  // The window must go on with the old intervals: the next punch still appears, and the settings
  // still hold 20 after closing.
  for (const char *name : {"fld_UpdateIntervall", "fld_WatchTime", "fld_ClearHighlight"}) // while somebody types
    Control<TVNWKZeitEdit>(*form, name)->SetWert(KeineZeit);
  Click(form->btn_OKView); // is refused
  RunUntil([] { return false; }, 500);
  Funk(Laeuferinnen[2], "0:56:00");
  EXPECT_TRUE(RunUntil([&] { return ShownTexts(grid, "StartNr") == "202 201 203"; }, 20'000));
  EXPECT_TRUE(CloseWindow(form));
  EXPECT_EQ(TIniFile(GetFormIniName(6020)).ReadInteger("Prewarn", "UpdateInt", 0), 20);
}

TEST_F(LiveFormTest, ANoteLandsAtItsRunnerAndComesBackFromAFile)
{
  const auto form = OpenWindow<TZRSpBiografieForm>();
  // Opening the window has made a row for each runner.
  EXPECT_EQ(Anzahl("SpMemo"), Anzahl("Teiln"));
  TGridView *grid = Control<TGridView>(*form, "tvWorkGridDB");
  ClickCell(grid, grid->FindRow("StartNr", 202), "Name");
  form->fld_SpMemoText->selectAll();
  form->fld_SpMemoText->setFocus();
  const QString text = "Dreifache \"Meisterin\"; seit 1999\nWohnt in Berg";
  form->fld_SpMemoText->insertPlainText(text);
  // Sorting moves the rows while the text is still open, and the click below goes to another
  // runner. The note must land at Berta all the same.
  ClickHeader(grid, "StartNr"); // the note is not stored yet
  grid->SortBy("StartNr", TGridSort::Descending);
  ClickCell(grid, 0, "Name");
  // Another field of the same row, so both changes have to survive: the text from here and SpVIP
  // from there.
  Aendern("SpMemo", Laeuferinnen[1], {{"SpVIP", true}}); // at another computer
  Click(form->btn_Post);
  EXPECT_EQ(Wert("SpMemo", Laeuferinnen[1], "Text"), QString(text).replace('\n', "\r\n"));
  EXPECT_TRUE(Wert("SpMemo", Laeuferinnen[1], "SpVIP").toBool());
  EXPECT_EQ(Wert("SpMemo", Laeuferinnen[0], "Text"), "-----");
  form->fld_SpMemoText->selectAll();
  // Would replace the selection with 300 characters; the field takes none of them and keeps the
  // old text.
  form->fld_SpMemoText->insertPlainText(QString(300, 'x'));
  EXPECT_EQ(form->fld_SpMemoText->Text(), text) << "too long";
  TakePicture(*form, "biografien");

  form->fld_SpMemoText->insertPlainText(" und in Tal");
  Aendern("SpMemo", Laeuferinnen[1], {{"Text", "Meisterin, sagt ein anderer"}});
  // Now both sides have changed the text. The question shows the stored one; the answer No leaves
  // it there, and Cancel then loads it.
  Script.Expect("Text: Meisterin, sagt ein anderer", mrNo);
  Click(form->btn_Post);
  Click(form->btn_Cancel);
  EXPECT_EQ(form->fld_SpMemoText->Text(), "Meisterin, sagt ein anderer");
  EXPECT_TRUE(CloseWindow(form));

  List = OpenList("TZRRptSpBiografieForm");
  const QString datei = WriteOutput(List, TOutput::CSV, Folder("Out"));
  EXPECT_TRUE(ReadTextFile(datei).contains("Meisterin"));
}

TEST_F(LiveFormTest, TheScoreboardGetsItsCallsInTheirOrder)
{
  Funk(Laeuferinnen[0], "0:40:00");
  const auto calls = [this] { return AnzeigeCalls(); };
  const auto form = OpenAnzeigetafel("libscoreboard_library.so");
  EXPECT_EQ(calls(), "InitDevice");
  TGridView *grid = Control<TGridView>(*form, "tvKat");
  grid->FocusRow(grid->FindRow("StartNr", 202));
  Click(form->btn_TVShowTime);
  EXPECT_EQ(calls(), "") << "the board is not active";
  Click(form->btn_TVActivate);
  // By the race clock she started half an hour ago, so she has been running for 30 odd minutes and
  // is 20 odd behind the leader's 10:00. The pattern leaves the rest open.
  EXPECT_TRUE(calls().contains(QRegularExpression("^DrawDisplay\\|2\nShowDescription\\|DE\\|\\|Posten 1 "
                                                  "\\(31\\)\\|2\nShowLeadingRunner\\|1\\|201\\|10:00\\|0:00\\|Anna "
                                                  "Muster\nShowRunnerPlace\\|\nShowRunner\\|202\\|Berta "
                                                  "Muster\\|Berg\\|\nShowRunnerTime\\|3\\d:\\d\\d\\|\\+2\\d:\\d\\d$")));
  TakePicture(*form, "anzeigetafel");
  Funk(Laeuferinnen[1], "0:39:00");
  // Drops what the window may have called since the last look.
  calls();
  Click(form->btn_TVShowTime);
  // 0:39:00 less 0:30:00 is 9:00, which beats Anna's 10:00 and puts Berta first.
  EXPECT_TRUE(calls().endsWith("ShowRunnerPlace|1\nShowRunnerTime|9:00|0:00"));
  Click(form->btn_ShowList); // the library throws on the way
  // The exception must not bring the window down: the calls made before it are in the log, and the
  // window can still be closed.
  const QString list = calls();
  EXPECT_TRUE(list.startsWith("ClearList|2\nShowList|/DE_1 (31)_")) << list;
  EXPECT_TRUE(CloseWindow(form));
  EXPECT_EQ(calls(), "CloseDevice");
}

TEST_F(LiveFormTest, AScoreboardThatKnowsTwoCallsGetsThese)
{
  Funk(Laeuferinnen[0], "0:40:00");
  const auto form = OpenAnzeigetafel("libscoreboard_runner.so");
  TGridView *grid = Control<TGridView>(*form, "tvKat");
  grid->FocusRow(grid->FindRow("StartNr", 201));
  Click(form->btn_TVActivate);
  // The library has just two of the functions. The buttons for the others must do no harm, and the
  // log shows that they add no call.
  for (QAbstractButton *button :
       {form->btn_ShowClockTime, form->btn_StopClockTime, form->btn_ShowList, form->btn_ListUp, form->btn_ListDown,
        form->btn_ClearList, form->btn_TVStopTime, form->btn_TVRestart})
    Click(button);
  EXPECT_TRUE(CloseWindow(form));
  EXPECT_EQ(AnzeigeCalls(), "ShowRunner|201|Anna Muster|Berg|\nShowRunnerTime|10:00|0:00");
}

TEST_F(LiveFormTest, InterimResultsRankAtAControlAndAreValidXML)
{
  Funk(Laeuferinnen[0], "0:41:00");
  Funk(Laeuferinnen[1], "0:40:00");
  Funk(Laeuferinnen[1], "0:50:00");
  // She has given up and has no split, but stays in the list.
  Aendern("Teiln", Laeuferinnen[2], {{"NCKen1", int(ncAufgegeben)}});
  const auto open = [this] {
    List = OpenList("TZRRptErgSpKategorienForm");
    return Zeilen({fidNachname, fidVorname, fidStempel, fidZwischenPlatz});
  };
  EXPECT_EQ(open(), "1 (31) 3 (31), Muster Anna 11:00 2, Muster Berta 10:00 20:00 1 1, Muster Clara");
  ClickCell(List->tvReportAuswahl, List->tvReportAuswahl->FindRow("KatNr", DE), "ChipZeit"); // it stays selected
  Control<QComboBox>(*List, "fld_SortIndex")->setCurrentIndex(1);
  TakePicture(*List, "zwischen-wahl");
  Click(Control<QWidget>(*List, "btn_SaveFunkPosten"));
  Click(List->miRefresh);
  // The character \001 stands before the time and the place at position 1. An octal escape ends
  // after three digits, so \00110:00 is that character followed by 10:00.
  const QString gereiht =
      "1 (31) 3 (31), Muster Berta \00110:00 20:00 \0011 1, Muster Anna \00111:00 \0012, Muster Clara";
  EXPECT_EQ(Zeilen({fidNachname, fidVorname, fidStempel, fidZwischenPlatz}), gereiht);
  TakePicture(*List, "zwischenergebnis");
  EXPECT_EQ(IOFSchemaErrors(WriteOutput(List, TOutput::XML, Folder("Out"))), "");
  const QString csv = ReadTextFile(WriteOutput(List, TOutput::CSV, Folder("Out")));
  EXPECT_TRUE(csv.contains("0016_V12")) << csv.left(200);
  // Position, code, time and place follow one another for each control: 1;31;10:00;1 and then
  // 3;31;20:00;1.
  EXPECT_TRUE(csv.contains(";1;31;10:00;1;3;31;20:00;1;")) << csv;

  // Another choice, and at another computer Clara goes and Anna gets a new class: without a refresh.
  ClickCell(List->tvReportAuswahl, List->tvReportAuswahl->FindRow("KatNr", DE), "ChipZeit");
  auto *posten = Control<TVNAdvancedListbox>(*List, "fld_FunkPosten");
  posten->SetChecked(0, false);
  Click(Control<QWidget>(*List, "btn_SaveFunkPosten"));
  // The list still has the old rows, so the export must cope with a runner in another class and
  // with one who has none.
  Aendern("Teiln", Laeuferinnen[0], {{"KatNr", Kat("Neu")}});
  Aendern("Teiln", Laeuferinnen[2], {{"KatNr", {}}});
  const QString neu = ReadTextFile(WriteOutput(List, TOutput::CSV, Folder("Out")));
  EXPECT_TRUE(neu.contains(";3;31;20:00;1;") && !neu.contains(";1;31;")) << neu;
  EXPECT_EQ(IOFSchemaErrors(WriteOutput(List, TOutput::XML, Folder("Out"))), "");
  // Back to the first state, so that the reopened list can be compared with gereiht again.
  Aendern("Teiln", Laeuferinnen[0], {{"KatNr", DE}});
  Aendern("Teiln", Laeuferinnen[2], {{"KatNr", DE}});
  ClickCell(List->tvReportAuswahl, List->tvReportAuswahl->FindRow("KatNr", DE), "ChipZeit");
  posten->SetChecked(0, true);
  Control<QComboBox>(*List, "fld_SortIndex")->setCurrentIndex(1);
  Click(Control<QWidget>(*List, "btn_SaveFunkPosten"));
  Click(List->miRefresh);
  EXPECT_TRUE(CloseWindow(List));
  EXPECT_EQ(open(), gereiht) << "the choice is kept";
  EXPECT_TRUE(CloseWindow(List));
  // The start at 0:45:00 lies after her punch at 0:41:00. The split would be minus 4:00 and must
  // not be shown.
  Aendern("Teiln", Laeuferinnen[0], {{"Start1", Zeit("0:45:00")}, {"Zeit1", 0}}); // her start was typed too late
  EXPECT_FALSE(open().contains("4:00"));
  EXPECT_EQ(Zeilen({fidVorname, fidPlatz, fidZeit}), ", Berta, Anna ZeitUeb, Clara Aufg");
  EXPECT_TRUE(CloseWindow(List));
  Aendern("Teiln", Laeuferinnen[0], {{"Start1", Zeit("0:30:00")}, {"Zeit1", KeineZeit}});
  Team("Duo", DE, {Laeuferinnen[1], Laeuferinnen[2]});
  EXPECT_FALSE(open().contains("Clara")) << "her team counts through its leader";
  EXPECT_EQ(IOFSchemaErrors(WriteOutput(List, TOutput::XML, Folder("Teams"))), "");
}

} // namespace
