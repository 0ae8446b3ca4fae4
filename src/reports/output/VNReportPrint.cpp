/*
 * Draws a report once into a page document and hands the finished bytes to the printer, one job
 * for a copy. PrintCopies depends on its order: the printer gives the sheet, the sheet gives the
 * pages, and only a finished document is sent, so a cancel while drawing comes before the first
 * job. Printer errors pass through RunOnPrinter, which turns them into a message and an abort.
 */
#include "reports/output/VNReportPrint.h"
#include "foundation/messages/MessageDlg.h"
#include "reports/output/VNPrintBox.h"

#include <cmath>
#include <optional>

// Margins count from the edge of the paper, and what the printer cannot reach stays free in any case.
static int GetMargin(int tenths, double borderMM)
{
  // Rounds up so that the border is kept in full: 4.23 mm gives 43 tenths, which replaces a layout
  // margin of 30 but not one of 50.
  return std::max(tenths, int(std::ceil(borderMM * 10)));
}

TReportSheet GetPrinterSheet(const TVNReportWriter &writer, const TPrinterInfo &printer)
{
  return {printer.SheetMM, GetMargin(writer.ORand, printer.BorderMM.top()),
          GetMargin(writer.URand, printer.BorderMM.bottom()), GetMargin(writer.LRand, printer.BorderMM.left()),
          GetMargin(writer.RRand, printer.BorderMM.right())};
}

TPrinterInfo RequirePrinter(const TLayoutFile &layout)
{
  const TPrinterInfo printer = layout.SelectPrinter();
  if (printer.Name.isEmpty())
    FehlerDlgAbort(layout.ReportForm, "Bitte installieren Sie mindestens einen Drucker!");
  return printer;
}

void RunOnPrinter(QWidget *owner, const std::function<void()> &print)
{
  try {
    print();
  } catch (const EPrinterError &error) {
    FehlerDlgAbort(owner, MLTranslate("Fehler beim Zugriff auf den Drucker") + '\n' + error.Message);
  }
}

void TVNReportPrint::DoPrint()
{
  RunOnPrinter(ReportWriter.ReportForm, [this] { PrintCopies(); });
}

void TVNReportPrint::PrintCopies()
{
  const TVNReportWriter &writer = ReportWriter;
  const TPrinterInfo printer = RequirePrinter(writer);
  const QList<TReportPage> pages = InitPrintout(GetPrinterSheet(writer, printer), writer.SeitenTrennen);
  std::optional<TDlg<TVNPrintBox>> box;
  if (ShowBox) {
    box.emplace(CreateDlg<TVNPrintBox>(writer.ReportForm, FktStr, printer.Name));
    (*box)->Show();
  }
  TPageDocument document({printer.SheetMM, FktStr});
  for (const TReportPage &page : pages) {
    document.NewPage();
    DrawPage(document.Canvas(), page);
    if (box)
      (*box)->CheckAborted();
  }
  const QByteArray content = document.Finish();
  // The copies share the same bytes. A cancel noticed before copy 3 leaves the first two sent.
  for (int copy = 1; copy <= writer.Kopien; ++copy) {
    if (box && writer.Kopien > 1) {
      (*box)->ShowKopie(copy, writer.Kopien);
      (*box)->CheckAborted();
    }
    SendToPrinter(printer, FktStr, content);
  }
}
