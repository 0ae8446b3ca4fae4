#include "platform/windows/Abort.h"

#include <QDebug>

namespace {
TErrorDisplay &ErrorDisplay()
{
  static TErrorDisplay display = [](const QString &message) { qCritical().noquote() << "Interner Fehler:" << message; };
  return display;
}

TErrorDisplay &UserErrorDisplay()
{
  static TErrorDisplay display = ErrorDisplay();
  return display;
}
} // namespace

void Abort()
{
  throw TAbort();
}

void SetErrorDisplay(TErrorDisplay display, TErrorDisplay userErrorDisplay)
{
  UserErrorDisplay() = userErrorDisplay ? std::move(userErrorDisplay) : display;
  ErrorDisplay() = std::move(display);
}

void ShowCurrentException()
{
  QString message;
  TErrorDisplay *display = &ErrorDisplay();
  try {
    throw;
  } catch (const TAbort &) {
    return;
  } catch (const EUserError &e) {
    message = QString::fromUtf8(e.what());
    display = &UserErrorDisplay();
  } catch (const std::exception &e) {
    message = QString::fromUtf8(e.what());
  } catch (...) {
    message = QStringLiteral("?");
  }
  try {
    (*display)(message);
  } catch (...) { // showing an error must not raise the next one
  }
}

bool RunGuarded(const std::function<void()> &step)
{
  try {
    step();
    return true;
  } catch (...) {
    ShowCurrentException();
    return false;
  }
}
