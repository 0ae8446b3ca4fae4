/*
 * Keeps one TPdfPages that the canvas draws on and Finish turns into a file; 210 mm of sheet
 * become 210 * 72 / 25.4 = 595.28 points.
 */
#include "platform/canvas/PageDocument.h"

#include "platform/canvas/PdfPages.h"

constexpr double MMPerInch = 25.4;

TPageDocument::TPageDocument(const TDocumentInfo &info)
    : FInfo(info),
      FPages(std::make_shared<TPdfPages>(info.SheetMM * TPdfPages::DotsPerInch / MMPerInch)),
      FCanvas(FPages, info.UnitsPerInch, TPdfPages::DotsPerInch / info.UnitsPerInch)
{
}

void TPageDocument::NewPage()
{
  FPages->NewPage();
}

int TPageDocument::PageCount() const
{
  return FPages->PageCount();
}

QByteArray TPageDocument::Finish()
{
  // Without any NewPage the file still gets one blank page.
  if (PageCount() == 0)
    NewPage();
  return FPages->Finish(FInfo.Title, FInfo.Creator);
}
