/*
 * Draws the panels, labels, progress bar and status line that windows are built from. TVNPanel
 * paints its fill and then the lines on its sides; the panels derived from it set these in their
 * constructors, and those with a text draw it over them. Label and progress bar share the ways of
 * shortening a text, with ElidePath for paths. Setters store a value and ask for a repaint, and
 * also for a new layout where the size depends on it.
 */
#include "foundation/controls/Panels.h"

#include "foundation/controls/Painting.h"

#include <QEvent>
#include <QLayout>
#include <QPainter>
#include <QWheelEvent>

TVNPanel::TVNPanel(QWidget *parent)
    : QFrame(parent)
{
}

void TVNPanel::SetCaption(const QString &caption)
{
  // An unchanged caption costs no new layout, so a window may set it as often as it likes.
  if (FCaption == caption)
    return;
  FCaption = caption;
  // Derived panels compute their size hint from the caption, so the layout must ask again.
  updateGeometry();
  CaptionChanged();
}

void TVNPanel::SetFillColor(const QColor &color)
{
  FFillColor = color;
  update();
}

void TVNPanel::SetFrameSides(Qt::Edges sides)
{
  FFrameSides = sides;
  update();
}

void TVNPanel::paintEvent(QPaintEvent *)
{
  QPainter painter(this);
  if (FFillColor.isValid())
    painter.fillRect(rect(), FFillColor);
  // The last row and column of pixels, so that the lower and right lines lie inside the widget.
  const int right = width() - 1, bottom = height() - 1;
  const std::pair<Qt::Edge, QRect> lines[] = {{Qt::TopEdge, {0, 0, width(), 1}},
                                              {Qt::BottomEdge, {0, bottom, width(), 1}},
                                              {Qt::LeftEdge, {0, 0, 1, height()}},
                                              {Qt::RightEdge, {right, 0, 1, height()}}};
  for (const auto &[edge, line] : lines)
    if (FFrameSides & edge)
      painter.fillRect(line, VNColor::Frame);
}

TVNMenuPanel::TVNMenuPanel(QWidget *parent)
    : TVNPanel(parent)
{
}

TVNWorkPanel::TVNWorkPanel(QWidget *parent)
    : TVNPanel(parent)
{
  SetFillColor(Qt::white);
  SetFrameSides(Qt::TopEdge | Qt::BottomEdge | Qt::LeftEdge | Qt::RightEdge);
}

TVNHeaderPanel::TVNHeaderPanel(QWidget *parent)
    : TVNPanel(parent)
{
  SetFillColor(VNColor::Normal);
  SetFrameSides(Qt::TopEdge | Qt::BottomEdge | Qt::LeftEdge | Qt::RightEdge);
  setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
}

void TVNHeaderPanel::SetHighlightHeader(bool highlight)
{
  // The same light shade that DrawHeaderBackground gives a highlighted header in its normal state.
  SetFillColor(highlight ? Lighter(VNColor::Normal, 25) : VNColor::Normal);
}

QSize TVNHeaderPanel::sizeHint() const
{
  // The 16 are the two margins of 8 that paintEvent keeps beside the text.
  return {fontMetrics().horizontalAdvance(Caption()) + 16, 21};
}

void TVNHeaderPanel::paintEvent(QPaintEvent *event)
{
  // The ground comes first, or its fill would cover the text.
  TVNPanel::paintEvent(event);
  QPainter painter(this);
  painter.drawText(rect().adjusted(8, 0, -8, 0), Qt::AlignCenter, Caption());
}

TVNTextPanel::TVNTextPanel(QWidget *parent)
    : TVNPanel(parent)
{
  SetFrameSides(Qt::TopEdge | Qt::BottomEdge | Qt::LeftEdge | Qt::RightEdge);
  setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
}

int TVNTextPanel::CalcTextWidth() const
{
  return fontMetrics().horizontalAdvance(Caption());
}

QSize TVNTextPanel::sizeHint() const
{
  // A text 30 wide asks for the least width of 60, one 100 wide for 112.
  return {std::max(CalcTextWidth() + 12, 60), std::max(fontMetrics().height() + 6, 21)};
}

void TVNTextPanel::paintEvent(QPaintEvent *event)
{
  TVNPanel::paintEvent(event);
  QPainter painter(this);
  painter.setPen(palette().color(QPalette::WindowText));
  painter.drawText(rect(), Qt::AlignCenter, Caption());
}

TVNLabel::TVNLabel(QWidget *parent)
    : QLabel(parent)
{
  setTextFormat(Qt::PlainText);
}

void TVNLabel::SetEllipsis(TEllipsisKind ellipsis)
{
  FEllipsis = ellipsis;
  // minimumSizeHint depends on the ellipsis, so the layout has to ask again.
  updateGeometry();
  update();
}

