/*
 * Builds PDF documents in memory and saves each as a file. DoPrint fixes the label size and opens
 * the first document; during PrintDruckListe, NewPage saves it at a split and opens the next. The
 * last document is therefore left for DoPrint to save.
 */
#include "reports/labels/VNLabelPrintPDF.h"
#include "reports/output/OutputFiles.h"
#include "reports/output/VNFilePrintBox.h"
#include "reports/output/VNReportPrintPDF.h"

TVNLabelPrintPDF::TVNLabelPrintPDF(const MLText &title, TVNLabelLayout &labelLayout)
    : TVNLabelPrintBase(title, labelLayout)
{
}

TVNLabelPrintPDF::~TVNLabelPrintPDF() = default;

void TVNLabelPrintPDF::DoPrint()
{
  TVNLabelLayout &layout = PrintLabelLayout;
  OrgLabelLAyout.UploadFiles.clear();
  // One label per sheet makes one label per file. This has to come before CalcLabelSize, which
  // divides the sheet by these counts.
  if (layout.PdfDateienTrennen && !IsSendEMail)
    layout.AnzSpalten = layout.AnzReihen = 1;
  TPrinterInfo sheet;
  sheet.SheetMM = GetPdfPaperMM(layout.PdfSize, layout.PdfOrientation);
  // A PDF has no unprintable border. Its margins are stored in tenths, so 70 means 7 mm.
  sheet.BorderMM = {};
  layout.CalcLabelSize(sheet, layout.PdfORand / 10.0, layout.PdfURand / 10.0, layout.PdfLRand / 10.0,
                       layout.PdfRRand / 10.0);
  InitPrintout();

  FMainName = GetOutputName(layout.PdfFileNAme, layout.PdfUniqueFileNames);
  FFile = {FMainName};
  DeleteSplitFiles(FMainName);
  if (layout.PdfDateienTrennen || IsSendEMail)
    FFile.FileName = GetSplitFileName(FMainName, 1);
  FStatus = std::make_unique<TFileStatus>(OrgLabelLAyout.ReportForm, Title, ShowBox);
  NewDocument();
  PrintDruckListe();
  Save();
  FStatus.reset();
}

void TVNLabelPrintPDF::NewDocument()
{
  FStatus->ShowFile(FFile.FileName);
  TDocumentInfo info = GetPdfInfo(Title, GetPdfPaperMM(PrintLabelLayout.PdfSize, PrintLabelLayout.PdfOrientation));
  info.UnitsPerInch = TPrinterInfo::Dpi;
  FDocument = std::make_unique<TPageDocument>(info);
}

void TVNLabelPrintPDF::Save()
{
  SaveOutputFile(OrgLabelLAyout, FFile, FDocument->Finish());
}

bool TVNLabelPrintPDF::BeginsPage() const
{
  return IsSendEMail ? IsNewHeader : PrintLabelLayout.PdfDateienTrennen;
}

void TVNLabelPrintPDF::NewPage()
{
  // The page count keeps the first label from saving an empty file.
  if (BeginsPage() && FDocument->PageCount() > 0) {
    Save();
    // Relies on Save having added its file to UploadFiles: with one entry there, the next file is
    // number 2.
    FFile.FileName = GetSplitFileName(FMainName, OrgLabelLAyout.UploadFiles.size() + 1);
    NewDocument();
  }
  // A file takes the IdNr that is current at its first page.
  if (FDocument->PageCount() == 0)
    FFile.IdNr = HeaderIdNr;
  FDocument->NewPage();
}

TPageCanvas &TVNLabelPrintPDF::Canvas()
{
  return FDocument->Canvas();
}
