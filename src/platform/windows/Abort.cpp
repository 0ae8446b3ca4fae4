/*
 * Turns exceptions into one message for the user. RunGuarded runs a step and hands whatever it
 * throws to ShowCurrentException, which rethrows it to sort it by type: TAbort ends silently,
 * EUserError goes to the user's display, and anything else leaves a trace and goes to the display
 * for faults. SetErrorDisplay replaces both displays.
 */
#include "platform/windows/Abort.h"

#include "platform/windows/AtWork.h"

#include <QWidget>
#include <cstdio>
#include <cxxabi.h>

namespace {
void WriteError(const QString &text)
{
  std::fprintf(stderr, "%s\n", qPrintable(text));
}

TErrorDisplay &ErrorDisplay()
{
  static TErrorDisplay display = [](const QString &) {}; // the trace is enough
  return display;
}

TErrorDisplay &UserErrorDisplay()
{
  static TErrorDisplay display = &WriteError;
  return display;
}

QString WindowAtWork()
{
  QObject *object = ReceiverAtWork();
  while (object && !object->isWidgetType())
    object = object->parent();
  if (!object)
    return "no window";
  const QWidget *window = static_cast<QWidget *>(object)->window();
  return QString(window->metaObject()->className()) + " \"" + window->windowTitle() + '"';
}

// Must run inside a catch block, as the type's name is taken from the exception being handled.
void WriteTrace(const QString &message)
{
  int status = 0;
  const std::type_info *type = abi::__cxa_current_exception_type();
  const std::unique_ptr<char, decltype(&std::free)> name(
      type ? abi::__cxa_demangle(type->name(), nullptr, nullptr, &status) : nullptr, &std::free);
  WriteError(QString("Internal error in %1: %2: %3").arg(WindowAtWork(), name ? name.get() : "?", message));
}
} // namespace

void Abort()
{
  throw TAbort();
}

void SetErrorDisplay(TErrorDisplay display, TErrorDisplay userErrorDisplay)
{
  // Copies display when no second one is given, so this has to come before the move below.
  UserErrorDisplay() = userErrorDisplay ? std::move(userErrorDisplay) : display;
  ErrorDisplay() = std::move(display);
}

void ShowCurrentException()
{
  QString message;
  TErrorDisplay *display = &ErrorDisplay();
  try {
    // With no exception being handled, this would end the program through std::terminate.
    throw;
  } catch (const TAbort &) {
    return;
  } catch (const EUserError &e) {
    message = QString::fromUtf8(e.what());
    display = &UserErrorDisplay();
  } catch (const std::exception &e) {
    message = QString::fromUtf8(e.what());
    WriteTrace(message);
  } catch (...) {
    message = QStringLiteral("?");
    WriteTrace(message);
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
