// Results worked out by hand, as the services get them: once by a click, and again and again.

#include "entries/WKCursor.h"
#include "kit/RennenTest.h"
#include "online/WebTest.h"
#include "speaker/SpResult.h"
#include "speaker/StempelAblage.h"

#include <dlfcn.h>
#include <fstream>

namespace {

// Fixture for the result uploads. Laeufer keeps the runners of the opened race with their places
// and times; a test uploads by menu command, and CheckErgebnis compares the XML with them. Turn
// and CloseMeanwhile serve the automatic upload.
class ErgUploadTest : public TRennen<TWebTest>
{
protected:
  void SetUp() override
  {
    TRennen::SetUp();
    Laeufer = OpenRennen();
    // The last stage becomes the current one, since CheckErgebnis looks at Laeufe[Etappen - 1].
    WKDaten->aktEtappe = Etappen;
    WKDaten->WriteWKCfg();
    Start<TZRMainForm>();
  }

  // What the service got of each runner of a class with places: "place seconds" of the last stage.
  void CheckErgebnis(const QString &xml)
  {
    for (const TLaeufer &laeufer : Laeufer) {
      const TZeitPlatz &lauf = laeufer.Laeufe[Etappen - 1];
      if (lauf.Platz.isEmpty())
        continue;
      const bool istTeam = laeufer.Vorname() == "Tim"; // a list of all stages has the team as one person
      // An ordinary runner is found by first name. Tim runs in a team: if the list has team
      // results, his own member entry is taken, else the entry that carries both names of the
      // team.
      const QString ergebnis = !istTeam                       ? Von(xml, laeufer.Vorname(), "PersonResult")
                               : xml.contains("<TeamResult>") ? Von(xml, "Tim", "TeamMemberResult")
                                                              : Von(xml, "Tim Duo / Tom Duo", "PersonResult");
      // Only the first Position and Time of the entry count, as split times may follow. Zeit()
      // gives hundredths of a second and the XML has seconds: 0:30:00 is 180000, which becomes
      // 1800.
      EXPECT_EQ(Werte(ergebnis, "Position").section(' ', 0, 0) + ' ' + Werte(ergebnis, "Time").section(' ', 0, 0),
                lauf.Platz + ' ' + QString::number(Zeit(lauf.Zeit) / 100))
          << qPrintable(laeufer.Name + ergebnis);
    }
  }

  TBaseReportForm *OpenUpload(const QString &befehl)
  {
    Run(befehl);
    return qobject_cast<TBaseReportForm *>(Forms().value(0));
  }
  // Fires the timer by hand instead of waiting for the interval. An inactive timer is left alone,
  // so an upload seen after Turn also proves that the automatic is still running.
  static void Turn(TBaseReportForm *list)
  {
    for (QTimer *timer : list->findChildren<QTimer *>("ErgAutoTimer"))
      if (timer->isActive())
        QMetaObject::invokeMethod(timer, "timeout");
  }
  void StartAutomatik(TBaseReportForm *list)
  {
    // With an hour between uploads, none is meant to come by itself during the test. The click
    // makes the first one at once.
    Control<TVNWKZeitEdit>(*list, "fld_AutoIntervall")->SetWert(ZeitStunde);
    Control<QAbstractButton>(*list, "btn_AutoStart")->click();
  }
  // Closes the list when its upload has reached the service.
  std::unique_ptr<QTimer> CloseMeanwhile(TBaseReportForm *list) const
  {
    // The caller has to keep the returned timer until the list is closed; once it is destroyed,
    // nothing closes the list.
    auto timer = std::make_unique<QTimer>();
    QObject::connect(timer.get(), &QTimer::timeout, list, [this, list, watch = timer.get()] {
      if (!IsTroubleTaken())
        return;
      // Stopped before close(), which may ask a question: the timer could go on firing while the
      // box is open and close the list again.
      watch->stop();
      list->close();
    });
    timer->start(50);
    return timer;
  }
  static QString Stand(TBaseReportForm *list) { return Control<TVNProgressbar>(*list, "Progressbar")->StatusText(); }
  static long Kilobytes()
  {
    long pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return resident * 4;
  }

