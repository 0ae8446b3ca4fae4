/*
 * Asks for server, folder and login before files are sent. DoInit fills the fields from the target
 * and, where that is empty, from the entries used last; DoOK writes them back to both. Leaving the
 * dialog without OK changes neither.
 */
#include "shell/transfer/VNWebServerDefForm.h"

#include "foundation/controls/VNListbox.h"
#include "foundation/controls/VNPasswordEdit.h"
#include "foundation/settings/AppCfg.h"

// The list is copied, but the target is held by reference and must outlive the dialog.
TVNWebServerDefForm::TVNWebServerDefForm(QWidget *owner, const QStringList &files, TWebServer &target)
    : TBaseDlgForm(owner),
      UpLoadListe(files),
      WebServer(target)
{
}

void TVNWebServerDefForm::BuildControls(TBuild &page)
{
  setWindowTitle("Dateien ins Internet hochladen");
  HelpContext = 10150;
  AllowResize = true;

  page.Panel("gb_Dateien", "Dateien").Add(VN(fld_UploadFiles));
  fld_UploadFiles->setMinimumWidth(440);
  fld_UploadFiles->setFocusPolicy(Qt::NoFocus);
  // Cuts long paths at the left, so that the file name at their end stays readable without a
  // scroll bar.
  fld_UploadFiles->setTextElideMode(Qt::ElideLeft);
  fld_UploadFiles->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);

  TBuild server = page.Panel("gb_Server", "Hochladen nach");
  server.Add(VN(fld_ServerName), "Web Site");
  server.Add(VN(fld_HostDirname), "Verzeichnis");
  server.Add(VN(fld_UseSSL), "Sichere Verbindung (SSL/TLS)");

  TBuild login = page.Panel("gb_Login", "Login-Information");
  login.Add(VN(fld_UserName), "Benutzername");
  login.Add(VN(fld_Password), "Passwort");
}

void TVNWebServerDefForm::DoInit()
{
  btn_OK->setText(MLTranslate("Hochladen"));
  fld_UploadFiles->addItems(UpLoadListe);
  // Each field decides for itself, so a target with a server but no user gets the last user name.
  const auto orLast = [](const QString &own, const QString &last) { return own.isEmpty() ? last : own; };
  fld_ServerName->setText(orLast(WebServer.Servername, AppCfg->LAstWebservername));
  fld_HostDirname->setText(orLast(WebServer.HostDirname, AppCfg->LastWebHostDirname));
  fld_UserName->setText(orLast(WebServer.Username, AppCfg->LAstWebUsername));

  // A password is offered only to the server that it was typed for.
  const bool takeLast = WebServer.PAssword.isEmpty() && fld_UserName->text() == AppCfg->LAstWebUsername &&
                        fld_ServerName->text().compare(AppCfg->LAstWebservername, Qt::CaseInsensitive) == 0;
  // The test above reads the fields and so needs them filled first. If the target names no server
  // and no user, both come from the last entries and the last password fits; with another server
  // the field keeps the target's own password, even an empty one. The SSL choice goes along with
  // the password.
  fld_Password->setText(takeLast ? AppCfg->LastWebPassword : WebServer.PAssword);
  fld_UseSSL->setChecked(takeLast ? AppCfg->LAstWebUseSSL : WebServer.UseSSL);
}

void TVNWebServerDefForm::EingabePruefen()
{
  for (QWidget *field : QWidgetList{fld_ServerName, fld_HostDirname, fld_UserName, fld_Password})
    CheckFeldEingabe(field);
}

void TVNWebServerDefForm::DoOK()
{
  // Each line sets the target first and then remembers the same value as the suggestion for the
  // next upload.
  AppCfg->LAstWebservername = WebServer.Servername = fld_ServerName->text();
  AppCfg->LastWebHostDirname = WebServer.HostDirname = fld_HostDirname->text();
  AppCfg->LAstWebUsername = WebServer.Username = fld_UserName->text();
  AppCfg->LastWebPassword = WebServer.PAssword = fld_Password->text();
  AppCfg->LAstWebUseSSL = WebServer.UseSSL = fld_UseSSL->isChecked();
}
