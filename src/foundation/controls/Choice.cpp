/*
 * Adapts Qt's check box, radio button and slider and paints a switch of its own. Each constructor
 * ties Changed to Qt's own signal for the state, so clicks, keys and code all report the same way.
 * The event overrides only decide whether the base class gets to see an event.
 */
#include "foundation/controls/Choice.h"

#include "foundation/controls/Painting.h"

#include <QKeyEvent>
#include <QPainter>
#include <QPen>
#include <QWheelEvent>

TVNCheckbox::TVNCheckbox(QWidget *parent)
    : QCheckBox(parent)
{
  connect(this, &QCheckBox::stateChanged, this, &TVNCheckbox::Changed);
}

void TVNCheckbox::SetReadOnly(bool readOnly)
{
  FReadOnly = readOnly;
  // Without hover the box does not light up under the mouse as if it could be clicked.
  setAttribute(Qt::WA_Hover, !readOnly);
}

void TVNCheckbox::mousePressEvent(QMouseEvent *event)
{
  if (!FReadOnly)
    QCheckBox::mousePressEvent(event);
}

void TVNCheckbox::mouseReleaseEvent(QMouseEvent *event)
{
  if (!FReadOnly)
    QCheckBox::mouseReleaseEvent(event);
}

void TVNCheckbox::keyPressEvent(QKeyEvent *event)
{
  if (event->key() != Qt::Key_Space) {
    // Ignored before the signal goes out, so the key travels on to the parent unless a receiver of
    // KeyDown accepts it.
    event->ignore();
    emit KeyDown(event);
  } else if (!FReadOnly)
    QCheckBox::keyPressEvent(event);
}

void TVNCheckbox::keyReleaseEvent(QKeyEvent *event)
{
  if (!FReadOnly)
    QCheckBox::keyReleaseEvent(event);
}

TVNRadioButton::TVNRadioButton(QWidget *parent)
    : QRadioButton(parent)
{
  // Qt sends toggled for the button that goes off as well; only the one that goes on is reported.
  connect(this, &QRadioButton::toggled, this, [this](bool on) {
    if (on)
      emit Changed();
  });
}

TVNSwitch::TVNSwitch(QWidget *parent)
    : QAbstractButton(parent)
{
  setCheckable(true);
  setFocusPolicy(Qt::StrongFocus);
  setMinimumSize(sizeHint());
  setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
  setAttribute(Qt::WA_Hover);
  connect(this, &QAbstractButton::toggled, this, &TVNSwitch::Changed);
}

void TVNSwitch::paintEvent(QPaintEvent *)
{
  QPainter painter(this);
  painter.setRenderHint(QPainter::Antialiasing);
  if (!isEnabled())
    painter.setOpacity(0.5);
  const bool hot = isEnabled() && underMouse();
  const QRectF track = QRectF(rect()).adjusted(1, 1, -1, -1);
  painter.setPen(QPen(isDown() || hot ? VNColor::HotFrame : hasFocus() ? VNColor::Glyph : VNColor::Frame, 2));
  painter.setBrush(isDown() ? VNColor::HotFrame : hot ? VNColor::Hot : QColor(Qt::white));
  painter.drawRoundedRect(track, track.height() / 2, track.height() / 2);
  // In the usual 36 by 18 the track is 34 by 16 and the knob 16 - 6 = 10 wide. Its left edge is at
  // 4 when off and at 35 - 3 - 10 = 22 when on.
  const qreal side = track.height() - 6;
  const qreal left = isChecked() ? track.right() - 3 - side : track.left() + 3;
  painter.setPen(Qt::NoPen);
  painter.setBrush(isChecked() ? VNColor::Rgb(0x00E000) : VNColor::Rgb(0xE00000));
  painter.drawEllipse(QRectF(left, track.top() + 3, side, side));
}

TVNTrackBar::TVNTrackBar(QWidget *parent)
    : QSlider(Qt::Horizontal, parent)
{
  connect(this, &QSlider::valueChanged, this, &TVNTrackBar::Changed);
}

void TVNTrackBar::wheelEvent(QWheelEvent *event)
{
  // An ignored wheel event goes to the parent, so a page scrolls on instead of changing a value in
  // passing.
  if (hasFocus())
    QSlider::wheelEvent(event);
  else
    event->ignore();
}
