#include "reports/editors/LayoutFolder.h"

#include "foundation/settings/AppCfg.h"
#include "foundation/settings/WebServer.h"
#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"

#include <QFileInfo>
#include <QTemporaryDir>

TLayoutFileInfo ReadLayoutFileInfo(const QString &fileName)
{
  const QFileInfo file(fileName);
  if (!file.isFile())
    return {};
  const TIniFile ini(fileName);
  TLayoutFileInfo info{fileName, ini.ReadString("General", "Title"), file.lastModified()};
  for (const QString &key : ini.Keys("LayoutNames"))
    info.Layouts += ini.ReadString("LayoutNames", key) + ' ';
  info.IsVersionOK = ini.ReadString("General", "Ver") == "V120";
  info.IsAppIdOK = ini.ReadInteger("General", "AppId", -1) == (AppCfg->AppId == 2 ? 0 : AppCfg->AppId);
  return info;
}

// In a folder of the user's own: what was once written to a stick can be read there for long.
static QByteArray WithoutPasswords(const QByteArray &content)
{
  const QTemporaryDir folder;
  const QString fileName = folder.filePath("layout");
  WriteFileAtomic(fileName, content, true);
  TIniFile ini(fileName, true);
  for (const QString &key : ini.Keys("Web").filter("WebServer", Qt::CaseInsensitive)) {
    TWebServer stored, blank;
    stored.ReadFromIniString(ini.ReadString("Web", key));
    blank.Servername = stored.Servername;
    blank.HostDirname = stored.HostDirname;
    blank.Username = stored.Username;
    blank.UseSSL = stored.UseSSL;
    WriteWebServer(ini, "Web", key, blank);
  }
  ini.Save();
  return ReadFileBytes(fileName);
}

void CopyLayoutFile(const QString &fileName, const QString &folder)
{
  const QFileInfo source(fileName);
  QFile copy(JoinPath(folder, source.fileName()));
  WriteFileAtomic(copy.fileName(), WithoutPasswords(ReadFileBytes(fileName)));
  if (copy.open(QIODevice::Append))
    copy.setFileTime(source.lastModified(), QFileDevice::FileModificationTime);
}
