#pragma once

#include "results/lists/RptErgBaseForm.h"

// "Liste der Sieger": the winner of each class, and who is tied with him.
class TRptErgKatSiegerForm : public TRptErgBaseForm
{
  Q_OBJECT
public:
  using TRptErgBaseForm::TRptErgBaseForm;

protected:
  void InitReport() override;
  void LoadRecord(int katNr) override;
};
