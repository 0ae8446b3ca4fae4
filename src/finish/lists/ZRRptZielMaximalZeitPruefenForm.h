#pragma once

#include "finish/lists/ZielReportForm.h"

// "Maximalzeit": whoever has run for too long has no valid result. The report is the protocol of all runs.
class TZRRptZielMaximalZeitPruefenForm : public TZielReportForm
{
  Q_OBJECT
public:
  using TZielReportForm::TZielReportForm;

  TVNWKZeitEdit *fld_MaxPruefzeit;

protected:
  void InitReport() override;
  void UpdateWKZeitSpalte() override { fld_MaxPruefzeit->SetWKZeitFormat(ZeitFormat()); }
  void DoBeforeLoad() override;
  void LoadReport() override;

private:
  void btn_StartClick();
  void LoadTeiln(int idNr);

  QList<int> Gefunden; // in this run
};
