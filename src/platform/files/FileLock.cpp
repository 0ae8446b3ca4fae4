/*
 * Guards a folder with a write lock on its file "ini.lck". The constructor retries until it holds
 * the lock, gives up waiting or learns that locking does not work; closing the descriptor lets go
 * of it.
 */
#include "platform/files/FileLock.h"

#include "platform/files/FileError.h"
#include "platform/files/Paths.h"

#include <QFile>
#include <QThread>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {
bool Lock(int fd)
{
  // Zero for start and length covers the whole file. An F_OFD lock belongs to the opening and not
  // to the process, so two openings in one program also exclude each other; AreLocksKept relies on
  // that.
  struct flock lock = {};
  lock.l_type = F_WRLCK;
  return fcntl(fd, F_OFD_SETLK, &lock) == 0;
}

QString LockFileOf(const QString &folder)
{
  const QString name = JoinPath(folder, "ini.lck");
  DropForeignLink(name);
  return name;
}

// Whoever may change the folder may take its lock, also when another user made the file.
void ShareAsFolder(int fd, const QString &folder)
{
  struct stat state;
  // Only the read and write bits are taken over: a folder with 0775 gives the file 0664.
  if (stat(QFile::encodeName(folder).constData(), &state) == 0)
    fchmod(fd, state.st_mode & 0666);
}
} // namespace

TFolderLock::TFolderLock(const QString &folder)
    : FFile(open(QFile::encodeName(LockFileOf(folder)).constData(), O_RDWR | O_CREAT | O_CLOEXEC, 0600))
{
  constexpr int Patience = 10000, Pause = 5; // ms
  if (FFile < 0)
    return; // the write that follows tells why
  ShareAsFolder(FFile, folder);
  for (int waited = 0; !Lock(FFile); waited += Pause) {
    // Other errors mean that no lock can be had here, so the work goes on without one.
    if (errno != EAGAIN && errno != EACCES && errno != EINTR)
      return;
    if (waited >= Patience) {
      // The destructor does not run after a constructor has thrown, so the file is closed here.
      close(FFile);
      throw EFileError(folder, EBUSY);
    }
    QThread::msleep(Pause);
  }
}

TFolderLock::~TFolderLock()
{
  if (FFile >= 0)
    close(FFile);
}

bool AreLocksKept(const QString &folder)
{
  try {
    const TNewFile probe(JoinPath(folder, "probe"));
    const auto openProbe = [&] { return open(QFile::encodeName(probe.TempName()).constData(), O_RDWR | O_CLOEXEC); };
    const int first = openProbe(), second = openProbe();
    // Only a first lock that succeeds and a second that is refused prove that locks work.
    const bool kept = first < 0 || second < 0 || (Lock(first) && !Lock(second));
    close(first);
    close(second);
    return kept;
  } catch (const EFileError &) {
    return true;
  }
}
