#pragma once

#include "reports/list/BaseReportForm.h"

// "Kategorien": the classes with their fees, ages and limits.
class TZRRptMldKategorienForm : public TBaseReportForm
{
  Q_OBJECT
public:
  using TBaseReportForm::TBaseReportForm;

protected:
  void InitReport() override;
  void LoadRecord(int katNr) override;
  void DefineLabelFields() override;
  void LoadLabelPrint(int katNr) override;
  QString LoadExportCSVLabel() override;
  QString LoadExportCSVLine(int katNr) override;

  TTable KatDB, KatTypDB;

private:
  TFelder DetailFelder(bool withCurrency);
};
