/*
 * Draws a panel with a header and opens or closes it. The child widget FContent holds the
 * controls; SetIsOpen shows or hides it and adapts the margins, so the layout shrinks the group to
 * its header. Mouse and keys reach SetIsOpen only while FShowOpenButton is set, and HeaderRect
 * serves both painting and hit tests.
 */
#include "foundation/controls/Groupbox.h"

#include "foundation/controls/InputControl.h"
#include "foundation/controls/Painting.h"

#include <QEvent>
#include <QKeyEvent>
#include <QLayout>
#include <QMouseEvent>
#include <QPainter>

TVNGroupbox::TVNGroupbox(QWidget *parent)
    : TVNPanel(parent),
      FContent(new QWidget(this))
{
  auto *frame = new QVBoxLayout(this);
  frame->setContentsMargins(1, HeaderHeight, 1, 1);
  frame->addWidget(FContent);
  setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Preferred);
  setAttribute(Qt::WA_Hover);
}

void TVNGroupbox::SetIsOpen(bool open)
{
  if (FIsOpen == open)
    return;
  FIsOpen = open;
  FContent->setVisible(open);
  // The lower margin is room for the frame line below the content; closed, only the header's
  // height remains.
  layout()->setContentsMargins(1, HeaderHeight, 1, open ? 1 : 0);
  updateGeometry();
  update();
}

void TVNGroupbox::SetShowOpenButton(bool show)
{
  FShowOpenButton = show;
  setFocusPolicy(show ? Qt::TabFocus : Qt::NoFocus);
  // Without the button the user could not open a closed group again, so it is opened here.
  if (!show)
    SetIsOpen(true);
  update();
}

bool TVNGroupbox::HasVisibleControls() const
{
  const QList<QWidget *> controls = FContent->findChildren<QWidget *>(Qt::FindDirectChildrenOnly);
  // Asks for visibility relative to FContent, so controls count even while the group is closed or
  // its window is not shown.
  return std::any_of(controls.begin(), controls.end(), [this](const QWidget *c) { return c->isVisibleTo(FContent); });
}

QRect TVNGroupbox::HeaderRect() const
{
  // A closed group is all header, also when the layout makes it higher than HeaderHeight.
  return QRect(0, 0, width(), FIsOpen ? HeaderHeight : height());
}

QSize TVNGroupbox::minimumSizeHint() const
{
  // 8 to the left of the caption, and to its right either the square of the arrow or another 8, as
  // in paintEvent.
  const int header = fontMetrics().horizontalAdvance(Caption()) + (FShowOpenButton ? HeaderHeight : 8) + 8;
  return TVNPanel::minimumSizeHint().expandedTo({header, HeaderHeight});
}

bool TVNGroupbox::event(QEvent *event)
{
  // The hot look depends on where in the group the mouse is, so moves count too, not just entering
  // and leaving. Only the header needs the repaint.
  if (event->type() == QEvent::HoverEnter || event->type() == QEvent::HoverMove || event->type() == QEvent::HoverLeave)
    update(HeaderRect());
  return TVNPanel::event(event);
}

void TVNGroupbox::paintEvent(QPaintEvent *)
{
  QPainter painter(this);
  painter.fillRect(rect(), VNColor::Light);
  const QRect header = HeaderRect();
  TCtrlState state = TCtrlState::Normal;
  if (!isEnabled())
    state = TCtrlState::Disabled;
  else if (FHeaderPressed)
    state = TCtrlState::Pressed;
  else if (FShowOpenButton && underMouse() && header.contains(mapFromGlobal(QCursor::pos())))
    state = TCtrlState::Hot;
  DrawHeaderBackground(painter, header, true, state);
  DrawFrameRect(painter, rect());
  if (hasFocus())
    DrawFocusFrame(painter, header);
  painter.setPen(palette().color(QPalette::WindowText));
  const int right = FShowOpenButton ? HeaderHeight : 8;
  painter.drawText(header.adjusted(8, 0, -right, 0), Qt::AlignVCenter | Qt::TextExpandTabs, Caption());
  if (FShowOpenButton)
    DrawArrow(painter, QRect(width() - HeaderHeight, 0, HeaderHeight, HeaderHeight),
              FIsOpen ? Qt::UpArrow : Qt::DownArrow, isEnabled());
}

void TVNGroupbox::mousePressEvent(QMouseEvent *event)
{
  // A press that fails the check below leaves FHeaderPressed false, and the release then does
  // nothing here.
  if (!FShowOpenButton || event->button() != Qt::LeftButton)
    return TVNPanel::mousePressEvent(event);
  // The header takes no focus, but may hide the field in use.
  FHeaderPressed = HeaderRect().contains(event->position().toPoint()) && CheckActiveInput(this);
  update();
}

void TVNGroupbox::mouseReleaseEvent(QMouseEvent *event)
{
  if (!FHeaderPressed)
    return TVNPanel::mouseReleaseEvent(event);
  FHeaderPressed = false;
  update();
  // Toggles only if the mouse is still on the header, so the user can drag away to cancel.
  if (HeaderRect().contains(event->position().toPoint()))
    SetIsOpen(!FIsOpen);
}

void TVNGroupbox::keyPressEvent(QKeyEvent *event)
{
  static const QList<int> keys = {Qt::Key_Space, Qt::Key_Return, Qt::Key_Enter};
  // hasFocus() keeps out keys that a control inside has ignored and that bubble up to the group.
  if (FShowOpenButton && hasFocus() && keys.contains(event->key()))
    SetIsOpen(!FIsOpen);
  else
    TVNPanel::keyPressEvent(event);
}
