#pragma once

#include "reports/output/PrinterSettingsForm.h"

class TVNReportWriter;

// "Bericht drucken": printer, paper and page. OK stores them in the writer; the caller writes the layout file.
class TVNPrintDlgForm : public TPrinterSettingsForm
{
  Q_OBJECT
public:
  TVNPrintDlgForm(QWidget *owner, TVNReportWriter &writer);

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;

private:
  TVNReportWriter &FWriter;
  TVNCheckbox *fld_DrSeitenTrennen;
  TVNSpinEdit *fld_DrKopien;
};
