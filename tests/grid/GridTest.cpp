/*
 * Checks a grid view that has no table behind it and keeps its own rows. The fixture appends three
 * rows and shows the grid; the tests type, click and press keys, then compare the editor, the
 * shown texts and the stored values. The last two tests need no grid and call the editors directly
 * to see how typed text becomes a value.
 */
#include "platform/grid/Grid.h"
#include "kit/GridKit.h"
#include "platform/grid/GridCellEdit.h"

namespace {

class GridTest : public TAppTest
{
public:
  GridTest()
  {
    View = Grid.AddView("tvClubs");
    View->AddColumns({
        {"ClubNr", "Nr", 60, GridInteger(1, 9999), coKeep, 1},
        {"Ort", "Ort", 160},
        {"Bezahlt", "Bezahlt", 60, GridCheck()},
        {"Startgeld", "Startgeld", 80, GridFloat(2)},
    });
    View->SetIndicatorWidth(14);
    // Appended as 3, 1, 2 and shown as 1, 2, 3, because the view sorts by ClubNr from the start.
    // The last row has no value in its last two columns.
    View->AppendRow({3, "Lund", true, 12.5});
    View->AppendRow({1, "Ängelholm", false, 0});
    View->AppendRow({2, "Bålsta", QVariant(), QVariant()});
    Grid.resize(500, 220);
    Grid.show();
    Grid.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&Grid));
    Grid.setFocus();
  }

  TGrid Grid;
  TGridView *View;
};

TEST_F(GridTest, CellsAreEditedCheckedAndLeftByKeyAndMouse)
{
  EXPECT_EQ(ShownTexts(View, "Ort"), "Ängelholm Bålsta Lund");
  ClickCell(View, 0, "Ort");
  ASSERT_TRUE(View->CellEdit());
  EXPECT_EQ(View->CellEdit()->selectedText(), "Ängelholm");
  TypeText("Aby");
  PressKey(Qt::Key_Down);
  EXPECT_EQ(View->FocusedRow(), 1);
  EXPECT_EQ(ShownTexts(View, "Ort"), "Aby Bålsta Lund");

  ClickCell(View, 1, "ClubNr");
  TypeText("12x345"); // the x and the fifth digit are dropped
  EXPECT_EQ(View->CellEdit()->text(), "1234");
  PressKey(Qt::Key_Escape);
  EXPECT_EQ(ShownTexts(View, "ClubNr"), "1 2 3");
  // The column takes 1 to 9999, so 0 can be typed but not stored. The refusal comes when the cell
  // is left, not while typing.
  TypeText("0");
  ClickCell(View, 2, "Ort"); // refused: the row, the column and the text stay
  ASSERT_TRUE(View->CellEdit());
  EXPECT_EQ(View->CellEdit()->text(), "0");
  EXPECT_EQ(View->FocusedRow(), 1);
  EXPECT_EQ(MarkCount(View), 1);
  EXPECT_EQ(QApplication::focusWidget(), View->CellEdit());
  TakePicture(Grid, "grid_refused");
  PressKey(Qt::Key_Backspace);
  TypeText("9");
  EXPECT_EQ(MarkCount(View), 0);
  PressKey(Qt::Key_Tab);
  EXPECT_EQ(View->FocusedColumn(), View->Column("Ort"));
  PressKey(Qt::Key_Return);
  PressKey(Qt::Key_Escape);
  TakePicture(Grid, "grid");
  EXPECT_EQ(ShownTexts(View, "ClubNr"), "1 9 3");
  PressKey(Qt::Key_Down);
  QTest::qWait(1);
  EXPECT_EQ(ShownTexts(View, "ClubNr"), "1 3 9"); // the row takes its place when it is left
  // Down goes to the row with 3. That row moves up from 2 to 1 as the 9 takes the last place, and
  // the focus goes with it.
  EXPECT_EQ(View->FocusedRow(), 1);
}

TEST_F(GridTest, ADateIsPickedAndCleared)
{
  View->AddColumn({"GebDatum", {}, 90, GridDate()});
  View->FocusCell(0, "GebDatum");
  TypeText("24.12.2001");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(View->Value(0, "GebDatum"), QDate(2001, 12, 24)); // and not what a calendar would offer
  PressKey(Qt::Key_F2);
  PressKey(Qt::Key_F4);
  QWidget *list = View->CellEdit()->findChild<QCalendarWidget *>()->parentWidget();
  TakePicture(*list, "grid_date");
  // Down moves by one day here, from the 24th to the 25th. The first Return takes the date from
  // the list, the second stores the cell.
  PressKey(Qt::Key_Down);
  PressKey(Qt::Key_Return);
  PressKey(Qt::Key_Return);
  EXPECT_EQ(View->Value(0, "GebDatum"), QDate(2001, 12, 25));
  PressKey(Qt::Key_C, Qt::ControlModifier);
  EXPECT_EQ(QApplication::clipboard()->text(), "25.12.01");

  PressKey(Qt::Key_F2);
  PressKey(Qt::Key_F4);
  View->CellEdit()->findChild<QPushButton *>()->click();
  EXPECT_FALSE(View->Value(0, "GebDatum").isValid());
  View->SetReadOnly(true);
  PressKey(Qt::Key_Escape);
  PressKey(Qt::Key_C, Qt::ControlModifier);
  // In a read-only view the same keys copy the whole row, its cells parted by tabs. The cleared
  // date is the empty text behind the last tab.
  EXPECT_EQ(QApplication::clipboard()->text(), "1\tÄngelholm\tNein\t0,00\t");
}

TEST_F(GridTest, NumbersAreReadAsTheyAreTyped)
{
  const auto read = [](const char *text) { return TGridFloatEditor().TextToValue(text).Value; };
  EXPECT_EQ(read("12,5"), 12.5);
  EXPECT_EQ(read("1.500"), 1.5); // a typed sign always stands before the decimals
  // With both signs present the dot groups the thousands and the comma starts the decimals. Alone,
  // as in 1.500 above, the dot starts the decimals.
  EXPECT_EQ(read("1.234,50"), 1234.5);
  EXPECT_EQ(read("nan"), QVariant());
  EXPECT_TRUE(TGridFloatEditor().IsValidChar("1.234", 5, ','));
  EXPECT_FALSE(TGridFloatEditor().IsValidChar("1.2", 3, '.'));
}

TEST_F(GridTest, BlanksAroundATextAreNoPartOfIt)
{
  EXPECT_EQ(TGridTextEditor().TextToValue(" Bad Ems ").Value, "Bad Ems");
  EXPECT_EQ(TGridTextEditor().TextToValue(" ").Value, QVariant());
}

} // namespace
