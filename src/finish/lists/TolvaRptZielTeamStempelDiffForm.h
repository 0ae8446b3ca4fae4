#pragma once

#include "finish/lists/TolvaRptZielChipsBaseForm.h"

// The controls that teams have lost because their members punched too far apart.
class TTolvaRptZielTeamStempelDiffForm : public TTolvaRptZielChipsBaseForm
{
  Q_OBJECT
public:
  using TTolvaRptZielChipsBaseForm::TTolvaRptZielChipsBaseForm;

protected:
  void InitReport() override;
  void DoBeforeLoad() override;
  void LoadRecord(int idNr) override;
  void DoAfterLoad() override;

private:
  bool FehlerGefunden = false;
};
