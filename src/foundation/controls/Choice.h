#pragma once
// Controls with which the user chooses. Changed comes whenever the state changes, also when code sets it; a window that
// fills its controls and wants to hear nothing blocks the signal (QSignalBlocker).

#include <QAbstractButton>
#include <QCheckBox>
#include <QRadioButton>
#include <QSlider>

class TVNCheckbox : public QCheckBox
{
  Q_OBJECT
public:
  explicit TVNCheckbox(QWidget *parent = nullptr);
  void SetReadOnly(bool readOnly); // ignores clicks and keys; code can still set it

signals:
  void Changed();
  void KeyDown(QKeyEvent *event); // every key but the space, which switches the box

protected:
  void mousePressEvent(QMouseEvent *event) override;
  void mouseReleaseEvent(QMouseEvent *event) override;
  void keyPressEvent(QKeyEvent *event) override;
  void keyReleaseEvent(QKeyEvent *event) override;

private:
  bool FReadOnly = false;
};

class TVNRadioButton : public QRadioButton
{
  Q_OBJECT
public:
  explicit TVNRadioButton(QWidget *parent = nullptr);

signals:
  void Changed(); // this one was chosen; the one that it replaces tells nothing
};

// Off is red and left, on is green and right.
class TVNSwitch : public QAbstractButton
{
  Q_OBJECT
public:
  using TNeedsLabel = void;
  explicit TVNSwitch(QWidget *parent = nullptr);
  void SwitchState() { toggle(); }
  QSize sizeHint() const override { return {36, 18}; }

signals:
  void Changed();

protected:
  void paintEvent(QPaintEvent *) override;
};

// A click on the track moves the thumb there.
class TVNTrackBar : public QSlider
{
  Q_OBJECT
public:
  explicit TVNTrackBar(QWidget *parent = nullptr);

signals:
  void Changed();

protected:
  void wheelEvent(QWheelEvent *event) override; // only while it has the focus
};
