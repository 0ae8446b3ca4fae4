#include "randomuser/OwnTime.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sys/syscall.h>
#include <sys/time.h>
#include <unistd.h>

namespace {
thread_local bool AreStopped = false;
qint64 CalendarMs, StopwatchMs;

bool IsAtWork(const std::filesystem::path &thread)
{
  std::string line;
  if (thread.filename() != std::to_string(gettid()))
    std::getline(std::ifstream(thread / "stat"), line);
  return line.find(") R ") != line.npos || line.find(") D ") != line.npos;
}
} // namespace

// These two stand in for those of the C library, also where Qt asks.
extern "C" int clock_gettime(clockid_t clock, timespec *time) noexcept
{
  if (!AreStopped || (clock != CLOCK_REALTIME && clock != CLOCK_MONOTONIC))
    return int(syscall(SYS_clock_gettime, clock, time));
  const qint64 now = clock == CLOCK_REALTIME ? CalendarMs : StopwatchMs;
  *time = {now / 1000, now % 1000 * 1'000'000};
  return 0;
}

extern "C" int gettimeofday(timeval *time, void *) noexcept
{
  timespec now;
  clock_gettime(CLOCK_REALTIME, &now);
  *time = {now.tv_sec, now.tv_nsec / 1000};
  return 0;
}

void StopTheClocks(const QDateTime &now)
{
  timespec stopwatch;
  clock_gettime(CLOCK_MONOTONIC, &stopwatch);
  StopwatchMs = (stopwatch.tv_sec + 1) * 1000; // Qt moves its timers to round parts of a second
  CalendarMs = now.toMSecsSinceEpoch();
  AreStopped = true;
  static const QtMessageHandler print =
      qInstallMessageHandler([](QtMsgType type, const QMessageLogContext &context, const QString &text) {
        if (!text.endsWith("has a modification time in the future")) // files go by the real clock
          print(type, context, text);
      });
}

void PassTime(int milliseconds)
{
  CalendarMs += milliseconds;
  StopwatchMs += milliseconds;
}

void AwaitOtherThreads()
{
  using std::filesystem::directory_iterator;
  while (std::any_of(directory_iterator("/proc/self/task"), {}, IsAtWork))
    usleep(200);
}
