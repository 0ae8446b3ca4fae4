#pragma once

#include "foundation/controls/Panels.h"

// A captioned group. With an open button the user can close it down to its header.
class TVNGroupbox : public TVNPanel
{
  Q_OBJECT
public:
  explicit TVNGroupbox(QWidget *parent = nullptr);
  void SetIsOpen(bool open);
  void SetShowOpenButton(bool show); // without it the group is always open
  bool HasVisibleControls() const;
  QWidget *Content() override { return FContent; }
  QSize minimumSizeHint() const override;

protected:
  void paintEvent(QPaintEvent *event) override;
  void mousePressEvent(QMouseEvent *event) override;
  void mouseReleaseEvent(QMouseEvent *event) override;
  void keyPressEvent(QKeyEvent *event) override;
  bool event(QEvent *event) override;

private:
  QRect HeaderRect() const;
  QWidget *FContent;
  bool FIsOpen = true, FShowOpenButton = false, FHeaderPressed = false;
};
