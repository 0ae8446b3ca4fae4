/*
 * Reports the content's own size as the size of a scroll box, cut down to what the screen leaves
 * beside the window's other parts, so it scrolls only when space runs out.
 */
#include "foundation/controls/ScrollPage.h"

#include "platform/windows/ScreenRoom.h"

#include <QEvent>
#include <QLayout>
#include <QScreen>
#include <QScrollBar>

TVNScrollPage::TVNScrollPage(QWidget *parent)
    : TVNScrollbox(parent)
{
  setFrameShape(QFrame::NoFrame);
  setFocusPolicy(Qt::NoFocus);
}

QSize TVNScrollPage::FitScreen(const QSize &content) const
{
  QSize room = RoomForWindows(*screen()).size(), size = content.expandedTo(widget()->minimumSize());
  // Visible siblings in the parent's layout share the screen's height, so their hints come off
  // first.
  for (const QWidget *part : parentWidget()->findChildren<QWidget *>(Qt::FindDirectChildrenOnly))
    if (part != this && !part->isHidden() && !part->isWindow() && parentWidget()->layout()->indexOf(part) >= 0)
      room.rheight() -= part->sizeHint().height();
  const int bar = verticalScrollBar()->sizeHint().width();
  // A vertical bar takes width from the content, hence the wider size; the other bar costs height
  // likewise.
  if (content.height() > room.height())
    size.rwidth() += bar;
  if (content.width() > room.width())
    size.rheight() += bar;
  return size.boundedTo(room);
}

int TVNScrollPage::heightForWidth(int width) const
{
  return FitScreen({width, widget()->heightForWidth(width)}).height();
}

bool TVNScrollPage::event(QEvent *event)
{
  if (event->type() == QEvent::LayoutRequest) // of the content, which is not in the window's layout
    updateGeometry();
  return TVNScrollbox::event(event);
}
