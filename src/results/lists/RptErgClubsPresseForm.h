#pragma once

#include "results/lists/RptErgBaseForm.h"

// "Presse-Ergebnis nach Vereinen": one list for all selected clubs.
class TRptErgClubsPresseForm : public TRptErgBaseForm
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
  void LoadSelectedRecords() override { LoadPresse(); }
};
