#pragma once

#include "results/lists/TolvaRptErgBaseForm.h"

// "Ergebnis nach Vereinen": the runners of each club with their places in their classes.
class TTolvaRptErgClubsForm : public TTolvaRptErgBaseForm
{
  Q_OBJECT
public:
  using TTolvaRptErgBaseForm::TTolvaRptErgBaseForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  bool NimmtTeil() override;
  void LoadRecord(int clubNr) override;
};
