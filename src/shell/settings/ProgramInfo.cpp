/*
 * Opens the web site or a new mail by handing an address to the desktop. Both ways run through
 * OpenAddress, which takes the address from the ini file by its key.
 */
#include "shell/settings/ProgramInfo.h"

#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "platform/files/IniFile.h"
#include "platform/windows/Abort.h"

#include <QDesktopServices>
#include <QUrl>

namespace {
void OpenAddress(QWidget *owner, const QString &key, const QString &scheme)
{
  const QString address = GetMakerAddress(owner, key);
  const bool hasScheme = address.startsWith(scheme) || address.startsWith("http://");
  if (!QDesktopServices::openUrl(QUrl(hasScheme ? address : scheme + address)))
    FehlerDlg(owner, MLTranslate("Die Adresse konnte nicht geoeffnet werden") + ":\r\n" + address);
}
} // namespace

QString GetMakerAddress(QWidget *owner, const QString &key)
{
  const QString address = TIniFile(AppCfg->GetIniDateiName()).ReadString("Web", key);
  if (!address.isEmpty())
    return address;
  // No value is returned after the message, so Abort must not come back.
  MeldungDlg(owner, GetAppNameVersion(), "In dieser Installation ist dafuer keine Adresse eingestellt.");
  Abort();
}

void OpenMakerWebSite(QWidget *owner)
{
  OpenAddress(owner, "MakerURL", "https://");
}

void WriteMailToMaker(QWidget *owner)
{
  OpenAddress(owner, "MakerEMail", "mailto:");
}
