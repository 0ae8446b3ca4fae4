#include "platform/files/Paths.h"

#include <QStandardPaths>

namespace {
QString UserRoot;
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
  return WithSlash(folder) + name;
}

QString JoinPath(const QString &folder, const QString &sub, const QString &name)
{
  return JoinPath(JoinPath(folder, sub), name);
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
