/*
 * Stores a handful of control and punch rows and checks what the lookups make of them: the
 * controls of a class, the positions of a code, what a code is for and when someone passed.
 */
#include "scoring/Funkposten.h"
#include "kit/WKTest.h"

namespace {

class FunkpostenTest : public TWKTest
{
};

TEST_F(FunkpostenTest, KnowsControlsTimesAndWhatACodeIsFor)
{
  const int he = Kat("HE"), da = Kat("DA");
  // Position 7 is stored before 3 but expected after it, so the list does not follow the order of
  // storing.
  Neu("SpKat1", {{"KatNr", he}, {"PNr", 7}, {"CodeNr", 31}, {"Text", "Huette"}});
  Neu("SpKat1", {{"KatNr", he}, {"PNr", 3}, {"CodeNr", 31}, {"Show", false}});
  Neu("SpKat1", {{"KatNr", he}, {"PNr", 999}, {"CodeNr", 999}});
  Neu("SpKat1", {{"KatNr", -1}, {"PNr", int(opStart)}, {"CodeNr", 11}});
  TTable spKat = WKDaten->CreateWKTable("SpKat1"), spPunch = WKDaten->CreateWKTable("SpPunch1");
  OpenDBTable(spKat);

  const QList<TFunkposten> posten = GetFunkposten(he, spKat);
  ASSERT_EQ(posten.size(), 3);
  EXPECT_EQ(posten[0].Bezeichnung(), "3 (31)");
  EXPECT_FALSE(posten[0].Show);
  EXPECT_EQ(posten[1].Text, "Huette");
  EXPECT_EQ(GetPositionen(31, posten), (QList{3, 7}));
  // For a plain list of codes the result is places counted from 1; for controls, as above, it is
  // their PNr.
  EXPECT_EQ(GetPositionen(31, QList{31, 40, 31}), (QList{1, 3}));
  EXPECT_TRUE(GetFunkposten(da, spKat).isEmpty());

  WKDaten->ChipSystem = 0;
  TChipOptions &options = WKDaten->EtappeChipOptions[1];
  options.PunchZielzeit = true;
  options.EmitZielCodeNr[1] = 90;
  // Code 11 is known only from the row with KatNr -1, and 90 only from the chip options, as no row
  // holds it.
  EXPECT_EQ(GetOpTypOfCode(11, 1, spKat), opStart);
  EXPECT_EQ(GetOpTypOfCode(31, 1, spKat), opControl);
  EXPECT_EQ(GetOpTypOfCode(90, 1, spKat), opFinish);
  EXPECT_EQ(GetOpTypOfCode(999, 1, spKat), opFinish);

  const auto stempel = [this](int opTyp, int code, int pNr, int zeit) {
    Neu("SpPunch1", {{"TeilnIdNr", 5}, {"opTyp", opTyp}, {"CodeNr", code}, {"PNr", pNr}, {"WKZeit", zeit}});
  };
  stempel(opControl, 31, 7, KeineZeit); // two computers have stored it
  stempel(opControl, 31, 7, 4000);
  stempel(opFinish, 21, 999, KeineZeit); // taken back
  stempel(opFinish, 22, 999, 9000);
  OpenDBTable(spPunch);
  EXPECT_EQ(GetFunkzeit(5, posten[1], spPunch), 4000);
  // Same code 31 but position 3, so the punch at position 7 must not count here.
  EXPECT_EQ(GetFunkzeit(5, posten[0], spPunch), KeineZeit);
  // The finish punch has code 22 and the control 999, so the code need not agree here.
  EXPECT_EQ(GetFunkzeit(5, posten[2], spPunch), 9000);
  EXPECT_EQ(GetFunkzeit(6, posten[2], spPunch), KeineZeit);
}

} // namespace
