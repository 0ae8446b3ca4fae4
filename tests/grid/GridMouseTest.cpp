#include "kit/GridKit.h"
#include "platform/files/IniFile.h"
#include "platform/grid/Grid.h"
#include "platform/grid/GridCellEdit.h"
#include "platform/grid/GridFilterList.h"
#include "platform/windows/Abort.h"

namespace {

// Two lists side by side, as where controls are taken into a course.
class GridMouseTest : public TAppTest
{
public:
  GridMouseTest()
  {
    auto *layout = new QHBoxLayout(&Window);
    for (TGridView **view : {&Left, &Right}) {
      auto *grid = new TGrid;
      layout->addWidget(grid);
      *view = grid->AddView("tvPosten");
      (*view)->AddColumns({{"CodeNr", "Nr", 60}, {"PBes", "Posten", 90, {}, coFilter}, {"Score", "Punkte", 60}});
      (*view)->SetReadOnly(true);
    }
    for (const int code : {31, 32, 33, 34})
      Left->AppendRow({code, code % 2 ? "Stein" : "Senke", code % 10 * 10});
    Window.resize(560, 260);
    Window.show();
    Window.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&Window));
  }
  static QPoint Cell(TGridView *view, int row, const char *column)
  {
    return view->CellRect(row, view->Column(column)).center();
  }
  static QPoint Header(TGridView *view, const char *column, bool rightEdge = false)
  {
    const QRect cell = view->CellRect(0, view->Column(column), false);
    return {rightEdge ? cell.right() : cell.center().x(), 8};
  }
  static void Drag(
      TGridView *from, const QPoint &start, TGridView *to, const QPoint &end,
      const std::function<void()> &beforeRelease = [] {})
  {
    const QPoint global = to->viewport()->mapToGlobal(end);
    QTest::mousePress(from->viewport(), Qt::LeftButton, {}, start);
    for (const QPoint &step : {start + QPoint(20, 0), from->viewport()->mapFromGlobal(global)})
      QTest::mouseMove(from->viewport(), step);
    beforeRelease();
    QTest::mouseRelease(from->viewport(), Qt::LeftButton, {}, from->viewport()->mapFromGlobal(global));
  }

  QWidget Window;
  TGridView *Left, *Right;
};

TEST_F(GridMouseTest, HeadersAreMovedAndResized)
{
  QStringList told;
  QObject::connect(Left, &TGridView::ColumnMoved, [&](const TGridColumn *column, int from) {
    told += column->Name() + " from " + QString::number(from);
  });
  QObject::connect(Left, &TGridView::ColumnResized, [&](const TGridColumn *column) { told += column->Name(); });
  Drag(Left, Header(Left, "CodeNr"), Left, Header(Left, "PBes", true) - QPoint(8, 0));
  EXPECT_EQ(Left->Columns()[1]->Name(), "CodeNr");
  Drag(Left, Header(Left, "PBes", true), Left, Header(Left, "PBes", true) + QPoint(30, 0));
  EXPECT_EQ(Left->Column("PBes")->Width(), 120);
  Drag(Left, Header(Left, "CodeNr"), Left, {2, 8}); // beyond the first column
  EXPECT_EQ(Left->Columns()[0]->Name(), "CodeNr");
  Drag(Left, Header(Left, "CodeNr"), Left, Header(Left, "PBes", true) - QPoint(8, 0));
  EXPECT_EQ(told, QStringList({"CodeNr from 0", "PBes", "CodeNr from 1", "CodeNr from 0"}));
  EXPECT_TRUE(Left->SortedColumns().isEmpty());                        // dragging is no click
  Drag(Left, Header(Left, "PBes"), Left, Header(Left, "CodeNr"), [&] { // the release went to a message box
    QTest::mousePress(Left->viewport(), Qt::LeftButton, {}, {20, Left->height() - 8});
  });
  EXPECT_EQ(Left->Columns()[1]->Name(), "CodeNr");
}

