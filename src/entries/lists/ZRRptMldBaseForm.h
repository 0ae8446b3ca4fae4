#pragma once
// A list of the entries for one stage. Its twin, whose name ends in "MTForm", sets IsSpecialFormat and is for all
// stages.

#include "reports/list/TeilnReportForm.h"

class TZRRptMldBaseForm : public TTeilnReportForm
{
  Q_OBJECT
public:
  using TTeilnReportForm::TTeilnReportForm;

protected:
  void InitReport() override;
  bool NimmtTeil() override; // every runner who entered, also the members of teams

  int ListenEtappe() const { return IsSpecialFormat ? 0 : FormEtappe; }
};
