#include "platform/canvas/PageDocument.h"

#include <QBuffer>
#include <QPainter>
#include <QPdfWriter>

class TPageDocumentImpl
{
public:
  explicit TPageDocumentImpl(const TDocumentInfo &info)
      : Info(info),
        Writer(&Buffer)
  {
    Buffer.open(QIODevice::WriteOnly);
    Writer.setResolution(720); // every size in points is a whole number of dots
    Writer.setTitle(info.Title);
    Writer.setCreator(info.Creator);
    Writer.setPageSize(QPageSize(info.SheetMM, QPageSize::Millimeter, {}, QPageSize::ExactMatch));
    Writer.setPageMargins({});
  }
  const TDocumentInfo Info;
  QBuffer Buffer;
  QPdfWriter Writer;
  QPainter Painter;
  std::unique_ptr<TPageCanvas> Canvas;
  int PageCount = 0;
};

TPageDocument::TPageDocument(const TDocumentInfo &info)
    : d(std::make_unique<TPageDocumentImpl>(info))
{
}

TPageDocument::~TPageDocument() = default;

void TPageDocument::NewPage()
{
  if (++d->PageCount > 1) {
    d->Writer.newPage();
    return;
  }
  d->Painter.begin(&d->Writer);
  d->Canvas =
      std::make_unique<TPageCanvas>(&d->Painter, d->Info.UnitsPerInch, d->Writer.resolution() / d->Info.UnitsPerInch);
}

int TPageDocument::PageCount() const
{
  return d->PageCount;
}

TPageCanvas &TPageDocument::Canvas()
{
  return *d->Canvas;
}

QByteArray TPageDocument::Finish()
{
  if (d->PageCount == 0)
    NewPage();
  d->Painter.end();
  return d->Buffer.data();
}
