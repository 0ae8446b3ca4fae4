/*
 * Reads the key data of a layout file for comparison and copies such a file together with its
 * pictures. CopyLayoutFile works on a private draft, in which the passwords are blanked and the
 * picture paths rewritten, and puts only the finished draft into the target folder.
 */
#include "reports/editors/LayoutFolder.h"

#include "foundation/report/LayoutPictures.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/WebServer.h"
#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"

#include <QCryptographicHash>
#include <QDir>
#include <QTemporaryDir>

// For a missing file both flags keep their default true, so a layout that the target folder lacks
// does not count as unfit.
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
  // Program 2 shares the layouts of program 0. A file without the entry reads as -1 and fits
  // neither.
  info.IsAppIdOK = ini.ReadInteger("General", "AppId", -1) == (AppCfg->AppId == 2 ? 0 : AppCfg->AppId);
  return info;
}

// Copies the fields to keep into a fresh TWebServer instead of clearing the password, so whatever
// is not named here falls back to its default.
static void BlankPasswords(TIniFile &ini)
{
  for (const QString &key : ini.Keys("Web").filter("WebServer", Qt::CaseInsensitive)) {
    TWebServer stored, blank;
    stored.ReadFromIniString(ini.ReadString("Web", key));
    blank.Servername = stored.Servername;
    blank.HostDirname = stored.HostDirname;
    blank.Username = stored.Username;
    blank.UseSSL = stored.UseSSL;
    WriteWebServer(ini, "Web", key, blank);
  }
}

// Its name from the folder on. The content is part of it, so that one "logo.png" never replaces another.
static QString CopyPicture(const QString &fileName, const QString &folder)
{
  const QByteArray content = ReadFileBytes(fileName);
  // The first 8 hex digits of the hash name the sub-folder, as in "Pictures/1a2b3c4d/logo.png".
  // The same picture used twice ends up in the same place.
  const QString place = "Pictures/" + QCryptographicHash::hash(content, QCryptographicHash::Sha256).toHex().left(8);
  const QString name = JoinPath(place, QFileInfo(fileName).fileName());
  QDir(folder).mkpath(place); // writing tells of a failure
  WriteFileAtomic(JoinPath(folder, name), content);
  return name;
}

static QStringList TakePicturesAlong(TIniFile &ini, const QString &layoutFileName, const QString &folder)
{
  QStringList missing;
  for (const QString &layout : ini.Keys("LayoutNames")) {
    const QString section = layout + "_Pictures";
    for (const QString &key : ini.Keys(section)) {
      TGrafikFeld picture;
      if (!picture.ReadFromIniString(ini.ReadString(section, key)) || picture.IsEmitLabel ||
          picture.Dateiname.isEmpty())
        continue;
      // Searched from the place of the original layout, not of the draft, which lies in a
      // temporary folder.
      picture.Dateiname = FindLayoutPicture(picture.Dateiname, layoutFileName);
      // A missing picture keeps its old entry, since the loop goes on before WriteString.
      if (IsPictureMissing(picture)) {
        missing += picture.Dateiname;
        continue;
      }
      picture.Dateiname = CopyPicture(picture.Dateiname, folder);
      ini.WriteString(section, key, picture.WritetoIniString());
    }
  }
  return missing;
}

QStringList CopyLayoutFile(const QString &fileName, const QString &folder)
{
  const QTemporaryDir own; // a password that was once written to a stick can be read there for long
  const QString draft = own.filePath("layout");
  WriteFileAtomic(draft, ReadFileBytes(fileName), true);
  TIniFile ini(draft, true);
  BlankPasswords(ini);
  // Runs before the layout is written to the folder, so a picture that cannot be copied throws
  // while an older layout there is still untouched.
  const QStringList missing = TakePicturesAlong(ini, fileName, folder);
  ini.Save();

  const QFileInfo source(fileName);
  QFile copy(JoinPath(folder, source.fileName()));
  WriteFileAtomic(copy.fileName(), ReadFileBytes(draft));
  // Setting the time needs an open file, and Append opens it without emptying it. If that fails,
  // the copy is complete but carries the time of copying.
  if (copy.open(QIODevice::Append))
    copy.setFileTime(source.lastModified(), QFileDevice::FileModificationTime);
  return missing;
}
