/*
 * Moves the PDF page of a label layout into and out of a value that can be compared, and derives
 * such a value from the layout's printer. Comparing the two shows whether the PDF has a page of
 * its own.
 */
#include "reports/labels/LabelPdfPage.h"
#include "reports/output/PdfSettingsForm.h"
#include "reports/output/VNReportPrintPDF.h"

#include <cmath>

TLabelPdfPage GetPdfPage(const TVNLabelLayout &layout)
{
  return {layout.PdfSize, layout.PdfOrientation, {layout.PdfLRand, layout.PdfORand, layout.PdfRRand, layout.PdfURand}};
}

void SetPdfPage(TVNLabelLayout &layout, const TLabelPdfPage &page)
{
  layout.PdfSize = page.Size;
  layout.PdfOrientation = page.Orientation;
  layout.PdfLRand = page.Margins.left();
  layout.PdfORand = page.Margins.top();
  layout.PdfRRand = page.Margins.right();
  layout.PdfURand = page.Margins.bottom();
}

std::optional<TLabelPdfPage> GetPrinterPage(const TVNLabelLayout &layout)
{
  const TPrinterInfo sheet = layout.SelectPrinter();
  // The union takes the larger margin on each side: a printer border of 4.2 mm against a set 3 mm
  // ends up as 42 tenths.
  const QMarginsF margins = sheet.BorderMM | QMarginsF(layout.LRandMM, layout.ORandMM, layout.RRandMM, layout.URandMM);
  // Sizes may differ slightly: 210.5 x 297.5 against 210 x 297 is about 0.71 mm off and still
  // matches.
  for (const int size : PdfSizes)
    if (const QSizeF off = GetPdfPaperMM(size, sheet.Orientation) - sheet.SheetMM;
        std::hypot(off.width(), off.height()) < 1)
      return TLabelPdfPage{size, sheet.Orientation, (margins * 10).toMargins()};
  return {};
}

bool HasOwnPdfPage(const TVNLabelLayout &layout)
{
  const TLabelPdfPage page = GetPdfPage(layout);
  // An untouched default page does not count as chosen.
  return page != TLabelPdfPage() && page != GetPrinterPage(layout);
}
