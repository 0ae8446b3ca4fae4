#include "platform/grid/Grid.h"
#include "kit/TestKit.h"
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
    View->AppendRow({3, "Lund", true, 12.5});
    View->AppendRow({1, "Ängelholm", false, 0});
    View->AppendRow({2, "Bålsta", QVariant(), QVariant()});
    Grid.resize(500, 220);
    Grid.show();
    Grid.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&Grid));
    Grid.setFocus();
  }
  void Click(int row, const char *column, Qt::KeyboardModifiers modifiers = {})
  {
    QTest::mouseClick(View->viewport(), Qt::LeftButton, modifiers, View->CellRect(row, View->Column(column)).center());
  }
  void Key(int key, Qt::KeyboardModifiers modifiers = {})
  {
    QTest::keyClick(QApplication::focusWidget(), static_cast<Qt::Key>(key), modifiers);
  }
  void Type(const QString &text)
  {
    for (const QChar character : text) // the first one opens the editor, which takes the others
      QTest::keyClick(QApplication::focusWidget(), character.toLatin1());
  }
  QString Shown(const char *column)
  {
    QStringList texts;
    for (int row = 0; row < View->RowCount(); ++row)
      texts += View->Text(row, column);
    return texts.join(' ');
  }

  TGrid Grid;
  TGridView *View;
};

TEST_F(GridTest, CellsAreEditedCheckedAndLeftByKeyAndMouse)
{
  EXPECT_EQ(Shown("Ort"), "Ängelholm Bålsta Lund");
  Click(0, "Ort");
  ASSERT_TRUE(View->CellEdit());
  EXPECT_EQ(View->CellEdit()->selectedText(), "Ängelholm");
  Type("Aby");
  Key(Qt::Key_Down);
  EXPECT_EQ(View->FocusedRow(), 1);
  EXPECT_EQ(Shown("Ort"), "Aby Bålsta Lund");

  Click(1, "ClubNr");
  Type("12x345"); // the x and the fifth digit are dropped
  EXPECT_EQ(View->CellEdit()->text(), "1234");
  Key(Qt::Key_Escape);
  EXPECT_EQ(Shown("ClubNr"), "1 2 3");
  Type("0");
  Click(2, "Ort"); // refused: the row, the column and the text stay
  ASSERT_TRUE(View->CellEdit());
  EXPECT_EQ(View->CellEdit()->text(), "0");
  EXPECT_EQ(View->FocusedRow(), 1);
  EXPECT_EQ(View->MarkCount(), 1);
  EXPECT_EQ(QApplication::focusWidget(), View->CellEdit());
  TakePicture(Grid, "grid_refused");
  Key(Qt::Key_Backspace);
  Type("9");
  EXPECT_EQ(View->MarkCount(), 0);
  Key(Qt::Key_Tab);
  EXPECT_EQ(View->FocusedColumn(), View->Column("Ort"));
  Key(Qt::Key_Return);
  Key(Qt::Key_Escape);
  TakePicture(Grid, "grid");
  EXPECT_EQ(Shown("ClubNr"), "1 9 3");
  Key(Qt::Key_Down);
  QTest::qWait(1);
  EXPECT_EQ(Shown("ClubNr"), "1 3 9"); // the row takes its place when it is left
  EXPECT_EQ(View->FocusedRow(), 1);
}

} // namespace
