#pragma once

#include "eventdb/export/OLExport.h"
#include "reports/list/BaseReportForm.h"

// "Kategorien": the classes with their fees, ages and limits. Those of an archive know less.
class TZRRptMldKategorienForm : public TBaseReportForm
{
  Q_OBJECT
public:
  using TBaseReportForm::TBaseReportForm;

protected:
  void InitReport() override;
  virtual TFelder MeldeFelder(bool withCurrency); // what belongs to an event
  virtual void Columns(TCSVColumns &csv, TOLKatExport &kat) const;
  void LoadRecord(int katNr) override;
  void DefineLabelFields() override;
  void LoadLabelPrint(int katNr) override;
  QString LoadExportCSVLabel() override;
  QString LoadExportCSVLine(int katNr) override;

  TFelder DetailFelder(bool withCurrency);

  TTable KatDB, KatTypDB;
};
