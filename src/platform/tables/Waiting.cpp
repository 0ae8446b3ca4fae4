#include "platform/tables/Waiting.h"

#include <thread>
#include <utility>

using namespace std::chrono_literals;
using TClock = std::chrono::steady_clock;

namespace {
constexpr auto LongestWait = 10s;
TWaitLimit *Limit = nullptr;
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
  std::this_thread::sleep_for(200us + 100us * std::min(count, 50));
  const auto before = std::exchange(last, TClock::now());
  bool goesOn = last - start < LongestWait;
  for (TWaitLimit *limit = Limit; limit; limit = limit->FOuter)
    goesOn &= (limit->FLeft -= last - before) > 0s;
  return goesOn;
}
