/*
 * Work holds, for each thread, how deeply undisturbed work is nested and which steps wait for its
 * end. ProcessMessagesUndisturbed marks that events are let through on purpose. DeliverUndisturbed
 * reads this mark and the event loop level to decide whether an event is posted again later,
 * swallowed, reported or delivered. The outermost TUndisturbed then runs the waiting steps in the
 * order in which they came.
 */
#include "platform/windows/Undisturbed.h"

#include "platform/windows/Abort.h"
#include "platform/windows/FormMessages.h"

#include <QApplication>
#include <QScopedValueRollback>
#include <QThread>
#include <QWindow>

namespace {
constexpr char TakesInput[] = "TakesInputWhileUndisturbed";

thread_local struct {
  int Depth = 0;
  int LoopLevel = 0; // of the event loop in which the work began
  bool IsProcessing = false, IsDisturbing = false, IsReported = false;
  std::vector<std::function<void()>> Waiting;
} Work;

bool IsFromUser(const QEvent &event)
{
  return event.isInputEvent() || event.type() == QEvent::Shortcut || event.type() == QEvent::Close ||
         event.type() == QEvent::Drop;
}

bool MayTakeInput(const QObject *receiver)
{
  // Input reaches a window both as a QWidget and as its QWindow, so the receiver is compared with
  // either.
  const QWidgetList windows = QApplication::topLevelWidgets();
  const auto *widget = qobject_cast<const QWidget *>(receiver);
  return std::any_of(windows.begin(), windows.end(), [&](const QWidget *window) {
    return window->property(TakesInput).toBool() &&
           (widget ? widget->window() == window : receiver == window->windowHandle());
  });
}

void PostAgainLater(QObject *receiver, const TFormMessage &message)
{
  // The event itself does not outlive its delivery, so its values are copied. The QPointer turns
  // null when the receiver is deleted meanwhile.
  WhenUndisturbedEnds([receiver = QPointer(receiver), msg = message.Msg, wParam = message.WParam,
                       sender = message.Sender] { PostFormMessage(receiver, msg, wParam, sender); });
}
} // namespace

TUndisturbed::TUndisturbed()
{
  if (Work.Depth++ == 0)
    Work.LoopLevel = QThread::currentThread()->loopLevel();
}

TUndisturbed::~TUndisturbed()
{
  if (--Work.Depth > 0)
    return;
  Work.IsReported = false;
  // Depth is already 0 and the list already emptied when the first step runs. A step can therefore
  // begin undisturbed work of its own and queue new steps without changing the list that is being
  // walked.
  for (const auto &step : std::exchange(Work.Waiting, {}))
    RunGuarded(step);
}

bool IsUndisturbed()
{
  return Work.Depth > 0;
}

bool IsDisturbing()
{
  return Work.IsDisturbing;
}

void WhenUndisturbedEnds(std::function<void()> step)
{
  if (IsUndisturbed())
    Work.Waiting.push_back(std::move(step));
  else
    step();
}

void TakeInputWhileUndisturbed(QWidget &window)
{
  window.setProperty(TakesInput, true);
}

void ReportDisturbance(const QString &what)
{
  // Only the first disturbance of the outermost work is kept; the exception is thrown when the
  // waiting steps run.
  if (!std::exchange(Work.IsReported, true))
    WhenUndisturbedEnds([what] { throw std::logic_error("inside a batch: " + what.toStdString()); });
}

bool DeliverUndisturbed(QObject *receiver, QEvent *event, const std::function<bool()> &deliver)
{
  const QEvent::Type type = event->type();
  if (type == FormMessageType()) {
    PostAgainLater(receiver, *static_cast<TFormMessage *>(event));
    return true;
  }
  if (type == QEvent::SockAct && Work.IsProcessing)
    return true; // GLib's event loop does not exclude them; what has come is still there afterwards
  // A loop level above the one at the start means that the work itself has opened an event loop,
  // as a modal dialog does.
  const bool isWaiting =
      type == QEvent::Timer || type == QEvent::SockAct || QThread::currentThread()->loopLevel() > Work.LoopLevel;
  if (isWaiting) {
    ReportDisturbance(QString("an event loop serves ") + receiver->metaObject()->className());
  } else if (Work.IsProcessing && IsFromUser(*event) && !MayTakeInput(receiver)) {
    // An ignored close event leaves its window open.
    event->ignore();
    return true;
  }
  // Queued calls cannot be held back, as Qt itself lives on them. The tables refuse what they try to write.
  const QScopedValueRollback disturbing(Work.IsDisturbing, Work.IsDisturbing || Work.IsProcessing || isWaiting ||
                                                               type == QEvent::MetaCall);
  return deliver();
}

void ProcessMessagesUndisturbed(TUserInput input)
{
  const QScopedValueRollback processing(Work.IsProcessing, true);
  QCoreApplication::processEvents(
      QEventLoop::ExcludeSocketNotifiers | QEventLoop::X11ExcludeTimers |
      (input == TUserInput::Waits ? QEventLoop::ExcludeUserInputEvents : QEventLoop::AllEvents));
}
