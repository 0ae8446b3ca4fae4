// One event, worked out by hand, in every list and export.

#include "Abgleich.h"
#include "ErgebnisTest.h"
#include "kit/PdfKit.h"
#include "platform/files/IniFile.h"

namespace {

class ErgebnisListenTest : public TErgebnisTest
{
protected:
  void SetUp() override
  {
    TErgebnisTest::SetUp();
    HE = Kat("HE", Lang + TWerte{{"KatLang", "Herren"}, {"KatTx", "Siegerehrung um 14 Uhr"}});
    DE = Kat("DE", {{"KatLang", "Damen"}}); // has no course and no finisher
    const int tal = Club("Tal", "", {{"Nat", "aut"}, {"Region", " Ost"}});
    const int see = Club("See", "", {{"Nat", "SUI"}, {"Region", "Ost"}});
    const QString alle = "31 32 33 34";
    Laeufer("Carl Süß", HE, see, alle, "1:02:00");
    Laeufer("Bert Zweig", HE, tal, alle, "1:02:00");
    Laeufer("Anton Erst", HE, Berg, alle + " 99", "0:59:00");
    Team("Duo", HE,
         {Laeufer("Dirk Duo", HE, Berg, "31 32 33", "0:50:00"), Laeufer("Emil Mit", HE, Berg, "33 32", "0:49:00")});
    Laeufer("Fritz Ohne", HE, see, "", "0:40:00", {{"XtraPunkte1", 5}, {"XtraPunkteText1", "Chip verloren"}});
    Laeufer("Gerd Spaet", HE, tal, alle, "2:15:00");
    Laeufer("Ingo Gast", HE, see, "34", "0:20:00", {{"AKKen1", true}});
    Laeufer("Hanna Auf", DE, tal, "", "0:30:00", {{"NCKen1", ncAufgegeben}});
    Teiln("Jan Nie", HE, Berg, {{"NCKen1", ncNichtAngetreten}});
    Teiln("Kim Draussen", HE, Berg);
    Teiln("Vakant Vakant", HE, 0, {{"NCKen1", ncNichtAngetreten}, {"MldKen1", false}});
  }

  QMap<int, TSoll> Soll = {
      {3, {"Anton", "1", "", 101, 100, 1, "59:00"}},
      {1, {"Carl", "2", "", 96, 100, -4, "1:02:00"}},
      {2, {"Bert", "2", "", 96, 100, -4, "1:02:00"}},
      {4, {"Dirk", "4", "", 50, 50, 0, "50:00"}}, // Emil was not at 31
      {6, {"Fritz", "5", "", 5, 0, 0, "40:00"}},
      {7, {"Gerd", "6", "", 0, 100, -150, "2:15:00"}},
      {8, {"Ingo", "AK_notclass", "", 40, 40, 0, "20:00"}},
      {9, {"Hanna", "", "Aufg", 0, 0, 0, "30:00"}},
      {10, {"Jan", "", "N Ang", 0, 0, 0, ""}},
  };

  QList<int> Abgleich() { return TAbgleich{List, Soll, Folder("Out")}.CheckAll(); }
  QString Labels() { return PdfPages(WriteOutput(List, TOutput::LabelPdf, Folder("Out"))).join(' ').simplified(); }

