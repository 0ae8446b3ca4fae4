#pragma once

#include "results/lists/RptErgBaseForm.h"

// The result by nation or region: pages for each, or for the press one list for all that are selected.
class TRptErgNationenForm : public TRptErgBaseForm
{
  Q_OBJECT
public:
  using TRptErgBaseForm::TRptErgBaseForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override
  {
    TRptErgBaseForm::BuildSettings(panel);
    AddAuszug(panel);
  }
  void LoadSelectedRecords() override;
  void LoadRecord(int) override { LoadAuszug(TeilnDerGruppe(), 1, Wertung->Eigenheiten().MitNichtAngetretenen); }
};
