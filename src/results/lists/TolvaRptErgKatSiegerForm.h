#pragma once

#include "results/lists/TolvaRptErgBaseForm.h"

// "Liste der Sieger": the winner of each class, and who is tied with him.
class TTolvaRptErgKatSiegerForm : public TTolvaRptErgBaseForm
{
  Q_OBJECT
public:
  using TTolvaRptErgBaseForm::TTolvaRptErgBaseForm;

protected:
  void InitReport() override;
  void LoadRecord(int katNr) override;
};
