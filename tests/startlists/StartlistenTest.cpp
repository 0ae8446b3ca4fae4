#include "foundation/messages/MessageDlg.h"
#include "kit/GridKit.h"
#include "kit/ListKit.h"
#include "kit/MeldeKeys.h"
#include "kit/PdfKit.h"
#include "kit/WKTest.h"
#include "platform/files/IniFile.h"
#include "platform/tables/Folder.h"

namespace {

// Start  place  box
// -0:02  2      3 (of the course)  Cy Moor, D, does not compete; entered late
//  0:05  1      2                  Bo Ast (5), Al Zorn (9), H
//  0:06  2      3                  Di Tau, D
//  0:07  1      2                  a vacant place, H
//  none                            Ed Frei, Offen, and Gus Ufer, H
class StartlistenTest : public TWKTest
{
public:
  StartlistenTest()
      : TWKTest(2)
  {
  }

protected:
  static QPointer<TBaseReportForm> Open(const QString &name) { return OpenList("TTolvaRptStl" + name + "Form"); }
  QString Output(TBaseReportForm *list, TOutput output) { return WriteOutput(list, output, Folder("Out")); }
  QStringList CSV(TBaseReportForm *list) { return ReadLines(Output(list, TOutput::CSV)); }
  static QString OneLine(QString text) { return text.replace('\n', '|'); }

  void SetUp() override
  {
    TWKTest::SetUp();
    WKDaten->IstEtappenAnz = 1;
    WKDaten->WriteWKCfg();
    Posten(1, {{31, 10}, {32, 20}, {33, 30}});
    const int lang = Bahn("Lang", {31, 32, 33}, 1, {{"BahnKm", 4.25}, {"Startbox1", 1}}), // H has another one
        kurz = Bahn("Kurz", {31}, 1, {{"Startbox1", 3}});
    const int h = Kat("H", {{"BahnNr1", lang},
                            {"StartPlatz1", 1},
                            {"Startbox1", 2},
                            {"StartZ11", Zeit("0:05:00")},
                            {"ZeitLimit1", ZeitStunde},
                            {"KatTx", "Massenstart"}});
    const int d = Kat("D", {{"BahnNr1", kurz}, {"StartPlatz1", 2}, {"StartZ11", Zeit("0:06:00")}}),
              offen = Kat("Offen");
    const int berg = Club("Berg", "OLV"), tal = Club("Tal");
    Neu("Club", {{"ClubNr", 0}, {"Ort", "Vakant"}});
    Teiln("Al Zorn", h, berg, {{"Start1", Zeit("0:05:00")}, {"StartNr", 9}, {"ChipNr1", 77}});
    Teiln("Bo Ast", h, tal,
          {{"Start1", Zeit("0:05:00")}, {"StartNr", 5}, {"AdressIdNr", Neu("Adress", {{"Ort", "Ulm"}})}});
    Teiln("Cy Moor", d, berg, {{"Start1", -2 * ZeitMinute}, {"AKKen1", true}});
    Teiln("Di Tau", d, tal, {{"Start1", Zeit("0:06:00")}});
    Teiln("Ed Frei", offen, berg);
    Teiln(" Vakant", h, 0, {{"Start1", Zeit("0:07:00")}});
    Teiln("Gus Ufer", h, tal);
  }

