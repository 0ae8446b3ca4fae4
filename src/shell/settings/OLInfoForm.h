#pragma once

#include "shell/forms/BaseDlgForm.h"

// Name and version of the program, and where to get help.
class TOLInfoForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  using TBaseDlgForm::TBaseDlgForm;

protected:
  void BuildControls(TBuild &page) override;
  void DoBeforeInit() override;
  void DoOK() override {}
};
