// Start lists as the services get them.

#include "online/WebTest.h"

namespace {

// Sends start lists to the online services and checks the XML that the loopback server stored.
// Each test links the event with Assign; Upload then opens the list by its menu command, lets a
// callback change the open form or the event's data, exports and returns the XML. Von cuts one
// runner's element out of it, and Werte joins the texts of one tag with blanks.
class UploadTest : public TWebTest
{
protected:
  // Makes stage 2 of three the current one. The stages fall on 9, 10 and 11 May 2026 with a null
  // time of 10:00 each, and WriteWKCfg comes last so that it stores all of this.
  void AddEtappen()
  {
    for (const int etappe : {2, 3})
      WKDaten->CheckMultiMtDB(etappe);
    WKDaten->IstEtappenAnz = 3;
    WKDaten->aktEtappe = 2;
    for (int etappe = 1; etappe <= 3; ++etappe) {
      WKDaten->EtappeNzDatum[etappe] = QDate(2026, 5, 8 + etappe);
      WKDaten->EtappeNullZeit[etappe] = 10 * ZeitStunde;
    }
    WKDaten->WriteWKCfg();
  }
};

TEST_F(UploadTest, EachInstallationOfEventorGetsTheStartListAsItWantsIt)
{
  AddEtappen();
  const QString name = Wert("Teiln", 1, "Name").toString();
  Aendern("Teiln", 1, {{"MldKen2", true}, {"Start2", Zeit("0:30:00")}});
  const int mitBib = 2;
  Aendern("Teiln", mitBib, {{"MldKen2", true}, {"Start2", Zeit("0:32:00")}, {"NLText2", "B"}, {"NLStartNr2", 7}});
  // Stage 2 is current in all three cases, yet the IOF list must call it race 1 and leave out the
  // club id, and the Swedish one has no plain bib number.
  const struct {
    TEventorInstall Installation;
    const char *Race, *Bib, *ClubId;
  } faelle[] = {{eviIOF, "1", "101", ""}, {eviSWE, "2", "", "5"}, {eviAUS, "2", "101", "5"}};
  for (const auto &fall : faelle) {
    SCOPED_TRACE(GetInstallationName(fall.Installation).toStdString());
    Assign(TDienst::Eventor, {.Installation = fall.Installation});
    const QString xml = Upload("miEventorUploadStl", [](TBaseReportForm &list) {
      Type(list, "fld_TimeShift", "13:00");
      Click(list.miExport);
      EXPECT_TRUE(Marks(list).contains("12:00")) << "and nothing is sent";
      Control<QComboBox>(list, "fld_TimeShiftVorz")->setCurrentText("-");
      Type(list, "fld_TimeShift", "1:30");
    });
    EXPECT_TRUE(xml.contains("<Event><Id>4711</Id>")) << xml.left(900);
    const QString start = Von(xml, name, "PersonStart");
    EXPECT_TRUE(start.contains(QString("<Start raceNumber=\"%1\">").arg(fall.Race))) << start;
    EXPECT_EQ(Werte(start, "BibNumber"), fall.Bib);
    // Null time 10:00 plus start 0:30 minus the shift of 1:30 gives 9:00, on the date of stage 2.
    EXPECT_EQ(Werte(start, "StartTime"), "2026-05-10T09:00:00.000");
    EXPECT_EQ(start.contains("<Organisation><Id>"), *fall.ClubId != 0) << start;
    EXPECT_EQ(Werte(Von(xml, Wert("Teiln", mitBib, "Name").toString(), "PersonStart"), "BibNumber"), "B 7");
  }
}

TEST_F(UploadTest, TheOthersGetItAsItIs)
{
  const QString name = Wert("Teiln", 1, "Name").toString();
  const int start1 = Wert("Teiln", 1, "Start1").toInt();
  for (const auto &[dienst, befehl] :
       {std::pair(TDienst::OlEvents, "miolEventsUploadStl"), std::pair(TDienst::OResults, "miOResultsUploadStl")}) {
    Assign(dienst);
    const QString start = Von(Upload(befehl), name, "PersonStart");
    EXPECT_EQ(Werte(start, "BibNumber"), "101");
    // Start1 counts hundredths of a second: 180000 would be 1800000 ms and give 10:30:00.000.
    EXPECT_EQ(Werte(start, "StartTime"),
              QDateTime(QDate(2026, 5, 9), QTime(10, 0)).addMSecs(start1 * 10LL).toString("yyyy-MM-ddTHH:mm:ss.zzz"));
  }
}

TEST_F(UploadTest, TeamsStartTogether)
{
  OpenDemo(Rogaine);
  Start<TZRMainForm>();
  for (const TEventorInstall installation : {eviIOF, eviSWE, eviAUS}) {
    SCOPED_TRACE(GetInstallationName(installation).toStdString());
    Assign(TDienst::Eventor, {.Installation = installation});
    const QString xml = Upload("miEventorUploadStl");
    EXPECT_EQ(xml.count("<TeamStart>"), 18);
    EXPECT_EQ(xml.count("<TeamMemberStart>"), 39);
    EXPECT_EQ(Werte(xml, "StartTime").count("2026-09-12T09:00:00"), 39);
  }
}

TEST_F(UploadTest, TheListGoesOnWhenAnotherComputerMakesItAnEventOfTeams)
{
  Assign(TDienst::Eventor);
  const QString xml = Upload("miEventorUploadStl", [](TBaseReportForm &list) {
    // The kind of event changes while the list is open; after the refresh the 60 single runners
    // must still go out.
    WKDaten->WKArt = 1;
    WKDaten->WriteWKCfg();
    Click(list.miRefresh);
  });
  EXPECT_EQ(xml.count("<PersonStart>"), 60);
}

TEST_F(UploadTest, AWindowThatStayedOpenSendsWhatHoldsNow)
{
  Assign(TDienst::OResults);
  const QString xml = Upload("miOResultsUploadStl", [this](TBaseReportForm &) {
    // No refresh follows, so the export has to take the new data itself: runner 1 with bib 101
    // drops out, which leaves 59 of 60.
    Aendern("Teiln", 1, {{"MldKen1", false}, {"Start1", KeineZeit}});
    Aendern("Teiln", 2, {{"KatNr", Kat("Neu")}});
  });
  EXPECT_EQ(xml.count("<PersonStart>"), 59);
  EXPECT_FALSE(xml.contains("<BibNumber>101<"));
  EXPECT_TRUE(xml.contains("<ShortName>Neu</ShortName>")) << xml.left(3000);
}

// What is tried out there stays there.
TEST_F(UploadTest, TheTestSystemIsAServerOfItsOwn)
{
  TIniFile ini(AppCfg->GetIniDateiName());
  // The test server does not listen there, so only requests to the host of the test system can
  // succeed.
  ini.WriteString("Web", "EventorSverigeHost", "127.0.0.1:1");
  ini.Save();
  Assign(TDienst::Eventor, {.IstTest = true});
  AppCfg->LAstArchivVerz = EventFolder();
  Start<TZRMainForm>(); // the menu knows both now
  Script.Expect("nicht von TestEventor geladen werden");
  Run("miEventorDownloadArchivClub");
  EXPECT_TRUE(Upload("miEventorUploadStl").contains("<StartList"));
}

} // namespace
