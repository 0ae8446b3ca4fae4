/*
 * Finds the writable folders that this computer shares through Samba and works out which settings
 * they lack. ReadSambaShares collects the configuration files in use, has testparm and net print
 * what each one yields, and hands both texts to ParseSambaShares. That lays each share's own
 * settings over the global ones, and Holds and MissingLines later work on the merged result.
 */
#include "platform/files/SambaShares.h"

#include "platform/files/Paths.h"

#include <QDir>
#include <QMap>
#include <QProcess>
#include <QRegularExpression>
#include <QSet>
#include <QStandardPaths>

namespace {
using TSettings = QHash<QString, QString>;

// Keys become lower case because the lookups elsewhere ask in lower case; section names stay as
// they are. Only the first "=" divides, so "path = /a=b" gives "/a=b". Lines before the first
// header are dropped.
QMap<QString, TSettings> ReadSections(const QString &text)
{
  QMap<QString, TSettings> sections;
  QString name;
  for (const QString &whole : text.split('\n'))
    if (const QString line = whole.trimmed(); line.startsWith('[') && line.endsWith(']'))
      sections.insert(name = line.mid(1, line.size() - 2), {});
    else if (line.contains('=') && !name.isEmpty())
      sections[name].insert(line.section('=', 0, 0).trimmed().toLower(), line.section('=', 1).trimmed());
  return sections;
}

// The general settings come as a copy, so the caller can use the same global section for the next
// share.
TSettings Over(TSettings general, const TSettings &own)
{
  general.insert(own);
  return general;
}

// The default counts only when the setting is absent; a value that is there and is not "yes" means
// off.
bool IsOn(const TSettings &settings, const char *name, bool byDefault)
{
  return settings.contains(name) ? settings[name].compare("yes", Qt::CaseInsensitive) == 0 : byDefault;
}

// "read only" is on by default, so a share that does not mention it is writable only through a
// write list.
bool IsWritable(const TSettings &settings)
{
  return IsOn(settings, "available", true) && !IsOn(settings, "printable", false) &&
         (!IsOn(settings, "read only", true) || !settings.value("write list").isEmpty());
}

// A "homes" section without a path leads to the home folder of the user who runs this program. For
// a share "docs", "/srv/%S" becomes "/srv/docs".
QString FolderOf(const QString &name, const TSettings &settings)
{
  const bool isHome = name.compare("homes", Qt::CaseInsensitive) == 0;
  const QString user = QDir::home().dirName();
  QString path = settings.value("path", isHome ? "%H" : "");
  return path.replace("%H", QDir::homePath())
      .replace("%S", isHome ? user : name)
      .replace("%U", user)
      .replace("%u", user);
}

bool IsVetoed(const QString &fileName, const QString &patterns)
{
  const QStringList list = patterns.split('/', Qt::SkipEmptyParts);
  return std::any_of(list.begin(), list.end(), [&](const QString &pattern) {
    return QRegularExpression::fromWildcard(pattern, Qt::CaseInsensitive).match(fileName).hasMatch();
  });
}

// Empty = the usual one. A server that runs may have been started with another.
QSet<QString> ConfigFiles()
{
  // The arguments in cmdline are divided by zero bytes. The file name may follow "-s" directly or
  // as the next argument, and "--configfile" after "=" or as the next one. Without a match the
  // capture is empty and falls together with the usual file.
  static const QRegularExpression option(R"(^[^\0]*\bsmbd\0(?:.*\0)?(?:-s\0?|--configfile[=\0])([^\0]+))");
  QSet<QString> files{QString()};
  for (const QString &process : QDir("/proc").entryList({"[0-9]*"}, QDir::Dirs | QDir::NoSymLinks, QDir::NoSort))
    if (QFile comm("/proc/" + process + "/comm"); comm.open(QIODevice::ReadOnly) && comm.readAll() == "smbd\n")
      if (QFile line("/proc/" + process + "/cmdline"); line.open(QIODevice::ReadOnly))
        files += option.match(QString::fromUtf8(QByteArrayView(line.readAll()))).captured(1);
  return files;
}

QList<TSambaShare> ReadShares(const QString &configFile)
{
  constexpr int PatienceMs = 30'000;
  static const QRegularExpression loaded("config files from (.+)");
  const QStringList config = configFile.isEmpty() ? QStringList() : QStringList("--configfile=" + configFile);
  QProcess testparm, net;
  // Both programs start before the first wait, so they run side by side.
  testparm.start("testparm", configFile.isEmpty() ? QStringList{"-s"} : QStringList{"-s", "--", configFile});
  net.start("net", QStringList{"usershare", "info", "--long"} + config);
  testparm.waitForFinished(PatienceMs);
  net.waitForFinished(PatienceMs);
  const QString named = loaded.match(QString::fromUtf8(testparm.readAllStandardError())).captured(1);
  return ParseSambaShares(named.isEmpty() ? "smb.conf" : named, QString::fromUtf8(testparm.readAllStandardOutput()),
                          QString::fromUtf8(net.readAllStandardOutput()));
}
} // namespace

bool TSambaShare::Holds(const QString &folder) const
{
  const QString shared = QFileInfo(Folder).canonicalFilePath();
  // A folder that does not exist has an empty canonical path, and an empty prefix would fit every
  // folder; hence the check.
  return !shared.isEmpty() && WithSlash(QFileInfo(folder).canonicalFilePath()).startsWith(WithSlash(shared));
}

QStringList TSambaShare::MissingLines(const QStringList &fileNames) const
{
  QStringList lines;
  const bool areVetoed = std::all_of(fileNames.begin(), fileNames.end(), [this](const QString &name) {
    return IsVetoed(name, Settings.value("veto oplock files"));
  });
  if (IsOn(Settings, "oplocks", true) && !IsOn(Settings, "kernel oplocks", false) && !areVetoed)
    lines += {"oplocks = no", "level2 oplocks = no"};
  if (IsOn(Settings, "fake oplocks", false))
    lines += "fake oplocks = no";
  for (const char *name : {"locking", "posix locking"})
    if (!IsOn(Settings, name, true))
      lines += name + QString(" = yes");
  return lines;
}

QList<TSambaShare> ParseSambaShares(const QString &configFile, const QString &testparm, const QString &userShares)
{
  QMap<QString, TSettings> sections = ReadSections(testparm);
  const TSettings global = sections.take("global");
  QList<TSambaShare> shares;
  for (const auto &[name, own] : sections.toStdMap())
    if (const TSettings settings = Over(global, own); IsWritable(settings))
      shares.append({name, FolderOf(name, settings), configFile, name, settings});

  // Shares made in a file manager have no section of their own.
  const QString pattern = global.value("usershare template share", "global");
  for (const auto &[name, own] : ReadSections(userShares).toStdMap())
    if (own.value("usershare_acl").contains(":F", Qt::CaseInsensitive))
      shares.append({name, own.value("path"), configFile, pattern, Over(global, sections.value(pattern))});
  return shares;
}

QList<TSambaShare> ReadSambaShares()
{
  QList<TSambaShare> shares;
  if (!QStandardPaths::findExecutable("testparm").isEmpty())
    for (const QString &configFile : ConfigFiles())
      shares += ReadShares(configFile);
  return shares;
}
