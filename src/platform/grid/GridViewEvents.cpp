// What reaches a view from outside: painting, keys, the mouse, the focus.
#include "platform/grid/GridEditing.h"
#include "platform/grid/GridFilterRow.h"
#include "platform/grid/GridKeys.h"
#include "platform/grid/GridMarks.h"
#include "platform/grid/GridMouse.h"
#include "platform/grid/GridPainter.h"
#include "platform/grid/GridRows.h"
#include "platform/windows/Abort.h"

#include <QEvent>
#include <QHelpEvent>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QPaintEvent>
#include <QToolTip>

void TGridView::paintEvent(QPaintEvent *event)
{
  RunGuarded([&] { TGridPainter(*this, Geometry(), Rows(), event->rect()).Paint(); });
}

bool TGridView::viewportEvent(QEvent *event)
{
  using THandler = void (TGridMouse::*)(const QMouseEvent &);
  static const QHash<int, THandler> Handlers{{QEvent::MouseButtonPress, &TGridMouse::Press},
                                             {QEvent::MouseMove, &TGridMouse::Move},
                                             {QEvent::MouseButtonRelease, &TGridMouse::Release},
                                             {QEvent::MouseButtonDblClick, &TGridMouse::DoubleClick}};
  if (const THandler handler = Handlers.value(event->type())) {
    RunGuarded([&] { (FMouse.get()->*handler)(*static_cast<QMouseEvent *>(event)); });
    return true;
  }
  if (event->type() == QEvent::ToolTip) {
    ShowToolTip(*static_cast<QHelpEvent *>(event));
    return true;
  }
  return QAbstractScrollArea::viewportEvent(event);
}

// The whole text of a cell that is too narrow for it.
void TGridView::ShowToolTip(const QHelpEvent &event)
{
  const THit hit = HitTest(event.pos());
  const bool cell = hit.Place == TGridPlace::Cell, header = hit.Place == TGridPlace::Header;
  const QString text = cell ? Text(hit.Row, hit.Column) : header ? hit.Column->Caption() : QString();
  constexpr int Padding = 8;
  const bool cut =
      !text.isEmpty() && fontMetrics().horizontalAdvance(text) + Padding > Geometry().Scaled(hit.Column->Width());
  QToolTip::showText(event.globalPos(), cut ? text.toHtmlEscaped() : QString(), viewport());
}

bool TGridView::event(QEvent *event)
{
  // Tab moves from cell to cell and leaves a view that cannot be edited.
  if (event->type() == QEvent::KeyPress) {
    auto &key = *static_cast<QKeyEvent *>(event);
    if (key.key() == Qt::Key_Tab || key.key() == Qt::Key_Backtab) {
      bool done = true; // an aborted key is done
      RunGuarded([&] { done = FKeys->Handle(key); });
      if (done)
        return true;
    }
  }
  return QAbstractScrollArea::event(event);
}

void TGridView::keyPressEvent(QKeyEvent *event)
{
  if (FMouse->IsDragging()) { // only Escape counts now
    if (event->key() == Qt::Key_Escape)
      FMouse->EndDrag();
    return;
  }
  bool done = true; // an aborted key is done
  RunGuarded([&] { done = FKeys->Handle(*event); });
  event->setAccepted(done);
}

// A letter that was put together with a dead key or by an input method counts as its key.
void TGridView::inputMethodEvent(QInputMethodEvent *event)
{
  if (event->commitString().isEmpty())
    return;
  QKeyEvent key(QEvent::KeyPress, Qt::Key_unknown, Qt::NoModifier, event->commitString());
  keyPressEvent(&key);
}

void TGridView::resizeEvent(QResizeEvent *event)
{
  QAbstractScrollArea::resizeEvent(event);
  ColumnsChanged(ccPlaces);
}

void TGridView::changeEvent(QEvent *event)
{
  QAbstractScrollArea::changeEvent(event);
  if (event->type() == QEvent::FontChange || event->type() == QEvent::StyleChange)
    ColumnsChanged(ccPlaces);
}

void TGridView::focusInEvent(QFocusEvent *event)
{
  QAbstractScrollArea::focusInEvent(event);
  viewport()->update();
  if (CellEdit())
    CellEdit()->setFocus(); // the user goes on typing there
}

void TGridView::focusOutEvent(QFocusEvent *event)
{
  QAbstractScrollArea::focusOutEvent(event);
  viewport()->update();
}

void TGridView::scrollContentsBy(int, int)
{
  viewport()->update();
  FEditing->Place();
  FFilterLine->Place();
  FMarks->Place();
}
