#include "platform/files/Paths.h"

#include "platform/files/FileLock.h"
#include "platform/files/MountTable.h"

#include <QCoreApplication>
#include <QDir>
#include <QStandardPaths>
#include <fcntl.h>
#include <future>
#include <sys/stat.h>
#include <thread>

using namespace std::chrono_literals;

namespace {
QString UserRoot;

// Folders that do not exist yet are where their nearest existing parent is.
QString RealPath(const QString &path)
{
  const QString clean = QDir::cleanPath(QDir::current().absoluteFilePath(path));
  for (QString existing = clean;; existing = QFileInfo(existing).path())
    if (const QString real = QFileInfo(existing).canonicalFilePath(); !real.isEmpty())
      return QDir::cleanPath(real + clean.mid(existing.size()));
    else if (existing == "/")
      return clean;
}
} // namespace

QString WithSlash(const QString &folder)
{
  return folder.isEmpty() || folder.endsWith('/') ? folder : folder + '/';
}

QString WithoutSlash(const QString &folder)
{
  return folder.size() > 1 && folder.endsWith('/') ? folder.chopped(1) : folder;
}

QString JoinPath(const QString &folder, const QString &name)
{
  return folder.isEmpty() || !name.startsWith('/') ? WithSlash(folder) + name : WithoutSlash(folder) + name;
}

QString JoinPath(const QString &folder, const QString &sub, const QString &name)
{
  return JoinPath(JoinPath(folder, sub), name);
}

QString FolderNameOf(const QString &folder)
{
  return WithoutSlash(folder).section('/', -1);
}

QString ProgramDataFolder()
{
  // Beside the program, or above it: a program in the build folder finds the link that the build makes there.
  static const QString found = [] {
    QDir folder(QCoreApplication::applicationDirPath());
    while (!folder.exists("data") && folder.cdUp())
      ;
    return folder.filePath("data");
  }();
  return found;
}

QString UserSettingsFolder()
{
  return UserRoot.isEmpty() ? QStandardPaths::writableLocation(QStandardPaths::AppConfigLocation)
                            : JoinPath(UserRoot, "Settings");
}

QString UserDocumentsFolder()
{
  return UserRoot.isEmpty() ? QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation)
                            : JoinPath(UserRoot, "Documents");
}

void SetUserFoldersRoot(const QString &root)
{
  UserRoot = root;
}

bool IsNetworkFolder(const QString &folder)
{
  // First by the name alone: a server that does not answer must not hold up the program.
  const QList<TMount> mounts = ReadMountTable();
  return MountOf(QDir::cleanPath(folder), mounts).IsNetwork() || MountOf(RealPath(folder), mounts).IsNetwork();
}

bool AnswersWithin(std::chrono::milliseconds limit, const QString &folder)
{
  static QByteArray asked;
  static std::shared_future<bool> answer; // its thread may hang for as long as the system likes
  if (!IsNetworkFolder(folder))
    return true;
  const QByteArray name = QFile::encodeName(folder);
  if (name != asked || answer.wait_for(0s) == std::future_status::ready) {
    std::packaged_task<bool()> ask([name] {
      struct statx info;
      return statx(AT_FDCWD, name.constData(), AT_STATX_FORCE_SYNC, STATX_BASIC_STATS, &info) == 0;
    });
    asked = name;
    answer = ask.get_future().share();
    std::thread(std::move(ask)).detach();
  }
  return answer.wait_for(limit) == std::future_status::ready && answer.get();
}

bool HasSharedLocks(const QString &folder)
{
  return MountOf(RealPath(folder)).HasSharedLocks() && AreLocksKept(folder);
}

bool IsSamePath(const QString &a, const QString &b)
{
  return QDir::cleanPath(a) == QDir::cleanPath(b) || (!a.isEmpty() && !b.isEmpty() && RealPath(a) == RealPath(b));
}
