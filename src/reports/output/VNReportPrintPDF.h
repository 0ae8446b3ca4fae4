#pragma once
// Writes a report as PDF: one file, or one for each group when the layout asks for separate files and separate pages.

#include "reports/output/VNReportPrintBase.h"

class TVNReportPrintPDF : public TVNReportPrintBase
{
public:
  using TVNReportPrintBase::TVNReportPrintBase;

protected:
  void DoPrint() override;
};

// In millimetres, for the paper numbers that layouts store.
QSizeF GetPdfPaperMM(int pdfSize, TPrinterOrientation orientation);
TDocumentInfo GetPdfInfo(const QString &title, const QSizeF &sheetMM);
