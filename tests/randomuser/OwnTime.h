#pragma once
// A time that passes only when it is told to. With it timers fire at the same steps on a fast computer and on a slow
// one, and it is always the same day.

#include <QDateTime>

// From now on the clocks of this thread stand, the calendar at the given moment.
void StopTheClocks(const QDateTime &now);
void PassTime(int milliseconds);
// Returns when all of them sleep.
void AwaitOtherThreads();
