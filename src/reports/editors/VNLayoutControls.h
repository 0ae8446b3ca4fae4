#pragma once
// The area in which a layout editor shows paper: it scrolls, has rulers and knows the scale.

#include <QScrollArea>

constexpr int RulerSize = 20;

// A millimetre is a whole number of pixels, so that the rulers are even: 1, 2, 3, 4, 6, 9 or 13.
struct TLayoutZoom {
  static constexpr int MostSteps = 3;
  int Steps = 0; // enlargements; reductions are negative

  int PixelsPerMM() const;
  double PixelsPerTenth() const { return PixelsPerMM() / 10.0; }
  int MMToPixel(double mm) const;
  int PixelToMM(int pixels) const;
};

class TVNRuler;

class TVNLAyoutScroller : public QScrollArea
{
  Q_OBJECT
public:
  explicit TVNLAyoutScroller(QWidget *parent = nullptr);
  // Without the vertical ruler the content begins under the corner; its millimetres begin at RulerSize.
  void ShowVertRuler();
  const TLayoutZoom &Zoom() const { return FZoom; }
  void Skaliere(int steps);
  QPoint FirstVisibleMM() const;
  QSize sizeHint() const override { return {1240, 440}; } // a page lying on its side

protected:
  void resizeEvent(QResizeEvent *event) override;
  void scrollContentsBy(int dx, int dy) override;

private:
  TLayoutZoom FZoom;
  TVNRuler *HorzRuler, *VertRuler;
};
