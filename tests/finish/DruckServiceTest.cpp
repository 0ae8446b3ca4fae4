#include "foundation/controls/Choice.h"
#include "kit/DemoTest.h"
#include "kit/ListKit.h"
#include "kit/PdfKit.h"
#include "kit/RennenTest.h"
#include "scoring/EtappenTabellen.h"
#include "simulator/SimStation.h"

namespace {

class DruckServiceTest : public TDemoTest
{
protected:
  void SetUp() override
  {
    TDemoTest::SetUp();
    Aendern("Teiln", 1, {{"Vorname", "Anton"}, {"Name", "Berger"}, {"ChipNr1", 8000001}});
    UseFilePrinters(Folder("Jobs"), {"Test"});
    ConfirmPrinter();
    Service = OpenList("TTolvaRptErgDruckServiceForm");
  }

  static void ConfirmPrinter()
  {
    OnNextDialog([](QWidget &dialog) { Click(Control<QWidget>(dialog, "btn_OK")); });
  }

  TVNCheckbox *Option(const QString &name) const { return Control<TVNCheckbox>(*Service, name); }
  void SwitchOn(const QString &name) const
  {
    ConfirmPrinter();
    Option(name)->setChecked(true);
  }

  static QList<QWidget *> KatWindows()
  {
    QList<QWidget *> windows = QApplication::topLevelWidgets();
    windows.removeIf([](QWidget *form) { return !form->inherits("TRptErgKategorienForm") || form->isHidden(); });
    return windows;
  }

  // The texts printed since the last call, in their order.
  QStringList Jobs() const
  {
    QFileInfoList files = QDir(Folder("Jobs")).entryInfoList({"*.pdf"});
    std::ranges::sort(files, {}, [](const QFileInfo &file) { return file.baseName().section('_', 1).toInt(); });
    QStringList texts;
    for (const QFileInfo &file : files) {
      texts += PdfPages(file.filePath()).join(' ').simplified();
      TakePdfPictures(file.filePath(), QString("service_") +
                                           testing::UnitTest::GetInstance()->current_test_info()->name() +
                                           file.baseName());
      QFile::remove(file.filePath());
    }
    return texts;
  }

  QString Log() const { return ListText(Service, {fidChipNr, fidName, fidText}); }
  // A card that gets no signal.
  void InsertUntilLogged(const QString &card)
  {
    const QString before = Log();
    Station.Insert(card);
    EXPECT_TRUE(QTest::qWaitFor([&] { return Log() != before; }, 20000));
    Station.Remove();
  }

