#pragma once

#include "finish/StationsStempel.h"
#include "finish/lists/ZielChipsForm.h"

// Whose check punch lies too long before his start time, or behind it.
class TRptZielChipsPruefStempelForm : public TZielChipsForm
{
  Q_OBJECT
public:
  using TZielChipsForm::TZielChipsForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  void DoAfterCreate() override { spAuswahl->SetSelections({}); }
  void DoBeforeLoad() override;
  void LoadRecord(int idNr) override;
  void DoAfterLoad() override;

private:
  TVNWKZeitEdit *fld_MinDiff, *fld_MaxDiff;
  TStationsStempel FStempel;
  int Anz = 0;
};
