/*
 * Declares the list of the speaker's texts about runners, with an option that limits it to the
 * edited ones.
 */
#pragma once

#include "reports/list/TeilnReportForm.h"

class TZRRptSpBiografieForm : public TTeilnReportForm
{
  Q_OBJECT
public:
  using TTeilnReportForm::TTeilnReportForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  void LoadRecord(int idNr) override;
  QString LoadExportCSVLabel() override;
  QString LoadExportCSVLine(int idNr) override;

private:
  TTable SpMemoDB;
  TVNCheckbox *fld_NurEcht;
};
