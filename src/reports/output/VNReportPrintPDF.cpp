/*
 * Writes the pages of a report into one PDF or, when separate files and separate pages are both
 * set, into one for each group. DoPrint fills the current document page by page; a dividing page
 * first saves that document and then starts the next. The last one is saved after the loop, as no
 * dividing page follows it.
 */
#include "reports/output/VNReportPrintPDF.h"
#include "foundation/settings/AppCfg.h"
#include "reports/output/OutputFiles.h"
#include "reports/output/VNFilePrintBox.h"

#include <QPageSize>

QSizeF GetPdfPaperMM(int pdfSize, TPrinterOrientation orientation)
{
  static const QPageSize::PageSizeId ids[] = {QPageSize::A4, QPageSize::A5, QPageSize::A3,     QPageSize::A2,
                                              QPageSize::A1, QPageSize::A0, QPageSize::Letter, QPageSize::Legal};
  // The stored number is an index into the table, so the order of its entries must stay. A number
  // outside it falls back on psA4.
  const bool isKnown = pdfSize >= 0 && pdfSize < int(std::size(ids));
  const QSizeF size = QPageSize(ids[isKnown ? pdfSize : psA4]).size(QPageSize::Millimeter);
  return orientation == poLandscape ? size.transposed() : size;
}

TDocumentInfo GetPdfInfo(const QString &title, const QSizeF &sheetMM)
{
  TDocumentInfo info;
  info.SheetMM = sheetMM;
  info.Title = title;
  info.Creator = GetAppNameVersion();
  return info;
}

void TVNReportPrintPDF::DoPrint()
{
  TVNReportWriter &writer = ReportWriter;
  writer.UploadFiles.clear();
  const TReportSheet sheet{GetPdfPaperMM(writer.PdfSize, writer.PdfOrientation), writer.PdfORand, writer.PdfURand,
                           writer.PdfLRand, writer.PdfRRand};
  const QList<TReportPage> pages = InitPrintout(sheet, writer.PdfSeitenTrennen);
  const QString mainName = GetOutputName(writer.PdfFileNAme, writer.PdfUniqueFileNames);
  const bool isSplit = writer.PdfDateienTrennen && writer.PdfSeitenTrennen;
  DeleteSplitFiles(mainName);

  const TDocumentInfo info = GetPdfInfo(FktStr, sheet.SheetMM);
  auto document = std::make_unique<TPageDocument>(info);
  TUploadFile file{isSplit ? GetSplitFileName(mainName, 1) : mainName};
  TFileStatus status(writer.ReportForm, FktStr, ShowBox);
  status.ShowFile(file.FileName);
  for (TReportPage page : pages) {
    if (isSplit && page.IsTrennseite) {
      SaveOutputFile(writer, file, document->Finish());
      document = std::make_unique<TPageDocument>(info);
      // Counts on the saved files being listed in UploadFiles, which was cleared at the start:
      // after the first one the next gets number 2.
      file.FileName = GetSplitFileName(mainName, writer.UploadFiles.size() + 1);
      status.ShowFile(file.FileName);
    }
    // Asked before NewPage, while the count is still 0, so the first page of a file gives it its
    // IdNr.
    if (isSplit && document->PageCount() == 0)
      file.IdNr = page.IdNr;
    document->NewPage();
    if (isSplit) // each file goes to somebody else
      page.Number = document->PageCount();
    DrawPage(document->Canvas(), page);
  }
  SaveOutputFile(writer, file, document->Finish());
}
