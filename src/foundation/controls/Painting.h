#pragma once
// The small shapes that controls and windows paint by hand.

#include "foundation/controls/Style.h"

class QPainter;
class QRect;
class QWidget;

// The state a widget is in for painting.
TCtrlState GetCtrlState(const QWidget *widget, bool pressed = false);

enum { ArrowSize = 12, SmallArrowSize = 9 };
// A chevron in the middle of the rectangle.
void DrawArrow(QPainter &painter, const QRect &rect, Qt::ArrowType direction, bool enabled, int size = ArrowSize);
// The header of a group box or slide panel.
inline constexpr int HeaderHeight = 27;
void DrawHeaderBackground(QPainter &painter, const QRect &rect, bool highlight, TCtrlState state);
void DrawFrameRect(QPainter &painter, const QRect &rect, TCtrlState state = TCtrlState::Normal);
void DrawFocusFrame(QPainter &painter, const QRect &rect); // marks what the keys go to
// A status light: 0 green, 1 red, 2 purple, 3 orange, any other value black.
void DrawLed(QPainter &painter, const QRect &rect, int status);
// The insert position of a line editor: a green line with an arrow that points at it.
void DrawInsertMarker(QPainter &painter, const QRect &arrowRect, const QRect &lineRect);

// Shortens a path in its middle: what is left of the folders, "...", the file name.
QString ElidePath(const QFontMetrics &metrics, const QString &path, int width);
