/*
 * Turns presses, moves and releases of the left button into resizing, sorting, moving columns,
 * focusing, editing and dragging rows. Press looks up what lies under the pointer, keeps it in
 * FHit and chooses an action; Move carries the action on or, past the drag distance, turns a click
 * into a drag; Release ends it. Widths and drop places are reckoned from what Press stored. A row
 * drag may end over another view, whose OnDragOver and OnDragDrop then decide, while OnEndDrag
 * belongs to the view it came from.
 */
#include "platform/grid/GridMouse.h"

#include "platform/grid/GridRows.h"
#include "platform/windows/Abort.h"

#include <QApplication>
#include <QMouseEvent>
#include <QScrollBar>

TGridMouse::TGridMouse(TGridView &view, const TGridGeometry &geometry)
    : FView(view),
      FPlaces(geometry)
{
  constexpr int ScrollInterval = 60;
  FScrollTimer.setInterval(ScrollInterval);
  Connect(&FScrollTimer, &QTimer::timeout, &view, [this] { ScrollTarget(); });
}

TGridMouse::~TGridMouse() = default;

// --- pressing

void TGridMouse::Press(const QMouseEvent &event)
{
  const TGridView::THit hit = FPlaces.HitTest(event.pos());
  if (event.button() != Qt::LeftButton)
    return;
  EndDrag(); // the release may have gone to a message box
  FAction = TAction::None;
  FDropMark = {};
  FHit = hit;
  FStart = event.pos();
  FEditOnRelease = false;
  switch (hit.Place) {
  case TGridPlace::HeaderEdge:
    FAction = TAction::ResizeColumn;
    FStartWidth = hit.Column->Width();
    break;
  case TGridPlace::BandEdge:
    FAction = TAction::ResizeBand;
    FStartWidth = FView.BandWidth(hit.Band);
    break;
  case TGridPlace::Header:
    FAction = TAction::Header;
    break;
  case TGridPlace::FilterButton:
    FView.OpenFilterList(hit.Column);
    break;
  case TGridPlace::FilterCell:
    FView.EditFilter(hit.Column);
    break;
  case TGridPlace::OperatorButton:
    FView.ChooseOperator(hit.Column);
    break;
  case TGridPlace::FilterBar:
    // A square at the right end of the bar, as wide as the bar is high, clears the filter.
    if (event.pos().x() > FPlaces.FilterBar().right() - FPlaces.FilterBar().height())
      FView.SetFilter({});
    break;
  case TGridPlace::Group:
    FView.SetGroupOpen(hit.Group, !FView.Rows().Groups()[hit.Group].Open);
    break;
  case TGridPlace::Cell:
  case TGridPlace::Indicator:
    PressCell(event);
    break;
  default:
    break;
  }
  FView.viewport()->update();
}

void TGridMouse::PressCell(const QMouseEvent &event)
{
  const bool wasFocused = FHit.Row == FView.FocusedRow();
  const qint64 id = FView.RowId(FHit.Row);
  // A click on the indicator keeps the focused column.
  TGridColumn *column = FHit.Column ? FHit.Column : FView.FocusedColumn();
  FView.FocusCell(FHit.Row, column);
  FHit.Row = FView.RowOf(id); // posting the record that was left may have moved the rows
  // The row is gone or did not get the focus, so neither selecting nor editing may follow.
  if (FHit.Row < 0 || FView.FocusedRow() != FHit.Row)
    return;
  FAction = TAction::Cell;
  // Who clicks into a marked row to change it keeps his other marks.
  const bool editsMarked = FHit.Column && !event.modifiers() && FView.IsSelected(FHit.Row) && FView.CanEdit(column);
  if (FView.CanSelectBy(column) && !editsMarked)
    FView.SelectBy(event.modifiers(), false);
  if (FHit.Place != TGridPlace::Cell || FView.FocusedColumn() != column || !FView.CanEdit(column))
    return;
  // A tick changes at once, while an editor waits for the release, since the press may still
  // become a drag. Where rows can be dragged, the first click on a row only focuses it.
  if (column->Editor().IsCheckBox())
    FView.ToggleCheckBox();
  else
    FEditOnRelease = wasFocused || !FView.OnStartDrag;
}

