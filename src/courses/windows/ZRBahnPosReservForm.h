#pragma once
// Reserve controls: a punch at one counts as a punch at the control that it replaces.

#include "shell/forms/BaseWorkForm.h"

class TZRBahnPosReservForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;

protected:
  void BuildViews() override;
  void DoAfterCreate() override { CheckEtappeFeld(); }
  void EingabePruefen() override;

private:
  TTable PosbesDB;
};
