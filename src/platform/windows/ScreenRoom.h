#pragma once

#include <QRect>

class QScreen;
class QWidget;

// Where on a screen a window can lie: not below a panel of the desktop, and with room for the title bar above it.
QRect RoomForWindows(const QScreen &screen);

QRect MovedInto(const QRect &place, const QRect &room); // and made smaller, if need be

// A window that is larger than its screen shrinks, one that lies partly outside moves. It may lie on several screens.
void KeepOnScreen(QWidget &window);
