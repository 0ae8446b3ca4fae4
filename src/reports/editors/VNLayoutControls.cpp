/*
 * Converts between millimetres and pixels, and keeps two rulers in step with a scrolling area. The
 * rulers read the scroller's zoom and the scroll bar values on each paint, so a change of either
 * only needs their repaint. Resizing places them in the strips that the viewport margins leave
 * free.
 */
#include "reports/editors/VNLayoutControls.h"

#include "foundation/controls/Style.h"

#include <QPainter>
#include <QScrollBar>
#include <cmath>

int TLayoutZoom::PixelsPerMM() const
{
  // Rounded to whole pixels: 96 / 25.4 is 3.78, so 0 steps give 4, 3 steps 12.76 and thus 13, and
  // -3 steps 1.
  return int(std::lrint(96 / 25.4 * std::pow(1.5, Steps)));
}

int TLayoutZoom::MMToPixel(double mm) const
{
  return int(std::lround(mm * PixelsPerMM()));
}

int TLayoutZoom::PixelToMM(int pixels) const
{
  return int(std::lround(double(pixels) / PixelsPerMM()));
}

// Millimetres, with a number at each centimetre.
class TVNRuler : public QWidget
{
public:
  TVNRuler(TVNLAyoutScroller *scroller, const QScrollBar *bar)
      : QWidget(scroller),
        FZoom(scroller->Zoom()),
        FBar(bar)
  {
  }

protected:
  void paintEvent(QPaintEvent *) override
  {
    QPainter painter(this);
    painter.fillRect(rect(), VNColor::Hint);
    painter.setPen(VNColor::Glyph);
    const bool isLying = FBar->orientation() == Qt::Horizontal;
    const auto point = [&](int along, int across) { return isLying ? QPoint(along, across) : QPoint(across, along); };
    const int zero = isLying ? RulerSize : 0, end = isLying ? width() : height(), base = RulerSize - 1;
    const int step = FZoom.PixelsPerMM();
    painter.drawLine(point(zero, base), point(end, base));
    // Starts at the first whole millimetre in view by rounding up: scrolled by 10 at 4 pixels each
    // gives mm 3, drawn 2 pixels after zero.
    for (int mm = (FBar->value() + step - 1) / step, at; (at = zero + mm * step - FBar->value()) < end; ++mm) {
      // At one pixel per millimetre only each fifth mark and each second number are drawn, or they
      // would run together.
      if (step > 1 || mm % 5 == 0)
        painter.drawLine(point(at, base), point(at, base - (mm % 10 == 0 ? 11 : mm % 5 == 0 ? 8 : 5)));
      if (mm % 10 == 0 && (step > 1 || mm % 20 == 0))
        painter.drawText(QRect(point(at + 2, 1), QSize(RulerSize, RulerSize)), QString::number(mm / 10));
    }
  }

private:
  const TLayoutZoom &FZoom;
  const QScrollBar *FBar;
};

TVNLAyoutScroller::TVNLAyoutScroller(QWidget *parent)
    : QScrollArea(parent),
      HorzRuler(new TVNRuler(this, horizontalScrollBar())),
      VertRuler(new TVNRuler(this, verticalScrollBar()))
{
  setFrameShape(NoFrame);
  setFocusPolicy(Qt::NoFocus);
  setViewportMargins(0, RulerSize, 0, 0);
  VertRuler->hide();
}

void TVNLAyoutScroller::ShowVertRuler()
{
  setViewportMargins(RulerSize, RulerSize, 0, 0);
  VertRuler->show();
}

void TVNLAyoutScroller::Skaliere(int steps)
{
  // MostSteps is not applied here, and the shown content is not resized; both are up to the
  // caller.
  FZoom.Steps += steps;
  HorzRuler->update();
  VertRuler->update();
}

QPoint TVNLAyoutScroller::FirstVisibleMM() const
{
  const int step = FZoom.PixelsPerMM();
  // A millimetre cut by the edge is skipped by rounding up.
  return {(horizontalScrollBar()->value() + step - 1) / step, (verticalScrollBar()->value() + step - 1) / step};
}

void TVNLAyoutScroller::resizeEvent(QResizeEvent *event)
{
  QScrollArea::resizeEvent(event);
  const QRect view = viewport()->geometry();
  HorzRuler->setGeometry(0, 0, view.right() + 1, RulerSize);
  VertRuler->setGeometry(0, RulerSize, RulerSize, view.height());
}

void TVNLAyoutScroller::scrollContentsBy(int dx, int dy)
{
  QScrollArea::scrollContentsBy(dx, dy);
  // The rulers lie outside the viewport, so scrolling does not move them and they must be redrawn.
  HorzRuler->update();
  VertRuler->update();
}
