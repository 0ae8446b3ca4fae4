#pragma once

#include "results/lists/RptErgKategorienForm.h"

// "Ergebnis Jagdstart": the last stage, in the order in which they crossed the line.
class TZRRptErgKatJagdstartForm : public TRptErgKategorienForm
{
  Q_OBJECT
public:
  explicit TZRRptErgKatJagdstartForm(QWidget *owner)
      : TRptErgKategorienForm(owner, NachJagdstart)
  {
  }

protected:
  void InitReport() override;
  void UpdateColumnHeaders() override;
  void LoadKat(int katNr) override;
};
