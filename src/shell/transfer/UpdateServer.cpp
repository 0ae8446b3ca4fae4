/*
 * Fetches the update information and the update files from the server named by the setting
 * "UpdateHost". Both public functions go through DownloadFromServer, which names the local file
 * after the last part of the path, and CheckDownload, which lets nothing but hrOK pass.
 * LoadUpdateInfo uses its file just to read the text and then removes it; DownloadUpdateFile
 * leaves its file for the caller.
 */
#include "shell/transfer/UpdateServer.h"

#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/IniContent.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"
#include "platform/windows/Abort.h"
#include "shell/settings/ProgramInfo.h"
#include "shell/transfer/VNHttp.h"

#include <QFile>
#include <QScopeGuard>

namespace {
constexpr char InfoPath[] = "/lizenzen/tolvaro12update.vnwu";

void CheckDownload(QWidget *form, int result, const QString &text)
{
  // Has to come first: CheckHttpResult would report this result, like others above zero, as a
  // failed connection.
  if (result == hrNotSaved)
    FehlerDlgAbort(form, MLTranslate("Datei konnte nicht gespeichert werden:") + "\r\n" + text);
  CheckHttpResult(form, result, text, "Verbindung zu Brenvold online konnte nicht hergestellt werden.");
  // CheckHttpResult comes back for hrNotSent after showing its text, so the abort for it is here.
  if (result != hrOK)
    Abort();
}

QString DownloadFromServer(QWidget *form, const MLText &title, const QString &path, const QString &folder,
                           bool isUpdateInfo = false)
{
  const QString file = JoinPath(folder, ExtractUrlFileName(path));
  // The blank key counts as no key in RequestOf, which therefore lets this download follow
  // redirects.
  THttpCall call{.UserAgent = "Brenvold " + GetAppNameVersion(),
                 .Servername = "Brenvold online",
                 .Title = title,
                 .Host = GetMakerAddress(form, "UpdateHost"),
                 .Path = path,
                 .User = " ",
                 .Key = " ",
                 .IsUpdateInfo = isUpdateInfo,
                 .UseWarteBox = true,
                 .DownFilename = file};
  const int result = DoRequest(form, call);
  // DoRequest changes the name when the server answers with an error: "tolvaro.deb" becomes
  // "tolvaro.Error.html". It is removed before CheckDownload, which may abort.
  if (call.DownFilename != file) // the server's error page
    QFile::remove(call.DownFilename);
  CheckDownload(form, result, call.Text);
  return file;
}

bool IsUpdateInfo(const QString &text)
{
  const TIniContent info = TIniContent::Parse(text);
  const QString *date = info.Find("setup", "date"), *address = info.Find("setup", "url");
  // Find gives a pointer, so each is tested before its value is read. An address that ends in "/"
  // has no file name and is refused.
  return date && DotStrToDate(*date).isValid() && address && !ExtractUrlFileName(*address).isEmpty();
}
} // namespace

QString LoadUpdateInfo(QWidget *form)
{
  const QString file =
      DownloadFromServer(form, "Lade Update-Informationen", InfoPath, AppCfg->GetAppSettingsSubVerz("Cfg"), true);
  const QScopeGuard remove([&] { QFile::remove(file); });
  const QString info = ReadTextFile(file);
  if (!IsUpdateInfo(info)) // half a file, or the page by which a hotel asks for its password
    FehlerDlgAbort(form, "Der Server hat keine gueltigen Update-Informationen geschickt.");
  return info;
}

QString DownloadUpdateFile(QWidget *form, const MLText &title, const QString &address, const QString &folder)
{
  const QString path = address.contains("://") ? address.section('/', 3) : address;
  return DownloadFromServer(form, title, path.startsWith('/') ? path : '/' + path, folder);
}
