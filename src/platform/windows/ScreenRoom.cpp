/*
 * Fits a window into the usable part of a screen, and leaves it alone when no part of it lies
 * outside all screens.
 */
#include "platform/windows/ScreenRoom.h"

#include <QGuiApplication>
#include <QRegion>
#include <QScreen>
#include <QWidget>

QRect RoomForWindows(const QScreen &screen)
{
  constexpr int TitleBar = 30;
  return screen.availableGeometry().adjusted(0, 0, 0, -TitleBar);
}

QRect MovedInto(const QRect &place, const QRect &room)
{
  const QSize size = place.size().boundedTo(room.size());
  // right() is x + width - 1, hence the + 1: in a room from 0 to 99, a window 30 wide gets at most
  // x = 70.
  return {{std::clamp(place.x(), room.x(), room.right() + 1 - size.width()),
           std::clamp(place.y(), room.y(), room.bottom() + 1 - size.height())},
          size};
}

void KeepOnScreen(QWidget &window)
{
  QRegion screens;
  for (const QScreen *screen : QGuiApplication::screens())
    screens += RoomForWindows(*screen);
  QRect place(window.pos(), window.size());
  if (window.isMaximized() || window.isFullScreen() || (QRegion(place) - screens).isEmpty())
    return;
  // Null when the centre lies on no screen.
  const QScreen *screen = QGuiApplication::screenAt(place.center());
  place = MovedInto(place, RoomForWindows(screen ? *screen : *window.screen()));
  window.resize(place.size());
  window.move(place.topLeft());
}
