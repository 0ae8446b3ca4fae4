#pragma once
// Asks for two classes: the entries of the first shall go into the second.

#include "shell/forms/BaseDlgForm.h"

class TOLMoveKatForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  using TBaseDlgForm::TBaseDlgForm;
  int KatNrVon = -1, KatNrNAch = -1; // after OK

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;

private:
  int KatNrOf(const TVNCombobox &liste);

  TTable KatDB;
  TVNCombobox *fld_KatVon, *fld_KatNach;
};
