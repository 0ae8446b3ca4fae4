#pragma once

#include "foundation/controls/Panels.h"

// What a window is about, between the parts that always show: as large as its controls want it, so that nothing
// scrolls, unless the screen is too small for them.
class TVNScrollPage : public TVNScrollbox
{
  Q_OBJECT
public:
  explicit TVNScrollPage(QWidget *parent = nullptr);
  QSize sizeHint() const override { return FitScreen(widget()->sizeHint()); }
  QSize minimumSizeHint() const override { return FitScreen(widget()->minimumSizeHint()); }
  bool hasHeightForWidth() const override { return widget()->hasHeightForWidth(); }
  int heightForWidth(int width) const override;

protected:
  bool event(QEvent *event) override;

private:
  QSize FitScreen(const QSize &content) const;
};
