#pragma once

#include "results/lists/TolvaRptErgBaseForm.h"

// "Presse-Ergebnis nach Vereinen": one list for all selected clubs.
class TTolvaRptErgClubsPresseForm : public TTolvaRptErgBaseForm
{
  Q_OBJECT
public:
  using TTolvaRptErgBaseForm::TTolvaRptErgBaseForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override { AddAuszug(panel); }
  void LoadSelectedRecords() override { LoadPresse(); }
};
