/*
 * Draws on a QPainter that belongs to the caller and must outlive the surface. SetFont comes
 * before texts: it leaves the font in the painter, the color and scale in the surface, and
 * TextWidth and DrawText both use them, so that measured and drawn widths agree.
 */
#include "platform/canvas/PainterSurface.h"

#include <QFontMetricsF>
#include <QPainter>
#include <cmath>

TPainterSurface::TPainterSurface(QPainter &painter)
    : FPainter(painter)
{
}

void TPainterSurface::SetClip(const QRectF &rect)
{
  if (rect.isEmpty())
    FPainter.setClipping(false);
  else
    FPainter.setClipRect(rect);
}

void TPainterSurface::SetFont(const TFont &font, double size)
{
  // A size of 10.4 gives a font of 10 pixels and a scale of 1.04. The least is one pixel, so 0.3
  // is drawn with a scale of 0.3.
  const int pixels = std::max(1, int(std::lrint(size)));
  QFont face = ToQFont(font);
  face.setPixelSize(pixels);
  FPainter.setFont(face);
  FTextScale = size / pixels;
  FTextColor = font.Color;
}

double TPainterSurface::TextWidth(const QString &text) const
{
  return QFontMetricsF(FPainter.font(), FPainter.device()).horizontalAdvance(text) * FTextScale;
}

void TPainterSurface::DrawText(const QPointF &start, const QString &text, const QRectF &cut)
{
  FPainter.setPen(FTextColor);
  const bool isScaled = std::abs(FTextScale - 1) > 0.0005;
  if (!isScaled && cut.isEmpty())
    return FPainter.drawText(start, text);
  FPainter.save();
  // The cut is in surface coordinates, so it is set before the painter moves. It only narrows the
  // clip of SetClip.
  if (!cut.isEmpty())
    FPainter.setClipRect(cut, Qt::IntersectClip);
  FPainter.translate(start);
  if (isScaled)
    FPainter.scale(FTextScale, FTextScale);
  FPainter.drawText(QPointF(), text);
  FPainter.restore();
}

void TPainterSurface::DrawLine(const QLineF &line, const QPen &pen)
{
  FPainter.setPen(pen);
  FPainter.drawLine(line);
}

void TPainterSurface::DrawFrame(const QRectF &rect, const QPen &pen)
{
  FPainter.setPen(pen);
  FPainter.setBrush(Qt::NoBrush);
  FPainter.drawRect(rect);
}

void TPainterSurface::DrawImage(const QRectF &rect, const QImage &image)
{
  FPainter.setRenderHint(QPainter::SmoothPixmapTransform);
  FPainter.drawImage(rect, image);
}
