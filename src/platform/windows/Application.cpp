#include "platform/windows/Application.h"

#include "platform/windows/Abort.h"
#include "platform/windows/AtWork.h"
#include "platform/windows/QuietMessages.h"
#include "platform/windows/Undisturbed.h"

#include <QScopedValueRollback>
#include <cstdio>

namespace {
[[noreturn]] void EndWithoutDisplay(const QString &reason)
{
  std::fprintf(stderr,
               "No display: %s. Start the program in a terminal of the desktop, or name the display, for example:  "
               "DISPLAY=:0 ./run\n",
               qPrintable(reason));
  std::_Exit(1);
}

// While Qt opens the display. It would end the program by a crash when it finds none.
void ReadDisplayMessage(QtMsgType type, const QMessageLogContext &context, const QString &message)
{
  static QString reason;
  if (type == QtFatalMsg)
    EndWithoutDisplay(reason.isEmpty() ? message : reason);
  if (!QByteArray(context.category).startsWith("qt.qpa"))
    std::fprintf(stderr, "%s\n", qPrintable(qFormatLogMessage(type, context, message)));
  else if (reason.isEmpty())
    reason = message.trimmed();
}

// Other events, such as those about children, also reach objects that are being destroyed and take no guard any more.
bool MayStartWork(const QEvent &event)
{
  const QEvent::Type type = event.type();
  return event.isInputEvent() || type == QEvent::Shortcut || type == QEvent::Close || type == QEvent::Timer ||
         type == QEvent::MetaCall || type == QEvent::SockAct || type >= QEvent::User;
}

int &OpenDisplay(int &argc)
{
  const auto isNamed = [](const char *name) { return !qEnvironmentVariableIsEmpty(name); };
  if (!isNamed("QT_QPA_PLATFORM") && !isNamed("WAYLAND_DISPLAY") && !isNamed("DISPLAY"))
    EndWithoutDisplay("this program needs a desktop");
  qInstallMessageHandler(&ReadDisplayMessage);
  return argc;
}
} // namespace

TApplication::TApplication(int &argc, char **argv)
    : QApplication(OpenDisplay(argc), argv)
{
  qInstallMessageHandler(nullptr);
}

bool TApplication::notify(QObject *receiver, QEvent *event)
{
  const QScopedValueRollback<TQuietMessages *> aloud(TQuietMessages::Current, nullptr);
  const TDelivery delivery(MayStartWork(*event) ? receiver : nullptr);
  try {
    if (IsUndisturbed())
      return DeliverUndisturbed(receiver, event, [&] { return QApplication::notify(receiver, event); });
    return QApplication::notify(receiver, event);
  } catch (...) {
    ShowCurrentException();
    return false;
  }
}
