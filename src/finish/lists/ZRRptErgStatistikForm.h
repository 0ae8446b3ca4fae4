#pragma once

#include "reports/list/BaseReportForm.h"

// "Statistik": how many were entered, started and came back.
class TZRRptErgStatistikForm : public TBaseReportForm
{
  Q_OBJECT
public:
  using TBaseReportForm::TBaseReportForm;

protected:
  void InitReport() override;
  void LoadReport() override;

  TTable TeilnDB, ChipDB;
};

// The same with a column for each stage up to the chosen one, and one for all of them.
class TZRRptErgStatistikMTForm : public TZRRptErgStatistikForm
{
  Q_OBJECT
public:
  using TZRRptErgStatistikForm::TZRRptErgStatistikForm;

protected:
  void InitReport() override;
  void UpdateColumnHeaders() override;
  void LoadReport() override;
};
