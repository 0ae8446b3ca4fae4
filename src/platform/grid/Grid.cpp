#include "platform/grid/Grid.h"

TGrid::TGrid(QWidget *parent)
    : QFrame(parent)
{
  setFrameShape(QFrame::NoFrame);
  setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

void TGrid::TakeView(TGridView *view, const MLText &caption)
{
  FViews += view;
  FCaptions += TGridView::Translated(caption);
  view->setGeometry(contentsRect());
  view->setVisible(!FActive);
  if (FActive)
    return;
  FActive = view;
  setFocusProxy(view);
}

void TGrid::SetActiveView(TGridView *view)
{
  if (view == FActive)
    return;
  FActive->LeaveRecord();
  const bool focused = FActive->hasFocus();
  TGridView *old = std::exchange(FActive, view);
  setFocusProxy(view);
  view->show();
  old->hide();
  if (focused)
    view->setFocus();
  emit ActiveViewChanged(old, view);
}

void TGrid::resizeEvent(QResizeEvent *event)
{
  QFrame::resizeEvent(event);
  for (TGridView *view : FViews)
    view->setGeometry(contentsRect());
}
