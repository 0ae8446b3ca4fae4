#pragma once
// A folder that lies on a server, for one source of a program. Its calls stand before those of the system library, for
// the program, Qt and SQLite.

#include "platform/files/Paths.h"

#include <atomic>
#include <dlfcn.h>
#include <fcntl.h>
#include <sys/syscall.h>
#include <thread>
#include <unistd.h>

namespace {

// While it is away, the system would hold up each call on the folder until it is back. Those of other threads wait
// here, too; those of the program itself are noted, and go on.
struct TServerFolder {
  std::string Name, Mounts; // the folder, and a table in which it is mounted from a server
  std::atomic<bool> IsAway = false;
  QStringList Hung;
  std::chrono::milliseconds CallTime{0}; // that each call of the program itself takes; they are counted then
  int Calls = 0;

  void Mount(const QString &folder, const QByteArray &type, const QString &mounts)
  {
    Name = folder.toStdString();
    WriteFileAtomic(mounts, QFile::encodeName("server:/event " + folder + ' ') + type + " rw 0 0");
    Mounts = mounts.toStdString();
  }
  void Touch(const char *path, const char *call)
  {
    if ((!IsAway && CallTime.count() == 0) || !path || !std::string_view(path).starts_with(Name))
      return;
    const bool isProgram = syscall(SYS_gettid) == getpid();
    if (isProgram && IsAway)
      Hung += QString("%1 %2").arg(call, path);
    while (!isProgram && IsAway)
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    if (isProgram && CallTime.count() > 0) {
      ++Calls;
      std::this_thread::sleep_for(CallTime);
    }
  }
  void Touch(int file, const char *call)
  {
    if (!IsAway && CallTime.count() == 0)
      return;
    std::string path(PATH_MAX, '\0'); // not on the stack: that of a process which Qt starts has 4 kB
    syscall(SYS_readlink, ("/proc/self/fd/" + std::to_string(file)).c_str(), path.data(), path.size());
    Touch(path.c_str(), call);
  }
} Server;

const char *Redirected(const char *path)
{
  return !Server.Mounts.empty() && std::string_view(path) == "/proc/self/mounts" ? Server.Mounts.c_str() : path;
}

} // namespace

#define WATCH(name, place, parameters, ...)                                                                            \
  extern "C" long Watched_##name parameters asm(#name);                                                                \
  long Watched_##name parameters                                                                                       \
  {                                                                                                                    \
    static const auto call = reinterpret_cast<decltype(&Watched_##name)>(dlsym(RTLD_NEXT, #name));                     \
    Server.Touch(place, #name);                                                                                        \
    return call(__VA_ARGS__);                                                                                          \
  }
// O_DIRECT is for real shares: a local disk wants whole blocks then.
WATCH(open, path, (const char *path, int flags, int mode), Redirected(path), flags & ~O_DIRECT, mode)
WATCH(open64, path, (const char *path, int flags, int mode), Redirected(path), flags & ~O_DIRECT, mode)
WATCH(opendir, path, (const char *path), path)
WATCH(access, path, (const char *path, int mode), path, mode)
WATCH(realpath, path, (const char *path, char *result), path, result)
WATCH(stat, path, (const char *path, void *result), path, result)
WATCH(statx, path, (int folder, const char *path, int flags, unsigned mask, void *result), folder, path, flags, mask,
      result)
WATCH(fcntl, file, (int file, int command, void *argument), file, command, argument)
WATCH(close, file, (int file), file)
WATCH(pread, file, (int file, void *data, size_t size, off_t place), file, data, size, place)
WATCH(pread64, file, (int file, void *data, size_t size, off_t place), file, data, size, place)
WATCH(pwrite, file, (int file, const void *data, size_t size, off_t place), file, data, size, place)
WATCH(pwrite64, file, (int file, const void *data, size_t size, off_t place), file, data, size, place)
#undef WATCH
