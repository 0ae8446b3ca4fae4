#pragma once
// What a page canvas draws on: a widget or a PDF. Lengths are in its own dots, y grows downward.

#include "platform/canvas/Font.h"

class QImage;
class QLineF;
class QPen;
class QPointF;
class QRectF;

class TSurface
{
public:
  virtual ~TSurface() = default;

  virtual void SetClip(const QRectF &rect) = 0; // an empty one ends it
  virtual void SetFont(const TFont &font, double size) = 0;
  virtual double TextWidth(const QString &text) const = 0;
  virtual void DrawText(const QPointF &start, const QString &text, const QRectF &cut) = 0; // empty: it is not cut
  virtual void DrawLine(const QLineF &line, const QPen &pen) = 0;
  virtual void DrawFrame(const QRectF &rect, const QPen &pen) = 0;
  virtual void DrawImage(const QRectF &rect, const QImage &image) = 0;
};
