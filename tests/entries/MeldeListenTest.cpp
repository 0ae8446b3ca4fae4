#include "entries/TeamPruefung.h"
#include "entries/WKCursor.h"
#include "foundation/messages/MessageDlg.h"
#include "kit/GridKit.h"
#include "kit/ListKit.h"
#include "kit/PdfKit.h"
#include "kit/WKTest.h"

namespace {

class MeldeListenTest : public TWKTest
{
public:
  MeldeListenTest()
      : TWKTest(3)
  {
  }

protected:
  static QPointer<TBaseReportForm> Open(const QString &name) { return OpenList("TZRRptMld" + name + "Form"); }
  QString Output(TBaseReportForm *list, TOutput output) { return WriteOutput(list, output, Folder("Out")); }
  QStringList CSV(TBaseReportForm *list) { return ReadLines(Output(list, TOutput::CSV)); }
  QString Labels(TBaseReportForm *list) { return PdfPages(Output(list, TOutput::LabelPdf)).join(' ').simplified(); }
  static void Tick(TBaseReportForm *list, const QString &box, bool checked = true)
  {
    Control<QAbstractButton>(*list, box)->setChecked(checked);
    Click(list->miRefresh);
  }
  // Amounts as "12.50", whatever the currency.
  static QString Plain(QString text)
  {
    static const QRegularExpression comma("(?<=\\d),(?=\\d\\d)"), blanks(" +");
    text.remove(QLocale().currencySymbol()).remove(QChar(0xA0)).remove('\1');
    return text.replace(comma, ".").replace(blanks, " ");
  }

  // Chips cost 2.50 for each stage, a meal 7.30, a bed 12.10.
  //          fees                  chips          meals, beds    sum     paid                 open
  // Berg     20.10 + 15.20 + 8.35  3 + 2 = 12.50  3 = 21.90      78.05   20.10 + 7.50 + 30    20.45
  // Tal      0.10 + 0.20           -              -              0.30    0.30                 0
  // See      11.11 + 9.99          1 = 2.50       2, 1 = 26.70   50.30   9.99 + 2.50          37.81
  // Gus of See runs only in stage 2.
  void MakeEvent()
  {
    WKDaten->MIetChipPreis = 2.5;
    for (int nr = 1; const auto &[name, preis] : {std::pair{"Essen", 7.3}, {"Bett", 12.1}}) {
      WKDaten->SondergeldName[nr] = name;
      WKDaten->SondergeldPreis[nr++] = preis;
    }
    WKDaten->EtappeName[2] = "Zwei";
    WKDaten->WriteWKCfg();
    const int he = Kat("HE", {{"KatAnzTeiln1", 9}}), de = Kat("DE");
    const int berg = Club("Berg", "", {{"SGAnz1", 3}, {"SG1", 30}}), tal = Club("Tal", "", {{"SG1", 0.3}});
    const int see = Club("See", "", {{"SGAnz1", 2}, {"SGAnz2", 1}});
    const TWerte miete{{"MietChip", true}}, bezahlt{{"Bezahlt", true}};
    Teiln("Al Zorn", he, berg, miete + bezahlt + TWerte{{"IstStartgeld", 20.1}, {"Start2", Zeit("0:05:00")}});
    Teiln("Bo Ast", he, berg, miete + TWerte{{"IstStartgeld", 15.2}, {"MldKen2", false}, {"ChipNr3", 33}});
    Teiln("Cy Moor", de, berg, {{"IstStartgeld", 8.35}, {"AKKen2", true}});
    Teiln("Di Tau", de, tal, {{"IstStartgeld", 0.1}, {"AdressIdNr", Neu("Adress", {{"Ort", "Ulm"}})}});
    Teiln("Ed Tau", he, tal, {{"IstStartgeld", 0.2}});
    Teiln("Fe Ufer", de, see, {{"IstStartgeld", 11.11}});
    Teiln("Gus Ufer", he, see,
          miete + bezahlt + TWerte{{"IstStartgeld", 9.99}, {"MldKen1", false}, {"MldKen3", false}});
  }

  void MakeTeams()
  {
    MakeEvent();
    WKDaten->WKArt = 1;
    WKDaten->WriteWKCfg();
    Team("Fuechse", 1, {5, 1, 2});
    Team("Eulen", 2, {3, 4});
  }

