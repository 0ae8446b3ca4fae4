#pragma once

#include "shell/forms/BaseDlgForm.h"

// The user's own names for the extra fields. They hold when the translator next loads its language.
class TMLOverrideForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  using TBaseDlgForm::TBaseDlgForm;

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void DoOK() override;

private:
  QList<std::pair<QString, TVNTextEdit *>> FFields; // with the native name
};
