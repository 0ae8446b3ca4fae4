#include "platform/tables/FileLocks.h"

#include "platform/files/Paths.h"

#include <QHash>
#include <cerrno>
#include <fcntl.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

namespace {
// The same on every computer, as Qt's own hash is not.
quint32 ByteOf(const QString &table)
{
  quint32 hash = 2166136261;
  for (char c : table.toLower().toUtf8())
    hash = (hash ^ uchar(c)) * 16777619;
  return hash & 0x3fff'ffff;
}

qint64 PlaceOf(const QString &table, TFileLocks::TUse use)
{
  return qint64(ByteOf(table)) * 2 + use;
}

// Lock ranges of open file descriptions: unlike those of the process they survive the closing of another handle.
struct flock Range(qint64 place, short type)
{
  struct flock range = {};
  range.l_type = type;
  range.l_whence = SEEK_SET;
  range.l_start = place;
  range.l_len = 1;
  return range;
}

bool IsRefusal(int error)
{
  return error == EAGAIN || error == EACCES;
}
} // namespace

std::shared_ptr<TFileLocks> TFileLocks::Of(const QString &folder)
{
  static QHash<QString, std::weak_ptr<TFileLocks>> open;
  auto &known = open[folder];
  auto locks = known.lock();
  if (!locks)
    known = locks = std::make_shared<TFileLocks>(folder);
  return locks;
}

TFileLocks::TFileLocks(const QString &folder)
    : FName(JoinPath(folder, FileName).toUtf8())
{
  OpenFile();
}

void TFileLocks::OpenFile()
{
  DropForeignLink(QString::fromUtf8(FName));
  FFile = open(FName.constData(), O_RDWR | O_CREAT | O_CLOEXEC, 0666);
  FReadOnly = FFile < 0;
  if (FReadOnly)
    FFile = open(FName.constData(), O_RDONLY | O_CLOEXEC);
}

void TFileLocks::Renew()
{
  if (FFile >= 0)
    close(FFile);
  OpenFile();
  for (const auto &[place, type] : FHeld) {
    struct flock range = Range(place, type);
    fcntl(FFile, F_OFD_SETLK, &range);
  }
}

TFileLocks::~TFileLocks()
{
  if (FFile < 0)
    return;
  if (IsReachable(QString::fromUtf8(FName)))
    close(FFile);
  else // which gives the locks back, and waits for the server
    std::thread([file = FFile] { close(file); }).detach();
}

bool TFileLocks::Change(qint64 place, short type)
{
  struct flock range = Range(place, type);
  const auto failure = [&] { return fcntl(FFile, F_OFD_SETLK, &range) == 0 ? 0 : errno; };
  int error = failure();
  if (error == EBADF) { // the connection was lost
    Renew();
    error = failure();
  }
  if (IsRefusal(error))
    return false;
  if (type == F_UNLCK)
    FHeld.erase(place);
  else
    FHeld[place] = type;
  return true;
}

bool TFileLocks::Take(const QString &table, TUse use, TKind kind)
{
  if (FReadOnly && kind == Exclusive)
    return false;
  if (FFile < 0) // a folder that can only be read and has no lock file: nobody can write there
    return true;
  const qint64 place = PlaceOf(table, use);
  FLate.erase(place);
  const short wanted = kind == None ? F_UNLCK : kind == Shared ? F_RDLCK : F_WRLCK;
  const short held = FHeld.contains(place) ? FHeld[place] : short(F_UNLCK);
  if (wanted == held)
    return true;
  if (wanted == F_UNLCK && !IsReachable(QString::fromUtf8(FName))) {
    FLate.insert(place);
    return true;
  }
  if (held == F_UNLCK || wanted == F_UNLCK)
    return Change(place, wanted);
  Change(place, F_UNLCK); // on SMB our own lock would be in the way
  if (Change(place, wanted))
    return true;
  Change(place, held);
  return false;
}

void TFileLocks::ReleaseLate()
{
  if (!FLate.empty() && IsReachable(QString::fromUtf8(FName)))
    for (const qint64 place : std::exchange(FLate, {}))
      Change(place, F_UNLCK);
}

// SMB calls everything locked when it is asked through a handle that has not outlived a lost connection.
bool TFileLocks::WouldGrant(const struct flock &wanted)
{
  constexpr qint64 NobodysPlace = 0x8000'0000;
  const auto isGranted = [this](struct flock range) {
    return FFile < 0 || fcntl(FFile, F_OFD_GETLK, &range) != 0 || range.l_type == F_UNLCK;
  };
  if (isGranted(wanted))
    return true;
  if (isGranted(Range(NobodysPlace, F_RDLCK)))
    return false;
  Renew();
  return isGranted(wanted);
}

bool TFileLocks::IsFree(const QString &table, TUse use)
{
  return WouldGrant(Range(PlaceOf(table, use), F_RDLCK));
}

bool TFileLocks::IsAlone()
{
  struct flock range = Range(0, F_WRLCK);
  range.l_len = 0; // to the end
  return WouldGrant(range);
}

TFileIdentity FileIdentity(const QString &fileName)
{
  const QByteArray name = fileName.toUtf8();
  struct stat info;
  if (lstat(name.constData(), &info) != 0 ||
      (S_ISLNK(info.st_mode) && (IsForeignLink(fileName) || stat(name.constData(), &info) != 0)))
    return {};
  return {info.st_dev, info.st_ino};
}