  // Limit 2; the class "B" takes the others.
  void MakeElite()
  {
    const int elite = Kat("E", {{"KatAnzTeiln1", 2}, {"Num3", 2}}), club = Club("Berg");
    Kat("B");
    Kat("Falsch", {{"Num3", 77}, {"KatAnzTeiln1", 1}});
    for (const auto &[name, punkte] :
         {std::pair<QString, QVariant>{"Ohne", {}}, {"Zehn", 10}, {"Gleich", 12.3454}, {"Auch", 12.345}, {"Top", 45.5}})
      Teiln("X " + name, elite, club, {{"MldKatNr", elite}, {"RangPunkte", punkte}});
    Teiln("X Vakant", elite, 0, {{"MldKatNr", elite}});
  }
  static QString Klassen()
  {
    QString klassen;
    for (TWKCursor teiln("Teiln"); !teiln.Eof(); teiln.Next())
      klassen += teiln.Str("KatNr");
    return klassen;
  }
};

// --- entries

TEST_F(MeldeListenTest, AListFollowsStageOrderAndRentedChips)
{
  MakeEvent();
  const auto list = Open("MeldungenKategorien");
  EXPECT_EQ(ListShape(list), "_?H_111__?H_111___");
  list->fld_RptSubIndex->setCurrentText("Name");
  list->fld_Etappe->SetValue(2);
  EXPECT_EQ(list->ReportWriter.ListTitel, "Meldungen nach Kategorien - Zwei");
  EXPECT_EQ(ListText(list, {fidKatKurz}, TZeile::Kopf), "HE  (3)\nDE  (3)");
  EXPECT_EQ(ListText(list, {fidNr, fidName}),
            "1 Ed Tau\n2 Gus Ufer\n3 Al Zorn\n1 AK_notclass Cy Moor\n2 Di Tau\n3 Fe Ufer");
  EXPECT_TRUE(Labels(list).contains("AK_notclass Cy Moor"));
  EXPECT_EQ(IOFSchemaErrors(Output(list, TOutput::XML)), "");

  Tick(list, "fld_Rented");
  EXPECT_EQ(ListText(list, {fidNachname, fidAnzahl, fidGemietet}), "Ufer 3 X\nZorn 3 X");
  EXPECT_EQ(LogText(list), "Anzahl Chips: 2");
  EXPECT_EQ(list->windowTitle(), "Meldungen nach Kategorien - Gemietete Chips - Zwei");
}

TEST_F(MeldeListenTest, AllStagesStandInOneLineAndWrongColumnsAreToldOnce)
{
  MakeEvent();
  const auto list = Open("MeldungenClubsMT");
  SelectAndRefresh(list, "1");
  EXPECT_EQ(ListText(list, {fidNachname, fidChipNr, fidGemietet, fidGemeldet}),
            "Zorn X(3) X X X\nAst 33 X(2) X X\nAK_notclass Moor X X X");
  EXPECT_TRUE(CSV(list)[0].contains("0002_V12"));
  EXPECT_EQ(IOFSchemaErrors(Output(list, TOutput::XML)), "");
  list->ReportWriter.ExportTyp = TExportTyp::XML;
  list->Ausgabe[agExport].ShowDialog = false;
  ASSERT_TRUE(list->RunOutput(agExport));
  EXPECT_EQ(ReadTextFile(list->LastExportDateiName).count("<ClubEntry>"), 1);

  TRptLabelListe &columns = list->ReportWriter.RptLabelListe[1];
  columns.Edit(columns.GetRptColumnIndex(fidStartzeit, 2)).ShowField = true;
  Script.Expect("entsprechen nicht der Anzahl Etappen");
  Click(list->miRefresh);
  Click(list->miRefresh);
}

TEST_F(MeldeListenTest, TeamsHaveTheirMembersAndNobodyIsMissingInTheExport)
{
  MakeTeams();
  const auto list = Open("MeldungenKategorien");
  EXPECT_EQ(ListShape(list), "_?H_?1333___?H_?133_?13____");
  EXPECT_EQ(ListText(list, {fidMannschaft, fidName}),
            "Fuechse Ed Tau / Al Zorn / Bo Ast\nEulen Cy Moor / Di Tau\nFe Ufer");
  EXPECT_EQ(Plain(ListText(list, {fidMannschaft, fidStartgeld})), "Fuechse 35.50\nEulen 8.45\n11.11");
  EXPECT_EQ(CSV(list).size(), 1 + 6);
  EXPECT_EQ(Labels(list).count("Fe Ufer"), 1);
  const QString xml = Output(list, TOutput::XML);
  EXPECT_EQ(IOFSchemaErrors(xml), "");
  EXPECT_EQ(ReadTextFile(xml).count("<TeamEntry>"), 2);
  Tick(list, "fld_MitNamen", false);
  EXPECT_EQ(CSV(list).size(), 1 + 3);

  Tick(list, "fld_Rented");
  EXPECT_EQ(list->ReportWriter.ReportId, 2010004);
  EXPECT_EQ(ListText(list, {fidName}), "Al Zorn\nBo Ast");
  EXPECT_EQ(IOFSchemaErrors(Output(list, TOutput::XML)), "");
}

TEST_F(MeldeListenTest, RunnersWithAddresses)
{
  MakeEvent();
  const auto list = Open("MeldungenTeilnehmer");
  EXPECT_EQ(ShownTexts(list->tvReportAuswahl, "Ort").trimmed(), "Ulm");
  Click(Control<QWidget>(*list, "btn_SelectAdressen"));
  Click(list->miRefresh);
  EXPECT_EQ(ListText(list, {fidNr, fidName, fidAdrOrt}), "Di Tau Ulm");
}

TEST_F(MeldeListenTest, NumbersOfRunners)
{
  MakeEvent();
  Teiln("Hy Frei", 1);
  const auto clubs = Open("TeilnehmerzahlenClub");
  SelectAndRefresh(clubs, "1;3");
  EXPECT_EQ(ListText(clubs, {fidVerein, fidAnzahl}), "- ohne Verein - 1\nBerg 3\nSee 1\nGesamt 5\nAnzahl Vereine 2/3");
  EXPECT_EQ(ListText(Open("TeilnehmerzahlenKatMT"), {fidKatLang, fidSumme, fidAnzahl, fidMaxTeiln}),
            "HE 5 4 4 4 9\nDE 3 3 3 3\nGesamt 8 7 7 7\nAnzahl Kategorien 2/2");
}

// --- fees

TEST_F(MeldeListenTest, TheFeeSummaryAgreesWithTheSumByHand)
{
  MakeEvent();
  const auto list = Open("Startgeld");
  EXPECT_EQ(Plain(ListText(list, {fidVerein, fidGemietet, fidSondergeldBetrag, fidStartgeld, fidSumme, fidBezahlt,
                                  fidOffenerBetrag})),
            "Berg 5 34.40 43.65 78.05 57.60 20.45\nTal 0 0.00 0.30 0.30 0.30 0.00\n"
            "See 1 29.20 21.10 50.30 12.49 37.81\n6\nGesamt 15.00 63.60 65.05 128.65 70.39 58.26");
  EXPECT_TRUE(Plain(ListText(list, {fidAnzahl})).endsWith("5 1 0 0 0\n36.50 12.10 0.00 0.00 0.00"));
  const QString page = Plain(PdfPages(Output(list, TOutput::Pdf)).first());
  EXPECT_TRUE(page.contains("Essen") && page.contains("_per 7.30")) << page;

  Click(Control<QWidget>(*list, "miAddLayout"));
  EXPECT_FALSE(ReadTextFile(list->ReportWriter.GetLayoutFileName()).contains("_Line2"));
  EXPECT_FALSE(list->ReportWriter.RptLabelListe[2].IsEmpty());

  Teiln("Hy Frei", 1, {}, {{"IstStartgeld", 7}});
  Click(list->miRefresh);
  const QString summen = Plain(ListText(list, {fidVerein, fidSumme}));
  EXPECT_TRUE(summen.contains("\n- ohne Verein - 7.00\n") && summen.endsWith("\nGesamt 135.65")) << summen;
}

TEST_F(MeldeListenTest, TheBillsOfClubsAgreeWithTheSumByHand)
{
  MakeTeams(); // their members pay each for himself
  const auto list = Open("StartgeldClubsMT");
  EXPECT_EQ(Plain(ListText(list, {fidName, fidStartgeld})).replace('\n', '|'),
            "Al Zorn 20.10|Bo Ast 15.20|AK_notclass Cy Moor 8.35|Startgeld 43.65|5 x Leihgebuehr fuer Chips 12.50|"
            "3 x Essen 21.90|Summe 78.05|Bezahlt 57.60|Offener Betrag 20.45|"
            "Di Tau 0.10|Ed Tau 0.20|Startgeld 0.30|Summe 0.30|Bezahlt 0.30|Offener Betrag 0.00|"
            "Fe Ufer 11.11|Gus Ufer 9.99|Startgeld 21.10|1 x Leihgebuehr fuer Chips 2.50|2 x Essen 14.60|"
            "1 x Bett 12.10|Summe 50.30|Bezahlt 12.49|Offener Betrag 37.81");
  EXPECT_EQ(Plain(ListText(list, {fidSumme}, 2)).simplified(),
            "65.05 15.00 36.50 12.10 0.00 0.00 0.00 128.65 70.39 58.26");
  EXPECT_TRUE(
      Plain(CSV(list)[3]).endsWith(R"(;"21.10";"12.49";1;"2.50";2;"14.60";1;"12.10";0;"0.00";0;"0.00";0;"0.00";)"));
  SelectAndRefresh(list, "1");
  const QString quittung = Plain(Labels(list));
  for (const char *betrag : {"43.65", "12.50", "21.90", "78.05", "57.60", "20.45"})
    EXPECT_TRUE(quittung.contains(betrag)) << quittung;

  const auto ersteEtappe = Open("StartgeldClubs"); // without Gus
  EXPECT_TRUE(Plain(ListText(ersteEtappe, {fidSumme}, 2)).endsWith("116.16\n57.90\n58.26"));
}

TEST_F(MeldeListenTest, TheBillOfRunnersAgreesWithTheSumByHand)
{
  MakeTeams();
  const auto rechnung = [](TBaseReportForm *list) {
    return Plain(ListText(list, {fidName, fidStartgeld})).section("\nStartgeld ", 1).replace('\n', '|');
  };
  const auto list = Open("StartgeldTeilnehmerMT");
  EXPECT_EQ(rechnung(list), "65.05|6 x Leihgebuehr fuer Chips 15.00|Summe 80.05|Bezahlt 40.09|Offener Betrag 39.96");
  const QStringList csv = CSV(list);
  EXPECT_TRUE(csv[0].endsWith(";Chipnr;Leihgebuehr fuer Chips")) << csv[0];
  EXPECT_EQ(Plain(csv.last()), R"(;;"Zorn";"Al";;M;"Berg";"HE";"20.10";X;;"7.50";)");
  const auto *hint = Control<QLabel>(*list, "stf_Hint");
  EXPECT_EQ(hint->text(), "");
  Aendern("Teiln", 1, {{"Vorname", "Юра"}});
  EXPECT_TRUE(CSV(list).last().contains("\"???\""));
  EXPECT_TRUE(hint->isVisible() && hint->text().contains("Fragezeichen")) << hint->text();

  const auto ersteEtappe = Open("StartgeldTeilnehmer");
  Tick(ersteEtappe, "fld_Rented");
  EXPECT_EQ(rechnung(ersteEtappe),
            "35.30|5 x Leihgebuehr fuer Chips 12.50|Summe 47.80|Bezahlt 27.60|Offener Betrag 20.20");
}

TEST_F(MeldeListenTest, EmptyReceiptsHaveNoData)
{
  MakeEvent();
  const auto list = Open("StartgeldClubs");
  UseFilePrinters(Folder("Jobs"), {"Test"});
  list->Ausgabe[agLabel].ShowDialog = false;
  OnNextDialog([](QWidget &dialog) {
    TypeText("2");
    Click(Control<QWidget>(dialog, "btn_OK"));
  });
  Click(Control<QWidget>(*list, "miQuittungLeer"));
  const QFileInfoList jobs = QDir(Folder("Jobs")).entryInfoList({"*.pdf"});
  ASSERT_EQ(jobs.size(), 1);
  TakePdfPictures(jobs[0].filePath(), "mld_leere_quittungen");
  const QString text = PdfPages(jobs[0].filePath()).join(' ');
  EXPECT_TRUE(text.count("Essen") == 2 && text.count("Testlauf") == 2 && !text.contains("Berg")) << text;
  EXPECT_TRUE(Labels(list).contains("Berg"));
}

// --- teams and elite classes

TEST_F(MeldeListenTest, TeamsOfAnUnusualSize)
{
  const std::pair<QList<int>, int> cases[] = {{{3, 2, 2}, 2}, {{2, 3, 2, 3}, 3}, {{11, 11, 0, 0, 4}, 4}, {{0}, 10}};
  for (const auto &[groessen, ueblich] : cases) {
    QList<TTeamGroesse> teams;
    for (const int groesse : groessen)
      teams += {1, groesse};
    EXPECT_EQ(GetUeblicheGroesse(teams), ueblich);
  }
  MakeTeams();
  Team("Dachse", 2, {Teiln("Ida Eins", 2)});
  const auto list = Open("CheckTeams");
  EXPECT_EQ(ListText(list, {fidText}, 2), "Teilnehmer pro Mannschaft: 3  //  Anzahl Mannschaften: 1\n"
                                          "Teilnehmer pro Mannschaft: 2  //  Anzahl Mannschaften: 3");
  EXPECT_EQ(ListText(list, {fidAnzahl2, fidMannschaft, fidName}), "Fe Ufer\n1 Dachse Ida Eins");
}

TEST_F(MeldeListenTest, TheBestStayInTheEliteClass)
{
  MakeElite();
  const auto uebersicht = Open("Elite");
  TakePdfPictures(Output(uebersicht, TOutput::Pdf), "mld_elite_page");
  EXPECT_EQ(ListText(uebersicht, {fidKatKurz, fidAnzahl, fidErsatzKatKurz, fidText}),
            "E 5/0 B OK\nFalsch 0/0 ??? *** Eingabe fehlt");
  const auto list = Open("EliteVerteilen");
  const auto run = [&](const char *button) {
    list->ReportWriter.ClearReport();
    Click(Control<QWidget>(*list, button));
    return ListText(list, {fidNr, fidNachname}).replace('\n', '|');
  };
  EXPECT_EQ(ListShape(list), "");
  EXPECT_EQ(run("btn_Report"), "1 Top|2 Gleich|2 Auch|* 4 Zehn|* 5 Ohne");
  EXPECT_EQ(Klassen(), "111111");
  EXPECT_EQ(run("btn_Start"), "1 Top|2 Gleich|2 Auch|4 Zehn|5 Ohne");
  EXPECT_EQ(Klassen(), "221111");
  EXPECT_TRUE(ListShape(list).contains("111_11_") && LogText(list).contains("*** Keine Ersatzkategorie definiert"));
  TakePicture(*list, "mld_verteilen");
  TakePdfPictures(Output(list, TOutput::Pdf), "mld_verteilen_page");

  Control<QAbstractButton>(*list, "rb_PunkteAuf")->setChecked(true);
  EXPECT_EQ(run("btn_Start"), "1 Zehn|2 Gleich|2 Auch|4 Top|5 Ohne");
  EXPECT_EQ(Klassen(), "211121");
}

TEST_F(MeldeListenTest, ARefusedDistributionChangesNothing)
{
  MakeElite();
  const auto list = Open("EliteVerteilen");
  auto *start = Control<QWidget>(*list, "btn_Start");
  Aendern("Teiln", 1, {{"Start1", 0}, {"KatNr", 2}});
  Script.Expect("bereits ausgelost", mrNo);
  Click(start);
  Aendern("Teiln", 2, {{"Ziel1", 100}});
  Script.Expect("bereits Zielzeiten");
  Click(start);
  EXPECT_EQ(LogText(list).count("+++ Aktion abgebrochen"), 2);
  EXPECT_TRUE(start->isEnabled());
  EXPECT_EQ(Klassen(), "211111");
}

TEST_F(MeldeListenTest, AnErrorInADistributionLeavesItsClassAsItWasAndIsTold)
{
  MakeElite();
  Aendern("Teiln", 5, {{"KatNr", 2}}); // he is taken back before the others are moved
  const auto list = Open("EliteVerteilen");
  auto *start = Control<QWidget>(*list, "btn_Start");
  {
    const TFullDisk full;
    Script.Expect("");
    Click(start);
  }
  EXPECT_EQ(Klassen(), "111121");
  EXPECT_TRUE(LogText(list).contains("nicht vollstaendig")) << LogText(list);
  Click(start);
  EXPECT_EQ(Klassen(), "221111");
}

} // namespace