  TSimStation Station;
  QPointer<TBaseReportForm> Service;
};

TEST_F(DruckServiceTest, PrintsTheSlipAndTheResultsOfTheClassOnceForACard)
{
  SwitchOn("fld_PrintSplitErg");
  SwitchOn("fld_PrintOffzErg");
  Aendern("Teiln", 1, {{"XtraPunkte1", 4000}}); // after the windows were opened
  EXPECT_TRUE(Station.Read("8000001"));
  const QStringList jobs = Jobs();
  ASSERT_EQ(jobs.size(), 3);
  EXPECT_TRUE(jobs[0].contains("Anton Berger") && jobs[0].contains("+4000")) << jobs[0];
  for (const QString &list : jobs.mid(1)) {
    EXPECT_TRUE(list.contains("Druck-Service 8000001 Anton Berger") && list.contains(" 1 Anton Berger")) << list;
    EXPECT_FALSE(list.contains(Wert("Kat", 2, "KatLang").toString())) << "his class only";
  }
  EXPECT_FALSE(jobs[1].contains("Zwischenzeiten"));
  EXPECT_TRUE(jobs[2].contains("Zwischenzeiten"));

  EXPECT_TRUE(Station.Read("8000001"));
  InsertUntilLogged("8000999");
  EXPECT_EQ(Jobs().size(), 0);
  EXPECT_EQ(Log(), "8000001 Anton Berger Schnellwertung/Offiziell/Zwischenzeiten\n8000999 *** Chip nicht gefunden");
  Aendern("Teiln", 11, {{"ChipNr1", 8000011}}); // who has not been at the finish yet
  InsertUntilLogged("8000011");
  EXPECT_TRUE(Log().endsWith("\n8000011 *** Noch nicht eingelesen")) << Log();
  EXPECT_EQ(Jobs().size(), 0);
  TakePicture(*Service, "service");
  TakePdfPictures(WriteOutput(Service, TOutput::Pdf, Folder("Out")), "service_log");
  TakePicture(*KatWindows().first(), "service_class");
}

TEST_F(DruckServiceTest, TheExtendedSlipHasTheBestOfTheClass)
{
  Aendern("Teiln", 2, {{"Name", "Siegerin"}, {"XtraPunkte1", 4000}});
  SwitchOn("fld_LabelSplitExt");
  EXPECT_TRUE(Station.Read("8000001"));
  const QString slip = Jobs().join('|');
  EXPECT_TRUE(slip.contains("Anton Berger") && slip.contains("Siegerin")) << slip;
  EXPECT_EQ(Log(), "8000001 Anton Berger Erweitertes Format");
}

TEST_F(DruckServiceTest, OfSeveralRunnersWithOneCardTheLastOneGetsHisSlip)
{
  Aendern("Teiln", 2, {{"Name", "Siegerin"}, {"ChipNr1", 8000001}});
  const int reserve = Neu("Teiln", {{"Name", "Reserve"}, {"KatNr", ReserveKatNr}});
  TEtappenTabellen tabellen(1);
  const auto gelesen = [&](int idNr, int stunde) {
    TChipSatz satz(TChipSatzCfg(1), idNr);
    satz.ChipNr = 8000001;
    satz.LeseZeit = QDateTime(QDate(2026, 5, 9), QTime(stunde, 0));
    ASSERT_TRUE(satz.WriteToDB(tabellen.ChipDB, false));
    Click(Service->miRefresh); // forgets the last card
  };
  gelesen(1, 11);
  EXPECT_TRUE(Station.Read("8000001"));
  EXPECT_TRUE(Jobs().join(' ').contains("Anton Berger"));
  gelesen(2, 12);
  EXPECT_TRUE(Station.Read("8000001"));
  EXPECT_TRUE(Jobs().join(' ').contains("Siegerin"));
  gelesen(reserve, 13); // it waits for its runner
  InsertUntilLogged("8000001");
  EXPECT_TRUE(Log().endsWith("*** Chip nicht gefunden")) << Log();
}

TEST_F(DruckServiceTest, AnEmitCardThatTheFinishHasReadGetsItsSlip)
{
  CloseWindow(Service);
  Station.Unplug();
  WKDaten->ChipSystem = 0;
  WKDaten->WriteWKCfg();
  Aendern("Teiln", 11, {{"Vorname", "Emil"}, {"Name", "Moser"}, {"ChipNr1", 204711}});
  TChipSatz satz(TChipSatzCfg(1), 11);
  satz.ChipVersion = EmitChip;
  satz.ChipNr = 204711;
  satz.LeseZeit = QDateTime(QDate(2026, 5, 9), QTime(11, 0));
  satz.Stempel = Stempel("31@0:40:00 33 250@1:00:00");
  satz.LastPostenStempel = {EmitLastCode, 0, Zeit("1:00:00")};
  TEtappenTabellen tabellen(1);
  ASSERT_TRUE(satz.WriteToDB(tabellen.ChipDB, false));

  TSimStation reader(TSimStation::Emit250);
  ConfirmPrinter();
  Service = OpenList("TTolvaRptErgDruckServiceForm");
  reader.Insert("204711 start@10:00:00 31@10:40:00 33@10:41:00");
  EXPECT_TRUE(RunUntil([&] { return !Log().isEmpty(); }));
  EXPECT_EQ(Log(), "204711 Emil Moser Schnellwertung");
  const QStringList jobs = Jobs();
  ASSERT_EQ(jobs.size(), 1);
  EXPECT_TRUE(jobs[0].contains("Emil Moser")) << jobs[0];
}

TEST_F(DruckServiceTest, APrinterThatRefusesSaysSoAndTheCardPrintsAtTheNextTry)
{
  for (const QString output : {"Schnellwertung", "Offiziell"}) {
    if (output == "Offiziell") {
      Option("fld_PrintLabel")->setChecked(false);
      SwitchOn("fld_PrintOffzErg");
      Click(Service->miRefresh); // forgets the last card
    }
    {
      const TReadOnlyFolder jam(Folder("Jobs"));
      InsertUntilLogged("8000001");
    }
    EXPECT_TRUE(Log().contains("8000001 *** Ausdruck abgebrochen Fehler beim Zugriff auf den Drucker")) << Log();
    EXPECT_EQ(Jobs().size(), 0);
    EXPECT_TRUE(Station.Read("8000001"));
    EXPECT_EQ(Jobs().size(), 1);
    EXPECT_TRUE(Log().endsWith("\n8000001 Anton Berger " + output)) << Log();
  }
}

TEST_F(DruckServiceTest, AResultIsOnAsLongAsItHasItsWindowAndAPrinter)
{
  OnNextDialog([](QWidget &) {});
  Option("fld_PrintOffzErg")->setChecked(true);
  EXPECT_FALSE(Option("fld_PrintOffzErg")->isChecked());
  EXPECT_EQ(KatWindows().size(), 0);

  SwitchOn("fld_PrintOffzErg");
  ASSERT_EQ(KatWindows().size(), 1);
  EXPECT_TRUE(CloseWindow(KatWindows().first()));
  EXPECT_TRUE(QTest::qWaitFor([&] { return !Option("fld_PrintOffzErg")->isChecked(); }, 60'000));
  EXPECT_TRUE(Station.Read("8000001"));
  EXPECT_EQ(Jobs().size(), 1);

  SwitchOn("fld_PrintOffzErg");
  QWidget &list = *KatWindows().first();
  Click(Control<QWidget>(list, "miAddLayout"));
  OnNextDialog([](QWidget &) {}); // another layout has another printer
  Control<TVNCombobox>(list, "fld_LayoutNamen")->setCurrentIndex(0);
  EXPECT_TRUE(QTest::qWaitFor([&] { return !Option("fld_PrintOffzErg")->isChecked(); }, 60'000));

  Option("fld_PrintLabel")->setChecked(false);
  SwitchOn("fld_PrintSplitErg");
  EXPECT_TRUE(CloseWindow(Service));
  EXPECT_EQ(KatWindows().size(), 0);
  ConfirmPrinter();
  Service = OpenList("TTolvaRptErgDruckServiceForm");
  EXPECT_TRUE(Option("fld_PrintSplitErg")->isChecked());
  EXPECT_EQ(KatWindows().size(), 1);
}

class RennenDruckTest : public TRennen<DruckServiceTest>
{
};

TEST_F(RennenDruckTest, TheTotalOfAllStagesIsPrintedToo)
{
  OpenZeitlauf();
  WKDaten->aktEtappe = Etappen;
  WKDaten->WriteWKCfg();
  ConfirmPrinter();
  Service = OpenList("TZRRptErgDruckServiceForm");
  Option("fld_PrintLabel")->setChecked(false);
  SwitchOn("fld_PrintOffzErgGesamt");
  EXPECT_TRUE(Station.Read("2000001"));
  const QStringList jobs = Jobs();
  ASSERT_EQ(jobs.size(), 1);
  EXPECT_TRUE(jobs[0].contains("Gesamt-Ergebnis") && jobs[0].contains("2000001 Anna Berger")) << jobs[0];
  EXPECT_TRUE(jobs[0].contains("2 Anna Berger") && jobs[0].contains("2:02:00")) << jobs[0];
}

TEST_F(RennenDruckTest, IndividualCoursesCanBeSeparated)
{
  OpenZeitlauf();
  ConfirmPrinter();
  Service = OpenList("TZRRptErgDruckServiceForm");
  SwitchOn("fld_PrintOffzErg");
  ASSERT_EQ(KatWindows().size(), 1);
  Control<TVNCheckbox>(*KatWindows().first(), "fld_BahnTrennen")->setChecked(true);
  EXPECT_TRUE(Station.Read("2000011"));
  const QString list = Jobs().last();
  EXPECT_TRUE(list.contains("H60 - Kurz (1)") && list.contains("H60 - Lang (1)")) << list;
  TakePicture(*KatWindows().first(), "service_courses");
}

} // namespace
