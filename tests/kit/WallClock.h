#pragma once
// The clock on the wall, for one source of a program. Its calls stand before those of the system library, also where Qt
// asks. Timers keep the real time.
//
//     SetWallClock(QDateTime(QDate(2026, 5, 2), QTime(9, 0))); // and it goes on from there

#include <QDateTime>

#include <atomic>
#include <sys/syscall.h>
#include <sys/time.h>
#include <unistd.h>

namespace {
std::atomic<qint64> WallClockAhead = 0; // in seconds

void SetWallClock(const QDateTime &now)
{
  WallClockAhead += QDateTime::currentDateTime().secsTo(now);
}
} // namespace

extern "C" int clock_gettime(clockid_t clock, timespec *time) noexcept
{
  const long result = syscall(SYS_clock_gettime, clock, time);
  if (clock == CLOCK_REALTIME)
    time->tv_sec += WallClockAhead;
  return int(result);
}

extern "C" int gettimeofday(timeval *time, void *) noexcept
{
  timespec now;
  const int result = clock_gettime(CLOCK_REALTIME, &now);
  *time = {now.tv_sec, now.tv_nsec / 1000};
  return result;
}
