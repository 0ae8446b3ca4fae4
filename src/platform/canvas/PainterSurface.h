#pragma once
// A widget or an image as a surface to draw on, in pixels.

#include "platform/canvas/Surface.h"

class QPainter;

class TPainterSurface final : public TSurface
{
public:
  explicit TPainterSurface(QPainter &painter);

  void SetClip(const QRectF &rect) override;
  void SetFont(const TFont &font, double size) override;
  double TextWidth(const QString &text) const override;
  void DrawText(const QPointF &start, const QString &text, const QRectF &cut) override;
  void DrawLine(const QLineF &line, const QPen &pen) override;
  void DrawFrame(const QRectF &rect, const QPen &pen) override;
  void DrawImage(const QRectF &rect, const QImage &image) override;

private:
  QPainter &FPainter;
  QColor FTextColor;
  double FTextScale = 1; // the screen knows fonts in whole pixels only, the rest is scaled
};
