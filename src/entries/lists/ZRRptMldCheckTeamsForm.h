#pragma once

#include "reports/list/TeilnReportForm.h"

// "Mannschaften pruefen": of each class the teams that are not of its usual size, and the runners without a team.
class TZRRptMldCheckTeamsForm : public TTeilnReportForm
{
  Q_OBJECT
public:
  using TTeilnReportForm::TTeilnReportForm;

protected:
  void InitReport() override;
  void LoadRecord(int katNr) override;
};
