/*
 * Shows the name and version of the program with its icon, and two buttons that lead to the web
 * site and to a mail. The dialog has nothing to confirm, so DoBeforeInit turns it into one that is
 * just closed, and DoOK is empty.
 */
#include "shell/settings/OLInfoForm.h"

#include "foundation/controls/Pictures.h"
#include "foundation/controls/Style.h"
#include "foundation/settings/AppCfg.h"
#include "shell/settings/ProgramInfo.h"

static const TFormRegistration<TOLInfoForm> Registration;

void TOLInfoForm::BuildControls(TBuild &page)
{
  setWindowTitle(GetAppNameVersion());
  TBuild head = page.Row();
  head.Add<TVNImage>("img_Icon")->SetPicture(GetPicture("Programm"), {64, 64});
  TBuild names = head.Column();
  QFont large = GetAppFont(true);
  large.setPixelSize(24);
  names.Add<TVNLabel>("fld_AppTitel", GetAppNameVersion())->setFont(large);
  names.Add<TVNLabel>("fld_CopyRight", NoticeText);

  TBuild support = page.Panel<TVNWorkPanel>("pn_Support");
  support.Add<TVNLabel>("lbl_Web", "Aktuelle Informationen, Downloads und Bugfixes finden Sie auf");
  // Both buttons leave the address to ProgramInfo; the dialog is passed as the owner of any
  // message shown there.
  support.Add<TVNButton>("URLWeb", "Brenvold online", "", [this] { OpenMakerWebSite(this); });
  support.Add<TVNLabel>("lbl_EMail", "Falls Sie etwas vermissen, fragen Sie die");
  support.Add<TVNButton>("URLEMail", "Brenvold Hotline", "", [this] { WriteMailToMaker(this); });
}

void TOLInfoForm::DoBeforeInit()
{
  btn_OK->hide();
  ShowCancelAsClose();
  btn_Cancel->setFocus();
}
