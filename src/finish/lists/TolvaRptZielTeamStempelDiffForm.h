#pragma once

#include "finish/lists/ZielChipsForm.h"

// The controls that teams have lost because their members punched too far apart.
class TTolvaRptZielTeamStempelDiffForm : public TZielChipsForm
{
  Q_OBJECT
public:
  using TZielChipsForm::TZielChipsForm;

protected:
  void InitReport() override;
  void DoBeforeLoad() override;
  void LoadRecord(int idNr) override;
  void DoAfterLoad() override;

private:
  bool FehlerGefunden = false;
};
