#include "platform/canvas/PageCanvas.h"

#include <QCache>
#include <QDateTime>
#include <QFileInfo>
#include <QFontMetricsF>
#include <QImageReader>
#include <QPainter>
#include <cmath>

TPageCanvas::TPageCanvas(QPainter *painter, double unitsPerInch, double pixelsPerUnit)
    : FPainter(painter),
      FPixelsPerInch(unitsPerInch * pixelsPerUnit),
      FPixelsPerUnit(pixelsPerUnit)
{
  SetFont({});
}

TPageCanvas::~TPageCanvas() = default;

void TPageCanvas::SetOrigin(const QPointF &origin)
{
  FOrigin = origin;
}

void TPageCanvas::SetClip(const QRectF &rect)
{
  if (rect.isEmpty())
    FPainter->setClipping(false);
  else
    FPainter->setClipRect(QRectF(ToPixels(rect.left(), rect.top()), ToPixels(rect.right(), rect.bottom())));
}

QPointF TPageCanvas::ToPixels(double x, double y) const
{
  return (FOrigin + QPointF(x, y)) * FPixelsPerUnit;
}

void TPageCanvas::SetFont(const TFont &font)
{
  FFont = font;
  QFont face = ToQFont(font);
  const double size = font.Size * FPixelsPerInch / 72;
  const int pixels = std::max(1, int(std::lrint(size)));
  FTextScale = size / pixels;
  face.setPixelSize(pixels);
  FPainter->setFont(face);
}

double TPageCanvas::TextWidth(const QString &text) const
{
  return QFontMetricsF(FPainter->font(), FPainter->device()).horizontalAdvance(text) * FTextScale / FPixelsPerUnit;
}

void TPageCanvas::DrawText(double left, double right, double baseline, const QString &text, int format)
{
  if (text.isEmpty() || right <= left)
    return;
  const QFontMetricsF metrics(FPainter->font(), FPainter->device());
  const double width = metrics.horizontalAdvance(text) * FTextScale;
  const QPointF start = ToPixels(left, baseline), end = ToPixels(right, baseline);
  const double room = end.x() - start.x() - width;
  const double x = start.x() + (format == tfRight ? room : format == tfCenter ? room / 2 : 0);
  const bool isCut = room<-0.5, isScaled = std::abs(FTextScale - 1)> 0.0005;
  if (isCut || isScaled)
    FPainter->save();
  if (isCut)
    FPainter->setClipRect(
        QRectF(start.x(), start.y() - metrics.ascent() - 1, end.x() - start.x(), metrics.height() + 2),
        Qt::IntersectClip);
  FPainter->setPen(FFont.Color);
  if (isScaled) {
    FPainter->translate(x, start.y());
    FPainter->scale(FTextScale, FTextScale);
    FPainter->drawText(QPointF(), text);
  } else
    FPainter->drawText(QPointF(x, start.y()), text);
  if (isCut || isScaled)
    FPainter->restore();
}

void TPageCanvas::DrawLine(const QPointF &from, const QPointF &to, double width, const QColor &color,
                           Qt::PenStyle style)
{
  FPainter->setPen(QPen(color, width * FPixelsPerUnit, style, Qt::FlatCap));
  FPainter->drawLine(ToPixels(from.x(), from.y()), ToPixels(to.x(), to.y()));
}

void TPageCanvas::DrawFrame(const QRectF &rect, double width, const QColor &color)
{
  FPainter->setPen(QPen(color, width * FPixelsPerUnit, Qt::SolidLine, Qt::FlatCap, Qt::MiterJoin));
  FPainter->setBrush(Qt::NoBrush);
  FPainter->drawRect(QRectF(ToPixels(rect.left(), rect.top()), ToPixels(rect.right(), rect.bottom())));
}

// Logos stand on every page: a file is read once as long as it does not change, and a photograph only as fine as
// paper shows it.
static QImage LoadPicture(const QString &fileName)
{
  struct TLoaded {
    QDateTime Changed;
    QImage Image;
  };
  static QCache<QString, TLoaded> loaded(64 * 1024); // kilobytes
  const QFileInfo file(fileName);
  if (!file.isFile())
    return {};
  if (const TLoaded *picture = loaded.object(fileName); picture && picture->Changed == file.lastModified())
    return picture->Image;
  QImageReader reader(fileName);
  constexpr int MostPixels = 2500;
  if (const QSize size = reader.size(); std::max(size.width(), size.height()) > MostPixels)
    reader.setScaledSize(size.scaled(MostPixels, MostPixels, Qt::KeepAspectRatio));
  reader.setAutoTransform(true);
  const QImage image = reader.read();
  loaded.insert(fileName, new TLoaded{file.lastModified(), image}, int(image.sizeInBytes() / 1024));
  return image;
}

void TPageCanvas::DrawPicture(const QString &fileName, double x, double bottom, double width)
{
  const QImage image = LoadPicture(fileName);
  if (image.isNull() || width <= 0)
    return;
  const double height = width * image.height() / image.width();
  FPainter->setRenderHint(QPainter::SmoothPixmapTransform);
  FPainter->drawImage(QRectF(ToPixels(x, bottom - height), ToPixels(x + width, bottom)), image);
}

QSize GetPictureSize(const QString &fileName)
{
  return LoadPicture(fileName).size();
}
