#include "platform/windows/Abort.h"

#include <QDebug>

namespace {
TErrorDisplay &ErrorDisplay()
{
  static TErrorDisplay display = [](const QString &message) { qCritical().noquote() << "Interner Fehler:" << message; };
  return display;
}
} // namespace

void Abort()
{
  throw TAbort();
}

void SetErrorDisplay(TErrorDisplay display)
{
  ErrorDisplay() = std::move(display);
}

void ShowCurrentException()
{
  QString message;
  try {
    throw;
  } catch (const TAbort &) {
    return;
  } catch (const std::exception &e) {
    message = QString::fromUtf8(e.what());
  } catch (...) {
    message = QStringLiteral("?");
  }
  try {
    ErrorDisplay()(message);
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
