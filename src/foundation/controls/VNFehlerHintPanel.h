#pragma once

#include <QLabel>
#include <QPointer>

// The error bubble: a small coloured text below or above a place of its parent. A click hides it. Given a control, it
// stays at that control, wherever the layout moves it.
class TVNFehlerHintPanel : public QLabel
{
  Q_OBJECT
public:
  explicit TVNFehlerHintPanel(QWidget *parent, QWidget *control = nullptr);

  // Below the rectangle, which is in coordinates of the parent, or above it. An empty rectangle hides the bubble.
  void ActivateHintFromRect(const QRect &rect, const QString &hint, bool onTop, bool autoOnTop);
  void MovePanel(const QRect &rect); // the text shown before at another place

  void ShowFehlerText(const QString &text); // at the control
  void HideFehlerText();

  bool IsFehler = false;       // an error text is shown
  bool IsFormatFehler = false; // raised by the control's own check
  QString LastFehlertext;

protected:
  bool eventFilter(QObject *watched, QEvent *event) override;
  void mousePressEvent(QMouseEvent *) override { hide(); }

private:
  QSize MeasureText(const QString &text, int widest) const;
  void PlaceAtControl();
  void ChooseParent();

  QPointer<QWidget> FControl;
};
