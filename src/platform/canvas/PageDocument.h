#pragma once
// Pages that become a PDF file or a print job. Nothing is written or printed before the document is complete, so
// leaving it unfinished is how a job is cancelled. Fonts are embedded, texts can be selected and searched.
//
//     TPageDocument document({{210, 297}, "Startliste"});
//     document.NewPage();
//     document.Canvas().DrawText(100, 1900, 200, "Kategorie H21");
//     WriteFileAtomic(fileName, document.Finish()); // or SendToPrinter(printer, title, document.Finish())

#include "platform/canvas/PageCanvas.h"

#include <QSizeF>
#include <memory>

struct TDocumentInfo {
  QSizeF SheetMM = {210, 297};
  QString Title, Creator;
  double UnitsPerInch = 254; // tenths of a millimetre
};

class TPageDocument
{
public:
  explicit TPageDocument(const TDocumentInfo &info);
  Q_DISABLE_COPY(TPageDocument)

  void NewPage(); // also the first one
  int PageCount() const;
  TPageCanvas &Canvas() { return FCanvas; } // of the current page, (0, 0) is the corner of the paper
  QByteArray Finish();

private:
  const TDocumentInfo FInfo;
  const std::shared_ptr<class TPdfPages> FPages;
  TPageCanvas FCanvas;
};
