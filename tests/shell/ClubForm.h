#pragma once

#include "shell/forms/BaseWorkForm.h"

// The clubs of the event and the addresses of their contacts: a whole data-editing window, as every other one is
// written.
class TClubForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;

protected:
  void BuildViews() override;
  void DoNewRecord() override;
  void EingabePruefen() override;
  void DoBeforeDelete() override;

private:
  void PruefeClub();

  TTable TeilnDB, AdressDB;
  TGridView *tvAdressDB;
};
