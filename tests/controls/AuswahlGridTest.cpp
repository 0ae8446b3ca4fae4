/*
 * Checks two uses of the grid with real clicks and keys: choosing rows of a table, and editing and
 * filtering competition times. Each fixture builds a grid in its constructor and waits until its
 * window is active, because keys reach the cells only with the focus. The tests then compare the
 * values in the view with what is shown as text. Times are hundredths of a second from the zero
 * time, so one minute is 6000, and the column's format turns them into times of day.
 */
#include "foundation/controls/Style.h"
#include "foundation/controls/VNAuswahlGrid.h"
#include "foundation/controls/VNGridEdits.h"
#include "kit/GridKit.h"
#include "platform/grid/GridCellEdit.h"
#include "platform/tables/Table.h"

namespace {

const TTableDef KatDef{"Kat", {{"KatNr", TFieldType::Int32}, {"KatKurz", TFieldType::Text, 10}}, {{"", "KatNr", true}}};

class AuswahlGridTest : public TAppTest
{
public:
  AuswahlGridTest()
  {
    EnsureHouseStyle();
    KatDB.BindList(KatDef);
    Fill(5);
    View = Grid.AddView("tvReportAuswahl");
    View->AddColumns({{"KatNr", "Nr", 60}, {"KatKurz", "Kategorie", 120}, {"Info", "Info", 40}});
    // Clicks in this column move the focus but must not change the choice.
    View->Column("Info")->Tag = TVNAuswahlView::ReactsOnlyTag;
    View->SetTable(&KatDB, "KatNr");
    Grid.resize(300, 200);
    Grid.show();
    Grid.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&Grid));
    Grid.setFocus();
  }
  void Fill(int count) // anew, as a window does that reads its list again
  {
    KatDB.Close();
    KatDB.Open();
    for (int nr = 1; nr <= count; ++nr) {
      KatDB.Append();
      KatDB.Set("KatNr", nr);
      KatDB.Set("KatKurz", "H" + QString::number(nr));
      KatDB.Post();
    }
  }
  // The keys of the chosen rows in the order of SelectedRows, not of the clicks: rows 3, 0 and 1
  // clicked one after the other give "1 2 4". Row numbers start at 0, the keys at 1.
  QString Selected()
  {
    QStringList keys;
    for (const int row : View->SelectedRows())
      keys += View->Text(row, "KatNr");
    return keys.join(' ');
  }

  // Declared before the grid, so it is destroyed after it and the view never outlives its table.
  TTable KatDB;
  TVNAuswahlGrid Grid;
  TVNAuswahlView *View;
};

TEST_F(AuswahlGridTest, ClicksAndSpaceToggleArrowsOnlyMove)
{
  ClickCell(View, 3, "KatNr");
  ClickCell(View, 0, "KatKurz");
  ClickCell(View, 1, "KatNr");
  EXPECT_EQ(Selected(), "1 2 4");
  ClickCell(View, 0, "KatNr");
  ClickCell(View, 4, "Info"); // a column that only reacts
  EXPECT_EQ(Selected(), "2 4");
  // The click on Info left the focus on row 4. Two steps up lead to row 2, so the space bar adds
  // key 3.
  QTest::keyClick(View, Qt::Key_Up);
  QTest::keyClick(View, Qt::Key_Up);
  EXPECT_EQ(Selected(), "2 4");
  QTest::keyClick(View, Qt::Key_Space);
  EXPECT_EQ(Selected(), "2 3 4");
  // Shift adds 5 and leaves 3 and 4 chosen, though they lie between the last row and this one.
  ClickCell(View, 4, "KatNr", Qt::ShiftModifier);
  EXPECT_EQ(Selected(), "2 3 4 5");
  TakePicture(Grid, "auswahl");
}

// A grid with one competition time, as a window edits it.
class GridZeitTest : public TAppTest
{
public:
  GridZeitTest()
  {
    EnsureHouseStyle();
    View = Grid.AddView("tvZeit");
    View->AddColumns({{"Zeit", "Zeit", 100, GridWKZeit()}, {"Anz", "Anz", 60, GridInteger(-5, 99)}});
    // With a zero time of 10:00 these are 10:05, 11:05 and 12:10, which the tests below build on.
    for (const int minutes : {5, 65, 130})
      View->AppendRow({minutes * ZeitMinute, 0});
    Grid.resize(300, 200);
    Grid.show();
    Grid.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&Grid));
    Grid.setFocus();
  }
  TGrid Grid;
  TGridView *View;
};

