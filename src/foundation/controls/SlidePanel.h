#pragma once

#include "foundation/controls/Panels.h"

// A panel at one side of a window, for settings or details. The user closes it down to a strip with its caption by a
// click on the header, and changes its size by its inner edge.
class TVNSlidePanel : public TVNPanel
{
  Q_OBJECT
public:
  enum TPlacement { Left, Right, Top, Bottom };
  explicit TVNSlidePanel(QWidget *parent = nullptr);

  void SetPlacement(TPlacement placement);
  bool IsOpened() const { return FOpened; }
  void SetOpened(bool opened);
  // The width of a panel at the left or right, the height of one at the top or bottom.
  int OpenedSize() const { return IsVertical() ? FOpenedHeight : FOpenedWidth; }
  void SetOpenedSize(int size);
  int MinOpenedSize() const { return FMinSize; }
  void SetSizeLimits(int minimum, int maximum = QWIDGETSIZE_MAX);

  // Section = the panel's object name; keys "OH", "OW", "Opened".
  void ReadFromIni(const QString &iniFileName);
  void WriteToIni(const QString &iniFileName) const;

  QWidget *Content() override { return FContent; }
  QSize sizeHint() const override;
  QSize minimumSizeHint() const override;

signals:
  void Closed();

protected:
  void paintEvent(QPaintEvent *event) override;
  void mousePressEvent(QMouseEvent *event) override;
  void mouseReleaseEvent(QMouseEvent *event) override;
  void mouseMoveEvent(QMouseEvent *event) override;
  void keyPressEvent(QKeyEvent *event) override;
  bool event(QEvent *event) override;

private:
  enum TPart { Nothing, Header, Grip };
  TPart PartAt(const QPoint &pos) const;
  QRect HeaderRect() const;
  bool IsVertical() const { return FPlacement == Top || FPlacement == Bottom; }
  int Room() const;
  void MoveGripTo(const QPoint &pos);
  void Rearrange();

  QWidget *FContent;
  TPlacement FPlacement = Left;
  bool FOpened = true;
  int FOpenedWidth = 200, FOpenedHeight = 200, FMinSize = 60, FMaxSize = QWIDGETSIZE_MAX;
  TPart FHot = Nothing, FPressed = Nothing;
};
