#pragma once
// One canvas for every page: preview, printer, PDF and layout editors draw with it, so that they agree. Lengths are in
// the units of the caller, y grows downward.

#include "platform/canvas/Font.h"

#include <QRectF>
#include <memory>

class QPainter;
class TSurface;

class TPageCanvas
{
public:
  // An inch on paper is that many units; a zoomed preview counts in pixels and has 96 * zoom of them.
  TPageCanvas(QPainter *painter, double unitsPerInch, double pixelsPerUnit = 1);
  TPageCanvas(std::shared_ptr<TSurface> surface, double unitsPerInch, double dotsPerUnit);
  Q_DISABLE_COPY(TPageCanvas)

  void SetClip(const QRectF &rect); // nothing is drawn outside; an empty one ends it

  void SetFont(const TFont &font);
  const TFont &Font() const { return FFont; }
  double TextWidth(const QString &text) const;

  // One line of text on its baseline, cut at left and right. "&" is a letter like any other.
  void DrawText(double left, double right, double baseline, const QString &text, int format = tfLeft);
  void DrawLine(const QPointF &from, const QPointF &to, double width, const QColor &color = Qt::black,
                Qt::PenStyle style = Qt::SolidLine);
  void DrawFrame(const QRectF &rect, double width, const QColor &color = Qt::black);

  // Stretched to the width, with its own proportions, its bottom at y. A missing or damaged picture draws nothing.
  void DrawPicture(const QString &fileName, double x, double bottom, double width);

private:
  QPointF ToDots(const QPointF &point) const;
  QRectF ToDots(const QRectF &rect) const;

  const std::shared_ptr<TSurface> FSurface;
  const double FDotsPerInch, FDotsPerUnit;
  TFont FFont;
};

// Its proportions, in pixels; empty when the file is missing or no picture.
QSize GetPictureSize(const QString &fileName);
