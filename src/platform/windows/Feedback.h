#pragma once
// What the user hears and sees while the program works: beeps, the wait cursor, pending messages.

#include <QList>

enum class TBeep { Plain, Warning, Error };
void Beep(TBeep kind = TBeep::Plain);

// Tests hear the beeps: everything since the last call.
QList<TBeep> TakeBeeps();

// Calls do not nest: one HideWaitCursor ends all.
void ShowWaitCursor();
void HideWaitCursor();
bool IsWaitCursorShown();

// The wait cursor for a scope, also when it ends by an exception.
class TWaitCursor
{
public:
  TWaitCursor() { ShowWaitCursor(); }
  ~TWaitCursor() { HideWaitCursor(); }
  Q_DISABLE_COPY(TWaitCursor)
};

// Lets pending events run. Whoever calls it guards against being entered again and against windows that close
// meanwhile (QPointer).
void ProcessMessages();
