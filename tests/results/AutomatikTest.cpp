// Lists that run with nobody beside them. Their timers are rung by hand; a box that a test does not expect fails it.

#include "ErgebnisTest.h"
#include "foundation/messages/MessageDlg.h"
#include "kit/ServerKit.h"
#include "platform/files/IniFile.h"
#include "scoring/ScoreAuswertung.h"

#include <malloc.h>

namespace {

// The finish on another computer stores a card with all controls.
const TProcessStep Ziel("ZielLiestAus", [](const QStringList &arguments) {
  TTolvaAppCfg cfg;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  const auto closeEvent = qScopeGuard([] { WKDaten.reset(); });
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  TScoreAuswertung auswertung(1);
  auswertung.Satz.ChipVersion = 8;
  auswertung.Satz.ZielStempel.CodeZeit = 30 * ZeitMinute;
  for (int i = 1; i <= 4; ++i)
    auswertung.Satz.Stempel.Add(0, 30 + i, i * ZeitMinute);
  if (!teiln.Locate("IdNr", arguments[1].toInt()))
    return 1;
  auswertung.StoreSatz(teiln);
  return 0;
});

class AutomatikTest : public TErgebnisTest, protected TLoopbackServer
{
protected:
  void SetUp() override
  {
    TErgebnisTest::SetUp();
    HE = Kat("HE", Lang);
    DE = Kat("DE", Lang);
    Laeufer("Otto Moser", HE, Berg, "31 32", "0:30:00");
    Laeufer("Anna Berger", DE, Berg, "33", "0:40:00");
  }
  void FillWindow()
  {
    for (int i = 0; i < 60; ++i)
      Laeufer(QString("Nummer %1").arg(i), HE, Berg, "", QString("0:%1:00").arg(i));
  }
  void Ring(const char *name) // the live display has the second of two clocks
  {
    for (QTimer *timer : List->findChildren<QTimer *>(name))
      if (timer->isActive())
        QMetaObject::invokeMethod(timer, "timeout");
  }
  void Turn() { Ring("ErgAutoTimer"); }
  void Roll(int ticks)
  {
    while (ticks-- > 0)
      Ring("ErgAutoScrollTimer");
  }
  void Press(const char *name) { Control<QAbstractButton>(*List, name)->click(); }
  bool IsChecked(const char *name) { return Control<QAbstractButton>(*List, name)->isChecked(); }
  static void AnswerDialog(const QString &fileName = {})
  {
    OnNextDialog([fileName](QWidget &dialog) {
      if (!fileName.isEmpty())
        Control<QLineEdit>(dialog, "fld_Dateiname")->setText(fileName);
      Click(Control<QWidget>(dialog, "btn_OK"));
    });
  }
  QString Klassen() const { return Text({fidKatKurz}, TZeile::Kopf); }

