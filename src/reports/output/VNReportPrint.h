#pragma once
// Sends a report to the printer of its layout. Each copy is a job of its own; one that the user cancels prints nothing.

#include "reports/output/VNReportPrintBase.h"

class TVNReportPrint : public TVNReportPrintBase
{
public:
  using TVNReportPrintBase::TVNReportPrintBase;

protected:
  void DoPrint() override;

private:
  void PrintCopies();
};

// For every output to a printer; both show what went wrong and abort.
TPrinterInfo RequirePrinter(const TLayoutFile &layout);
void RunOnPrinter(QWidget *owner, const std::function<void()> &print);

TReportSheet GetPrinterSheet(const TVNReportWriter &writer, const TPrinterInfo &printer);
