#pragma once

#include "finish/lists/TolvaRptZielChipsBaseForm.h"

// Counts a control that failed or was stolen for all who lack it. The report is the protocol of all runs.
class TTolvaRptZielChipsPostenWertenForm : public TTolvaRptZielChipsBaseForm
{
  Q_OBJECT
public:
  using TTolvaRptZielChipsBaseForm::TTolvaRptZielChipsBaseForm;

protected:
  void InitReport() override;
  void DoAfterCreate() override { spAuswahl->SetSelections({}); }
  bool CreateReport() override;
  void DoBeforeLoad() override;
  void LoadRecord(int idNr) override;
  void LoadSelectedRecords() override;
  void DoAfterReport() override;

private:
  TVNProgressbar *Progressbar;
  int InsCodeNr = -1;
  QList<int> FKorrigiert; // in this run
};
