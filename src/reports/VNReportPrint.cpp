/*
 * Prints a report by laying it out for the chosen printer's sheet, drawing all pages into one
 * document and sending that to the printer. The printer comes first because paper size and margins
 * depend on it.
 */
#include "reports/VNReportPrint.h"
#include "foundation/MessageDlg.h"

#include <cmath>

// Margins count from the edge of the paper, and what the printer cannot reach stays free in any case.
static int GetMargin(int tenths, double borderMM)
{
  // Tenths of a millimetre, rounded up: a border of 4.23 mm makes 43, so a margin of 30 becomes 43
  // and one of 50 stays.
  return std::max(tenths, int(std::ceil(borderMM * 10)));
}

void TVNReportPrint::DoPrint()
{
  const TVNReportWriter &writer = ReportWriter;
  const TPrinterInfo printer = writer.SelectPrinter();
  if (printer.Name.isEmpty())
    FehlerDlgAbort(writer.ReportForm, "Bitte installieren Sie mindestens einen Drucker!");
  const TReportSheet sheet{printer.SheetMM, GetMargin(writer.ORand, printer.BorderMM.top()),
                           GetMargin(writer.URand, printer.BorderMM.bottom()),
                           GetMargin(writer.LRand, printer.BorderMM.left()),
                           GetMargin(writer.RRand, printer.BorderMM.right())};
  const QList<TReportPage> pages = InitPrintout(sheet, writer.SeitenTrennen);
  TPageDocument document({printer.SheetMM, FktStr});
  for (const TReportPage &page : pages) {
    document.NewPage();
    DrawPage(document.Canvas(), page);
  }
  // Finished once; each copy sends the same bytes as a job of its own.
  const QByteArray content = document.Finish();
  try {
    for (int copy = 1; copy <= writer.Kopien; ++copy)
      SendToPrinter(printer, FktStr, content);
  } catch (const EPrinterError &error) {
    FehlerDlgAbort(writer.ReportForm, MLTranslate("Fehler beim Zugriff auf den Drucker") + '\n' + error.Message);
  }
}
