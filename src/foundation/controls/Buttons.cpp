/*
 * Draws and drives a push button with wrapping text and a link look, a clickable status light and
 * a small view of the window's icon. For the button, ContentSize is the one measure of picture
 * plus text: size hints, heightForWidth and DrawContent build on it. The setters store flags that
 * paintEvent and the measuring read later. A click by mouse, space or Enter first goes through
 * CheckActiveInput; when that returns false, no click follows.
 */
#include "foundation/controls/Buttons.h"

#include "foundation/controls/InputControl.h"
#include "foundation/controls/Painting.h"

#include <QEvent>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QStyle>
#include <QStyleOptionButton>
#include <QStylePainter>

namespace {
constexpr int Height = 25, Margin = 8, Spacing = 5;

bool IsClickKey(const QKeyEvent *event)
{
  return event->key() == Qt::Key_Space || event->key() == Qt::Key_Select;
}
} // namespace

TVNButton::TVNButton(QWidget *parent)
    : QPushButton(parent)
{
  setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
  // Otherwise a dialog would make the button its default as soon as it has the focus; Enter is
  // handled in keyPressEvent instead.
  setAutoDefault(false);
}

void TVNButton::SetAlignment(Qt::Alignment alignment)
{
  FAlignment = alignment;
  update();
}

void TVNButton::SetWordWrap(bool wrap)
{
  FWordWrap = wrap;
  QSizePolicy policy(sizePolicy().horizontalPolicy(), wrap ? QSizePolicy::Preferred : QSizePolicy::Fixed);
  // Without this flag a layout would not ask heightForWidth, and wrapped lines would be cut off.
  policy.setHeightForWidth(wrap);
  setSizePolicy(policy);
  updateGeometry();
}

void TVNButton::SetLinkButton(bool link)
{
  FLinkButton = link;
  // Keeps the rule that only a link button is highlighted. SetHighlightLink(true) therefore works
  // only after SetLinkButton(true).
  FHighlightLink = FHighlightLink && link;
  update();
}

void TVNButton::SetHighlightLink(bool highlight)
{
  FHighlightLink = highlight && FLinkButton;
  update();
}

// A picture 16 wide and 16 high beside text of 60 by 15 gives 16 + 5 + 60 = 81 by 16. The default
// width is so large that text practically never wraps.
QSize TVNButton::ContentSize(int width) const
{
  const int picture = icon().isNull() ? 0 : iconSize().width();
  if (text().isEmpty())
    return {picture, iconSize().height()};
  const int before = picture ? picture + Spacing : 0;
  const int flags = FWordWrap ? Qt::TextWordWrap : 0;
  const QRect room(0, 0, std::max(width - before, 1), QWIDGETSIZE_MAX);
  const QRect size = fontMetrics().boundingRect(room, flags, text());
  return {before + size.width(), std::max(size.height(), picture ? iconSize().height() : 0)};
}

QSize TVNButton::sizeHint() const
{
  const QSize content = ContentSize();
  const int margins = text().isEmpty() ? 10 : 2 * Margin;
  return {std::max(content.width() + margins, Height), std::max(content.height() + 4, Height)};
}

QSize TVNButton::minimumSizeHint() const
{
  const QSize size = sizeHint();
  return FWordWrap ? QSize(std::min(size.width(), 3 * Height), size.height()) : size;
}

int TVNButton::heightForWidth(int width) const
{
  // Takes off the same side margins as paintEvent does for text, so that lines break at the same
  // places. Three lines of 15 need 45 + 4 = 49.
  return std::max(ContentSize(width - 2 * Margin).height() + 4, Height);
}