TEST_F(GridMouseTest, RowsGoWhereTheyAreAcceptedAndTheEndIsAlwaysTold)
{
  int ends = 0;
  bool allowed = true;
  Left->OnStartDrag = [&] {
    if (!allowed)
      Abort();
    return Left->Text(Left->FocusedRow(), "CodeNr");
  };
  Left->OnEndDrag = [&] { ++ends; };
  Right->OnDragOver = [&](const TGridView *source, int, const TGridColumn *) { return source == Left; };
  Right->OnDragDrop = [&](TGridView *source, int row, TGridColumn *) {
    Right->InsertRow(row < 0 ? Right->RowCount() : row, {source->Value(source->FocusedRow(), "CodeNr")});
  };
  Drag(Left, Cell(Left, 2, "CodeNr"), Right, {20, 100});
  Drag(Left, Cell(Left, 0, "CodeNr"), Right, Cell(Right, 0, "CodeNr"));
  EXPECT_EQ(ShownTexts(Right, "CodeNr"), "31 33");
  Drag(Left, Cell(Left, 0, "CodeNr"), Left, Cell(Left, 2, "CodeNr")); // does not accept
  EXPECT_EQ(ends, 3);
  Drag(Left, Cell(Left, 3, "CodeNr"), Right, {20, 60}, [&] { PressKey(Qt::Key_Escape); });
  EXPECT_EQ(ends, 4);
  allowed = false;
  Drag(Left, Cell(Left, 1, "CodeNr"), Right, {20, 100});
  EXPECT_EQ(ends, 4);
  EXPECT_EQ(ShownTexts(Right, "CodeNr"), "31 33");
}

TEST_F(GridMouseTest, FiltersByTicksByTypedValuesAndBetween)
{
  const QRect screen = Window.screen()->availableGeometry();
  Window.move(screen.bottomRight() - QPoint(160, 40));
  Left->OpenFilterList(Left->Column("PBes"));
  const QMargins frame(0, 0, 2, 2); // of the display without a screen
  EXPECT_TRUE((screen + frame).contains(Left->FilterList()->geometry()));
  EXPECT_EQ(Left->FilterList()->count(), 2);
  EXPECT_EQ(Left->FilterList()->item(0)->text(), "Senke");
  EXPECT_TRUE(Left->FilterList()->Toggle("Stein"));
  Left->FilterList()->close();
  EXPECT_EQ(ShownTexts(Left, "CodeNr"), "31 33");
  QTest::mouseClick(Left->viewport(), Qt::LeftButton, {}, {Left->viewport()->width() - 8, 8}); // the cross
  EXPECT_EQ(Left->RowCount(), 4);

  Left->SetFilterRow(true);
  const QPoint cell = Cell(Left, 0, "Score") - QPoint(0, Left->CellRect(0, Left->Column("Score")).height());
  QTest::mouseClick(Left->viewport(), Qt::LeftButton, {}, cell);
  QTest::keyClicks(QApplication::focusWidget(), "20");
  QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
  EXPECT_EQ(ShownTexts(Left, "CodeNr"), "32");

  // The list of comparisons, and the dialog for those that need two values.
  QTimer::singleShot(0, [] {
    auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
    ASSERT_TRUE(menu);
    QTimer::singleShot(0, [] {
      QWidget *dialog = QApplication::activeModalWidget();
      ASSERT_TRUE(dialog);
      const auto edits = dialog->findChildren<TGridCellEdit *>();
      QTest::keyClicks(edits[0], "20");
      QTest::keyClicks(edits[1], "30");
      TakePicture(*dialog, "grid_between");
      dialog->findChild<QDialogButtonBox *>()->button(QDialogButtonBox::Ok)->click();
    });
    for (QAction *action : menu->actions())
      if (action->text() == "zwischen") {
        menu->setActiveAction(action);
        QTest::keyClick(menu, Qt::Key_Return);
        return;
      }
  });
  QTest::mouseClick(Left->viewport(), Qt::LeftButton, {},
                    {Left->CellRect(0, Left->Column("Score")).right() - 4, cell.y() + 20});
  EXPECT_EQ(ShownTexts(Left, "CodeNr"), "32 33");
  TakePicture(Window, "grid_filterrow");
}

