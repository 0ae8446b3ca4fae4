#include "BahnTest.h"
#include "chipreading/LesenKit.h"
#include "kit/ListKit.h"
#include "kit/PdfKit.h"

namespace {

// Two stages, three courses and four classes, of which the last has individual courses.
class ZuordnungTest : public TBahnTest
{
public:
  ZuordnungTest()
      : TBahnTest(2)
  {
  }

protected:
  void SetUp() override
  {
    TBahnTest::SetUp();
    Posten(1, {{31, 10}, {32, 20}, {33, -5}});
    Neu("PosBes1", {{"CodeNr", 34}});
    Bahn("Lang", {31, 32, 31, 33, 34, 99});
    Bahn("Kurz", {32});
    Bahn("Leer", {});
    Neu("ScoRegel1", {{"Name", "Standard"}});
    Neu("ScoRegel1", {{"Name", "Jugend"}});
    for (const char *name : {"H19", "D19", "H14", "Offen"})
      Kat(name, {{"BahnNr1", 1}, {"ScoRegel1", 1}, {"ZeitLimit1", ZeitStunde}});
    Aendern("Kat", 4, {{"BahnIndividuell1", true}});
    Kat("Reserve", {{"KatNr", ReserveKatNr}});
    Teiln("Otto Moser", 1);
    Teiln("Urs Frei", 1);
    Teiln("Max Fehlt", 1, {}, {{"MldKen1", false}});
    Teiln("Eva Kurz", 4, {}, {{"BahnNr1", 2}});
    Teiln("Ida Weg", 4, {}, {{"BahnNr1", 5}});
    Teiln("Uta Fehlt", 4, {}, {{"MldKen1", false}});
  }