  QList<TLaeufer> Laeufer;
};

TEST_F(ErgUploadTest, EachServiceGetsTheResultThatWasWorkedOut)
{
  const std::pair<TDienst, const char *> dienste[] = {{TDienst::OlEvents, "miolEventsUploadErg"},
                                                      {TDienst::SICenter, "miSICenterUploadErg"},
                                                      {TDienst::OResults, "miOResultsUploadErg"}};
  for (const auto &[dienst, befehl] : dienste) {
    SCOPED_TRACE(befehl);
    Assign(dienst);
    const QString xml = Upload(befehl);
    CheckErgebnis(xml);
    EXPECT_EQ(Werte(Von(xml, "Berger", "PersonResult"), "ControlCode"), "31 32 33");
    EXPECT_EQ(xml.count("<TeamMemberResult>"), 2);
  }
}

TEST_F(ErgUploadTest, EventorGetsOneStageOnly)
{
  for (const TEventorInstall installation : {eviIOF, eviSWE, eviAUS}) {
    SCOPED_TRACE(GetInstallationName(installation).toStdString());
    Assign(TDienst::Eventor, {.Installation = installation});
    const QString xml = Upload("miEventorUploadErg");
    CheckErgebnis(xml);
    EXPECT_TRUE(xml.contains("<Event><Id>4711</Id>"));
    const QString ergebnis = Von(xml, "Berger", "PersonResult");
    EXPECT_EQ(ergebnis.count("<Result "), 1);
    // The IOF installation gets the same stage as race 1 and without the id of the organisation;
    // the other two get the number 3 and the id.
    EXPECT_TRUE(ergebnis.contains(installation == eviIOF ? "raceNumber=\"1\"" : "raceNumber=\"3\"")) << ergebnis;
    EXPECT_EQ(ergebnis.contains("<Organisation><Id>"), installation != eviIOF);
  }
}

// Who prints one class at the finish must not take the others from the service.
TEST_F(ErgUploadTest, TheServiceGetsAllClassesWhateverIsPrinted)
{
  Assign(TDienst::OResults);
  const auto list = OpenList("TZRRptErgKategorienForm", 5500004);
  SelectAndRefresh(list, Wert("Teiln", Laeufer[0].IdNr, "KatNr").toString());
  EXPECT_FALSE(ListText(list, {fidName}).contains("Lang"));
  EXPECT_TRUE(CloseWindow(list));
  CheckErgebnis(Upload("miOResultsUploadErg"));
}

// Nobody is there to close a box, for a whole day.
TEST_F(ErgUploadTest, AnAutomaticUploadLivesThroughEveryTrouble)
{
  Assign(TDienst::OResults);
  TBaseReportForm *list = OpenUpload("miOResultsUploadErg");
  Control<TVNIntegerEdit>(*list, "fld_MaxLogDateien")->SetValue(10);
  StartAutomatik(list);
  EXPECT_TRUE(Stand(list).contains("OResults OK")) << Stand(list) << list->stf_Hint->text();
  TakePicture(*list, "AutomatischerUpload");
  // Four cases in turn, so 200 turns are 50 rounds. The good upload comes last in each round and
  // shows that the automatic recovers from the three troubles before it.
  const std::pair<QByteArray, const char *> faelle[] = {
      {"status 500 full", "500"}, {"silent", "Keine Verbindung"}, {"status 403 x", "nicht bekannt"}, {"", "OK"}};
  long nachAnlauf = 0;
  for (int turn = 0; turn < 200; ++turn) {
    const auto &[stoerung, stand] = faelle[turn % 4];
    if (!stoerung.isEmpty())
      Trouble(stoerung);
    // A silent server costs the whole timeout: at 100 ms, its 50 turns take 5 seconds. The other
    // cases get more, so that a slow computer does not look like a lost connection.
    HttpTimeoutMs = stoerung == "silent" ? 100 : 10'000;
    Turn(list);
    ASSERT_TRUE(Stand(list).contains(stand)) << turn << Stand(list);
    ASSERT_EQ(list->stf_Hint->text().contains(stand), !stoerung.isEmpty()) << list->stf_Hint->text();
    // Measured after five full rounds, so that what is allocated only once does not count. 179
    // turns follow, which makes 8000 KB about 45 KB a turn.
    if (turn == 20)
      nachAnlauf = Kilobytes();
  }
  const bool isSanitized = dlsym(RTLD_DEFAULT, "__asan_region_is_poisoned"); // and holds what was freed
  EXPECT_LT(Kilobytes() - nachAnlauf, isSanitized ? 300'000 : 8000);
  const QDir logs(WKDaten->GetAktLogVerz());
  EXPECT_LE(logs.entryList({"*.xml"}).size(), 16);
  EXPECT_LE(logs.entryList({"*.html"}).size(), 16);

  const auto uploads = [this] { return QDir(Folder("Server/uploads")).entryList(QDir::Files).size(); };
  const auto vorher = uploads();
  // Without the table Team the list cannot be made. The automatic has to say so, send nothing, and
  // go on by itself once the table is back.
  CopyTable(EventFolder(), "Team", EventFolder(), "Elsewhere");
  DeleteTable(EventFolder(), "Team");
  Turn(list);
  EXPECT_TRUE(list->stf_Hint->text().contains("Team")) << list->stf_Hint->text();
  EXPECT_EQ(uploads(), vorher) << "half a list does not take the place of a whole one";
  CopyTable(EventFolder(), "Elsewhere", EventFolder(), "Team");
  Turn(list);
  EXPECT_EQ(uploads(), vorher + 1);

  list->close();
  EXPECT_TRUE(list->isVisible()) << "it must be stopped first";
  // HttpTimeoutMs is still 10 seconds from turn 199 (199 % 4 is 3, the good case), which leaves
  // time to close the list during the request. The question comes while Turn is running, so its
  // answer is prepared first.
  Trouble("silent");
  const auto close = CloseMeanwhile(list);
  Script.Expect("automatischen Uploads wirklich beenden", mrYes);
  const QPointer window(list);
  Turn(list);
  EXPECT_TRUE(QTest::qWaitFor([&] { return !window || !window->isVisible(); }, 60'000));
}

TEST_F(ErgUploadTest, LiveResultsHaveTheTimesOfTheRadioControls)
{
  const int anna = Laeufer[0].IdNr, katNr = Wert("Teiln", anna, "KatNr").toInt();
  for (const int pNr : {1, 2})
    Neu("SpKat3", {{"KatNr", katNr}, {"PNr", pNr}, {"CodeNr", 30 + pNr}});
  WriteSpResult({{katNr, {.Gewaehlt = false, .Posten = {{1, 31}, {2, 32}}}}}, Etappen); // the speaker shows others
  TStempelAblage(Etappen).Eintragen(anna, 31, Zeit("0:10:00"), {});
  for (const auto &[dienst, befehl] :
       {std::pair(TDienst::OlEvents, "miolEventsUploadSpErg"), std::pair(TDienst::OResults, "miOResultsUploadSpErg")}) {
    Assign(dienst);
    const QString xml = Upload(befehl), ergebnis = Von(xml, "Berger", "PersonResult");
    // Both radio controls are listed, but only 31 has a punch: 1800 is the finish time and 600 the
    // ten minutes at control 31. Control 33 is in her full result but not in SpKat3, so it is
    // missing here.
    EXPECT_EQ(Werte(ergebnis, "Position") + " / " + Werte(ergebnis, "ControlCode"), "3 / 31 32") << xml;
    EXPECT_EQ(Werte(ergebnis, "Time"), "1800 600");
  }
  TWKCursor spKat("SpKat3");
  EXPECT_FALSE(ReadSpResult(katNr, Etappen, spKat).Gewaehlt) << "and still does";
}

TEST_F(ErgUploadTest, SportIdentCenterIsNotAskedAgainAfterAFailure)
{
  Assign(TDienst::SICenter);
  TBaseReportForm *list = OpenUpload("miSICenterUploadErg");
  // Must be set before the start, as the click uploads at once. Unlike with OResults, one failure
  // switches the automatic off.
  Trouble("status 500 full");
  StartAutomatik(list);
  EXPECT_FALSE(list->IsAutoReport);
  EXPECT_TRUE(list->stf_Hint->text().contains("500")) << list->stf_Hint->text();

  Trouble("silent");
  const auto close = CloseMeanwhile(list); // ends the upload, which is a failure as well
  Script.Expect("automatischen Uploads wirklich beenden", mrYes);
  const QPointer window(list);
  StartAutomatik(list);
  EXPECT_TRUE(QTest::qWaitFor([&] { return !window || !window->isVisible(); }, 60'000));
}

TEST_F(ErgUploadTest, WhoCancelsAnUploadIsNotToldOfAFailure)
{
  Assign(TDienst::OlEvents);
  TBaseReportForm *list = OpenUpload("miolEventsUploadErg");
  Trouble("silent");
  QTimer ungeduld;
  // The click has to come while the export below is still busy, so a timer looks for the button
  // every 50 ms.
  QObject::connect(&ungeduld, &QTimer::timeout, list, [&] {
    if (auto *cancel = list->findChild<QAbstractButton *>("btn_Cancel"))
      cancel->click();
  });
  ungeduld.start(50);
  Script.Expect("Das Hochladen wurde abgebrochen");
  Click(list->miExport);
}

TEST_F(ErgUploadTest, TheRadioControlsOfAllClassesAreSent)
{
  const int he = Wert("Teiln", 1, "KatNr").toInt();
  Neu("SpKat3", {{"KatNr", he}, {"PNr", 2}, {"CodeNr", 32}, {"Text", "Brücke <2> & Bach"}});
  Neu("SpKat3", {{"KatNr", he}, {"PNr", 999}, {"CodeNr", 999}});
  Neu("SpKat3", {{"KatNr", -1}, {"PNr", 1}, {"CodeNr", 10}});  // a start station
  Neu("SpKat3", {{"KatNr", 777}, {"PNr", 1}, {"CodeNr", 31}}); // of a class that is gone
  for (const auto &[dienst, befehl] : {std::pair(TDienst::OlEvents, "miolEventsUploadSpFunkposten"),
                                       std::pair(TDienst::OResults, "miOResultsUploadSpFunkposten")}) {
    Assign(dienst);
    const QString xml = Upload(befehl);
    EXPECT_EQ(Werte(xml, "ShortName"), "HE") << xml;
    // Codes 32 and 999 at positions 2 and 999 are the two rows of HE. Code 10 of KatNr -1 or 31 of
    // class 777 would show up as further numbers.
    EXPECT_EQ(Werte(xml, "ControlCode") + '/' + Werte(xml, "PositionOnCourse"), "32 999/2 999");
    EXPECT_TRUE(xml.contains("<Description>Brücke &lt;2&gt; &amp; Bach</Description>")) << xml;
  }
}

} // namespace
