/*
 * Gives the user sounds and a wait cursor, and lets events run during long work. Beep records the
 * kind in Heard, then tries a theme sound on a thread of its own, with QApplication::beep as the
 * fallback when one is still under way or cannot be played. The wait cursor is a flag, not a
 * count, so Qt's stack of override cursors gets at most one entry from here.
 */
#include "platform/windows/Feedback.h"

#include "platform/windows/AtWork.h"
#include "platform/windows/Undisturbed.h"

#include <QApplication>

#include <atomic>
#include <dlfcn.h>
#include <thread>

namespace {
QList<TBeep> Heard;
bool WaitCursorShown = false;

// Looks for the library, the sound in the desktop's theme and its sound server, all of which can take a while.
bool PlayThemeSound(const char *name)
{
  static void *const library = dlopen("libcanberra.so.0", RTLD_NOW),
                     *const create = dlsym(library, "ca_context_create"),
                     *const play = dlsym(library, "ca_context_play");
  static void *const context = [] {
    void *created = nullptr;
    if (create && play)
      reinterpret_cast<int (*)(void **)>(create)(&created);
    return created;
  }();
  return context && reinterpret_cast<int (*)(void *, uint32_t, ...)>(play)(context, 0, "event.id", name, nullptr) == 0;
}

// False while another one is on its way. What cannot be played becomes the plain beep.
bool BeginThemeSound(const char *name)
{
  static std::atomic_bool isBusy = false;
  if (isBusy.exchange(true))
    return false;
  // The detached thread may outlive the caller, so name must point to text that stays, as the
  // literals in Beep do.
  std::thread([name] {
    const bool isPlayed = PlayThemeSound(name);
    isBusy = false;
    // The beep is queued to the application's thread, since GUI calls do not belong on this one.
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
  // Raises the level, so that IsAtWork counts the handler that called this as being at work.
  const TLetEventsRun running;
  if (IsUndisturbed())
    ProcessMessagesUndisturbed();
  else
    QCoreApplication::processEvents();
}