  int HE = 0, DE = 0;
};

TEST_F(AutomatikTest, AsksOnceAndThenTriesAFailedOutputAgain)
{
  Open("Kategorien", 5500003);
  auto *intervall = Control<TVNWKZeitEdit>(*List, "fld_AutoIntervall");
  intervall->SetWert(KeineZeit);
  Script.Expect("Intervall fuer die Automatik");
  Press("btn_AutoStart");
  intervall->SetWert(500);
  Script.Expect("kuerzer als 10 Sekunden", mrNo);
  Press("btn_AutoStart");
  EXPECT_FALSE(List->IsAutoReport);

  intervall->SetWert(ZeitStunde);
  UseFilePrinters(Folder("Drucker"), {"Test"});
  OnNextDialog([](QWidget &) {}); // the printer's is cancelled
  Press("btn_AutoStart");
  EXPECT_FALSE(IsChecked("fld_AutoDrucken"));
  const QString folder = Folder("Web"), file = JoinPath(folder, "Ergebnis.csv");
  AnswerDialog(file);
  Check("fld_AutoExport");
  EXPECT_TRUE(ReadTextFile(file).contains("Moser"));

  Laeufer("Eva Neu", DE, Berg, "34", "0:40:00");
  {
    const TReadOnlyFolder locked(folder);
    Turn();
  }
  EXPECT_TRUE(List->stf_Hint->text().contains("Exportieren: Datei konnte nicht")) << List->stf_Hint->text();
  TakePicture(*List, "AutomatikMitFehler");
  Turn();
  EXPECT_TRUE(ReadTextFile(file).contains("Neu"));
  EXPECT_FALSE(List->stf_Hint->text().contains("Exportieren"));

  Press("btn_AutoStop");
  QFile::remove(file);
  Turn();
  EXPECT_FALSE(QFile::exists(file));
  EXPECT_TRUE(std::ranges::all_of(List->Ausgabe, &TAusgabe::ShowDialog));
}

TEST_F(AutomatikTest, WhoClicksWhileItRunsIsAskedAndToldOfAFailure)
{
  Open("Kategorien", 5500001);
  Check("fld_AutoDrucken", false);
  Check("fld_AutoGeaendert", false);
  Press("btn_AutoStart");
  OnNextDialog([](QWidget &) {}); // a cancelled dialog has set nothing, so it comes again
  Click(List->miPublish);
  const QString folder = Folder("Web"), file = JoinPath(folder, "Ergebnis.html");
  AnswerDialog(file);
  Check("fld_AutoPublish");
  EXPECT_TRUE(QFile::remove(file));
  {
    const TReadOnlyFolder locked(folder);
    Script.Expect("Ergebnis.html");
    Click(List->miPublish);
  }

  AnswerDialog(file); // the large list has settings of its own
  Check("fld_VorlergGross");
  QFile::remove(file);
  Turn();
  EXPECT_EQ(List->ReportWriter.ReportId, 5500002);
  EXPECT_TRUE(QFile::exists(file));
}

TEST_F(AutomatikTest, AsksForThePrinterOfAnotherLayoutBeforeItPrints)
{
  const QString folder = Folder("Drucker");
  UseFilePrinters(folder, {"Beleg", "Buero"});
  const auto choosePrinter = [] {
    OnNextDialog([](QWidget &dialog) {
      Control<QComboBox>(dialog, "fld_DruckerName")->setCurrentText("Buero");
      Click(Control<QWidget>(dialog, "btn_OK"));
    });
  };
  Open("Kategorien", 5500003);
  Press("miAddLayout");
  choosePrinter();
  Press("btn_AutoStart");
  choosePrinter();
  Control<TVNCombobox>(*List, "fld_LayoutNamen")->setCurrentIndex(0);
  Turn();
  EXPECT_EQ(QDir(folder).entryList({"Buero*.pdf"}).size(), 3) << QDir(folder).entryList(QDir::Files).join(' ');
}

TEST_F(AutomatikTest, UploadsAtEveryTurnAndOutlastsAServerThatIsGone)
{
  const QString site = Folder("Site"), host = StartServer({"ftp", site, "", QString::number(FreePort())});
  const auto page = [&] { return ReadTextFile(JoinPath(site, "Ergebnis.html")); };
  Open("Kategorien", 5500003);
  Check("fld_AutoDrucken", false);
  Check("fld_AutoPublish");
  const std::function<void(QWidget &)> enterTarget = [&](QWidget &dialog) {
    if (!dialog.inherits("TVNWebServerDefForm")) // the progress box comes before it
      return OnNextDialog(enterTarget);
    for (const auto &[name, text] : TWerte{
             {"fld_ServerName", host}, {"fld_HostDirname", "/"}, {"fld_UserName", "olv"}, {"fld_Password", "geheim"}})
      Control<QLineEdit>(dialog, name)->setText(text.toString());
    Click(Control<QWidget>(dialog, "btn_OK"));
  };
  OnNextDialog([&](QWidget &dialog) {
    Control<QLineEdit>(dialog, "fld_Dateiname")->setText(JoinPath(Folder("Web"), "Ergebnis.html"));
    Control<QAbstractButton>(dialog, "fld_PublishToWeb")->setChecked(true);
    Click(Control<QWidget>(dialog, "btn_OK"));
    OnNextDialog(enterTarget);
  });
  Press("btn_AutoStart");
  EXPECT_TRUE(page().contains("Moser"));

  Laeufer("Eva Spaeter", DE, Berg, "34", "0:40:00");
  StopServer();
  Turn();
  EXPECT_TRUE(List->stf_Hint->text().contains("Publizieren: ")) << List->stf_Hint->text();
  EXPECT_FALSE(page().contains("Spaeter"));
  StartServer({"ftp", site, "", host.section(':', 1)});
  Turn();
  EXPECT_TRUE(page().contains("Spaeter"));
  EXPECT_FALSE(List->stf_Hint->text().contains("Publizieren"));
}

TEST_F(AutomatikTest, PrintsAChangedClassUntilItIsOnPaper)
{
  const QString drucker = Folder("Drucker");
  UseFilePrinters(drucker, {"Test"});
  Open("Kategorien", 5500001);
  AnswerDialog();
  Press("btn_AutoStart");
  EXPECT_EQ(Klassen(), "HE  (1/1), DE  (1/1)");
  Turn();
  EXPECT_TRUE(LogText(List).endsWith("+++ keine neuen Ergebnisse"));

  Laeufer("Eva Neu", DE, Berg, "34", "0:40:00");
  {
    const TReadOnlyFolder outOfOrder(drucker);
    Turn();
  }
  Turn();
  EXPECT_EQ(Klassen(), "DE  (2/2)");
  Turn();
  EXPECT_EQ(Klassen(), "");
  Script.Expect("wieder alle ausgewaehlten", mrOk);
  Press("btn_resetDrAuto");
  Turn();
  EXPECT_EQ(Klassen(), "HE  (1/1), DE  (2/2)");
}

TEST_F(AutomatikTest, PaperHasWhatIsNewAndThePageAllClasses)
{
  const QString drucker = Folder("Drucker"), page = JoinPath(Folder("Web"), "Ergebnis.html");
  UseFilePrinters(drucker, {"Test"});
  Open("Kategorien", 5500001);
  Check("fld_AutoPublish");
  const auto enterPage = [page](QWidget &dialog) {
    Control<QLineEdit>(dialog, "fld_Dateiname")->setText(page);
    Click(Control<QWidget>(dialog, "btn_OK"));
  };
  OnNextDialog([&](QWidget &dialog) {
    Click(Control<QWidget>(dialog, "btn_OK"));
    OnNextDialog(enterPage, "VNPublishForm");
  });
  const QString neue[] = {"HE  (1/1), DE  (1/1)", "DE  (2/2)", "", "HE  (2/2)", ""};
  for (int turn = 0; turn < 5; ++turn) {
    SCOPED_TRACE(turn);
    if (turn % 2 == 1)
      Laeufer("Neu", turn == 1 ? DE : HE, Berg, "34", "0:40:00");
    QFile::remove(page);
    if (turn == 0)
      Press("btn_AutoStart");
    else
      Turn();
    EXPECT_EQ(Klassen(), neue[turn]);
    const QString text = ReadTextFile(page);
    EXPECT_TRUE(text.contains("Moser") && text.contains("Berger") && !text.contains("+++")) << text;
  }
  EXPECT_EQ(QDir(drucker).entryList({"Test*.pdf"}).size(), 3);
}

TEST_F(AutomatikTest, AClassIsPutOutAgainWhenItShowsSomethingElse)
{
  SetWKArt(1);
  Aendern("ScoRegel1", 1, {{"GutPunkteNeedAll", false}}); // so that even 0 points would get a bonus
  const int erste = Laeufer("Eva Eins", DE, Berg, "31 32", "0:40:00"), zweiter = Teiln("Udo Zwei", DE, Berg);
  Team("Duo", DE, {erste, zweiter});
  Open("Kategorien", 5500001);
  Check("fld_AutoDrucken", false);
  Press("btn_AutoStart");
  EXPECT_TRUE(Text({fidPlatz, fidName, fidScoreErgebnis}).endsWith("1 Anna Berger 50, Duo: Eva Eins / Udo Zwei 0"));
  Turn();
  EXPECT_EQ(Klassen(), "");

  Auslesen(zweiter, ""); // tried out at the station before the start
  Turn();
  EXPECT_EQ(Klassen(), "");

  Auslesen(zweiter, "31 32"); // as many results as before
  Turn();
  EXPECT_EQ(Klassen(), "DE  (2/2)");
  EXPECT_TRUE(Text({fidPlatz, fidName, fidScoreErgebnis}).endsWith("1 Duo: Eva Eins / Udo Zwei 50"));
  Aendern("PosBes1", 32, {{"Score", 25}});
  Turn();
  EXPECT_EQ(Klassen(), "HE  (1/1), DE  (2/2)");
  Turn();
  EXPECT_EQ(Klassen(), "");
}

TEST_F(AutomatikTest, ATurnInTheMiddleOfAnExportOfEntriesLeavesItAsItIs)
{
  FillWindow();
  const auto meldungen = OpenList("TZRRptMldMeldungenKategorienForm");
  const auto entries = [&] { // behind the root, which tells when it was written
    return ReadTextFile(WriteOutput(meldungen, TOutput::XML, Folder("Out"))).section("<Event>", 1);
  };
  const QString undisturbed = entries();
  EXPECT_EQ(undisturbed.count("<PersonEntry>"), 62);

  Open("Kategorien", 5500003);
  const QString results = WriteOutput(List, TOutput::XML, Folder("Web"));
  Check("fld_AutoDrucken", false);
  Check("fld_AutoExport");
  AnswerDialog(results);
  Press("btn_AutoStart");
  QFile::remove(results);
  QTimer clock;
  clock.callOnTimeout([&] {
    const auto *bar = meldungen->findChild<QProgressBar *>("pb_Status");
    if (bar && bar->value() > 0) {
      clock.stop();
      Turn();
    }
  });
  clock.start(0);
  EXPECT_EQ(entries(), undisturbed);
  EXPECT_EQ(ReadTextFile(results).count("<PersonResult>"), 62);
}

TEST_F(AutomatikTest, ALongListRollsToItsEndBeforeTheNextTurn)
{
  FillWindow();
  Open("Bahnen", 5500013);
  Check("fld_AutoDrucken", false);
  Check("fld_AutoScroll");
  Press("btn_AutoStart");
  Laeufer("Eva Neu", DE, Berg, "34", "0:40:00");
  Turn();
  for (int ticks = 0; ticks < 100 && List->ReportGrid->ScrollPos() < List->ReportGrid->MaxScrollPos(); ++ticks)
    Roll(1);
  EXPECT_FALSE(Text({fidName}).contains("Neu"));
  Roll(1);
  EXPECT_TRUE(Text({fidName}).startsWith("Eva Neu"));
  EXPECT_EQ(List->ReportGrid->ScrollPos(), 0);
}

TEST_F(AutomatikTest, AThousandTurnsLeaveTheMemoryFlat)
{
  Open("Kategorien", 5500003);
  Check("fld_AutoDrucken", false);
  Check("fld_AutoPublish");
  const QString file = JoinPath(Folder("Web"), "Ergebnis.html");
  AnswerDialog(file);
  Press("btn_AutoStart");
  const auto bytesAfter = [this](int turns) {
    while (turns-- > 0) {
      Turn();
      QCoreApplication::processEvents();
    }
    return qint64(mallinfo2().uordblks);
  };
  const qint64 before = bytesAfter(50);
  QFile::remove(file);
  const qint64 grown = bytesAfter(1000) - before;
  RecordProperty("grown", int(grown));
  EXPECT_LT(grown, 100'000);
  EXPECT_TRUE(QFile::exists(file));
}

TEST_F(AutomatikTest, TheLiveDisplayFollowsAnotherComputerAndKeepsItsPlace)
{
  FillWindow();
  const int draussen = Teiln("Eva Neu", HE, Berg, {{"Start1", 0}});
  Open("LiveKategorien", 5530001);
  List->resize(1920, 1080);
  SelectAndRefresh(List, "1");
  const TVNReportGrid &grid = *List->ReportGrid;
  EXPECT_FALSE(List->mnReportMenue->isVisible() || List->spAuswahl->isVisible() || List->spReportLeft->isVisible());
  EXPECT_TRUE(grid.LineWidth() <= grid.ViewWidth() && grid.LineWidth() > 1800) << grid.LineWidth();
  EXPECT_GE(List->ReportWriter.DefaultRowHeight, 48);
  const auto topEntry = [&] { return List->ReportWriter.ZeilenListe[grid.RowAt(grid.ScrollPos())].IdNr; };
  Roll(15);
  const int top = topEntry(), pos = grid.ScrollPos();
  EXPECT_GT(pos, 0);

  const auto ziel = TProcessStep::Start("ZielLiestAus", {EventFolder(), QString::number(draussen)});
  ASSERT_TRUE(ziel->waitForFinished(-1) && ziel->exitCode() == 0);
  Turn();
  EXPECT_TRUE(Text({fidPlatz, fidName, fidScoreErgebnis}).startsWith("1 Eva Neu 130, 2 Otto Moser 30"));
  EXPECT_EQ(topEntry(), top);
  EXPECT_GT(grid.ScrollPos(), pos);
  for (int ticks = 0; ticks < 100 && grid.ScrollPos() > 0; ++ticks)
    Roll(1);
  EXPECT_EQ(grid.ScrollPos(), 0);
  TakePicture(*List, "Live");
}

TEST_F(AutomatikTest, TheTopLineOfTheLiveDisplayHasRoomForManyClasses)
{
  for (int i = 10; i < 50; ++i)
    Kat("H" + QString::number(i));
  Open("LiveKategorien", 5530001);
  List->tvReportAuswahl->SelectWhere([](const TGridRecord &) { return true; });
  Click(List->miRefresh);
  const auto *line = Control<QLabel>(*List, "lbl_TopHeader");
  EXPECT_TRUE(line->text().endsWith("H49"));
  EXPECT_TRUE(QTest::qWaitFor([&] { return line->height() >= line->heightForWidth(line->width()); }, 60'000));
  EXPECT_GT(line->width(), List->width() * 9 / 10);
  TakePicture(*List, "LiveVieleKategorien");
}

TEST_F(AutomatikTest, TheLiveDisplayOutlastsAnEventThatCannotBeReached)
{
  Open("LiveKategorien", 5530001);
  SelectAndRefresh(List, "2");
  const QString folder = EventFolder();
  ASSERT_TRUE(QDir().rename(folder, folder + "Weg"));
  Turn();
  Turn();
  EXPECT_TRUE(List->stf_Hint->isVisible() && !List->stf_Hint->text().isEmpty());
  EXPECT_EQ(Text({fidName}), "Anna Berger");
  ASSERT_TRUE(QDir().rename(folder + "Weg", folder));
  Laeufer("Eva Neu", DE, Berg, "34", "0:40:00");
  Turn();
  EXPECT_EQ(Text({fidName}), "Eva Neu, Anna Berger");
  EXPECT_FALSE(List->stf_Hint->isVisible());
}

TEST_F(AutomatikTest, TheLiveDisplayRemembersItsClassesOrAsksForThem)
{
  const std::pair<QString, QString> cases[] = {
      {"", ""}, {"all", "Moser, Berger"}, {"2;x;7;8;9;10;", "Berger"}, {"1;2;7;8;9;10;11;", ""}};
  Open("LiveKategorien", 5530001);
  const QString iniName = List->FormIniDateiName, section = List->objectName();
  for (const auto &[stored, listed] : cases) {
    CloseWindow(List);
    TIniFile(iniName).WriteString(section, "Selections", stored);
    TakeBeeps();
    Open("LiveKategorien", 5530001);
    EXPECT_EQ(Text({fidNachname}), listed);
    EXPECT_EQ(List->spAuswahl->isVisible(), listed.isEmpty());
    EXPECT_EQ(TakeBeeps().size(), listed.isEmpty());
  }
  List->tvReportAuswahl->SelectWhere([](const TGridRecord &) { return true; });
  Press("btn_SaveLiveCfg"); // does not start a display that would never roll
  Turn();
  EXPECT_EQ(Text({fidNachname}), "");
  SelectAndRefresh(List, "1;2");
  CloseWindow(List);
  EXPECT_EQ(TIniFile(iniName).ReadString(section, "Selections"), "All");
}

} // namespace
