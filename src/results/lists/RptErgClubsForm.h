#pragma once

#include "results/lists/RptErgBaseForm.h"

// "Ergebnis nach Vereinen": the runners of each club with their places in their classes.
class TRptErgClubsForm : public TRptErgBaseForm
{
  Q_OBJECT
public:
  using TRptErgBaseForm::TRptErgBaseForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  bool NimmtTeil() override;
  void LoadRecord(int clubNr) override;
};
