#include "BahnTest.h"
#include "kit/ListKit.h"

namespace {

class RegelnTest : public TBahnTest
{
protected:
  static void StrafEnden(int count) // every five minutes
  {
    for (int stufe = 1; stufe <= count; ++stufe)
      WKDaten->StrafZeiten[stufe] = stufe * 5 * ZeitMinute;
    WKDaten->WriteWKCfg();
  }
  static int StoredEnde(int stufe) { return OpenWKDaten<TTolvaWKDaten>(WKDaten->aktWKVerz)->StrafZeiten[stufe]; }
};

TEST_F(RegelnTest, WrongTimeStepsAreRefusedAtTheirRow)
{
  Open("TTolvaBahnRegelnForm");
  NextTab();
  const struct {
    const char *Keys, *Message;
    int Row;
  } cases[] = {{"5:00|5:00\n", "aufsteigend", 7}, {"5:00|10:30\n", "Vielfaches", 7}, {"5:00||15:00\n", nullptr, 7}};
  for (const auto &each : cases) {
    if (each.Message)
      Script.Expect(each.Message);
    Type(6, "Zeit", each.Keys);
    EXPECT_EQ(View()->FocusedRow(), each.Row) << each.Keys;
    EXPECT_EQ(MarkCount(View()), each.Message ? 0 : 1);
    EXPECT_FALSE(CloseWindow(Form));
    Keys("\033");
    EXPECT_EQ(View()->Text(6, "Zeit"), "");
  }

  Type(6, "Zeit", "5:00");
  auto *unit = Control<QLineEdit>(*Form, "fld_ZeitrasterUnit");
  Click(unit);
  unit->selectAll();
  Keys("0:00");
  ClickItem("btn_OK");
  EXPECT_TRUE(unit->hasFocus());
  EXPECT_EQ(StoredEnde(1), KeineZeit);
  unit->selectAll();
  Keys("0:30");
  ClickItem("btn_OK");
  EXPECT_EQ(StoredEnde(1), 5 * ZeitMinute);
  EXPECT_EQ(WKDaten->ZeitrasterUnit, ZeitMinute / 2);
}

TEST_F(RegelnTest, TwoComputersChangeTheStepsAtOnce)
{
  StrafEnden(2);
  Open("TTolvaBahnRegelnForm");
  NextTab();
  const auto other = OpenWKDaten<TTolvaWKDaten>(WKDaten->aktWKVerz);
  other->StrafZeiten[1] = 4 * ZeitMinute;
  other->StrafZeiten[3] = 15 * ZeitMinute;
  other->ZeitrasterUnit = ZeitMinute / 2;
  other->WriteWKCfg();
  Script.Expect("aufsteigend");
  Type(7, "Zeit", "16:00\n"); // no message would come without the step of the other one
  Type(7, "Zeit", "11:00\n");
  EXPECT_EQ(std::tuple(StoredEnde(1), StoredEnde(2), StoredEnde(3), WKDaten->ZeitrasterUnit),
            std::tuple(4 * ZeitMinute, 11 * ZeitMinute, 15 * ZeitMinute, ZeitMinute / 2));
  Keys("20:00\n"); // the next step
  EXPECT_EQ(StoredEnde(3), 20 * ZeitMinute);
}

TEST_F(RegelnTest, StepsThatCannotBeStoredDoNotScore)
{
  Open("TTolvaBahnRegelnForm");
  NextTab();
  const TFullDisk full;
  Script.Expect("");
  Type(6, "Zeit", "5:00\n");
  EXPECT_EQ(WKDaten->StrafZeiten[1], KeineZeit);
  EXPECT_TRUE(Form->miPost->isEnabled());
}

TEST_F(RegelnTest, EmptyStepsGetThePointsOfTheOneBefore)
{
  StrafEnden(2);
  Open("TTolvaBahnRegelnForm");
  Keys("+\t\t \t50\t\t\t2\t\t7\n");
  ExpectRefusedAt("Strafe2");
  Keys("+\t\t \t50\t\t\t2\n\033");
  const QStringList fields{"Name", "GutPunkteLimit", "Strafe1", "Strafe2", "Strafe3", "Strafe4"};
  EXPECT_EQ(Dump("ScoRegel1", fields), "Regel 1::2:2:2:");

  NextTab();
  Type(8, "Zeit", "20:00\n");
  EXPECT_EQ(Dump("ScoRegel1", fields), "Regel 1::2:2:2:2");
  NextTab();
  QStringList captions;
  for (const TGridColumn *column : View()->VisibleColumns().mid(5))
    captions += column->Caption();
  EXPECT_EQ(captions.join(", "), "0:00 - 999:00, 0:00 - 5:00, 5:00 - 10:00, 10:00 - 20:00, 20:00 - 999:00");
}

TEST_F(RegelnTest, ARuleInUseKeepsItsNumberAndStays)
{
  Kat("H19", {{"ScoRegel1", Neu("ScoRegel1", {{"Name", "Standard"}, {"Gut1", 0}, {"Strafe1", 1}})}});
  Open("TTolvaBahnRegelnForm");
  Script.Expect("Regel wird noch verwendet").Expect("wirklich loeschen", mrYes).Expect("Regel wird noch verwendet");
  Type(0, "IdNr", "2\n\033");
  Click(Form->miDelete);
  EXPECT_EQ(Dump("ScoRegel1", {"IdNr"}), "1");
}

TEST_F(RegelnTest, ListAndFileShowTheStepsInUse)
{
  StrafEnden(6);
  TWerte regel{{"Name", "Standard"}, {"Gut1", 0}, {"Gut2", 9}, {"GutPunkteLimit", 0}, {"TeamStempelDiffStrafe", 5}};
  for (int stufe = 1; stufe <= 8; ++stufe)
    regel += {"Strafe" + QString::number(stufe), stufe};
  Neu("ScoRegel1", regel);
  const auto list = OpenList("TTolvaRptBahnRegelnForm");
  EXPECT_EQ(ListShape(list), "_233_?1233__L__");
  EXPECT_EQ(ListText(list, {fidNr, fidName, fidGutAb, fidDiffStrafe}), "1 Standard 5");
  EXPECT_EQ(ListText(list, {fidScoreGutschrift}, 2), "0:00 - 999:00\n0");
  EXPECT_EQ(ListText(list, {fidText, fidScoreStrafe}, 3).section('\n', 1),
            "25:00 - 30:00 30:00 - 999:00\nStrafen 1 2 3 4 5\n6 7");
  const QStringList csv = ReadLines(WriteOutput(list, TOutput::CSV, Folder("Out")));
  EXPECT_TRUE(csv[0].contains("0023;Nr;Bezeichnung;Gutschrift1;") && csv[0].endsWith(";Strafe30;")) << csv[0];
  EXPECT_EQ(csv[1], ";1;\"Standard\";0;;;;;1;2;3;4;5;6;7;" + QString(23, ';'));
}

} // namespace
