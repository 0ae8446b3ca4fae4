#include "foundation/settings/NetworkCheck.h"

#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"

void CheckNetworkSettings()
{
  QStringList unsafe;
  for (const QString &folder :
       {AppCfg->aktDatenVerz, AppCfg->LAstWKVerz, AppCfg->aktArchivDatenVerz, AppCfg->LAstArchivVerz})
    if (IsRemoteDrive(folder) && FolderExists(folder) && !HasSharedLocks(folder))
      unsafe += folder;
  WarnOfMissingLocks(unsafe);
}

void WarnOfMissingLocks(const QStringList &folders)
{
  if (folders.isEmpty())
    return;
  MeldungDlg(nullptr, GetAppNameVersion(),
             MLTranslate("In diesem Netzwerk-Ordner sehen die Computer nicht, was die anderen gerade aendern:") +
                 "\r\n" + folders.join("\r\n") + "\r\n" +
                 MLTranslate("Benutzen Sie ihn nur mit einem Computer, sonst koennen Daten verloren gehen."));
}
