#pragma once

#include "reports/list/BaseReportForm.h"

// "Adressen Vereine": one line for each address that a club has.
class TZRRptMldClubAdressenForm : public TBaseReportForm
{
  Q_OBJECT
public:
  using TBaseReportForm::TBaseReportForm;

protected:
  void InitReport() override;
  void LoadRecord(int rowNr) override;
  void DefineLabelFields() override;
  void LoadLabelPrint(int rowNr) override;
  QString LoadExportCSVLabel() override;
  QString LoadExportCSVLine(int rowNr) override;

private:
  TTable ClubDB, AdressDB;
};
