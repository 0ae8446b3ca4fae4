#pragma once

#include "finish/lists/TolvaRptZielChipsBaseForm.h"

// All punches on the cards, and the controls that they lack.
class TTolvaRptZielChipsForm : public TTolvaRptZielChipsBaseForm
{
  Q_OBJECT
public:
  using TTolvaRptZielChipsBaseForm::TTolvaRptZielChipsBaseForm;

protected:
  void InitReport() override;
  void DoBeforeLoad() override;
  void LoadRecord(int idNr) override;
  void DoAfterLoad() override { WriteKeineChips(); }

private:
  TVNCheckbox *fld_NurBearbeitet;
};
