#pragma once

#include "shell/forms/BaseDlgForm.h"

// Has the new event one stage or several?
class TZRSelectWKTypForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  using TBaseDlgForm::TBaseDlgForm;
  TVNRadioButton *fld_AppIdMT;

protected:
  void BuildControls(TBuild &page) override;
  void DoOK() override {}
};

int SelectWKTyp(const QAbstractButton *menuItem); // 0 one stage, 2 several, -1 cancelled
