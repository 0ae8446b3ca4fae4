#pragma once
// Only one computer writes at a time. The others wait for it, ten seconds at most, and then fail with error Busy.

#include <QtGlobal>
#include <chrono>

// For a scope: all its waits together take no longer than this. For whoever has something better to do than to wait:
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

int WaitForOthers(void *, int count); // SQLite's busy handler
