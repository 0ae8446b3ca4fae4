#pragma once

#include "shell/forms/BaseDlgForm.h"

class TVNListbox;

// Asks for the language of the program.
class TMLSelectForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  using TBaseDlgForm::TBaseDlgForm;
  int Language = 0; // the translator's number, after OK

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void DoOK() override;

private:
  TVNListbox *fld_Language;
};
