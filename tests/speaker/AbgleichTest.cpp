// Radio punches that got lost, taken from the cards.
#include "finish/ZielTest.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "speaker/StempelAblage.h"

namespace {

class AbgleichTest : public TZielTest
{
protected:
  void SetUp() override
  {
    TZielTest::SetUp();
    // 31 and 33 are radio controls of HE at positions 1 and 3, and 21 is the finish code. 32 is
    // none, so its punches are not counted.
    for (const auto &[kat, pNr, codeNr] : {std::tuple{HE, 1, 31}, {HE, 3, 33}, {-1, int(opFinish), 21}})
      Neu("SpKat1", {{"KatNr", kat}, {"PNr", pNr}, {"CodeNr", codeNr}});
  }
  // How many cards, and punches of how many were new
  QString Lauf()
  {
    Click(Control<QWidget>(*List, "btn_StartUpdate"));
    return Zeilen({fidChipNr, fidAnzahl}).section(", ", -1);
  }
};

TEST_F(AbgleichTest, AddsExactlyWhatWasMissing)
{
  const int anna = ImZiel("Anna", "31 32 33"), otto = ImZiel("Otto", "31 32"),
            eva = ImZiel("Eva", "33 32 31"); // in another order
  // One second before the radio finish of 0:40:00 below, to show that the card replaces a finish
  // time but not the 0:06:07 at a control.
  ChangeChip(anna, [](TChipSatz &satz) { satz.ZielStempel = {21, 6, Start + Zeit("0:39:59")}; });
  ImZiel("Zusatzchip", "31 33", {{"KatNr", ReserveKatNr}, {"ClubNr", BckChipClubNr}});
  // the radio had worked for a while
  Neu("SpPunch1", {{"TeilnIdNr", anna}, {"CodeNr", 31}, {"PNr", 1}, {"opTyp", 0}, {"WKZeit", Zeit("0:06:07")}});
  Neu("SpPunch1", {{"TeilnIdNr", otto}, {"CodeNr", 31}, {"PNr", 1}, {"opTyp", 0}}); // taken away
  Neu("SpPunch1",
      {{"TeilnIdNr", anna}, {"CodeNr", 999}, {"PNr", 999}, {"opTyp", 9}, {"WKZeit", Start + Zeit("0:40:00")}});

  Open("TZRSpPunchUpdateForm");
  // Nine is three cards times three radio controls. New are 33 and the finish for Anna, 31 for
  // Otto and both controls for Eva. Three of the five get a new row, the other two are filled or
  // corrected in place, which gives the six rows counted below.
  EXPECT_EQ(Lauf(), "3 9/5");
  EXPECT_EQ(Lauf(), "3 9/0");
  TakePicture(*List, "abgleich");
  TTable punch = WKDaten->CreateWKTable("SpPunch1");
  OpenDBTable(punch);
  const TFunkposten hin{1, 31}, her{3, 33}, ziel{999, 999};
  EXPECT_EQ(GetFunkzeit(anna, hin, punch), Zeit("0:06:07")) << "what came by radio stays";
  EXPECT_EQ(GetFunkzeit(anna, her, punch), Zeit("0:08:00"));
  EXPECT_EQ(GetFunkzeit(anna, ziel, punch), Start + Zeit("0:39:59"));
  EXPECT_EQ(GetFunkzeit(otto, hin, punch), Zeit("0:06:00"));
  EXPECT_EQ(GetFunkzeit(otto, her, punch), KeineZeit);
  EXPECT_EQ(GetFunkzeit(eva, her, punch), Zeit("0:06:00"));
  EXPECT_EQ(GetFunkzeit(eva, hin, punch), Zeit("0:08:00"));
  EXPECT_EQ(Anzahl("SpPunch1"), 6);

  // Her card was read an hour before the others and so lies before the limit reached by now. It
  // must still be taken once; the run after that is back at three cards.
  ChangeChip(ImZiel("Ute", "31 32 33"),
             [](TChipSatz &satz) { satz.LeseZeit.Time = satz.LeseZeit.Time.addSecs(-3600); });
  EXPECT_EQ(Lauf(), "4 12/2") << "the clock of her laptop is slow";
  EXPECT_EQ(Lauf(), "3 9/0");
}

TEST_F(AbgleichTest, OnlyALimitThatWasTypedIsKept)
{
  ImZiel("Anna", "31 32 33"); // read at 12 o'clock
  Open("TZRSpPunchUpdateForm");
  const auto von = [this] { return Control<TVNWKZeitEdit>(*List, "fld_UpdateChipsZeitVon"); };
  EXPECT_EQ(Lauf(), "1 3/2");
  EXPECT_EQ(von()->text(), "12:00:00");
  EXPECT_EQ(Lauf(), "1 3/0");
  EXPECT_TRUE(CloseWindow(List));
  Open("TZRSpPunchUpdateForm");
  EXPECT_EQ(von()->text(), "");
  // Later than the reading, so the run finds no card. This limit comes back with the window, while
  // the one set by a run did not.
  von()->setText("12:00:16");
  EXPECT_TRUE(von()->CheckInput());
  EXPECT_EQ(Lauf(), "0 0/0");
  EXPECT_TRUE(CloseWindow(List));
  Open("TZRSpPunchUpdateForm");
  EXPECT_EQ(von()->text(), "12:00:16");

  Click(Control<QWidget>(*List, "btn_StartAuto"));
  EXPECT_FALSE(Control<QWidget>(*List, "btn_StartUpdate")->isEnabled());
  ImZiel("Otto", "31 32 33", {});
  Control<QLineEdit>(*List, "fld_UpdateChipsZeitVon")->clear();
  // Fires the signal by hand instead of waiting. With the limit cleared both cards count again:
  // six punches, of which Otto's two are new.
  QMetaObject::invokeMethod(Control<QTimer>(*List, "ErgAutoTimer"), "timeout");
  EXPECT_EQ(Zeilen({fidChipNr, fidAnzahl}).section(", ", -1), "2 6/2");
  Click(Control<QWidget>(*List, "btn_StopAuto"));
  EXPECT_TRUE(Control<QWidget>(*List, "btn_StartUpdate")->isEnabled());
}

} // namespace