void TVNLabel::SetControl(QWidget *control)
{
  // The control must not be null. The label takes over its present state here and follows later
  // changes through eventFilter.
  setBuddy(control);
  control->installEventFilter(this);
  // isHidden asks only whether the control itself was hidden. isVisible would also be false while
  // its window is not yet shown, and would hide the label with it.
  setVisible(!control->isHidden());
  setEnabled(control->isEnabled());
}

bool TVNLabel::eventFilter(QObject *control, QEvent *event)
{
  auto *widget = static_cast<QWidget *>(control);
  // These two events come when the control itself is shown or hidden, even if its parent is not
  // visible, as on a page that is turned away.
  if (event->type() == QEvent::ShowToParent || event->type() == QEvent::HideToParent)
    setVisible(!widget->isHidden());
  else if (event->type() == QEvent::EnabledChange)
    setEnabled(widget->isEnabled());
  // The label only watches; the control still gets the event.
  return false;
}

QSize TVNLabel::minimumSizeHint() const
{
  const QSize size = QLabel::minimumSizeHint();
  // Lets a layout squeeze the label down to 20 pixels; a shorter text keeps its own smaller width.
  return FEllipsis == ekNone ? size : QSize(std::min(size.width(), 20), size.height());
}

void TVNLabel::paintEvent(QPaintEvent *event)
{
  if (FEllipsis == ekNone)
    return QLabel::paintEvent(event);
  QPainter painter(this);
  const QRect room = contentsRect();
  const QString shown = FEllipsis == ekPath ? ElidePath(fontMetrics(), text(), room.width())
                                            : fontMetrics().elidedText(text(), Qt::ElideRight, room.width());
  painter.setPen(palette().color(QPalette::WindowText));
  painter.drawText(room, int(alignment()) | Qt::TextSingleLine, shown);
}

TVNProgressbar::TVNProgressbar(QWidget *parent)
    : QProgressBar(parent)
{
  // Qt's own percentage text is off, since paintEvent draws the status text in its place.
  setTextVisible(false);
  setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
  SetProgressColor(VNColor::Progress);
}

void TVNProgressbar::SetStatusText(const QString &text)
{
  if (FStatusText == text)
    return;
  FStatusText = text;
  update();
}

void TVNProgressbar::SetProgressColor(const QColor &color)
{
  QPalette colors = palette();
  colors.setColor(QPalette::Highlight, color);
  setPalette(colors);
}

void TVNProgressbar::SetEllipsis(TEllipsisKind ellipsis)
{
  FEllipsis = ellipsis;
  update();
}

void TVNProgressbar::paintEvent(QPaintEvent *event)
{
  QProgressBar::paintEvent(event);
  // A vertical bar shows no status text.
  if (FStatusText.isEmpty() || orientation() == Qt::Vertical)
    return;
  QPainter painter(this);
  const QRect room = rect().adjusted(3, 0, -3, 0);
  QString shown = FStatusText;
  if (FEllipsis == ekEnd)
    shown = fontMetrics().elidedText(shown, Qt::ElideRight, room.width());
  else if (FEllipsis == ekPath)
    shown = ElidePath(fontMetrics(), shown, room.width());
  painter.setPen(palette().color(QPalette::Active, QPalette::WindowText)); // it tells of work in a disabled window too
  // Without an ellipsis a long text is not cut at the margins but runs on past them.
  painter.drawText(room, Qt::AlignCenter | Qt::TextSingleLine | Qt::TextDontClip, shown);
}

TVNScrollbox::TVNScrollbox(QWidget *parent)
    : QScrollArea(parent)
{
  setWidgetResizable(true);
  setWidget(new QWidget);
  // Must follow setWidget, which turns the filling of the content's background on. With both off,
  // what lies behind shows through.
  for (QWidget *ground : {viewport(), widget()})
    ground->setAutoFillBackground(false);
}

void TVNScrollbox::wheelEvent(QWheelEvent *event)
{
  // An ignored wheel event goes on to the parent.
  event->ignore();
}

TVNImage::TVNImage(QWidget *parent)
    : QLabel(parent)
{
}

void TVNImage::SetPicture(const QIcon &picture, const QSize &size)
{
  FPicture = picture;
  setMinimumSize(size);
  update();
}

void TVNImage::paintEvent(QPaintEvent *event)
{
  // Without a picture it behaves as a plain label.
  if (FPicture.isNull())
    return QLabel::paintEvent(event);
  QPainter painter(this);
  FPicture.paint(&painter, rect());
}

TVNStatusLine::TVNStatusLine(QWidget *parent)
    : TVNPanel(parent)
{
  SetFillColor(VNColor::Normal);
  SetFrameSides(Qt::TopEdge);
  setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
  auto *line = new QHBoxLayout(this);
  line->setContentsMargins(6, 1, 6, 0);
  // The upper margin of 1 keeps the fields off the frame line.
  line->setSpacing(6);
  line->setAlignment(Qt::AlignLeft);
}

QSize TVNStatusLine::sizeHint() const
{
  return {TVNPanel::sizeHint().width(), 21};
}
