#include "platform/windows/Feedback.h"

#include "platform/windows/AtWork.h"
#include "platform/windows/Undisturbed.h"

#include <QApplication>

namespace {
QList<TBeep> Heard;
bool WaitCursorShown = false;
} // namespace

void Beep(TBeep kind)
{
  constexpr int Remembered = 100;
  if (Heard.size() == Remembered)
    Heard.removeFirst();
  Heard.append(kind);
  QApplication::beep();
}

QList<TBeep> TakeBeeps()
{
  return std::exchange(Heard, {});
}

void ShowWaitCursor()
{
  if (!std::exchange(WaitCursorShown, true))
    QApplication::setOverrideCursor(Qt::WaitCursor);
}

void HideWaitCursor()
{
  if (std::exchange(WaitCursorShown, false))
    QApplication::restoreOverrideCursor();
}

bool IsWaitCursorShown()
{
  return WaitCursorShown;
}

void ProcessMessages()
{
  const TLetEventsRun running;
  if (IsUndisturbed())
    ProcessMessagesUndisturbed();
  else
    QCoreApplication::processEvents();
}
