/*
 * Writes a report as one PDF file or as one file for each group. Print lays out the pages for the
 * PDF paper and draws them in order, and whenever a new group begins it saves the document so far
 * and starts another. Save enters each written file in UploadFiles with the IdNr of its group,
 * which is how a file is found for its group later.
 */
#include "reports/VNReportPrintPDF.h"
#include "foundation/Allgemein.h"
#include "platform/windows/Feedback.h"
#include "reports/OutputFiles.h"

#include <QPageSize>

QSizeF GetPdfPaperMM(int pdfSize, TPrinterOrientation orientation)
{
  // The stored pdfSize is an index into this table, so the order must stay: 0 is A4, 1 is A5, 7 is
  // Legal.
  static const QPageSize::PageSizeId ids[] = {QPageSize::A4, QPageSize::A5, QPageSize::A3,     QPageSize::A2,
                                              QPageSize::A1, QPageSize::A0, QPageSize::Letter, QPageSize::Legal};
  const bool isKnown = pdfSize >= 0 && pdfSize < int(std::size(ids));
  const QSizeF size = QPageSize(ids[isKnown ? pdfSize : psA4]).size(QPageSize::Millimeter);
  return orientation == poLandscape ? size.transposed() : size;
}

TDocumentInfo GetPdfInfo(const QString &title, const QSizeF &sheetMM)
{
  TDocumentInfo info;
  info.SheetMM = sheetMM;
  info.Title = title;
  return info;
}

bool TVNReportPrintPDF::Print()
{
  TVNReportWriter &writer = ReportWriter;
  writer.UploadFiles.clear();
  const QString mainName =
      writer.PdfUniqueFileNames ? InsertFileNamePrefix(GetTimeStamp(), writer.PdfFileNAme) : writer.PdfFileNAme;
  const TReportSheet sheet{GetPdfPaperMM(writer.PdfSize, writer.PdfOrientation), writer.PdfORand, writer.PdfURand,
                           writer.PdfLRand, writer.PdfRRand};
  const TWaitCursor wait;
  const QList<TReportPage> pages = InitPrintout(sheet, writer.PdfSeitenTrennen);
  // A file can only change at a page boundary, so groups must also begin on new pages.
  const bool isSplit = writer.PdfDateienTrennen && writer.PdfSeitenTrennen;
  if (isSplit)
    DeleteSplitFiles(mainName);

  const TDocumentInfo info = GetPdfInfo(FktStr, sheet.SheetMM);
  auto document = std::make_unique<TPageDocument>(info);
  int files = 0, idNr = IdNrNone;
  // Reads the current count, so a document must be saved before ++files. Without pages the count
  // stays 0, and the empty document is saved as number 1.
  const auto fileName = [&] { return isSplit ? GetSplitFileName(mainName, std::max(1, files)) : mainName; };
  for (const TReportPage &page : pages) {
    // With separating pages 1 and 4, pages 1 to 3 go into _0001 and the rest into _0002.
    if (isSplit && (files == 0 || page.IsTrennseite)) {
      if (files > 0) {
        if (!Save(*document, fileName(), idNr))
          return false;
        document = std::make_unique<TPageDocument>(info);
      }
      ++files;
      idNr = writer.ZeilenListe[page.FirstLine].IdNr;
    }
    document->NewPage();
    DrawPage(document->Canvas(), page);
  }
  return Save(*document, fileName(), idNr);
}

bool TVNReportPrintPDF::Save(TPageDocument &document, const QString &fileName, int idNr)
{
  if (!SaveOutputFile(ReportWriter.ReportForm, fileName, document.Finish())) {
    ReportWriter.UploadFiles.clear();
    return false;
  }
  ReportWriter.UploadFiles.append({fileName, idNr});
  return true;
}
