#pragma once
// Only one computer writes at a time. The others wait for it, ten seconds at most, and then fail with error Busy.

#include <QtGlobal>
#include <chrono>
#include <functional>

inline constexpr std::chrono::seconds LongestWait(10);

// For a scope: all its waits together take no longer than this, and are not shown. For whoever has something better to
// do than to wait:
//     TWaitLimit limit(2s); // then the card goes into the emergency log
class TWaitLimit
{
public:
  explicit TWaitLimit(std::chrono::milliseconds limit);
  ~TWaitLimit();
  Q_DISABLE_COPY(TWaitLimit)

private:
  friend int WaitForOthers(void *, int);
  std::chrono::steady_clock::duration FLeft;
  TWaitLimit *const FOuter;
};

// What tells the user of any other wait that lasts more than a second. A notice is made then, is told again and again
// how long it has been, and is destroyed at the end.
using TWaitNotice = std::function<void(std::chrono::milliseconds waited)>;
void SetWaitNotice(std::function<TWaitNotice()> make);

// --- for the engine
int WaitForOthers(void *, int count); // SQLite's busy handler
void EndWaiting();                    // after each call that may have waited
bool IsWaitShown();                   // SQLite must not be entered by what is painted meanwhile
