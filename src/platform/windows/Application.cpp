#include "platform/windows/Application.h"

#include "platform/windows/Abort.h"
#include "platform/windows/AtWork.h"
#include "platform/windows/QuietMessages.h"
#include "platform/windows/Undisturbed.h"

#include <QKeyEvent>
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

// X11 releases and presses a key that is held down again and again, both at the same moment. Qt takes most of these
// presses for new ones when much is going on.
bool IsUnnoticedRepeat(const QEvent &event)
{
  static std::pair<quint32, quint64> released;
  if (event.type() != QEvent::KeyPress && event.type() != QEvent::KeyRelease)
    return false;
  const auto &key = static_cast<const QKeyEvent &>(event);
  const std::pair now(key.nativeScanCode(), key.timestamp());
  if (event.type() == QEvent::KeyRelease)
    released = now;
  return event.type() == QEvent::KeyPress && !key.isAutoRepeat() && now.first > 0 && now == released;
}

class TRepeatedKey : public QKeyEvent
{
public:
  explicit TRepeatedKey(const QKeyEvent &press)
      : QKeyEvent(press)
  {
    m_autoRepeat = true;
  }
};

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
  setKeyboardInputInterval(2000); // the letters of who types slowly still belong together in a list
}

bool TApplication::notify(QObject *receiver, QEvent *event)
{
  if (receiver->isWindowType() && IsUnnoticedRepeat(*event)) {
    TRepeatedKey repeated(*static_cast<QKeyEvent *>(event));
    const bool isDone = notify(receiver, &repeated);
    event->setAccepted(repeated.isAccepted());
    return isDone;
  }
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