TEST_F(GridZeitTest, AWrongTimeKeepsFocusAndCaretAndShowsTheForm)
{
  View->FocusCell(0, "Zeit");
  TypeText("5x+9:00"); // letters and the plus sign are dropped
  TGridCellEdit *edit = View->CellEdit();
  EXPECT_EQ(edit->text(), "59:00");
  // The 9 goes between the digits, which gives 599:00 with the caret at 2. A wrong text with the
  // caret in the middle shows whether the refusal moves it.
  edit->setCursorPosition(1);
  TypeText("9");
  // Clears the beeps so far, so that the count below is that of the refused key alone.
  TakeBeeps();
  QTest::keyClick(edit, Qt::Key_Down);
  EXPECT_EQ(View->CellEdit(), edit);
  EXPECT_EQ(edit->text(), "599:00");
  EXPECT_EQ(edit->cursorPosition(), 2);
  EXPECT_EQ(MarkCount(View), 1);
  EXPECT_EQ(TakeBeeps().size(), 1);
  // The caret is still behind the inserted 9, so one backspace repairs the text. The time is then
  // taken and the focus moves to row 1, which is emptied next.
  QTest::keyClick(edit, Qt::Key_Backspace);
  QTest::keyClick(edit, Qt::Key_Down);
  EXPECT_EQ(View->Value(0, "Zeit"), 59 * ZeitMinute);
  QTest::keyClick(View, Qt::Key_Delete);
  QTest::keyClick(View->CellEdit(), Qt::Key_Return); // an emptied cell holds no time
  EXPECT_EQ(View->Value(1, "Zeit"), KeineZeit);
}

TEST_F(GridZeitTest, ATimeTypedAgainKeepsWhatIsNotShown)
{
  auto *zeit = View->Column("Zeit")->EditorAs<TVNDXWKZeitEditProperties>();
  zeit->SetFormat(SSMMSS, true, 10 * ZeitStunde);
  // The value before, the text typed over it and the value after. 30037 is shown as 10:05:00, so
  // typing just that keeps the 37 hundredths, while another second drops them. 9:56 is four
  // minutes before the zero time: it stays negative if the old value was, and otherwise means the
  // next day.
  const std::tuple<int, const char *, int> faelle[] = {{30037, "10:05:00", 30037}, // hundredths
                                                       {30037, "10:05:01", 30100},
                                                       {-30000, "9:55:00", -30000}, // the zero time was put off
                                                       {-30000, "9:56:00", -24000},
                                                       {30000, "9:56:00", ZeitTag - 24000}};
  for (const auto &[vorher, text, nachher] : faelle) {
    View->SetValue(0, "Zeit", vorher);
    View->FocusCell(0, "Zeit");
    TypeText(text);
    QTest::keyClick(View->CellEdit(), Qt::Key_Down);
    EXPECT_EQ(View->Value(0, "Zeit"), nachher) << text;
  }
}

TEST_F(GridZeitTest, TheFilterRowReadsTimesAsTheColumnShowsThem)
{
  auto *zeit = View->Column("Zeit")->EditorAs<TVNDXWKZeitEditProperties>();
  zeit->SetFormat(SSMM, true, 10 * ZeitStunde);
  EXPECT_EQ(View->Text(1, "Zeit"), "11:05");
  View->SetFilterRow(true);
  View->EditFilter(View->Column("Zeit"));
  // The filter must turn 11:05 back into 65 minutes after the zero time; compared as a plain time
  // it would match no row.
  TypeText("11:05");
  QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
  ASSERT_EQ(View->RowCount(), 1);
  EXPECT_EQ(View->Value(0, "Zeit"), 65 * ZeitMinute);
  TakePicture(Grid, "filterzeile");
  View->AppendRow({KeineZeit, 0}); // is not late
  // Replaces the typed filter, so 12:10 is shown again. The row without a time must not count as
  // later than every other.
  View->SetFilter({{View->Column("Zeit"), TGridOperator::Greater, {60 * ZeitMinute}}});
  EXPECT_EQ(ShownTexts(View, "Zeit"), "11:05 12:10");
}

} // namespace
