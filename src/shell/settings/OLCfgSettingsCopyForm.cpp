/*
 * Shows the chosen folder and offers two choices, whose answer the caller reads with DoCopy after
 * OK.
 */
#include "shell/settings/OLCfgSettingsCopyForm.h"

TOLCfgSettingsCopyForm::TOLCfgSettingsCopyForm(QWidget *owner, const QString &newFolder)
    : TBaseDlgForm(owner),
      FNewFolder(newFolder)
{
}

void TOLCfgSettingsCopyForm::BuildControls(TBuild &page)
{
  setWindowTitle("Ordner fuer Programm-Einstellungen geaendert");
  HelpContext = 9010;
  page.Add<TVNLabel>("lbl_Gefunden", "In dem gewaehlten Ordner wurden Programm-Einstellungen gefunden.");
  page.Add(VN(fld_AppSettingsVerz))->setMinimumWidth(460);
  page.Add<TVNLabel>("lbl_Wahl", "Sie haben zwei Moeglichkeiten:");
  page.Add(VN(fld_UseNewCfg), "Programm-Einstellungen aus dem neuen Ordner verwenden");
  page.Add(VN(fld_CopyCfg), "Bisherige Programm-Einstellungen beibehalten");
  fld_AppSettingsVerz->setText(FNewFolder);
  fld_AppSettingsVerz->setReadOnly(true);
  // Using the settings found is the default, so DoCopy is false and nothing in the new folder is
  // overwritten unless the user asks for it.
  fld_UseNewCfg->setChecked(true);
}