  void Mark(const QList<int> &rows, const char *column = "KatKurz")
  {
    for (const int row : rows)
      ClickCell(View(), row, column, Qt::ControlModifier);
  }
  static QString Kategorien() { return Dump("Kat", {"BahnNr1", "ScoRegel1", "ZeitLimit1"}).section(", ", 0, 3); }
};

TEST_F(ZuordnungTest, CourseOrRuleAndLimitGoToAllMarkedClassesOrToNone)
{
  Open("TTolvaBahnKategorienForm");
  EXPECT_EQ(ShownTexts(View(), "KatKurz"), "H19 D19 H14 Offen");
  ClickItem("miAutoAssign");
  Mark({0, 2});
  const QString before = Kategorien();
  {
    const TFullDisk full;
    Script.Expect("").Expect("in keine der markierten Zeilen");
    Type(2, "BahnNr#", "Ku\n");
  }
  EXPECT_EQ(Kategorien(), before);
  TakePicture(*Form, "Zuordnung");
  Keys("\n");
  ClickItem("btn_AutoAssignOK");
  EXPECT_EQ(Kategorien(), "2:1:360000, 1:1:360000, 2:1:360000, 1:1:360000");

  ClickItem("miAutoAssignRegel");
  Mark({1, 2});
  Type(2, "ZeitLimit#", "1:30:00\tJu\n");
  Mark({0, 3}); // the next round
  Type(3, "ZeitLimit#", "2:00:00\tSt\n");
  ClickItem("btn_AutoAssignOK");
  Type(0, "BahnNr#", "Le\n"); // alone again
  EXPECT_EQ(Kategorien(), "3:1:720000, 1:2:540000, 2:2:540000, 1:1:720000");

  // A class without a limit takes nobody's away.
  Aendern("Kat", 1, {{"ZeitLimit1", KeineZeit}, {"ScoRegel1", 2}});
  ClickItem("miAutoAssignRegel");
  Mark({0, 1, 2});
  Type(0, "ScoRegel#", "St\n");
  Script.Expect("nicht vollstaendig");
  ClickItem("btn_AutoAssignOK");
  EXPECT_EQ(Kategorien(), QString("3:1:%1, 1:1:540000, 2:1:540000, 1:1:720000").arg(KeineZeit));
}

TEST_F(ZuordnungTest, TheEventLastsAsLongAsItsLongestLimitAlsoForCardsThatWereRead)
{
  const int anna = Teiln("Anna Berg", 1, {}, {{"Start1", 0}, {"Ziel1", Zeit("0:20:00")}});
  TChipSatz satz(TChipSatzCfg(1), anna);
  satz.ChipVersion = 8;
  satz.ZielStempel.CodeZeit = Zeit("24:20:00");
  TTable chip = WKDaten->CreateWKTable("Chip1");
  OpenDBTable(chip);
  ASSERT_TRUE(satz.WriteToDB(chip, false));
  Open("TTolvaBahnKategorienForm");
  const auto dauer = [] { return WKDaten->EtappeChipOptions[1].WKDauerSI; };
  const auto limitiere = [&](int row, const QString &limit, const QString &hinweis) {
    if (!hinweis.isEmpty())
      Script.Expect(hinweis);
    Type(row, "ZeitLimit#", limit + '\n');
    Activate(Form);
  };
  const struct {
    const char *Limit, *Hinweis;
    int Dauer;
    const char *Ziel;
  } cases[] = {{"11:59:59", "", 0, "0:20:00"},
               {"13:00:00", "ist jetzt: 12 bis 24 Stunden", 12, "24:20:00"}, // 1:30:00 was meant
               {"1:30:00", "ist jetzt: weniger als 12 Stunden", 0, "0:20:00"},
               {"24:00:00", "ist jetzt: mehr als 24 Stunden", 24, "24:20:00"}};
  for (const auto &[limit, hinweis, erwartet, ziel] : cases) {
    limitiere(0, limit, hinweis);
    EXPECT_EQ(dauer(), erwartet) << limit;
    EXPECT_EQ(Wert("Teiln", anna, "Ziel1"), Zeit(ziel)) << limit;
  }
  // The organiser wants it otherwise: a shorter one until there is another limit, a longer one for good.
  const auto waehle = [&](int neu) {
    WKDaten->EtappeChipOptions[1].WKDauerSI = neu;
    WKDaten->WriteWKCfg();
    Activate(Form);
  };
  waehle(0);
  Type(0, "BahnNr#", "Ku\n");
  EXPECT_EQ(dauer(), 0);
  limitiere(1, "2:00:00", "mehr als 24 Stunden");
  limitiere(0, "2:00:00", "weniger als 12 Stunden");
  waehle(24);
  limitiere(0, "13:00:00", {});
  limitiere(0, "2:00:00", {});
  EXPECT_EQ(dauer(), 24);
  WKDaten->ChipSystem = 0; // emit, which has no such setting
  waehle(0);
  limitiere(0, "13:00:00", {});
}

TEST_F(ZuordnungTest, NobodyGetsACourseThatAnotherComputerDeletesOrRenumbersMeanwhile)
{
  Auslesen(1, "31");
  Open("TZRBahnKategorienForm");
  Script.Expect("bereits Chips eingelesen", mrOk, [this] { Aendern("Bahnen1", 3, {{"BahnNr", 8}, {"BahnKm", 1}}); });
  Type(0, "BahnNr#", "Le\n");
  ExpectRefusedAt("BahnNr#");
  Open("TZRBahnBahnenForm");
  Script.Expect("bereits Chips eingelesen", mrOk, [this] { Aendern("Kat", 1, {{"BahnNr1", 8}}); });
  Type(2, "BahnNr", "9\n");
  ExpectRefusedAt("BahnNr");
  EXPECT_EQ(Dump("Bahnen1", {"BahnNr"}), "1, 2, 8");
}

TEST_F(ZuordnungTest, OnlyAnAssignmentStoresAnIncompleteClass)
{
  Bahn("Zweite", {31}, 2);
  Open("TTolvaBahnKategorienForm");
  Form->fld_Etappe->SetValue(2);
  Type(0, "BahnNr#", "Zw\n");
  ExpectRefusedAt("ZeitLimit#");
  ClickItem("miAutoAssign");
  Type(0, "BahnNr#", "Zw\n");
  Script.Expect("nicht vollstaendig");
  ClickItem("btn_AutoAssignOK");
  EXPECT_EQ(Dump("Kat", {"BahnNr2"}), "1, , , , ");
}

TEST_F(ZuordnungTest, RunnersOfClassesWithIndividualCoursesGetTheirOwn)
{
  Open("TZRBahnTeilnehmerForm");
  EXPECT_EQ(ShownTexts(View(), "BahnNr#"), "Kurz ??? 5");
  ClickItem("miAutoAssign");
  Mark({0, 1}, "Name");
  Type(1, "BahnNr#", "La\n");
  TakePicture(*Form, "Teilnehmer");
  const auto list = OpenList("TZRRptBahnTeilnehmerForm");
  EXPECT_EQ(ListText(list, {fidName, fidBahn}), "Eva Kurz Lang\nIda Weg Lang");
  TakePdfPictures(WriteOutput(list, TOutput::Pdf, Folder("Out")), "TeilnehmerBahnen");
}

TEST_F(ZuordnungTest, ListsCountTheRunnersOfTheStageOnTheirCourses)
{
  const auto bahnen = OpenList("TTolvaRptBahnBahnenTzForm");
  EXPECT_EQ(ListText(bahnen, {fidBahn, fidBahnPosten, fidAnzahl}),
            "Lang 6 P_Controls (40) 2\nKurz 1 P_Controls (20) 1\nLeer 0 P_Controls (0) 0");
  EXPECT_EQ(ListText(bahnen, {fidKatLang, fidAnzahl}, 2), "D19 0\nH14 0\nH19 2\nOffen 1");
  EXPECT_EQ(ListText(OpenList("TTolvaRptBahnPostenTzForm"), {fidNr, fidAnzahl, fidAnzahl2}), "31 4\n32 3\n33 2\n34 2");
  EXPECT_EQ(ListText(OpenList("TZRRptBahnPostenTzForm"), {fidNr, fidAnzahl, fidAnzahl2}),
            "31 4 2\n32 3 1\n33 2 0\n34 2 0");

  const auto posten = OpenList("TTolvaRptBahnPostenKatForm");
  SelectAndRefresh(posten, "31;32");
  EXPECT_EQ(ListText(posten, {fidBahn}, 2), "Lang\nLang\nKurz");
  EXPECT_EQ(LogText(posten), "Anzahl Posten gesamt: 2/4");

  Aendern("Kat", 2, {{"ScoRegel1", 7}, {"BahnNr1", 7}, {"ZeitLimit1", {}}});
  const auto kategorien = OpenList("TTolvaRptBahnKategorienForm");
  SelectAndRefresh(kategorien, "1;2");
  EXPECT_EQ(ListText(kategorien, {fidKatKurz, fidBahn, fidZeitlimit, fidRegel}), "H19 Lang 1:00:00 Standard\nD19 ???");
  EXPECT_EQ(kategorien->tvReportAuswahl->Text(0, "ZeitLimit#"), "1:00:00");
}

TEST_F(ZuordnungTest, CoursesAreListedAndExportedWithThePointsOfTheirControls)
{
  Bahn("Zehn", Codes(41, 10)); // with start and finish one more than a line holds
  const auto list = OpenList("TTolvaRptBahnBahnenForm");
  SelectAndRefresh(list, "1;4");
  EXPECT_EQ(ListText(list, {fidKatLang}, 2), "H19 D19 H14 Offen");
  EXPECT_EQ(ListText(list, {fidCodeNr}, 3), "S_Startcourse 31(10) 32(20) 31(10) 33(0) 34(0) 99 Z_Finishcourse\n"
                                            "S_Startcourse 41 42 43 44 45 46 47 48 49\n50 Z_Finishcourse");
  const QStringList csv = ReadLines(WriteOutput(list, TOutput::CSV, Folder("Out")));
  EXPECT_EQ(csv[0].count(';'), csv[1].count(';'));
  EXPECT_EQ(csv[1].section(';', 1, 2), "1;\"Lang\"");
  EXPECT_EQ(csv[1].section(';', 9, 15), "31;32;31;33;34;99;");
  EXPECT_EQ(csv[1].section(';', 201, 207), "10;20;10;-5;-1;;");
}

class LangerWettkampfTest : public TLesenTest
{
};

// The chip system was confirmed before anybody thought of the limits.
TEST_F(LangerWettkampfTest, LateTeamsOf24AndOf6HoursHaveTheirPenaltyWithOldAndNewCards)
{
  const struct {
    QString Limit, Karte, Ergebnis;
  } klassen[] = {{"24:00:00", "31@16:00:00 32@23:00:00 2026-05-03 33@7:00:00 finish@10:03:00", "24:03:00 3"},
                 {"6:00:00", "31@11:00:00 32@12:00:00 33@13:00:00 finish@16:02:00", "6:02:00 4"}};
  Aendern("ScoRegel1", 1, {{"Strafe1", 1}}); // for each minute
  for (int nr = 1; nr <= 2; ++nr) {
    const int kat = Kat("K" + QString::number(nr),
                        {{"BahnNr1", Wert("Kat", Offen, "BahnNr1")}, {"ScoRegel1", 1}, {"EmitStartpunchKat1", true}});
    Team(
        "Duo", kat,
        {Teiln("Eva Alt", kat, {}, {{"ChipNr1", 12340 + nr}}), Teiln("Udo Neu", kat, {}, {{"ChipNr1", 8000000 + nr}})});
  }
  Script.Expect("nicht vollstaendig");
  const QPointer limits = qobject_cast<TBaseWorkForm *>(OpenWindow("TTolvaBahnKategorienForm"));
  Script.Expect("mehr als 24 Stunden");
  for (int row = 1; const auto &klasse : klassen) {
    ClickCell(limits->WorkGrid->ActiveView(), row++, "ZeitLimit#");
    Keys(klasse.Limit + '\n');
    Activate(limits);
  }
  TSimStation station;
  const auto form = OpenWindow<TTolvaZielChipsLesenForm>();
  for (int nr = 1; const auto &klasse : klassen) {
    for (const int chipNr : {12340 + nr, 8000000 + nr}) {
      const int lines = CountLines(form);
      EXPECT_TRUE(station.Read(QString::number(chipNr) + " start@10:00:00 " + klasse.Karte));
      EXPECT_TRUE(RunUntil([&] { return CountLines(form) > lines; }));
    }
    const auto liste = OpenList("TTolvaRptErgKategorienForm", 5500004);
    EXPECT_EQ(ListText(liste, {fidZeit, fidScoreErgebnis}).section('\n', -1), klasse.Ergebnis);
    CloseWindow(liste);
    ++nr;
  }
}

} // namespace
