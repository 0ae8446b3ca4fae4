#pragma once

#include "shell/forms/BaseDlgForm.h"

// The font of the program. LastCfgChangeOK of the settings tells whether it was changed.
class TOLCfgUIForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  using TBaseDlgForm::TBaseDlgForm;

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void DoOK() override;

private:
  TVNRadioButton *fld_UseBrenvoldFont, *fld_UseWindowsFont;
};
