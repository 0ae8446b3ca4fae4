#include "platform/tables/SystemCalls.h"

#include "platform/files/FileBytes.h"
#include "platform/files/MountTable.h"

#include <QFile>
#include <QFileInfo>
#include <array>
#include <cerrno>
#include <cstdarg>
#include <cstring>
#include <fcntl.h>
#include <set>
#include <sqlite3.h>
#include <sys/stat.h>
#include <sys/sysmacros.h>
#include <unistd.h>

namespace {
constexpr off_t SharedFirst = 0x4000'0002, SharedSize = 510; // the bytes that SQLite's readers lock

const QByteArray EndOfName = QByteArray::fromHex("d9d505f920a163d7"); // the last bytes of a journal that names a file

int Failures = 0;

int Lock(int file, struct flock range)
{
  const int result = fcntl(file, F_SETLK, &range);
  Failures += result != 0 && (range.l_type == F_UNLCK || (errno != EAGAIN && errno != EACCES));
  return result;
}

std::set<QByteArray> &UncachedFiles()
{
  static std::set<QByteArray> names;
  return names;
}

// SMB does not change a lock in place: the old one is in the way of the new one. Nobody can come between the two, since
// SQLite holds its "pending" byte meanwhile.
int Relock(int file, struct flock range)
{
  const auto lock = [&](short type) {
    range.l_type = type;
    return Lock(file, range);
  };
  const short wanted = range.l_type;
  lock(F_UNLCK);
  if (lock(wanted) == 0)
    return 0;
  const int refusal = errno;
  const bool isKept = wanted != F_WRLCK || lock(F_RDLCK) == 0;
  errno = isKept ? refusal : EIO;
  return -1;
}

// A file server takes as long for many pages as for one. What a read lock holds still can be read ahead, up to the next
// call for a lock; a journal has no such lock, and changes while it is read.
struct TReadAhead {
  int File = -1; // whose read lock is held
  off_t Start = 0, Next = 0;
  ssize_t Size = 0, Wanted = 4096; // more and more, as long as what is asked for lies together
  std::array<char, 128 * 1024> Bytes;

  void Begin(int file)
  {
    File = file;
    Size = 0;
  }
  bool Has(off_t place, ssize_t size) const { return place >= Start && place + size <= Start + Size; }
} Ahead;

ssize_t Read(int file, void *to, size_t size, off_t place)
{
  constexpr ssize_t Page = 4096, Most = sizeof Ahead.Bytes;
  const auto asked = ssize_t(size);
  if (file != Ahead.File || asked < Page || asked > Most)
    return pread(file, to, size, place);
  if (!Ahead.Has(place, asked)) {
    const bool isNear = std::abs(place - Ahead.Next) <= Most;
    Ahead.Wanted = isNear ? std::min(4 * Ahead.Wanted, Most) : asked;
    Ahead.Start = place;
    Ahead.Size = pread(file, Ahead.Bytes.data(), size_t(Ahead.Wanted), place);
  }
  Ahead.Next = place + asked;
  if (!Ahead.Has(place, asked)) // at the end of the file, or when it failed
    return pread(file, to, size, place);
  memcpy(to, Ahead.Bytes.data() + (place - Ahead.Start), size);
  return asked;
}

int Control(int file, int command, ...)
{
  va_list arguments;
  va_start(arguments, command);
  void *argument = va_arg(arguments, void *);
  va_end(arguments);
  if (command != F_SETLK)
    return fcntl(file, command, argument);
  const auto &range = *static_cast<struct flock *>(argument);
  const bool isShared = range.l_start == SharedFirst && range.l_len == SharedSize;
  const bool isPendingGivenBack = range.l_type == F_UNLCK && range.l_len != 0;
  if (!isPendingGivenBack)
    Ahead.Begin(-1);
  const int result = isShared && range.l_type != F_UNLCK ? Relock(file, range) : Lock(file, range);
  if (isShared && range.l_type == F_RDLCK && result == 0)
    Ahead.Begin(file);
  return result;
}

// A size from the cache would make a file that another computer has extended look cut off.
int StatAnew(int folder, const char *name, int flags, struct stat *result)
{
  struct statx info;
  if (statx(folder, name, flags | AT_STATX_FORCE_SYNC, STATX_BASIC_STATS, &info) != 0)
    return -1;
  *result = {};
  result->st_dev = makedev(info.stx_dev_major, info.stx_dev_minor);
  result->st_ino = info.stx_ino;
  result->st_mode = info.stx_mode;
  result->st_nlink = info.stx_nlink;
  result->st_uid = info.stx_uid;
  result->st_gid = info.stx_gid;
  result->st_size = off_t(info.stx_size);
  result->st_blksize = info.stx_blksize;
  return 0;
}

int StatName(const char *name, struct stat *result)
{
  return StatAnew(AT_FDCWD, name, 0, result);
}

int StatFile(int file, struct stat *result)
{
  return StatAnew(file, "", AT_EMPTY_PATH, result);
}

// SQLite takes a journal for new at each commit and flushes its folder. Ours stay, so once is enough.
std::set<QByteArray> &SettledJournals()
{
  static std::set<QByteArray> names;
  return names;
}

int (*SqliteOpenFolder)(const char *, int *) = nullptr;

int OpenFolderToFlush(const char *journal, int *folder)
{
  return SettledJournals().insert(journal).second ? SqliteOpenFolder(journal, folder) : SQLITE_CANTOPEN; // no error
}

int Open(const char *name, int flags, int mode)
{
  if (flags & O_CREAT && access(name, F_OK) != 0)
    SettledJournals().erase(name);
  return open(name, flags | (UncachedFiles().contains(name) ? O_DIRECT : 0), mode);
}

// A journal from elsewhere can name any file as one that is to be deleted after it. A journal itself is only emptied:
// a new connection would delete one that it has taken back, while other computers hold it open.
int Unlink(const char *name)
{
  const QByteArray text(name);
  if (text.endsWith("-journal"))
    return truncate(name, 0);
  const bool isOwn = text.endsWith("-wal") || text.endsWith("-shm") || text.contains("/etilqs_");
  return isOwn ? unlink(name) : 0;
}
} // namespace

