// The window that defines radio controls, and their list.
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/messages/MessageDlg.h"
#include "kit/GridKit.h"
#include "kit/ListKit.h"
#include "kit/WKTest.h"
#include "speaker/windows/ZRSpFunkpostenForm.h"

namespace {

class FunkpostenFormTest : public TWKTest
{
protected:
  void SetUp() override
  {
    TWKTest::SetUp();
    Posten(1, {{31, 10}, {32, 10}, {33, 10}});
    // 31 is at positions 4 and 9 here and at position 2 in B, so one code gives three radio
    // controls.
    A = Kat("A", {{"BahnNr1", Bahn("Lang", {32, 33, 32, 31, 33, 32, 33, 32, 31})}});
    Kat("B", {{"BahnNr1", Bahn("Kurz", {32, 31})}});
    Kat("Ohne Bahn");
  }

  QString Funkposten()
  {
    QStringList texte;
    TTable spKat = WKDaten->CreateWKTable("SpKat1");
    // By KatNr, so that a finish, which has -1, comes first.
    spKat.SetIndexName("KatNr");
    for (OpenDBTable(spKat); !spKat.Eof(); spKat.Next())
      texte += QString("%1:%2(%3)").arg(spKat.Int("KatNr")).arg(spKat.Int("PNr")).arg(spKat.Int("CodeNr"));
    return texte.join(' ');
  }

  static TGridView *Grid(QWidget *form) { return Control<TGridView>(*form, "tvWorkGridDB"); }

  int A = 0;
};

TEST_F(FunkpostenFormTest, AControlIsDefinedForAllClassesThatVisitIt)
{
  const auto form = OpenWindow<TZRSpFunkpostenForm>();
  EXPECT_FALSE(form->miInsert->isEnabled());
  // Without a code, and then with 99, which is on no course, nothing is created.
  Click(form->btn_CreateFunkposten);
  form->fld_CodeNr->SetValue(99);
  Click(form->btn_CreateFunkposten);
  EXPECT_EQ(Funkposten(), "");
  form->fld_CodeNr->SetValue(31);
  form->fld_CodeNr->setFocus();
  PressKey(Qt::Key_Return);
  PressKey(Qt::Key_Return); // the same again
  EXPECT_EQ(Funkposten(), "1:4(31) 1:9(31) 2:2(31)");
  // A finish belongs to no class: KatNr is -1 and PNr is opFinish, which is 9. The first one gets
  // code 21.
  Click(form->btn_CreateopTyp);
  EXPECT_EQ(Funkposten(), "-1:9(21) 1:4(31) 1:9(31) 2:2(31)");
  EXPECT_EQ(ShownTexts(Grid(form), "KatKurz"), "op_Finish A A B");
  TakePicture(*form, "funkposten");

  const auto list = OpenList("TZRRptSpFunkpostenForm");
  EXPECT_EQ(ListText(list, {fidKatKurz, fidPostenPNr, fidCodeNr, fidBahn}),
            "op_Finish 9 21\nA 4 31 Lang\nA 9 31 Lang\nB 2 31 Kurz");

  Script.Expect("Alle Funkposten mit dieser Codenummer werden geloescht.", mrYes);
  // Goes by the code number 31, so the finish with 21 stays.
  Click(form->btn_DeleteFunkposten);
  EXPECT_EQ(Funkposten(), "-1:9(21)");
}

TEST_F(FunkpostenFormTest, ChangedRowsMustFitTheCourse)
{
  const auto form = OpenWindow<TZRSpFunkpostenForm>();
  form->fld_CodeNr->SetValue(31);
  Click(form->btn_CreateFunkposten);
  TGridView *view = Grid(form);
  // Row 0 is A at position 4. Position 5 of the course is 33 and not 31, position 9 is already
  // defined, and 34 is not on the course. A text is free.
  const struct {
    QString Spalte, Wert;
    bool IsRichtig;
  } faelle[] = {{"PNr", "5", false}, {"PNr", "9", false}, {"CodeNr", "34", false}, {"Text", "Huette", true}};
  for (const auto &fall : faelle) {
    ClickCell(view, 0, fall.Spalte);
    TypeText(fall.Wert);
    PressKey(Qt::Key_Return);
    EXPECT_EQ(MarkCount(view), fall.IsRichtig ? 0 : 1) << fall.Wert;
    // Takes the change back, so that the next case starts from the row as it was.
    PressKey(Qt::Key_Escape);
    PressKey(Qt::Key_Escape);
  }
  EXPECT_EQ(Funkposten(), "1:4(31) 1:9(31) 2:2(31)");
}

TEST_F(FunkpostenFormTest, FinishStationsHaveTenCodesAndTellWhatEndsAnEmitRun)
{
  WKDaten->ChipSystem = 0;
  TChipOptions &options = WKDaten->EtappeChipOptions[1];
  options.PunchZielzeit = true;
  options.ZielpostenTyp = 1;
  WKDaten->WriteWKCfg();
  const auto form = OpenWindow<TZRSpFunkpostenForm>();
  // Gives the codes 21 to 30. The eleventh station finds none free and is marked until another is
  // typed, here 40.
  for (int i = 0; i < 10; ++i)
    Click(form->btn_CreateopTyp);
  EXPECT_EQ(MarkCount(Grid(form)), 0);
  Click(form->btn_CreateopTyp);
  EXPECT_EQ(MarkCount(Grid(form)), 1);
  EXPECT_EQ(Anzahl("SpKat1"), 11);
  TypeText("40");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(MarkCount(Grid(form)), 0);
  EXPECT_TRUE(Funkposten().endsWith("-1:9(30) -1:9(40)")) << Funkposten();
  EXPECT_TRUE(CloseWindow(form));
  WKDaten->ReadWKCfg();
  // Closing the window has written the finish codes to the settings of the stage. There is room
  // for three, so 21 to 23 are taken.
  EXPECT_TRUE(std::ranges::equal(options.EmitZielCodeNr, QList{21, 22, 23}));
}

} // namespace
