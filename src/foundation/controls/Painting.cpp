/*
 * Paints small shapes for the controls: chevrons, header grounds, frames, lights and insert
 * markers. A control can get its state from GetCtrlState and pass it on, and the fill or frame
 * colour follows from it. DrawArrow and DrawInsertMarker share one chevron, which is turned and
 * scaled to its place. ElidePath draws nothing and only shortens a text.
 */
#include "foundation/controls/Painting.h"

#include <QFontMetrics>
#include <QPainter>
#include <QPen>
#include <QRect>
#include <QRectF>
#include <QWidget>

namespace {
QRect MiddleSquare(const QRect &rect)
{
  const int side = std::min(rect.width(), rect.height());
  // Centres the square on the longer side: a rectangle of 30 x 20 at 0, 0 gives a square of 20 at
  // 5, 0.
  return QRect(rect.left() + (rect.width() - side) / 2, rect.top() + (rect.height() - side) / 2, side, side);
}

// The chevron that points up, in a square of side 1 around 0.
constexpr QPointF Chevron[] = {{-0.5, 0.25}, {0, -0.25}, {0.5, 0.25}};

// Degrees clockwise from the chevron that points up, as QPainter turns when y grows downwards.
int Rotation(Qt::ArrowType direction)
{
  switch (direction) {
  case Qt::RightArrow:
    return 90;
  case Qt::DownArrow:
    return 180;
  case Qt::LeftArrow:
    return 270;
  default:
    return 0;
  }
}

void DrawChevron(QPainter &painter, const QRect &rect, Qt::ArrowType direction, const QColor &color, int size)
{
  const QRect square = MiddleSquare(rect);
  const int side = std::min(size, square.width());
  painter.save();
  painter.setRenderHint(QPainter::Antialiasing);
  painter.translate(QRectF(square).center());
  painter.rotate(Rotation(direction));
  // Leaves one pixel free on each side for the round ends of the pen: at side 12 the chevron is 10
  // wide.
  painter.scale(side - 2, side - 2);
  // The pen is scaled too, so its width is divided by the same factor and stays 1.7 pixels at any
  // size. The lower limit of 1 avoids a division by zero.
  QPen pen(color, 1.7 / std::max(side - 2, 1), Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin);
  painter.setPen(pen);
  painter.drawPolyline(Chevron, 3);
  painter.restore();
}
} // namespace

// The order of the tests is the rank of the states: a disabled widget never looks pressed or hot,
// and the mouse hides the focus.
TCtrlState GetCtrlState(const QWidget *widget, bool pressed)
{
  if (!widget->isEnabled())
    return TCtrlState::Disabled;
  if (pressed)
    return TCtrlState::Pressed;
  if (widget->underMouse())
    return TCtrlState::Hot;
  return widget->hasFocus() ? TCtrlState::Focused : TCtrlState::Normal;
}

void DrawArrow(QPainter &painter, const QRect &rect, Qt::ArrowType direction, bool enabled, int size)
{
  DrawChevron(painter, rect, direction, enabled ? Darker(VNColor::Glyph, 25) : VNColor::DisabledText, size);
}

void DrawHeaderBackground(QPainter &painter, const QRect &rect, bool highlight, TCtrlState state)
{
  const bool light = highlight && state == TCtrlState::Normal;
  painter.fillRect(rect, light ? Lighter(VNColor::Normal, 25) : GetStateFillColor(state));
  DrawFrameRect(painter, rect);
}

void DrawFrameRect(QPainter &painter, const QRect &rect, TCtrlState state)
{
  // filled, since a pen leaves gaps at 200 %
  const QColor color = GetStateFrameColor(state);
  painter.fillRect(QRect(rect.left(), rect.top(), rect.width(), 1), color);
  // bottom() and right() are the last pixels inside the rectangle, so the frame never reaches
  // beyond it.
  painter.fillRect(QRect(rect.left(), rect.bottom(), rect.width(), 1), color);
  painter.fillRect(QRect(rect.left(), rect.top(), 1, rect.height()), color);
  painter.fillRect(QRect(rect.right(), rect.top(), 1, rect.height()), color);
}

void DrawFocusFrame(QPainter &painter, const QRect &rect)
{
  DrawFrameRect(painter, rect, TCtrlState::Focused);
  DrawFrameRect(painter, rect.adjusted(1, 1, -1, -1), TCtrlState::Focused);
}

void DrawLed(QPainter &painter, const QRect &rect, int status)
{
  static constexpr QColor colors[] = {VNColor::Rgb(0x00AE00), VNColor::Rgb(0xFF0000), VNColor::Rgb(0x800080),
                                      VNColor::Rgb(0xFF9933)};
  const bool known = status >= 0 && status < int(std::size(colors));
  painter.save();
  painter.setRenderHint(QPainter::Antialiasing);
  painter.setPen(Qt::NoPen);
  painter.setBrush(known ? colors[status] : QColor(Qt::black));
  painter.drawEllipse(MiddleSquare(rect));
  painter.restore();
}

void DrawInsertMarker(QPainter &painter, const QRect &arrowRect, const QRect &lineRect)
{
  const QColor green = VNColor::Rgb(0x008000);
  painter.fillRect(QRect(lineRect.center().x() - 1, lineRect.top(), 3, lineRect.height()), green);
  DrawChevron(painter, arrowRect, Qt::UpArrow, green, ArrowSize);
}

QString ElidePath(const QFontMetrics &metrics, const QString &path, int width)
{
  if (metrics.horizontalAdvance(path) <= width)
    return path;
  const int slash = path.lastIndexOf('/');
  if (slash < 0)
    return metrics.elidedText(path, Qt::ElideRight, width);
  const QString name = path.mid(slash);
  // The name keeps its slash: "/a/b/c.txt" splits into "/a/b" and "/c.txt", and the folders get
  // the width that the name leaves.
  const int rest = width - metrics.horizontalAdvance(name);
  const QString folder = metrics.elidedText(path.left(slash), Qt::ElideRight, std::max(rest, 0));
  // When nothing of the folders is left, the name stands alone without its slash and is itself
  // shortened at its end.
  return folder.isEmpty() ? metrics.elidedText(name.mid(1), Qt::ElideRight, width) : folder + name;
}
