#include "platform/tables/FolderUse.h"

#include "platform/files/Paths.h"
#include "platform/tables/FileLocks.h"

namespace {
const QString WholeFolder = QStringLiteral("*"); // the name of no table

// Apart from those of the tables, and found by what the file is: a folder may be deleted and made anew.
std::shared_ptr<TFileLocks> LocksOf(const QString &folder)
{
  static std::map<std::pair<quint64, quint64>, std::weak_ptr<TFileLocks>> open;
  auto locks = std::make_shared<TFileLocks>(folder);
  const TFileIdentity file = FileIdentity(JoinPath(folder, TFileLocks::FileName));
  auto &known = open[{file.Device, file.Number}];
  if (known.expired())
    known = locks;
  return known.lock();
}
} // namespace

std::shared_ptr<TFileLocks> UseFolder(const QString &folder)
{
  const auto locks = LocksOf(folder);
  locks->Take(WholeFolder, TFileLocks::Open, TFileLocks::Shared);
  return locks;
}

bool IsFolderInUse(const QString &folder)
{
  return IsReachable(folder) && bool(FileIdentity(JoinPath(folder, TFileLocks::FileName))) &&
         !LocksOf(folder)->IsAlone();
}
