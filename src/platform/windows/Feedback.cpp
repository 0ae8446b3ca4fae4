#include "platform/windows/Feedback.h"

#include "platform/windows/AtWork.h"
#include "platform/windows/Undisturbed.h"

#include <QApplication>
#include <QLibrary>

#include <atomic>
#include <thread>

namespace {
QList<TBeep> Heard;
bool WaitCursorShown = false;

// Looks for the sound in the desktop's theme and for its sound server, which can take a while.
bool PlayThemeSound(QFunctionPointer create, QFunctionPointer play, const char *name)
{
  static void *const context = [&] {
    void *created = nullptr;
    reinterpret_cast<int (*)(void **)>(create)(&created);
    return created;
  }();
  return context && reinterpret_cast<int (*)(void *, uint32_t, ...)>(play)(context, 0, "event.id", name, nullptr) == 0;
}

// False where no such sound can begin now. One that cannot be heard after all becomes the plain beep.
bool BeginThemeSound(const char *name)
{
  static const QFunctionPointer create = QLibrary::resolve("canberra", 0, "ca_context_create"),
                                play = QLibrary::resolve("canberra", 0, "ca_context_play");
  static std::atomic_bool isBusy = false;
  if (!create || !play || isBusy.exchange(true))
    return false;
  std::thread([name] {
    const bool isPlayed = PlayThemeSound(create, play, name);
    isBusy = false;
    if (QCoreApplication *application = QCoreApplication::instance(); application && !isPlayed)
      QMetaObject::invokeMethod(application, &QApplication::beep);
  }).detach();
  return true;
}
} // namespace

void Beep(TBeep kind)
{
  constexpr int Remembered = 100;
  if (Heard.size() == Remembered)
    Heard.removeFirst();
  Heard.append(kind);
  if (kind == TBeep::Plain || !BeginThemeSound(kind == TBeep::Error ? "dialog-error" : "dialog-warning"))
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