void TGridMouse::DoubleClick(const QMouseEvent &event)
{
  const TGridView::THit hit = FPlaces.HitTest(event.pos());
  if (hit.Place == TGridPlace::HeaderEdge) {
    FView.FitColumn(hit.Column);
    emit FView.ColumnResized(hit.Column);
  } else if (hit.Place == TGridPlace::Cell) {
    // Qt reports the second press as a double click instead, so the second tick has to be passed
    // on here.
    if (hit.Column->Editor().IsCheckBox())
      Press(event); // two fast clicks are two ticks
    emit FView.CellDoubleClicked(hit.Row, hit.Column);
  } else {
    Press(event);
  }
}

// --- moving

void TGridMouse::Move(const QMouseEvent &event)
{
  if (!(event.buttons() & Qt::LeftButton)) {
    UpdateCursor(FPlaces.HitTest(event.pos()));
    return;
  }
  // A shorter move is still a click: on a header its release sorts, on a cell it may open the
  // editor.
  const bool far = (event.pos() - FStart).manhattanLength() >= QApplication::startDragDistance();
  switch (FAction) {
  case TAction::ResizeColumn:
  case TAction::ResizeBand:
    Resize(event.pos().x());
    break;
  case TAction::Header:
    if (far && !FHit.Column->HasOption(coNoMove) && FView.ColumnMoving())
      FAction = TAction::MoveColumn;
    break;
  case TAction::MoveColumn:
    ShowHint(FHit.Column->ChooserCaption(), event.globalPosition().toPoint());
    FDropMark = DropPlace(event.pos()).Mark;
    FView.viewport()->update();
    break;
  case TAction::Cell:
    if (far && FView.OnStartDrag)
      StartDrag();
    break;
  case TAction::DragRow:
    DragTo(event.globalPosition().toPoint());
    break;
  default:
    break;
  }
}

void TGridMouse::Resize(int x)
{
  // Measured from the press, not from the last move, so rounding does not add up. At a zoom of
  // 200, 30 pixels to the right add 15.
  const int width = FStartWidth + FPlaces.Unscaled(x - FStart.x());
  if (FAction == TAction::ResizeColumn)
    FHit.Column->SetWidth(width);
  else
    FView.SetBandWidth(FHit.Band, width);
}

void TGridMouse::UpdateCursor(const TGridView::THit &hit)
{
  const bool edge = hit.Place == TGridPlace::HeaderEdge || hit.Place == TGridPlace::BandEdge;
  FView.viewport()->setCursor(edge ? Qt::SplitHCursor : Qt::ArrowCursor);
}

// --- releasing

void TGridMouse::Release(const QMouseEvent &event)
{
  // Reset before anything is called, so code that runs inside those calls finds no action in
  // progress.
  const TAction action = std::exchange(FAction, TAction::None);
  FScrollTimer.stop();
  FHint.reset();
  FView.viewport()->update();
  switch (action) {
  case TAction::ResizeColumn:
    emit FView.ColumnResized(FHit.Column);
    break;
  case TAction::ResizeBand:
    emit FView.BandResized(FHit.Band);
    break;
  case TAction::Header:
    FView.SortByClick(FHit.Column, event.modifiers());
    break;
  case TAction::MoveColumn:
    DropColumn(event.pos());
    break;
  case TAction::Cell:
    if (FEditOnRelease)
      FView.EditCell();
    if (FHit.Column)
      emit FView.CellClicked(FView.FocusedRow(), FHit.Column);
    break;
  case TAction::DragRow:
    Drop(event.globalPosition().toPoint());
    break;
  default:
    break;
  }
}

TGridMouse::TDropPlace TGridMouse::DropPlace(const QPoint &point) const
{
  constexpr int MarkWidth = 3;
  const TGridColumn *column = FHit.Column;
  const int x = std::max(point.x(), FPlaces.Left()); // over the indicator it comes to the front
  // Keeps the point within the headers, so the pointer may stray above or below them during the
  // move.
  const int y = std::clamp(point.y(), FPlaces.HeaderTop(), FPlaces.HeaderBottom() - 1);
  const TGridColumn *target = FPlaces.HitTest({x, y}).Column;
  const bool last = !target; // right of all
  if (last)
    target = FPlaces.Places().back().Column;
  if (target == column || target->Band() != column->Band())
    return {};
  const QRect header = FPlaces.Header(*FPlaces.PlaceOf(target));
  const bool behind = last || x > header.center().x();
  int index = last ? static_cast<int>(FView.Columns().size()) : target->Index() + behind;
  // Taking the column out shifts those after it by one: from index 1 to behind index 3 gives 4,
  // then 3; from 3 to before 0 stays 0.
  index -= index > column->Index();
  // The same index in another line is still a move.
  if (index == column->Index() && target->Line() == column->Line())
    return {};
  const int mark = behind ? header.right() - MarkWidth + 1 : header.left();
  return {index, target->Line(), {mark, header.top(), MarkWidth, header.height()}};
}