void InstallSystemCalls()
{
  static bool isInstalled = false;
  if (std::exchange(isInstalled, true))
    return;
  sqlite3_vfs *system = sqlite3_vfs_find(nullptr);
  const auto replace = [system](const char *name, auto *call) {
    system->xSetSystemCall(system, name, reinterpret_cast<sqlite3_syscall_ptr>(call));
  };
  SqliteOpenFolder = reinterpret_cast<decltype(SqliteOpenFolder)>(system->xGetSystemCall(system, "openDirectory"));
  replace("openDirectory", &OpenFolderToFlush);
  replace("fcntl", &Control);
  replace("pread", &Read);
  replace("pread64", &Read);
  replace("stat", &StatName);
  replace("fstat", &StatFile);
  replace("open", &Open);
  replace("unlink", &Unlink);
}

int LockFailures()
{
  return Failures;
}

bool NamesOtherFile(const QString &journal)
{
  QFile file(journal);
  return file.open(QIODevice::ReadOnly) && file.seek(std::max<qint64>(0, file.size() - EndOfName.size())) &&
         file.readAll() == EndOfName;
}

void ForgetOtherFile(const QString &journal)
{
  DropForeignLink(journal);
  if (NamesOtherFile(journal))
    QFile::resize(journal, QFileInfo(journal).size() - EndOfName.size());
}

std::unique_ptr<QFile> PrepareJournalOnNetwork(const QString &fileName)
{
  // That a file is missing is cached too, so it must be there from the start.
  const QByteArray journal = QFile::encodeName(fileName + JournalEnding);
  struct stat info;
  if (stat(QFile::encodeName(fileName).constData(), &info) != 0)
    return {};
  if (const int file = open(journal.constData(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, 0666); file >= 0) {
    fchmod(file, info.st_mode & 0777);
    close(file);
  }
  if (!MountOf(fileName).IsSmb())
    return {};
  UncachedFiles().insert(journal);
  // A lost connection can leave a handle on the server of which this computer knows nothing. Unless the journal is open
  // here, it then never answers when the server asks for it back, and every look of the others takes half a minute.
  auto held = std::make_unique<QFile>(fileName + JournalEnding);
  held->open(QIODevice::ReadOnly);
  return held;
}
