#pragma once

#include "reports/list/BaseReportForm.h"

// "Funkpostens": the radio controls of a stage. The uploads of radio controls take its selection and tables, and write
// lines of their own.
class TZRRptSpFunkpostenForm : public TBaseReportForm
{
  Q_OBJECT
public:
  using TBaseReportForm::TBaseReportForm;

protected:
  void InitReport() override;
  void LoadRecord(int idNr) override;
  virtual void LoadFunkpostenLine(TZeile &zeile); // of the control on which SpKatDB stands

  TTable SpKatDB, KatDB, BahnenDB;
};