void TGridMouse::DropColumn(const QPoint &point)
{
  FDropMark = {};
  TGridColumn *column = FHit.Column;
  const TDropPlace place = DropPlace(point);
  if (place.Index < 0)
    return;
  // Kept for the signal, since the index changes with the move.
  const int from = column->Index();
  column->SetLine(place.Line);
  FView.MoveColumn(from, place.Index);
  emit FView.ColumnMoved(column, from);
}

// --- dragging rows

void TGridMouse::StartDrag()
{
  FAction = TAction::None; // in case it is refused
  FView.CancelCell();
  const QString text = FView.OnStartDrag();
  FAction = TAction::DragRow;
  FScrollTimer.start();
  ShowHint(text, QCursor::pos());
}

void TGridMouse::ScrollTarget()
{
  if (!FTarget)
    return;
  const int y = FTarget->viewport()->mapFromGlobal(FPointer).y();
  const TGridGeometry &places = FTarget->Geometry();
  // Above the middle of the first line it scrolls up, within a line's height of the bottom down:
  // with lines from 40 on, each 20 high, and a viewport of 300, that is y below 50 and y above
  // 280.
  const int lines = y < places.RowsTop() + places.RowHeight() / 2            ? -1
                    : y > FTarget->viewport()->height() - places.RowHeight() ? 1
                                                                             : 0;
  QScrollBar *bar = FTarget->verticalScrollBar();
  const int before = bar->value();
  bar->setValue(before + lines);
  // Another row now lies under the resting pointer, so the target is asked again. At the end of
  // the range nothing moved and nothing is asked.
  if (bar->value() != before)
    DragTo(FPointer);
}

void TGridMouse::DragTo(const QPoint &global)
{
  FPointer = global;
  QWidget *under = QApplication::widgetAt(global);
  // The widget found may be the viewport or an editor inside a view, so this climbs to the view
  // itself.
  while (under && !qobject_cast<TGridView *>(under))
    under = under->parentWidget();
  FTarget = qobject_cast<TGridView *>(under);
  FAccepted = false;
  if (FTarget && FTarget->OnDragOver) {
    const TGridView::THit hit = FTarget->HitTest(FTarget->viewport()->mapFromGlobal(global));
    FAccepted = FTarget->OnDragOver(&FView, hit.Row, hit.Column);
    FTarget->viewport()->update();
  }
  // The view that got the press keeps the mouse until the release, so its cursor is the one shown,
  // also over another view.
  FView.viewport()->setCursor(FAccepted ? Qt::DragMoveCursor : Qt::ForbiddenCursor);
  ShowHint(FHint ? FHint->text() : QString(), global);
}

void TGridMouse::Drop(const QPoint &global)
{
  FView.viewport()->setCursor(Qt::ArrowCursor);
  // Runs on each way out, also when the drop is refused or throws. An exception leaving the
  // guard's destructor would end the program, hence RunGuarded.
  const auto end = qScopeGuard([&] {
    if (FView.OnEndDrag)
      RunGuarded(FView.OnEndDrag);
  });
  if (!FAccepted || !FTarget || !FTarget->OnDragDrop)
    return;
  const TGridView::THit hit = FTarget->HitTest(FTarget->viewport()->mapFromGlobal(global));
  FTarget->OnDragDrop(&FView, hit.Row, hit.Column);
}

void TGridMouse::EndDrag()
{
  if (FAction != TAction::DragRow)
    return;
  FAction = TAction::None;
  FScrollTimer.stop();
  FHint.reset();
  // Makes Drop skip the target, so it just restores the cursor and calls OnEndDrag; the empty
  // point is not used.
  FAccepted = false;
  Drop({});
}

void TGridMouse::ShowHint(const QString &text, const QPoint &global)
{
  // The text is set when the label is made; later calls only move it.
  if (!FHint) {
    FHint = std::make_unique<QLabel>(text, nullptr, Qt::ToolTip | Qt::FramelessWindowHint);
    FHint->setMargin(3);
    FHint->setAttribute(Qt::WA_TransparentForMouseEvents);
    FHint->adjustSize();
  }
  // Up and to the right, so the hint does not lie under the pointer, where DragTo looks for a
  // view.
  FHint->move(global + QPoint(20, -5 - FHint->height()));
  FHint->show();
}