void TVNButton::DrawContent(QPainter &painter, const QRect &rect, const QColor &color, bool underline)
{
  const QSize size = ContentSize(rect.width());
  // Picture and text are aligned as one block; the text is then drawn from the left within what
  // the picture leaves of it.
  QRect content = QStyle::alignedRect(layoutDirection(), FAlignment | Qt::AlignVCenter,
                                      {std::min(size.width(), rect.width()), rect.height()}, rect);
  if (!icon().isNull()) {
    QRect picture(content.left(), 0, iconSize().width(), iconSize().height());
    picture.moveTop(rect.top() + (rect.height() - picture.height()) / 2);
    icon().paint(&painter, picture, Qt::AlignCenter, isEnabled() ? QIcon::Normal : QIcon::Disabled);
    content.setLeft(picture.right() + 1 + Spacing);
  }
  QFont font = this->font();
  font.setUnderline(underline);
  painter.setFont(font);
  painter.setPen(color);
  painter.drawText(content, Qt::AlignLeft | Qt::AlignVCenter | (FWordWrap ? Qt::TextWordWrap : 0), text());
}

void TVNButton::paintEvent(QPaintEvent *)
{
  QStylePainter painter(this);
  const TCtrlState state = GetCtrlState(this, isDown());
  const bool touched = state == TCtrlState::Hot || state == TCtrlState::Pressed;
  if (!FLinkButton) {
    QStyleOptionButton option;
    initStyleOption(&option);
    painter.drawControl(QStyle::CE_PushButtonBevel, option);
  } else if (FHighlightLink)
    painter.fillRect(rect(), Lighter(VNColor::Hot, 50));
  const QPalette::ColorRole role = FLinkButton && touched ? QPalette::Link : QPalette::ButtonText;
  const int margin = text().isEmpty() ? 0 : Margin;
  DrawContent(painter, rect().adjusted(margin, 0, -margin, 0), palette().color(role), FLinkButton && touched);
}

void TVNButton::mouseReleaseEvent(QMouseEvent *event)
{
  // QAbstractButton clicks on release only if it is still down, so letting it up first cancels the
  // click. Away from the button no click would follow, and the check is not asked.
  if (isDown() && hitButton(event->position().toPoint()) && !CheckActiveInput(this))
    setDown(false);
  QPushButton::mouseReleaseEvent(event);
}

// Enter clicks on the press, the other keys on their release. Enter is not passed on, so a dialog
// does not use it for its default button.
void TVNButton::keyPressEvent(QKeyEvent *event)
{
  const bool enter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
  if (!enter)
    return QPushButton::keyPressEvent(event);
  // One held a little too long in a field must not answer the question that it has opened.
  if (!event->isAutoRepeat() && CheckActiveInput(this))
    click();
}

void TVNButton::keyReleaseEvent(QKeyEvent *event)
{
  // Auto-repeat also sends releases; leaving them out means that the check runs once, when the key
  // is really let go.
  if (isDown() && IsClickKey(event) && !event->isAutoRepeat() && !CheckActiveInput(this))
    setDown(false);
  QPushButton::keyReleaseEvent(event);
}

TVNCSLed::TVNCSLed(QWidget *parent)
    : QAbstractButton(parent)
{
  setFocusPolicy(Qt::NoFocus);
  setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
  setAttribute(Qt::WA_Hover);
}

void TVNCSLed::SetLedStatus(int status)
{
  FLedStatus = status;
  update();
}

void TVNCSLed::paintEvent(QPaintEvent *)
{
  QPainter painter(this);
  const TCtrlState state = GetCtrlState(this, isDown());
  if (state == TCtrlState::Hot || state == TCtrlState::Pressed)
    painter.fillRect(rect(), GetStateFillColor(state));
  DrawLed(painter, rect().adjusted(3, 3, -3, -3), FLedStatus);
}

TVNFormIcon::TVNFormIcon(QWidget *parent)
    : QWidget(parent)
{
  setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
}

void TVNFormIcon::changeEvent(QEvent *event)
{
  QWidget::changeEvent(event);
  // Qt passes a window's icon change on to its child widgets; without the repaint the old icon
  // would stay.
  if (event->type() == QEvent::WindowIconChange)
    update();
}

void TVNFormIcon::paintEvent(QPaintEvent *)
{
  QPainter painter(this);
  window()->windowIcon().paint(&painter, QStyle::alignedRect(Qt::LeftToRight, Qt::AlignCenter, {16, 16}, rect()));
}
