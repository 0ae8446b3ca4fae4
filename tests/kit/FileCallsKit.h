#pragma once
// What a test learns or changes at the system calls by which tables reach their files. It counts there instead of
// taking the time, so that the result is the same on each computer.

#include <csignal>
#include <cstdarg>
#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

template <class TCall> TCall ReplaceFileCall(const char *name, TCall call)
{
  sqlite3_vfs *system = sqlite3_vfs_find(nullptr);
  const auto before = reinterpret_cast<TCall>(system->xGetSystemCall(system, name));
  system->xSetSystemCall(system, name, reinterpret_cast<sqlite3_syscall_ptr>(call));
  return before;
}

// For a step of TProcessStep: it is killed when it writes to a table file or its journal for the n-th time from now on.
inline void DieAtWrite(int nr)
{
  static int left;
  left = nr;
  const auto write = +[](int file, const void *bytes, size_t size, off64_t place) -> ssize_t {
    if (--left == 0)
      std::raise(SIGKILL);
    return pwrite64(file, bytes, size, place);
  };
  for (const char *name : {"pwrite", "pwrite64"})
    ReplaceFileCall(name, write);
}

// For a scope in which another computer holds a file: how often this program has looked whether it is free. Each wait
// for it takes some hundred looks in a second, and fewer on a slow computer.
class TLocksRefused
{
public:
  TLocksRefused()
  {
    FCount = 0;
    FBefore = ReplaceFileCall("fcntl", &Control);
  }
  ~TLocksRefused() { ReplaceFileCall("fcntl", FBefore); }
  TLocksRefused(const TLocksRefused &) = delete;
  TLocksRefused &operator=(const TLocksRefused &) = delete;
  int Count() const { return FCount; }

private:
  static int Control(int file, int command, ...)
  {
    va_list arguments;
    va_start(arguments, command);
    const int result = FBefore(file, command, va_arg(arguments, void *));
    va_end(arguments);
    FCount += command == F_SETLK && result != 0;
    return result;
  }

  static inline int (*FBefore)(int, int, ...) = nullptr;
  static inline int FCount = 0;
};
