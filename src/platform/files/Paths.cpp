#include "platform/files/Paths.h"

#include "platform/files/FileLock.h"
#include "platform/files/MountTable.h"

#include <QCoreApplication>
#include <QDir>
#include <QHash>
#include <QStandardPaths>
#include <fcntl.h>
#include <future>
#include <map>
#include <sys/stat.h>
#include <thread>

using namespace std::chrono_literals;

namespace {
using TClock = std::chrono::steady_clock;

QString UserRoot;

constexpr auto Fresh = 300ms; // so long an answer of a server counts, and what the mount table says

class TServer
{
public:
  explicit TServer(const QString &mountFolder)
      : FName(QFile::encodeName(mountFolder))
  {
  }

  bool Answers()
  {
    // The second one is for a server that was away a moment ago.
    constexpr std::chrono::milliseconds Patience = 2s, Glance = 200ms;
    const auto isThere = [this] { return FAnswer.wait_for(0s) == std::future_status::ready; };
    if (FAnswer.valid() && !isThere())
      return false;
    const bool wasAway = FAnswer.valid() && FAnswer.get() == Never;
    if (!FAnswer.valid() || TClock::now() - FAnswer.get() > Fresh) {
      Ask();
      FAnswer.wait_for(wasAway ? Glance : Patience);
    }
    return isThere() && FAnswer.get() != Never;
  }

private:
  // On a thread, which may hang for as long as the system likes.
  void Ask()
  {
    std::packaged_task<TClock::time_point()> ask([name = FName] {
      struct statx info;
      const int result = statx(AT_FDCWD, name.constData(), AT_STATX_FORCE_SYNC, STATX_BASIC_STATS, &info);
      return result == 0 || errno == EACCES ? TClock::now() : Never;
    });
    FAnswer = ask.get_future().share();
    std::thread(std::move(ask)).detach();
  }

  static constexpr TClock::time_point Never{};
  const QByteArray FName;
  std::shared_future<TClock::time_point> FAnswer; // when it came
};

// What was found out about paths. It is never destroyed, since files are closed until the very end of the program.
struct TPlaces {
  TClock::time_point Looked;
  QList<TMount> Mounts;
  QHash<QString, TServer *> ByPath; // a local one has none
  std::map<QString, TServer> Servers;
};

// Folders that do not exist yet are where their nearest existing parent is.
QString RealPath(const QString &path)
{
  const QString clean = QDir::cleanPath(QDir::current().absoluteFilePath(path));
  for (QString existing = clean;; existing = QFileInfo(existing).path())
    if (const QString real = IsReachable(existing) ? QFileInfo(existing).canonicalFilePath() : QString();
        !real.isEmpty())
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

bool IsReachable(const QString &path)
{
  static TPlaces &places = *new TPlaces;
  if (TClock::now() - places.Looked > Fresh) {
    places.ByPath.clear();
    places.Mounts = ReadMountTable();
    places.Looked = TClock::now();
  }
  auto server = places.ByPath.constFind(path);
  if (server == places.ByPath.cend()) {
    const TMount mount = MountOf(QDir::cleanPath(path), places.Mounts); // by name: a look at the path may hang
    server = places.ByPath.insert(
        path, mount.IsNetwork() ? &places.Servers.try_emplace(mount.Folder, mount.Folder).first->second : nullptr);
  }
  return !*server || (*server)->Answers();
}

bool HasSharedLocks(const QString &folder)
{
  return MountOf(RealPath(folder)).HasSharedLocks() && AreLocksKept(folder);
}

bool IsSamePath(const QString &a, const QString &b)
{
  return QDir::cleanPath(a) == QDir::cleanPath(b) || (!a.isEmpty() && !b.isEmpty() && RealPath(a) == RealPath(b));
}
