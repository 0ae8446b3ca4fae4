/*
 * Builds all label pages as one document in memory and sends it only when it is complete, so a
 * cancelled job leaves no half-printed stack. RunOnPrinter runs PrintJob, and NewPage looks for a
 * cancel before each page.
 */
#include "reports/labels/VNLabelPrintout.h"
#include "platform/canvas/PageDocument.h"
#include "reports/output/VNPrintBox.h"
#include "reports/output/VNReportPrint.h"

#include <optional>

void TVNLabelPrintout::DoPrint()
{
  RunOnPrinter(OrgLabelLAyout.ReportForm, [this] { PrintJob(); });
}

void TVNLabelPrintout::PrintJob()
{
  TVNLabelLayout &layout = PrintLabelLayout;
  const TPrinterInfo printer = RequirePrinter(layout);
  layout.CalcLabelSize(printer, layout.ORandMM, layout.URandMM, layout.LRandMM, layout.RRandMM);
  layout.LRand += printer.OffsetX(); // a page begins at the corner of the paper
  layout.ORand += printer.OffsetY();
  InitPrintout();

  std::optional<TDlg<TVNPrintBox>> box;
  if (ShowBox) {
    box.emplace(CreateDlg<TVNPrintBox>(OrgLabelLAyout.ReportForm, Title, printer.Name));
    (*box)->Show();
  }
  TPageDocument document({printer.SheetMM, Title, {}, TPrinterInfo::Dpi});
  FDocument = &document;
  // Null when no box is shown; the checks for a cancel are then skipped.
  FBox = box ? &**box : nullptr;
  PrintDruckListe();
  // Catches a cancel during the last page, which no further NewPage would notice.
  if (FBox)
    FBox->CheckAborted();
  if (document.PageCount() == 0)
    return;
  const QByteArray pdf = document.Finish();
  if (!IsRehearsal)
    SendToPrinter(printer, Title, pdf);
}

void TVNLabelPrintout::NewPage()
{
  if (FBox)
    FBox->CheckAborted();
  FDocument->NewPage();
}

TPageCanvas &TVNLabelPrintout::Canvas()
{
  return FDocument->Canvas();
}
