#pragma once

#include "imports/lists/OLRptImportBaseForm.h"
#include "online/WebWK.h"

// The lists that import what an online service has sent; the table in the source file has a row for each.
class TDownloadListe : public TOLRptImportBaseForm
{
  Q_OBJECT
public:
  TDownloadListe(QWidget *owner, TDienst dienst, int reportId)
      : TOLRptImportBaseForm(owner),
        FDienst(GetWebDienst(dienst)),
        FReportId(reportId)
  {
  }

protected:
  void InitReport() override;
  std::unique_ptr<TImport> CreateImport(TImportProtokoll &protokoll) override;

private:
  const TWebDienst &FDienst;
  const int FReportId;
};
