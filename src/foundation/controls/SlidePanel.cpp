/*
 * Surrounds a content widget with a header strip and a grip edge, and folds it away or resizes it
 * by mouse, keyboard or stored settings. Rearrange turns placement and opened state into margins,
 * visibility and size policy; the size hints then tell the parent's layout how much space to give.
 * Painting and mouse handling share HeaderRect, so the strip drawn as the header is also the one
 * that reacts. Opened width and height are kept apart, and IsVertical picks the one in use.
 */
#include "foundation/controls/SlidePanel.h"

#include "foundation/controls/Painting.h"
#include "platform/files/IniFile.h"

#include <QEvent>
#include <QKeyEvent>
#include <QLayout>
#include <QMouseEvent>
#include <QPainter>

namespace {
constexpr int GripSize = 5;
}

TVNSlidePanel::TVNSlidePanel(QWidget *parent)
    : TVNPanel(parent),
      FContent(new QWidget(this))
{
  auto *frame = new QVBoxLayout(this);
  frame->addWidget(FContent);
  SetFillColor(VNColor::Slide);
  setAttribute(Qt::WA_Hover);
  setMouseTracking(true);
  setFocusPolicy(Qt::StrongFocus);
  Rearrange();
}

void TVNSlidePanel::Rearrange()
{
  QMargins margins(1, HeaderHeight, 1, 1);
  switch (FPlacement) {
  case Left:
    margins.setRight(GripSize);
    break;
  case Right:
    margins.setLeft(GripSize);
    break;
  case Top:
    margins.setBottom(GripSize);
    break;
  case Bottom:
    margins.setTop(HeaderHeight + GripSize);
    break;
  }
  // Header and grip are bare margin of the panel itself, so mouse events there reach the panel and
  // not the content.
  layout()->setContentsMargins(margins);
  FContent->setVisible(FOpened);
  // Fixed in the direction the user resizes, so that the layout keeps to sizeHint there.
  setSizePolicy(IsVertical() ? QSizePolicy::Preferred : QSizePolicy::Fixed,
                IsVertical() ? QSizePolicy::Fixed : QSizePolicy::Preferred);
  updateGeometry();
  update();
}

void TVNSlidePanel::SetPlacement(TPlacement placement)
{
  FPlacement = placement;
  Rearrange();
}

void TVNSlidePanel::SetOpened(bool opened)
{
  if (FOpened == opened)
    return;
  FOpened = opened;
  Rearrange();
  if (!opened)
    emit Closed();
}

// Clamps the size of the present direction only. A maximum below the minimum counts as the
// minimum, which keeps the bounds of std::clamp in order: limits 60 and 40 give 60.
void TVNSlidePanel::SetOpenedSize(int size)
{
  (IsVertical() ? FOpenedHeight : FOpenedWidth) = std::clamp(size, FMinSize, std::max(FMinSize, FMaxSize));
  updateGeometry();
}

void TVNSlidePanel::SetSizeLimits(int minimum, int maximum)
{
  FMinSize = minimum;
  FMaxSize = maximum;
  // Setting the present size again brings it within the new limits.
  SetOpenedSize(OpenedSize());
}

void TVNSlidePanel::ReadFromIni(const QString &iniFileName)
{
  const TIniFile ini(iniFileName);
  FOpenedHeight = ini.ReadInteger(objectName(), "OH", 200);
  FOpenedWidth = ini.ReadInteger(objectName(), "OW", 200);
  // Only the size in use is clamped, so placement and limits have to be set before reading. A
  // stored closed state emits Closed if the panel was open.
  SetOpenedSize(OpenedSize());
  SetOpened(ini.ReadBool(objectName(), "Opened", true));
}

void TVNSlidePanel::WriteToIni(const QString &iniFileName) const
{
  TIniFile ini(iniFileName);
  ini.WriteInteger(objectName(), "OH", FOpenedHeight);
  ini.WriteInteger(objectName(), "OW", FOpenedWidth);
  ini.WriteBool(objectName(), "Opened", FOpened);
  ini.Save();
}

QSize TVNSlidePanel::sizeHint() const
{
  if (!FOpened)
    return {HeaderHeight, HeaderHeight};
  const QSize content = TVNPanel::sizeHint(), least = TVNPanel::minimumSizeHint(); // no text is cut
  return IsVertical() ? QSize(content.width(), std::max(OpenedSize(), least.height()))
                      : QSize(std::max(OpenedSize(), least.width()), content.height());
}

QSize TVNSlidePanel::minimumSizeHint() const
{
  return FOpened ? TVNPanel::minimumSizeHint() : QSize(HeaderHeight, HeaderHeight);
}

QRect TVNSlidePanel::HeaderRect() const
{
  if (!FOpened)
    return rect();
  // At the bottom the grip lies above the header and pushes it down.
  return QRect(0, FPlacement == Bottom ? GripSize : 0, width(), HeaderHeight);
}

TVNSlidePanel::TPart TVNSlidePanel::PartAt(const QPoint &pos) const
{
  if (!rect().contains(pos))
    return Nothing;
  // In the order of TPlacement: the distance to the inner edge. In a left panel 200 wide, x = 196
  // is 4 from the right edge and hits the grip. The grip is tested first because the header
  // reaches into it at the sides.
  const int toEdge[] = {width() - pos.x(), pos.x(), height() - pos.y(), pos.y()};
  if (FOpened && toEdge[FPlacement] <= GripSize)
    return Grip;
  return HeaderRect().contains(pos) ? Header : Nothing;
}

