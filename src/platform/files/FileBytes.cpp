/*
 * Reads and writes whole files, and replaces a file only once its new content is complete.
 * TNewFile writes to a temporary file beside the target; Finish syncs and renames it, and the
 * destructor removes it when Finish was not reached or failed. Links are followed to their target,
 * except those that IsForeignLink finds below a folder with the mark. Failures become EFileError
 * with the errno value, so errno has to be used before another call changes it.
 */
#include "platform/files/FileBytes.h"

#include "platform/files/FileError.h"

#include <QDir>
#include <QRandomGenerator>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {
int OpenFile(const QString &fileName, int flags, int mode = 0666)
{
  return open(QFile::encodeName(fileName).constData(), flags | O_CLOEXEC, mode);
}

bool IsLink(const QString &fileName)
{
  struct stat info;
  return lstat(QFile::encodeName(fileName).constData(), &info) == 0 && S_ISLNK(info.st_mode);
}

// A file behind a link stays where it is.
QString LinkTarget(const QString &fileName)
{
  const QFileInfo file(fileName);
  // Renaming onto a link would replace the link itself, so the real file behind it is the target.
  // A dangling or foreign link is kept as the name and is replaced.
  return file.isSymLink() && file.exists() && !IsForeignLink(fileName) ? file.canonicalFilePath() : fileName;
}

void SyncFolder(const QString &folder)
{
  if (const int fd = OpenFile(folder, O_RDONLY | O_DIRECTORY); fd >= 0) {
    fsync(fd);
    close(fd);
  }
}
} // namespace

bool IsForeignLink(const QString &fileName)
{
  if (!IsLink(fileName))
    return false;
  // The search starts in the real folder of the link and climbs to the root, so a mark in any
  // folder above counts. A mark that is itself a broken link counts too.
  QDir folder(QFileInfo(fileName).dir().canonicalPath());
  const auto isMarked = [&] {
    const QFileInfo mark(folder, DataFileName);
    return mark.isSymLink() || mark.exists();
  };
  while (!isMarked())
    if (!folder.cdUp())
      return false;
  return true;
}

void DropForeignLink(const QString &fileName)
{
  if (IsForeignLink(fileName))
    unlink(QFile::encodeName(fileName).constData());
}

TNewFile::TNewFile(const QString &fileName, bool ownerOnly)
    : FFileName(LinkTarget(fileName))
{
  constexpr int OwnerOnly = 0600;
  const QFileInfo file(FFileName);
  // The temporary file lies in the same folder because a rename cannot cross file systems.
  FTempName = QString("%1/.%2.%3")
                  .arg(file.path(), file.fileName().left(200))
                  .arg(QRandomGenerator::system()->generate64(), 0, 36);
  // O_EXCL refuses a name that already exists, even as a link, so nothing else is overwritten.
  FFile = OpenFile(FTempName, O_WRONLY | O_CREAT | O_EXCL, ownerOnly ? OwnerOnly : 0666);
  if (FFile < 0)
    throw EFileError(fileName, errno);
  // The rename puts a new file in place of the old one, so the old permissions are copied over;
  // otherwise the umask would decide. A name that is still a link is left out, since stat would
  // look at the file behind it.
  struct stat old;
  if (!ownerOnly && !IsLink(FFileName) && stat(QFile::encodeName(FFileName).constData(), &old) == 0)
    fchmod(FFile, old.st_mode & 07777);
}

TNewFile::~TNewFile()
{
  if (FFile >= 0)
    close(FFile);
  if (!FTempName.isEmpty())
    unlink(QFile::encodeName(FTempName).constData());
}

void TNewFile::Write(const QByteArray &content)
{
  // One write may take only part of the content, so the loop goes on from there; an interrupted
  // call counts as zero bytes and is repeated.
  for (qsizetype done = 0; done < content.size();) {
    const ssize_t written = write(FFile, content.constData() + done, content.size() - done);
    if (written < 0 && errno != EINTR)
      throw EFileError(FFileName, errno);
    done += std::max<ssize_t>(written, 0);
  }
}

void TNewFile::Finish()
{
  // A network drive may report only now that the disk is full.
  const bool synced = fsync(FFile) == 0 || errno == EINVAL;
  // The content must reach the disk before the rename makes it visible. FFile becomes -1 even if
  // close fails, so the destructor does not close the same number twice.
  if (!synced || close(std::exchange(FFile, -1)) != 0 ||
      rename(QFile::encodeName(FTempName).constData(), QFile::encodeName(FFileName).constData()) != 0)
    throw EFileError(FFileName, errno);
  FTempName.clear();
  SyncFolder(QFileInfo(FFileName).path()); // the new name, too, outlives a power cut
}

void WriteFileAtomic(const QString &fileName, const QByteArray &content, bool ownerOnly)
{
  TNewFile file(fileName, ownerOnly);
  file.Write(content);
  file.Finish();
}

QByteArray ReadFileBytes(const QString &fileName)
{
  if (IsForeignLink(fileName))
    throw EFileError(fileName, ELOOP);
  QFile file(fileName);
  // errno is cleared first so that an old value is not taken for the reason when open fails
  // without setting one.
  errno = 0;
  if (!file.open(QIODevice::ReadOnly))
    throw EFileError(fileName, errno ? errno : QFileInfo(fileName).isDir() ? EISDIR : EIO);
  const QByteArray content = file.readAll();
  if (file.error() != QFileDevice::NoError)
    throw EFileError(fileName, errno ? errno : EIO);
  return content;
}

void MakeFolder(const QString &folder)
{
  errno = 0;
  if (!QDir().mkpath(folder))
    throw EFileError(folder, errno ? errno : ENOTDIR);
}
