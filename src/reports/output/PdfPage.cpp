#include "reports/output/PdfPage.h"
#include "foundation/report/VNLabelLayout.h"
#include "foundation/report/VNReportWriter.h"
#include "reports/output/VNReportPrintPDF.h"

#include <cmath>

TPdfPage GetPdfPage(const TLayoutFile &layout)
{
  return {layout.PdfSize, layout.PdfOrientation, {layout.PdfLRand, layout.PdfORand, layout.PdfRRand, layout.PdfURand}};
}

void SetPdfPage(TLayoutFile &layout, const TPdfPage &page)
{
  layout.PdfSize = page.Size;
  layout.PdfOrientation = page.Orientation;
  layout.PdfLRand = page.Margins.left();
  layout.PdfORand = page.Margins.top();
  layout.PdfRRand = page.Margins.right();
  layout.PdfURand = page.Margins.bottom();
}

static std::optional<TPdfPage> ToPdfPage(const TPrinterInfo &sheet, const QMarginsF &marginsMM)
{
  for (const int size : PdfSizes)
    if (const QSizeF off = GetPdfPaperMM(size, sheet.Orientation) - sheet.SheetMM;
        std::hypot(off.width(), off.height()) < 1)
      return TPdfPage{size, sheet.Orientation, ((marginsMM | sheet.BorderMM) * 10).toMargins()};
  return {};
}

std::optional<TPdfPage> GetPrinterPage(const TVNLabelLayout &layout)
{
  return ToPdfPage(layout.SelectPrinter(), QMarginsF(layout.LRandMM, layout.ORandMM, layout.RRandMM, layout.URandMM));
}

std::optional<TPdfPage> GetPrinterPage(const TVNReportWriter &writer)
{
  return ToPdfPage(writer.SelectPrinter(), QMarginsF(writer.LRand, writer.ORand, writer.RRand, writer.URand) / 10);
}
