/*
 * Adds the page break choice to the PDF settings dialog, loading it from the report writer and
 * storing it there on OK.
 */
#pragma once

#include "reports/output/PdfSettingsForm.h"

class TVNReportWriter;

// "Bericht als PDF ausgeben"
class TVNPrintPdfForm : public TPdfSettingsForm
{
  Q_OBJECT
public:
  TVNPrintPdfForm(QWidget *owner, TVNReportWriter &writer);
  void SetSendEMail() override;

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void DoOK() override;

private:
  TVNReportWriter &FWriter;
  TVNCheckbox *fld_SeitenTrennen;
};
