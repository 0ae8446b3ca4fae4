#include "platform/windows/Application.h"

#include "platform/windows/Abort.h"

TApplication::TApplication(int &argc, char **argv)
    : QApplication(argc, argv)
{
}

bool TApplication::notify(QObject *receiver, QEvent *event)
{
  try {
    return QApplication::notify(receiver, event);
  } catch (...) {
    ShowCurrentException();
    return false;
  }
}

bool HasDisplay(QString &message)
{
  for (const char *name : {"QT_QPA_PLATFORM", "WAYLAND_DISPLAY", "DISPLAY"})
    if (!qEnvironmentVariableIsEmpty(name))
      return true;
  message =
      QStringLiteral("No display: this program needs a desktop. Start it in a terminal of the desktop, or name the "
                     "display, for example:  DISPLAY=:0 ./run");
  return false;
}
