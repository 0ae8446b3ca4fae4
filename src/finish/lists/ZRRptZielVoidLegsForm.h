#pragma once

#include "reports/list/BaseReportForm.h"

// The voided legs of the stage of the window that opened the list.
class TZRRptZielVoidLegsForm : public TBaseReportForm
{
  Q_OBJECT
public:
  using TBaseReportForm::TBaseReportForm;

protected:
  void InitReport() override;
  void SetSelections(const QString &) override { spAuswahl->SetSelections({}); }
  void LoadRecord(int idNr) override;
  void DoAfterLoad() override;

private:
  TTable VoidLegDB, KatDB;
};