  void MakeTeams()
  {
    WKDaten->WKArt = 1;
    WKDaten->WriteWKCfg();
    Team("Fuechse", 1, {7, 1, 2}); // its leader has no start of his own
    Team("Eulen", 2, {4, 3});
  }
};

TEST_F(StartlistenTest, ByClassWithHeadersInTheOrderOfStarts)
{
  const auto list = Open("Kategorien");
  EXPECT_EQ(ListShape(list), "_?H2_111__?H_11___");
  EXPECT_EQ(ListText(list, {fidKatKurz, fidBahnPosten, fidZeitlimit, fidStartPlatz, fidStartbox, fidStartzeit}, 0),
            "H  (3) 3 P_Controls (60) 1:00:00 Startplatz 1 2 Start: 10:05:00\n"
            "D  (2) 1 P_Controls (10) Startplatz 2 3 Start: 10:06:00");
  EXPECT_EQ(OneLine(ListText(list, {fidNr, fidStartNr, fidName, fidWohnort, fidStartbox, fidStartzeit})),
            "1 5 Bo Ast Ulm 2 10:05:00|2 9 Al Zorn 2 10:05:00|3 Vakant 2 10:07:00|"
            "1 AK_notclass Cy Moor 3 9:58:00|2 Di Tau 3 10:06:00");
  list->fld_RptSubIndex->setCurrentText("Name");
  Click(list->miRefresh);
  EXPECT_EQ(ListText(list, {fidKatKurz}, 0), "H  (3)\nD  (2)");
  EXPECT_TRUE(ListText(list, {fidName}).contains("Gus Ufer"));

  Control<QAbstractButton>(*list, "rb_KatStartPlatz")->click();
  auto *plaetze = Control<TVNCheckCombobox>(*list, "fld_KatStartplatz");
  EXPECT_FALSE(list->spAuswahl->fld_KatTyp->isEnabled());
  plaetze->SetChecked(0, false);
  plaetze->SetChecked(plaetze->findText("2"), true);
  emit plaetze->CloseUp();
  Click(list->miRefresh);
  EXPECT_EQ(ListText(list, {fidKatKurz}, 0), "D  (2)");
}

TEST_F(StartlistenTest, TheOtherListsAgreeWithIt)
{
  EXPECT_EQ(OneLine(ListText(Open("Clubs"), {fidName, fidBahnPosten, fidZeitlimit, fidStartzeit})),
            "Vakant 3 P_Controls (60) 1:00:00 10:07:00|Al Zorn 3 P_Controls (60) 1:00:00 10:05:00|AK_notclass Cy Moor "
            "1 P_Controls (10) 9:58:00|Ed Frei|"
            "Bo Ast 3 P_Controls (60) 1:00:00 10:05:00|Di Tau 1 P_Controls (10) 10:06:00|"
            "Gus Ufer 3 P_Controls (60) 1:00:00");
  const auto bahnen = Open("Bahnen");
  EXPECT_EQ(ListText(bahnen, {fidBahn, fidBahnPosten, fidStartbox}, 0),
            "Lang  (3) 3 P_Controls (60)\nKurz  (2) 1 P_Controls (10) 3");
  EXPECT_EQ(OneLine(ListText(bahnen, {fidName, fidBahnPosten, fidStartzeit})),
            "Bo Ast 3 P_Controls 10:05:00|Al Zorn 3 P_Controls 10:05:00|Vakant 3 P_Controls 10:07:00|"
            "AK_notclass Cy Moor 1 P_Controls 9:58:00|Di Tau 1 P_Controls 10:06:00");
  bahnen->fld_RptSubIndex->setCurrentText("Name");
  Click(bahnen->miRefresh);
  EXPECT_EQ(OneLine(ListText(bahnen, {fidNr, fidName})), // without Gus Ufer, who has no start
            "1 Bo Ast|2 Vakant|3 Al Zorn|1 AK_notclass Cy Moor|2 Di Tau");
  const auto einzeln = Open("Teilnehmer");
  SelectAndRefresh(einzeln, "1;5");
  EXPECT_EQ(OneLine(ListText(einzeln, {fidNr, fidName, fidStartPlatz, fidStartzeit})), "Ed Frei|Al Zorn 1 10:05:00");
}

TEST_F(StartlistenTest, TheStarterFindsEverybodyByTheMinute)
{
  const auto list = Open("Startzeiten");
  EXPECT_EQ(OneLine(ListText(list, {fidStartzeit, fidStartbox, fidName})),
            "9:58:00 3 AK_notclass Cy Moor|9:59:00|10:00:00|10:01:00|10:02:00|10:03:00|10:04:00|"
            "10:05:00 2 Bo Ast|2 Al Zorn|10:06:00 3 Di Tau|10:07:00 2 Vakant");
  EXPECT_EQ(ListShape(list).count('-'), 10);

  Control<TVNWKZeitEdit>(*list, "fld_StartZVon")->SetWert(Zeit("0:05:30"));
  Control<TVNWKZeitEdit>(*list, "fld_StartZbis")->SetWert(Zeit("0:06:00"));
  Aendern("Teiln", 5, {{"KatNr", 2}, {"Start1", Zeit("0:05:45")}, {"MldKen1", false}});
  Click(list->miRefresh);
  EXPECT_EQ(OneLine(ListText(list, {fidStartzeit, fidName})), "10:05:45 Ed Frei|10:06:00 Di Tau");

  const std::tuple<const char *, const char *, const char *> zeiten[] = {
      {"23:45:00", "23:59:00", "AK_notclass Cy Moor"}, // 9:45 to 9:59
      {"23:45:00", "0:05:00", "AK_notclass Cy Moor|Bo Ast|Al Zorn"},
      {"0:01:00", "0:02:00", ""},
      {"0:30:00", "", ""}}; // behind the last one
  for (const auto &[von, bis, starter] : zeiten) {
    Control<TVNWKZeitEdit>(*list, "fld_StartZVon")->SetWert(Zeit(von));
    Control<TVNWKZeitEdit>(*list, "fld_StartZbis")->SetWert(Zeit(bis));
    Click(list->miRefresh);
    EXPECT_EQ(OneLine(ListText(list, {fidName})).remove(QRegularExpression("\\|(?=\\|)|^\\||\\|$")), starter);
    EXPECT_EQ(LogText(list), *starter ? "" : "In diesem Zeitraum startet niemand");
  }

  auto *plaetze = Control<TVNCheckCombobox>(*list, "fld_Startplatz");
  plaetze->SetChecked(0, false);
  plaetze->SetChecked(plaetze->findText("1"), true);
  Control<TVNWKZeitEdit>(*list, "fld_StartZVon")->clear();
  Control<TVNWKZeitEdit>(*list, "fld_StartZbis")->SetWert(Zeit("0:06:00"));
  Script.Expect("Einige Kategorien haben keinen Startplatz");
  Click(list->miRefresh);
  EXPECT_FALSE(ListText(list, {fidName}).contains("Tau"));
  const QString ini = list->FormIniDateiName, section = list->objectName();
  QPointer<TBaseReportForm> offen = list;
  for (const bool istNaechster : {false, true}) {
    CloseWindow(offen);
    if (istNaechster)
      TIniFile(ini).WriteString(section, "SelectionsEvent", "/ein/anderer");
    offen = Open("Startzeiten");
    EXPECT_EQ(Control<TVNWKZeitEdit>(*offen, "fld_StartZbis")->IsNull(), istNaechster);
  }
}

TEST_F(StartlistenTest, NoPageOfTheStartersListBeginsWithoutATime)
{
  const int verein = Club("Orientierungslaufverein der Freunde des Hochmoors von Sankt Leonhard am Forst");
  TBatch batch(WKDaten->aktWKVerz);
  for (int nr = 0; nr < 500; ++nr)
    Teiln(QString("Nr%1 Laeufer").arg(nr), 1, nr % 3 ? 1 : verein, {{"Start1", ZeitStunde + nr / 5 * ZeitMinute}});
  batch.Commit();
  const auto list = Open("Startzeiten");
  static const QRegularExpression zeitZuerst("Startzeit Box.*\\n\\s*\\d+:\\d\\d:00");
  const QStringList pages = PdfPages(Output(list, TOutput::Pdf));
  EXPECT_GT(pages.size(), 10);
  for (const QString &page : pages)
    EXPECT_TRUE(page.contains(zeitZuerst)) << page;
}

TEST_F(StartlistenTest, AmongSingleRunnersATeamStandsWithAllItsNames)
{
  Team("Fuechse", 1, {1, 2});
  for (const char *form :
       {"TTolvaRptStlKategorienForm", "TTolvaRptStlClubsForm", "TTolvaRptStlBahnenForm", "TTolvaRptStlStartzeitenForm",
        "TTolvaRptStlTeilnehmerForm", "TZRRptMldMeldungenKategorienForm", "TZRRptMldMeldungenClubsForm",
        "TZRRptMldMeldungenTeilnehmerForm"}) {
    const auto list = OpenList(form);
    EXPECT_TRUE(ListText(list, {fidName}).contains("Al Zorn / Bo Ast")) << form;
    for (const TOutput output : {TOutput::Pdf, TOutput::HTML, TOutput::CSV, TOutput::XML}) {
      if (output == TOutput::XML && !list->ReportWriter.AllowXML3)
        continue;
      const QString file = Output(list, output),
                    text = output == TOutput::Pdf ? PdfPages(file).join(' ') : ReadTextFile(file);
      for (const char *name : {"Zorn", "Ast", "Tau", "Moor"})
        EXPECT_EQ(text.count(name), 1) << name << " in output " << int(output) << " of " << form << text.right(3000);
    }
  }
}

// A late entry at another table; its start is computed.
const TProcessStep Nachmeldung("Nachmeldung", [](const QStringList &arguments) {
  TTolvaAppCfg appCfg;
  appCfg.MldCalcStart = true;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  TMeldeKeys user;
  user.Open("TTolvaMldDirektForm");
  user.Store({{"KatNr", "D"}, {"Name", "Spaet"}, {"Vorname", "Isa"}});
  user.Escape();
  CloseWindow(user.Form);
  WKDaten.reset();
  return 0;
});

TEST_F(StartlistenTest, ALateEntryOfAnotherComputerStandsInFrontOfTheFirstStarter)
{
  Aendern("Kat", 2, {{"StartInt1", ZeitMinute}});
  const auto list = Open("Startzeiten");
  const auto other = TProcessStep::Start("Nachmeldung", {EventFolder()});
  ASSERT_TRUE(other->waitForFinished(-1));
  ASSERT_EQ(other->exitCode(), 0) << other->readAllStandardError().data();
  Click(list->miRefresh);
  EXPECT_TRUE(ListText(list, {fidStartzeit, fidStartbox, fidName})
                  .startsWith("9:57:00 3 Isa Spaet\n9:58:00 3 AK_notclass Cy Moor\n"))
      << ListText(list, {fidStartzeit, fidName});
  KeepFile(Output(list, TOutput::Pdf));
}

TEST_F(StartlistenTest, FilesForOtherPrograms)
{
  const auto list = Open("Kategorien");
  const QStringList csv = CSV(list);
  EXPECT_TRUE(csv[0].contains("0009_V12")) << csv[0];
  EXPECT_TRUE(csv[1].endsWith(R"(;1;"Lang";3;60;1:00:00;)")) << csv[1];
  EXPECT_EQ(csv[0].count(';'), csv[1].count(';'));
  Aendern("Kat", 1, {{"ZeitLimit1", 45 * ZeitMinute}});
  Click(list->miRefresh);
  EXPECT_EQ(ListText(list, {fidZeitlimit}, 0), "0:45:00\n"); // to people it must not look like 45 hours
  EXPECT_TRUE(CSV(list)[1].endsWith(";45:00;"));

  const QString file = Output(list, TOutput::XML), xml = ReadTextFile(file);
  EXPECT_EQ(IOFSchemaErrors(file), "");
  EXPECT_TRUE(xml.contains("<StartName>1</StartName>") && xml.contains("<Length>4250</Length>"));
  EXPECT_TRUE(xml.count("<PersonStart>") == 5 && xml.count("<Person ") == 4 && !xml.contains("Vakant")) << xml;
  EXPECT_EQ(IOFSchemaErrors(Output(Open("Bahnen"), TOutput::XML)), "");

  list->ReportWriter.ExportTyp = TExportTyp::XML;
  list->Ausgabe[agExport].ShowDialog = false;
  ASSERT_TRUE(list->RunOutput(agExport));
  const QString alt = ReadTextFile(list->LastExportDateiName);
  EXPECT_TRUE(alt.count("<CourseLength>4250</CourseLength>") == 3 && alt.count("<CourseLength>0</CourseLength>") == 2);
}

TEST_F(StartlistenTest, TeamsStartWithTheFirstOfThem)
{
  MakeTeams();
  const auto list = Open("Kategorien");
  EXPECT_EQ(OneLine(ListText(list, {fidMannschaft, fidName, fidStartzeit})),
            "Fuechse Gus Ufer / Al Zorn / Bo Ast 10:05:00|Vakant 10:07:00|Eulen Di Tau / Cy Moor 9:58:00");
  EXPECT_EQ(ListText(list, {fidName}, 3).count('\n') + 1, 6);
  const QString file = Output(list, TOutput::XML);
  EXPECT_EQ(IOFSchemaErrors(file), "");
  EXPECT_EQ(ReadTextFile(file).count("<TeamStart>"), 2);
  EXPECT_EQ(IOFSchemaErrors(Output(Open("Bahnen"), TOutput::XML)), "");
  EXPECT_TRUE(ListText(Open("Startzeiten"), {fidStartzeit, fidMannschaft}).startsWith("9:58:00 Eulen"));
  EXPECT_EQ(Open("Teilnehmer")->windowTitle(), "Startliste - Mannschaften einzeln");
  const QString labels = PdfPages(Output(list, TOutput::LabelPdf)).join(' ');
  EXPECT_TRUE(labels.contains("Fuechse") && labels.contains("Al Zorn") && labels.contains("10:05:00") &&
              labels.contains("9:58:00"))
      << labels;
}

TEST_F(StartlistenTest, AllStagesStandInOneLine)
{
  WKDaten->IstEtappenAnz = 2;
  WKDaten->WriteWKCfg();
  Aendern("Teiln", 1, {{"Start2", Zeit("0:01:00")}, {"MldKen2", true}});
  const auto list = OpenList("TZRRptStlKategorienMTForm");
  EXPECT_TRUE(ListText(list, {fidName, fidStartzeit}).contains("Al Zorn 10:05:00 10:01:00"));
  EXPECT_EQ(list->windowTitle(), "Startliste nach Kategorien - Alle Etappen");
  EXPECT_EQ(IOFSchemaErrors(Output(list, TOutput::XML)), "");
  EXPECT_EQ(IOFSchemaErrors(Output(OpenList("TZRRptStlBahnenMTForm"), TOutput::XML)), "");
}

} // namespace
