/*
 * Offers two fonts as radio buttons, starting from the stored choice, and writes the chosen one
 * with the settings on OK.
 */
#include "shell/settings/OLCfgUIForm.h"

#include "foundation/settings/AppCfg.h"

static const TFormRegistration<TOLCfgUIForm> Registration;

void TOLCfgUIForm::BuildControls(TBuild &page)
{
  setWindowTitle("Benutzeroberflaeche");
  HelpContext = 9020;
  TBuild font = page.Panel("gb_Schriftart", "Schriftart");
  font.Add(VN(fld_UseBrenvoldFont), "Brenvold Standard (Tahoma)");
  font.Add(VN(fld_UseWindowsFont), "Windows Standard (meist Segoe UI)");
}

void TOLCfgUIForm::DoInit()
{
  AppCfg->LastCfgChangeOK = false;
  TVNRadioButton *current = AppCfg->UseWindowsFont ? fld_UseWindowsFont : fld_UseBrenvoldFont;
  current->setChecked(true);
  current->setFocus();
}

void TOLCfgUIForm::DoOK()
{
  // The comparison must come before the assignment below, which makes both sides equal. Confirming
  // the font that was already set leaves LastCfgChangeOK at the false from DoInit.
  if (AppCfg->UseWindowsFont != fld_UseWindowsFont->isChecked())
    AppCfg->LastCfgChangeOK = true;
  AppCfg->UseWindowsFont = fld_UseWindowsFont->isChecked();
  AppCfg->WriteAppCfg();
}