void TVNSlidePanel::paintEvent(QPaintEvent *event)
{
  TVNPanel::paintEvent(event);
  QPainter painter(this);
  const QRect header = HeaderRect();
  TCtrlState state = TCtrlState::Normal;
  if (!isEnabled())
    state = TCtrlState::Disabled;
  else if (FPressed == Header)
    state = TCtrlState::Pressed;
  else if (FHot == Header)
    state = TCtrlState::Hot;
  DrawHeaderBackground(painter, header, false, state);
  if (hasFocus())
    DrawFocusFrame(painter, header);

  QFont font = GetAppFont(true);
  font.setPixelSize(13);
  painter.setFont(font);
  painter.setPen(palette().color(QPalette::WindowText));
  // A closed side panel is only as wide as the header is high, so its caption is turned.
  const bool turned = !FOpened && !IsVertical();
  // Both in the order of TPlacement. A left panel shows a right arrow while closed and a left
  // arrow while opened.
  static constexpr Qt::ArrowType inward[] = {Qt::RightArrow, Qt::LeftArrow, Qt::DownArrow, Qt::UpArrow};
  static constexpr Qt::ArrowType outward[] = {Qt::LeftArrow, Qt::RightArrow, Qt::UpArrow, Qt::DownArrow};
  const int side = HeaderHeight;
  const QRect button = turned ? QRect(0, 0, side, side) : QRect(header.right() - side, header.top(), side, side);
  DrawArrow(painter, button, (FOpened ? outward : inward)[FPlacement], isEnabled());
  if (!turned) {
    painter.drawText(header.adjusted(8, 0, -HeaderHeight, 0), Qt::AlignVCenter | Qt::TextExpandTabs, Caption());
    return;
  }
  // Read upward at the left, downward at the right; it begins below the arrow.
  const int length = height() - HeaderHeight;
  // The origin moves to the middle of the strip below the arrow before turning. After -90 degrees
  // the right end of the line is at the top, after 90 its left end, hence the two alignments.
  painter.translate(width() / 2.0, HeaderHeight + length / 2.0);
  painter.rotate(FPlacement == Left ? -90 : 90);
  const QRectF line(-length / 2.0, -width() / 2.0, length - 4, width());
  painter.drawText(line, Qt::AlignVCenter | (FPlacement == Left ? Qt::AlignRight : Qt::AlignLeft), Caption());
}

bool TVNSlidePanel::event(QEvent *event)
{
  if (event->type() == QEvent::HoverMove || event->type() == QEvent::HoverEnter ||
      event->type() == QEvent::HoverLeave) {
    const TPart part =
        event->type() == QEvent::HoverLeave ? Nothing : PartAt(static_cast<QHoverEvent *>(event)->position().toPoint());
    // Cursor and painting change only when the mouse enters another part, not at each move.
    if (part != FHot) {
      FHot = part;
      if (part == Grip)
        setCursor(IsVertical() ? Qt::SplitVCursor : Qt::SplitHCursor);
      else
        unsetCursor();
      update();
    }
  }
  return TVNPanel::event(event);
}

void TVNSlidePanel::mousePressEvent(QMouseEvent *event)
{
  FPressed = event->button() == Qt::LeftButton ? PartAt(event->position().toPoint()) : Nothing;
  update();
}

// How large the panel can be before its window would have to grow.
int TVNSlidePanel::Room() const
{
  const QWidget *parent = parentWidget();
  if (!parent || !parent->layout())
    return QWIDGETSIZE_MAX;
  // The present size plus what the parent has beyond its layout's minimum: a hint of 200 in a
  // parent 800 wide with a minimum of 650 gives 350. A parent below its minimum adds nothing.
  const QSize room = sizeHint() + (parent->size() - parent->layout()->totalMinimumSize()).expandedTo({0, 0});
  return IsVertical() ? room.height() : room.width();
}

void TVNSlidePanel::MoveGripTo(const QPoint &pos)
{
  // In the order of TPlacement, with pos relative to the panel. In a right panel 200 wide, x = -30
  // gives 230.
  const int size[] = {pos.x(), width() - pos.x(), pos.y(), height() - pos.y()};
  SetOpenedSize(std::min(size[FPlacement], Room()));
}

void TVNSlidePanel::mouseMoveEvent(QMouseEvent *event)
{
  if (FPressed == Grip)
    MoveGripTo(event->position().toPoint());
}

void TVNSlidePanel::mouseReleaseEvent(QMouseEvent *event)
{
  // The release ends the press wherever it happens; the panel toggles only if both were on the
  // header.
  const TPart pressed = std::exchange(FPressed, Nothing);
  update();
  if (pressed == Header && PartAt(event->position().toPoint()) == Header)
    SetOpened(!FOpened);
}

void TVNSlidePanel::keyPressEvent(QKeyEvent *event)
{
  static const QList<int> keys = {Qt::Key_Space, Qt::Key_Return, Qt::Key_Enter};
  // Keys that a child of the content ignores arrive here too; without hasFocus they would fold the
  // panel.
  if (hasFocus() && keys.contains(event->key()))
    SetOpened(!FOpened);
  else
    TVNPanel::keyPressEvent(event);
}
