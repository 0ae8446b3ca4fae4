#pragma once

#include <QPushButton>

// The button. Its click first has the field in use checked, see CheckActiveInput. As a link button it shows only
// picture and text, and its text is underlined under the mouse.
class TVNButton : public QPushButton
{
  Q_OBJECT
public:
  explicit TVNButton(QWidget *parent = nullptr);

  void SetAlignment(Qt::Alignment alignment); // where picture and text stand; in the middle at first
  void SetWordWrap(bool wrap);
  void SetLinkButton(bool link);
  bool IsHighlightLink() const { return FHighlightLink; }
  void SetHighlightLink(bool highlight); // a link button on a yellow ground; nothing for other buttons

  QSize sizeHint() const override;
  QSize minimumSizeHint() const override;
  int heightForWidth(int width) const override;

protected:
  void paintEvent(QPaintEvent *) override;
  void mouseReleaseEvent(QMouseEvent *event) override;
  void keyPressEvent(QKeyEvent *event) override;
  void keyReleaseEvent(QKeyEvent *event) override;

  void DrawContent(QPainter &painter, const QRect &rect, const QColor &color, bool underline = false);
  QSize ContentSize(int width = QWIDGETSIZE_MAX) const;

private:
  Qt::Alignment FAlignment = Qt::AlignCenter;
  bool FWordWrap = false, FLinkButton = false, FHighlightLink = false;
};

// A status light that can be clicked: 0 green, 1 red, 2 purple, 3 orange, any other value black.
class TVNCSLed : public QAbstractButton
{
  Q_OBJECT
public:
  explicit TVNCSLed(QWidget *parent = nullptr);
  int LedStatus() const { return FLedStatus; }
  void SetLedStatus(int status);
  QSize sizeHint() const override { return {20, 20}; }

protected:
  void paintEvent(QPaintEvent *) override;

private:
  int FLedStatus = 0;
};

// Shows the window's own picture in the row at its top; its name is "FormIcon".
class TVNFormIcon : public QWidget
{
  Q_OBJECT
public:
  explicit TVNFormIcon(QWidget *parent = nullptr);
  QSize sizeHint() const override { return {24, 20}; }

protected:
  void paintEvent(QPaintEvent *) override;
  void changeEvent(QEvent *event) override;
};
