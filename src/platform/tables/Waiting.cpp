/*
 * Paces the retries while SQLite finds the database locked, and tells the user when that takes
 * long. WaitForOthers sleeps, charges the time to the chain of limits that starts at Limit, and
 * returns nonzero to try again. Without a limit, a wait of more than a second goes to ShowWait,
 * whose notice lives in Shown until EndWaiting.
 */
#include "platform/tables/Waiting.h"

#include "platform/windows/Undisturbed.h"

#include <memory>
#include <thread>
#include <utility>

using namespace std::chrono_literals;
using TClock = std::chrono::steady_clock;

namespace {
TWaitLimit *Limit = nullptr;
std::function<TWaitNotice()> MakeNotice;

// Members are destroyed in reverse order, so the notice goes while Undisturbed still exists.
struct TShownWait {
  TUndisturbed Undisturbed;
  TWaitNotice Notice;
  TClock::time_point LastShown;
};
std::unique_ptr<TShownWait> Shown;

void ShowWait(TClock::duration waited)
{
  if (!Shown) {
    Shown = std::make_unique<TShownWait>();
    Shown->Notice = MakeNotice();
  }
  if (TClock::now() - Shown->LastShown < 50ms)
    return;
  Shown->LastShown = TClock::now();
  Shown->Notice(std::chrono::duration_cast<std::chrono::milliseconds>(waited));
  ProcessMessagesUndisturbed(TUserInput::Waits);
}
} // namespace

TWaitLimit::TWaitLimit(std::chrono::milliseconds limit)
    : FLeft(limit),
      FOuter(std::exchange(Limit, this))
{
}

TWaitLimit::~TWaitLimit()
{
  Limit = FOuter;
}

// Waits in short steps, so that computers that post at the same time take turns.
int WaitForOthers(void *, int count)
{
  static TClock::time_point start, last;
  if (count == 0)
    start = last = TClock::now();
  // The pause grows from 0.2 ms at count 0 to 5.2 ms from count 50 on.
  std::this_thread::sleep_for(200us + 100us * std::min(count, 50));
  const auto before = std::exchange(last, TClock::now());
  // Each limit in the chain is charged, even after one has run out, since an outer scope also
  // counts the waits of inner ones.
  bool goesOn = last - start < LongestWait;
  for (TWaitLimit *limit = Limit; limit; limit = limit->FOuter)
    goesOn &= (limit->FLeft -= last - before) > 0s;
  if (!Limit && MakeNotice && last - start > 1s)
    ShowWait(last - start);
  return goesOn;
}

void SetWaitNotice(std::function<TWaitNotice()> make)
{
  MakeNotice = std::move(make);
}

void EndWaiting()
{
  Shown.reset();
}

bool IsWaitShown()
{
  return Shown != nullptr;
}