  int HE = 0, DE = 0;
};

TEST_F(ErgebnisListenTest, EveryListAndExportTellsTheSameResult)
{
  const struct {
    QString Form;
    QList<int> ReportIds, Teiln;
  } cases[] = {
      {"Kategorien", {5500001, 5500002, 5500003, 5500004}, {3, 1, 2, 4, 6, 7, 10, 8, 9}},
      {"Bahnen", {5500011, 5500012, 5500013, 5500014}, {3, 1, 2, 4, 6, 7, 10, 8}},
      {"KatSieger", {5500006}, {3}},
      {"BahnenSieger", {5500016}, {3}},
      {"Clubs", {5500021, 5500022}, {3, 4, 10, 2, 7, 9, 1, 6, 8}},
      {"Clubs", {5500023}, {3, 4, 10, 3, 2, 7, 9, 3, 1, 6, 8}},
      {"Nationen", {5500024}, {3, 2, 4, 7, 9, 3, 1, 6, 8}},
      {"Nationen", {5500025}, {3, 4, 3, 1, 2, 6, 7, 8, 9}},
      {"Nationen", {5500027, 5500028}, {3, 1, 2, 4, 6, 7, 8, 9}},
      {"ClubsPresse", {5500026}, {3, 1, 2, 4, 6, 7, 8, 9}},
      {"Teilnehmer", {5500031, 5500032}, {9, 4, 3, 8, 10, 6, 7, 1, 2}},
  };
  for (const int wkArt : {0, 1}) {
    SetWKArt(wkArt);
    for (const auto &[form, reportIds, teiln] : cases)
      for (const int reportId : reportIds) {
        Open(form, reportId);
        EXPECT_EQ(Abgleich(), teiln) << reportId;
      }
  }
}

TEST_F(ErgebnisListenTest, AClassTellsItsCountsItsTextAndHowItIsRanked)
{
  Open("Kategorien", 5500001);
  EXPECT_EQ(Text({fidKatLang, fidBahnPosten, fidZeitlimit}, TZeile::Kopf),
            "Herren  (8/9) 4 P_Controls  100 Score_Punkte_Short 1:00:00, Damen  (1/1)");
  EXPECT_EQ(ListShape(List), "_?H3_111111_11___?H_1____");
  EXPECT_EQ(Text({fidKatText}, 3), "Siegerehrung um 14 Uhr");

  Aendern("Kat", HE, {{"KatDoResult", false}, {"ZeitLimit1", 45 * ZeitMinute}});
  Open("Kategorien", 5500003);
  EXPECT_EQ(Text({fidZeitlimit}, TZeile::Kopf), "0:45:00, ");
  Choose("fld_keineNAng");
  EXPECT_EQ(Text({fidPlatz, fidNachname}), "Duo, Erst, Gast, Ohne, Spaet, Süß, Zweig, Auf");
  EXPECT_FALSE(Export(TOutput::XML).contains("Position"));
  Open("KatSieger", 5500006);
  EXPECT_EQ(Text({fidName}), "");
}

TEST_F(ErgebnisListenTest, AnAnnulledClassHasNoPlacesAnywhere)
{
  Aendern("Kat", HE, {{"EtOK1", false}});
  for (TSoll &soll : Soll)
    soll.Platz.remove(QRegularExpression("\\d"));
  const std::tuple<QString, int, int> cases[] = {{"KatSieger", 5500006, 0},
                                                 {"BahnenSieger", 5500016, 0},
                                                 {"Clubs", 5500021, 9},
                                                 {"Bahnen", 5500013, 8},
                                                 {"Kategorien", 5500003, 9}};
  for (const auto &[form, reportId, lines] : cases) {
    Open(form, reportId);
    EXPECT_EQ(Abgleich().size(), lines) << reportId;
  }
  EXPECT_EQ(Text({fidKatKurz}, TZeile::Kopf), "HE  (8)  Anulliert, DE  (1)");
  EXPECT_TRUE(Labels().contains("Bert Zweig") && !Labels().contains("2 Bert Zweig")) << Labels();
}

TEST_F(ErgebnisListenTest, TiedWinnersShareTheColumnsOfTheirGroup)
{
  Aendern("Teiln", 3, {{"NCKen1", ncDisqualifiziert}});
  Open("KatSieger", 5500006);
  EXPECT_EQ(Text({fidKatLang, fidAnzahl, fidPlatz, fidNachname}), "Herren 9 1 Süß, 1 Zweig");
  Open("BahnenSieger", 5500016);
  EXPECT_EQ(Text({fidBahn, fidAnzahl, fidPlatz, fidNachname}), "Lang 9 1 Süß, 1 Zweig");
}

TEST_F(ErgebnisListenTest, TheNextEventsResultIsNotForTheFirstOnly)
{
  for (const auto &[liste, reportId, wahl, danach] :
       {std::tuple("Kategorien", 5500003, "fld_AnzTypZahl", "fld_AnzTypAlle"),
        {"Kategorien", 5500003, "fld_AnzTypkeinOW", "fld_AnzTypkeinOW"},
        {"LiveKategorien", 5530001, "fld_AnzTypZahl", "fld_AnzTypZahl"}}) { // what fits on the screen
    Open(liste, reportId);
    Choose(wahl);
    const QString ini = List->FormIniDateiName, section = List->objectName();
    for (const char *gewaehlt : {wahl, danach}) {
      Open(liste, reportId);
      EXPECT_TRUE(Control<QAbstractButton>(*List, gewaehlt)->isChecked()) << wahl << ' ' << gewaehlt;
      CloseWindow(List);
      TIniFile(ini).WriteString(section, "SelectionsEvent", "/ein/anderer");
    }
  }
}

TEST_F(ErgebnisListenTest, AClubStandsAmongTheBestOfTheOthers)
{
  Aendern("Teiln", 7, {{"MldKen1", false}});
  Open("Clubs", 5500021);
  List->fld_RptSubIndex->setCurrentIndex(2); // by name
  SelectAndRefresh(List, "2");
  EXPECT_EQ(Text({fidNachname}), "Auf, Zweig");
  Control<TVNIntegerEdit>(*List, "fld_ExtAnzKat")->SetValue(2);
  Choose("fld_OffzExt");
  EXPECT_EQ(Text({fidPlatz, fidNachname}), "1 Erst, 2 Süß, 2 Zweig, 6 Spaet, Auf");
  EXPECT_EQ(Text({fidKatKurz}, 2), "HE  (8), DE  (1)");
  EXPECT_EQ(ListShape(List), "_H_?2_1111___?2_1___F_");
}

TEST_F(ErgebnisListenTest, ThePressGetsARunningText)
{
  Open("ClubsPresse", 5500026);
  SelectAndRefresh(List, "2");
  const QString file = JoinPath(Folder("Out"), "Presse.txt");
  OnNextDialog([&](QWidget &dialog) {
    Control<QLineEdit>(dialog, "fld_Dateiname")->setText(file);
    TakePicture(dialog, "PresseExport");
    Click(Control<QWidget>(dialog, "btn_OK"));
  });
  Click(List->miExport);
  EXPECT_EQ(ReadTextFile(file).remove('\r'),
            "Herren (8) 4 P_Controls  100 Score_Punkte_Short 1:00:00\n"
            "1) Anton Erst Berg 59:00 101, 2) Bert Zweig Tal 1:02:00 96, 6) Gerd Spaet Tal 2:15:00 0\n"
            "Damen (1)  \n"
            "Hanna Auf Tal 30:00 Aufg\n");
  Control<TVNIntegerEdit>(*List, "fld_ExtAnzKat")->SetValue(0);
  Choose("fld_AnzTypkeinOW");
  EXPECT_EQ(Text({fidNachname}), "Zweig, Spaet");
  EXPECT_EQ(Text({fidKatKurz}, TZeile::Kopf), "HE  (8)");
}

TEST_F(ErgebnisListenTest, ATeamEventNamesTheTeamBeforeItsMembers)
{
  for (const auto &[wkArt, namen] : {std::pair(0, "Dirk Duo / Emil Mit"), {1, "Duo: Dirk Duo / Emil Mit"}}) {
    SetWKArt(wkArt);
    for (const auto &[form, reportId] :
         {std::pair("Kategorien", 5500001), {"Kategorien", 5500004}, {"ClubsPresse", 5500026}}) {
      Open(form, reportId);
      EXPECT_TRUE(Text({fidPlatz, fidName}).contains(QString(", 4 %1, ").arg(namen))) << Text({fidPlatz, fidName});
    }
  }
  Open("Kategorien", 5500003); // has a column for it
  EXPECT_TRUE(Text({fidMannschaft, fidName}).contains(", Duo Dirk Duo / Emil Mit, "));

  Aendern("Team", 1, {{"Name", "Die schnellen Schwarzenbacher"}}); // whose members stand in the next line
  Aendern("Club", Berg, {{"Ort", "OLG Sankt Georgen am Nordhang"}});
  Open("ClubsPresse", 5500026);
  const QString presse = Export(TOutput::CSV);
  EXPECT_TRUE(presse.contains("4) Die schnellen Schwarzenbacher: Dirk Duo / Emil Mit "
                              "OLG Sankt Georgen am Nordhang 50:00 50, 5) Fritz Ohne"))
      << presse;
}

TEST_F(ErgebnisListenTest, SplitTimesAreExportedForRunnersAndForEveryMember)
{
  SetWKArt(1);
  Open("Kategorien", 5500004);
  const QStringList csv = Export(TOutput::CSV).remove('\r').split('\n');
  EXPECT_TRUE(csv[0].contains("0014_V12;") && csv[0].endsWith("Posten64;Punkte64;Stempel64;")) << csv[0];
  EXPECT_EQ(csv[1].mid(csv[1].indexOf("\"Lang\"")), "\"Lang\";4;100;1:00:00;1;101;100;1;0;\"\";0:00;59:00;"
                                                    "31;10;1:00;32;20;2:00;33;30;3:00;34;40;4:00;99;;5:00;");
  const QString xml = Export(TOutput::XML).remove("\r\n");
  EXPECT_TRUE(xml.contains("<Name>Lang</Name><Length>60</Length><Climb>100</Climb>"));
  EXPECT_EQ(xml.mid(xml.indexOf("<TeamResult")).count("<ControlCode>32</ControlCode><Time>120</Time>"), 2);
}

TEST_F(ErgebnisListenTest, LabelsShowPlaceAndPoints)
{
  Open("Clubs", 5500021);
  EXPECT_TRUE(Labels().contains("2 Bert Zweig HE 96 Tal 100 -4 1:02:00")) << Labels();
  SetWKArt(1);
  Open("Kategorien", 5500003);
  EXPECT_TRUE(Labels().contains("4 Duo HE 50 Berg 50 0 50:00 Dirk Duo Emil Mit")) << Labels();
  Open("Kategorien", 5500001);
  EXPECT_TRUE(Labels().contains(QRegularExpression("4 Dirk Duo.* HE 50 Berg 50 0 50:00 Duo "))) << Labels();
}

} // namespace