TEST_F(GridMouseTest, BandsKeepTheirColumnsTogether)
{
  Left->SetBands({"Quelle", "Ziel"});
  Left->AddColumns({{"Ziel", "Ziel", 60, {}, coNone, 0, 1}, {"Hm", "Hm", 60}});
  QStringList order;
  for (const TGridColumn *column : Left->VisibleColumns())
    order += column->Name();
  EXPECT_EQ(order, QStringList({"CodeNr", "PBes", "Score", "Hm", "Ziel"}));
  Left->SetBandWidth(0, 540);
  EXPECT_EQ(Left->Column("CodeNr")->Width(), 120);
  EXPECT_EQ(Left->BandWidth(0), 540);
  Left->OnDrawCell = [](TGridCellLook &cell) {
    if (cell.Record.Int("Score") > 20)
      cell.Fill = 0xFFDDDD;
    cell.Bold = cell.Column.Name() == "PBes";
  };
  TakePicture(Window, "grid_bands");
}

// Event and archive side by side, each with its columns in two lines.
TEST_F(GridMouseTest, ColumnsOfABandStandInLinesAndTheOtherBandFollows)
{
  TGrid grid;
  TGridView *view = grid.AddView("tvTeiln");
  view->SetBands({"Wettkampf", "Archiv"});
  view->AddColumns({{"Name", "Nachname", 120},
                    {"Jgg", "Jgg", 60},
                    {"Ort", "Verein", 90, {}, coNone, 0, 0, 1},
                    {"ArName", "Nachname", 80, {}, coNone, 0, 1},
                    {"ArJgg", "Jgg", 80, {}, coNone, 0, 1},
                    {"ArOrt", "Verein", 80, {}, coNone, 0, 1}});
  view->AppendRow({"Ek", 2001, "Lund", "Ek", 2001, "Lund"});
  view->AppendRow({"Alm", 1999, "Mora", "Alm", 1998, "Mora"});
  grid.resize(420, 200);
  grid.show();
  const auto cell = [&](int row, const char *column) { return view->CellRect(row, view->Column(column)); };
  EXPECT_EQ(view->BandWidth(0), 180);
  EXPECT_EQ(cell(0, "Ort").topLeft(), cell(0, "Name").bottomLeft() + QPoint(0, 1));
  EXPECT_EQ(cell(0, "Ort").right(), cell(0, "Jgg").right()); // fills the line
  EXPECT_EQ(cell(1, "Name").top(), cell(0, "Ort").bottom() + 1);
  ClickCell(view, 1, "Ort");
  EXPECT_EQ(view->FocusedColumn(), view->Column("Ort"));
  EXPECT_EQ(view->FocusedRow(), 1);

  QObject::connect(view, &TGridView::ColumnMoved, [&] { view->CopyBandLayout(0, 1); });
  const int line = cell(0, "Name").height(), headers = cell(0, "Name").top() - 2 * line;
  const QPoint jgg(cell(0, "Jgg").center().x(), headers), ort(cell(0, "Ort").left() + 10, headers + line);
  Drag(view, jgg, view, ort);
  QStringList order;
  for (const TGridColumn *column : view->VisibleColumns())
    order += column->Name() + QString::number(column->Line());
  EXPECT_EQ(order.join(' '), "Name0 Jgg1 Ort1 ArName0 ArJgg1 ArOrt1");
  EXPECT_EQ(view->BandWidth(1), 150);
  view->SetBandWidth(1, 300);
  EXPECT_EQ(view->Column("ArJgg")->Width() + view->Column("ArOrt")->Width(), 300);
  TakePicture(grid, "grid_lines");

  TIniFile ini(Folder() + "/Form.ini");
  view->SaveLayout(ini, "tvTeiln");
  view->Column("Jgg")->SetLine(0);
  view->RestoreLayout(ini, "tvTeiln");
  EXPECT_EQ(view->Column("Jgg")->Line(), 1);
}

} // namespace
