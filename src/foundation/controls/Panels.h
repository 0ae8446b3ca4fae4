#pragma once
// Panels and labels.

#include <QFrame>
#include <QLabel>
#include <QProgressBar>
#include <QScrollArea>
#include <QSplitter>

enum TEllipsisKind { ekNone, ekEnd, ekPath }; // how a text that is too long is shortened

// The ground of all panels: a fill colour, lines on some of its sides, a caption.
class TVNPanel : public QFrame
{
  Q_OBJECT
  Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
public:
  explicit TVNPanel(QWidget *parent = nullptr);
  QString Caption() const { return FCaption; }
  void SetCaption(const QString &caption);
  void SetFillColor(const QColor &color); // an invalid colour: nothing is filled
  void SetFrameSides(Qt::Edges sides);
  virtual QWidget *Content() { return this; } // where the panel's controls stand

protected:
  void paintEvent(QPaintEvent *) override;
  virtual void CaptionChanged() { update(); }

private:
  QString FCaption;
  QColor FFillColor;
  Qt::Edges FFrameSides;
};

// A plain part of a window: columns of a sub-menu, rows of buttons.
class TVNMenuPanel : public TVNPanel
{
  Q_OBJECT
public:
  explicit TVNMenuPanel(QWidget *parent = nullptr);
};

// White, with a frame: what a window works on.
class TVNWorkPanel : public TVNPanel
{
  Q_OBJECT
public:
  explicit TVNWorkPanel(QWidget *parent = nullptr);
};

// A heading over the full width.
class TVNHeaderPanel : public TVNPanel
{
  Q_OBJECT
public:
  explicit TVNHeaderPanel(QWidget *parent = nullptr);
  void SetHighlightHeader(bool highlight);
  QSize sizeHint() const override;

protected:
  void paintEvent(QPaintEvent *event) override;
};

// A framed text.
class TVNTextPanel : public TVNPanel
{
  Q_OBJECT
public:
  explicit TVNTextPanel(QWidget *parent = nullptr);
  int CalcTextWidth() const;
  QSize sizeHint() const override;

protected:
  void paintEvent(QPaintEvent *event) override;
};

// A text as it is, never read as HTML. With an ellipsis it may become narrower than its text.
class TVNLabel : public QLabel
{
  Q_OBJECT
public:
  explicit TVNLabel(QWidget *parent = nullptr);
  void SetEllipsis(TEllipsisKind ellipsis);
  // The label becomes the caption of the control: hidden and disabled with it.
  void SetControl(QWidget *control);
  QSize minimumSizeHint() const override;

protected:
  void paintEvent(QPaintEvent *event) override;
  bool eventFilter(QObject *control, QEvent *event) override;

private:
  TEllipsisKind FEllipsis = ekNone;
};

class TVNProgressbar : public QProgressBar
{
  Q_OBJECT
public:
  explicit TVNProgressbar(QWidget *parent = nullptr);
  QString StatusText() const { return FStatusText; }
  void SetStatusText(const QString &text); // shown over the bar
  void SetProgressColor(const QColor &color);
  void SetEllipsis(TEllipsisKind ellipsis);
  QSize sizeHint() const override { return {120, 21}; }

protected:
  void paintEvent(QPaintEvent *event) override;

private:
  QString FStatusText;
  TEllipsisKind FEllipsis = ekNone;
};

// Scrolls its content, but not by the wheel: a wheel that meant a list must not move the page under it.
class TVNScrollbox : public QScrollArea
{
  Q_OBJECT
public:
  explicit TVNScrollbox(QWidget *parent = nullptr);

protected:
  void wheelEvent(QWheelEvent *event) override;
};

class TVNImage : public QLabel
{
  Q_OBJECT
public:
  explicit TVNImage(QWidget *parent = nullptr);
  void SetPicture(const QIcon &picture, const QSize &size);

protected:
  void paintEvent(QPaintEvent *event) override;

private:
  QIcon FPicture;
};

class TVNSplitter : public QSplitter
{
  Q_OBJECT
public:
  using QSplitter::QSplitter;
};

// The line at the bottom of a window; its fields stand from left to right in the order in which they were added.
class TVNStatusLine : public TVNPanel
{
  Q_OBJECT
public:
  explicit TVNStatusLine(QWidget *parent = nullptr);
  QSize sizeHint() const override;
};
