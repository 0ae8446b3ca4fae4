#pragma once

#include "results/lists/TolvaRptErgBaseForm.h"

// The result by nation or region: pages for each, or for the press one list for all that are selected.
class TTolvaRptErgNationenForm : public TTolvaRptErgBaseForm
{
  Q_OBJECT
public:
  using TTolvaRptErgBaseForm::TTolvaRptErgBaseForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override { AddAuszug(panel); }
  void LoadSelectedRecords() override;
  void LoadRecord(int) override { LoadAuszug(TeilnDerGruppe(), 1, false); }
};
