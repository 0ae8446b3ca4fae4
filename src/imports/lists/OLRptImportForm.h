#pragma once

#include "imports/lists/OLRptImportBaseForm.h"

// The imports into an event; the table in the source file has a row for each.
class TOLRptImportForm : public TOLRptImportBaseForm
{
  Q_OBJECT
public:
  TOLRptImportForm(QWidget *owner, int reportId)
      : TOLRptImportBaseForm(owner),
        FReportId(reportId)
  {
  }

protected:
  void InitReport() override;
  std::unique_ptr<TImport> CreateImport(TImportProtokoll &protokoll) override;

private:
  const int FReportId;
};
