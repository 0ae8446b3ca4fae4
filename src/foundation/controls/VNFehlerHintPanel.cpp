#include "foundation/controls/VNFehlerHintPanel.h"

#include "foundation/controls/Style.h"

#include <QAbstractScrollArea>
#include <QEvent>
#include <QLineEdit>

namespace {
constexpr int HorzSpace = 6, VertSpace = 4, EdgeSpace = 2;

bool IsScrolledContent(const QWidget *widget)
{
  const QWidget *viewport = widget->parentWidget();
  return viewport && qobject_cast<const QAbstractScrollArea *>(viewport->parentWidget());
}
} // namespace

TVNFehlerHintPanel::TVNFehlerHintPanel(QWidget *parent, QWidget *control)
    : QLabel(parent),
      FControl(control)
{
  setObjectName("FehlerHintPanel");
  setTextFormat(Qt::PlainText);
  setAutoFillBackground(true);
  setMargin(EdgeSpace);
  QPalette colors = palette();
  colors.setColor(QPalette::Window, VNColor::Error);
  colors.setColor(QPalette::WindowText, VNColor::Text);
  setPalette(colors);
  hide();
  if (control)
    connect(control, &QObject::destroyed, this, &QObject::deleteLater);
  if (const auto *edit = qobject_cast<QLineEdit *>(control)) // it covers the next field, which may be filled in next
    connect(edit, &QLineEdit::textEdited, this, [this] {
      if (!IsFormatFehler)
        hide();
    });
}

QSize TVNFehlerHintPanel::MeasureText(const QString &text, int widest) const
{
  const QRect limit(0, 0, std::max(1, widest - HorzSpace), QWIDGETSIZE_MAX);
  return fontMetrics().boundingRect(limit, Qt::TextWordWrap | Qt::TextExpandTabs, text).size() +
         QSize(HorzSpace, VertSpace);
}

void TVNFehlerHintPanel::ActivateHintFromRect(const QRect &rect, const QString &hint, bool onTop, bool autoOnTop)
{
  if (rect.isEmpty()) {
    hide();
    return;
  }
  const QSize room = parentWidget()->size();
  const QSize size = MeasureText(hint, room.width() - 2 * EdgeSpace);
  setWordWrap(size.height() > fontMetrics().height() + VertSpace);
  setText(hint);

  const int above = rect.top() - size.height(), lowest = room.height() - size.height() - EdgeSpace;
  int top = onTop ? above : rect.top() + rect.height();
  if (top + size.height() > room.height())
    top = autoOnTop && above >= -(size.height() / 2) ? above : lowest;
  int left = rect.left() + 1;
  if (left + size.width() > room.width())
    left = room.width() - size.width() - EdgeSpace;
  setGeometry(QRect(QPoint(std::max(0, left), std::max(0, top)), size));

  LastFehlertext = hint;
  IsFehler = true;
  show();
  raise();
}

void TVNFehlerHintPanel::MovePanel(const QRect &rect)
{
  ActivateHintFromRect(rect, LastFehlertext, false, true);
}

void TVNFehlerHintPanel::ShowFehlerText(const QString &text)
{
  LastFehlertext = text;
  IsFehler = true;
  PlaceAtControl();
}

void TVNFehlerHintPanel::HideFehlerText()
{
  IsFehler = IsFormatFehler = false;
  LastFehlertext.clear();
  hide();
}

// The nearest panel around the control that has room for the bubble below it, else above it, so that it covers no text.
// Above it covers the field before, which may have a bubble of its own.
void TVNFehlerHintPanel::ChooseParent()
{
  const QSize size = MeasureText(LastFehlertext, QWIDGETSIZE_MAX);
  QWidget *panel = FControl->parentWidget(), *above = nullptr;
  for (;; panel = panel->parentWidget()) {
    const QRect place(FControl->mapTo(panel, QPoint()), FControl->size());
    const bool isWide = panel->width() >= size.width();
    if (isWide && place.bottom() + size.height() < panel->height())
      break;
    if (isWide && !above && place.top() >= size.height())
      above = panel;
    if (panel->isWindow() || IsScrolledContent(panel)) {
      panel = above ? above : panel;
      break;
    }
  }
  if (panel != parentWidget())
    setParent(panel);
  for (QWidget *widget = FControl; widget != panel; widget = widget->parentWidget())
    widget->installEventFilter(this);
}

void TVNFehlerHintPanel::PlaceAtControl()
{
  if (!FControl || !FControl->parentWidget())
    return;
  ChooseParent();
  if (FControl->isVisibleTo(parentWidget()))
    MovePanel(QRect(FControl->mapTo(parentWidget(), QPoint()), FControl->size()));
}

bool TVNFehlerHintPanel::eventFilter(QObject *, QEvent *event)
{
  if (event->spontaneous()) // the window was minimised or brought back
    return false;
  const bool follows = event->type() == QEvent::Move || event->type() == QEvent::Resize;
  if (event->type() == QEvent::Hide)
    hide();
  else if (IsFehler && (event->type() == QEvent::Show || (follows && isVisibleTo(parentWidget()))))
    PlaceAtControl();
  return false;
}
