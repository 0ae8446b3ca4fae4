#pragma once

#include "foundation/settings/WebServer.h"
#include "shell/forms/BaseDlgForm.h"

class TVNListbox;
class TVNPasswordEdit;

// Shows the files to be uploaded and asks where to; OK writes the answer into the target.
class TVNWebServerDefForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  TVNWebServerDefForm(QWidget *owner, const QStringList &files, TWebServer &target);

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;

private:
  const QStringList UpLoadListe;
  TWebServer &WebServer;

  TVNListbox *fld_UploadFiles;
  TVNTextEdit *fld_ServerName, *fld_HostDirname, *fld_UserName;
  TVNPasswordEdit *fld_Password;
  TVNSwitch *fld_UseSSL;
};
