#include "foundation/controls/VNCustomEdit.h"

#include "foundation/controls/Pictures.h"
#include "foundation/text/MLTranslate.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Feedback.h"

#include <QAbstractButton>
#include <QStyle>
#include <QStyleOptionFrame>
#include <QStylePainter>

namespace {
QPointer<TVNCustomEdit> ReturningEdit;

// Qt gives a widget the focus before its mouse press, and cannot take it back. So while an edit keeps the focus because
// of a wrong text, the press that would have left it does nothing: no box is checked, no other record chosen.
class TPressGuard : public QObject
{
public:
  using QObject::QObject;

private:
  bool eventFilter(QObject *watched, QEvent *event) override
  {
    if (event->type() != QEvent::MouseButtonPress && event->type() != QEvent::MouseButtonDblClick)
      return false;
    const auto *widget = qobject_cast<QWidget *>(watched);
    if (!widget || DiscardsInput(widget) || dynamic_cast<const TVNFehlerHintPanel *>(widget))
      return false;
    if (ReturningEdit)
      return widget != ReturningEdit && widget->window() == ReturningEdit->window();
    return ActsWithoutFocus(*widget) && !CheckActiveInput(widget);
  }

  static bool ActsWithoutFocus(const QWidget &widget)
  {
    const bool acts = qobject_cast<const QAbstractButton *>(&widget) || qobject_cast<const QTabBar *>(&widget);
    return acts && widget.isEnabled() && !(widget.focusPolicy() & Qt::ClickFocus) &&
           !widget.isAncestorOf(QApplication::focusWidget()) && widget.parentWidget() != QApplication::focusWidget();
  }
};

void InstallPressGuard()
{
  static QPointer<TPressGuard> guard;
  if (!guard) {
    guard = new TPressGuard(qApp);
    qApp->installEventFilter(guard);
  }
}
} // namespace

TVNCustomEdit::TVNCustomEdit(QWidget *parent)
    : TVNInput<QLineEdit>(parent)
{
  InstallPressGuard();
  connect(this, &QLineEdit::textChanged, this, [this] {
    if (!hasFocus() && !isModified()) // a text from the program shows how it begins
      home(false);
  });
  connect(this, &QLineEdit::textChanged, this, &TVNCustomEdit::Changed);
}

TVNCustomEdit *TVNCustomEdit::Returning()
{
  return ReturningEdit;
}

bool TVNCustomEdit::IsNull() const
{
  return text().isEmpty();
}

void TVNCustomEdit::ShowTextRight()
{
  QMetaObject::invokeMethod(
      this, [this] { end(false); }, Qt::QueuedConnection);
}

void TVNCustomEdit::SetButton(QAction *&button, ActionPosition position, const QString &picture, const MLText &hint,
                              TButtonSignal click)
{
  if (!button) {
    button = addAction(QIcon(), position);
    connect(button, &QAction::triggered, this, click);
  }
  button->setIcon(GetPicture(picture));
  button->setToolTip(MLTranslate(hint));
  button->setVisible(!picture.isEmpty());
}

void TVNCustomEdit::SetLeftButton(const QString &picture, const MLText &hint)
{
  SetButton(FLeftButton, LeadingPosition, picture, hint, &TVNCustomEdit::LeftButtonClick);
}

void TVNCustomEdit::SetRightButton(const QString &picture, const MLText &hint)
{
  SetButton(FRightButton, TrailingPosition, picture, hint, &TVNCustomEdit::RightButtonClick);
  FRightButton->setShortcuts({Qt::Key_F4, Qt::ALT | Qt::Key_Down});
  FRightButton->setShortcutContext(Qt::WidgetShortcut);
}

QString TVNCustomEdit::TypedWith(const QString &typed) const
{
  QString result = text();
  const int start = hasSelectedText() ? selectionStart() : cursorPosition();
  return result.replace(start, selectedText().size(), typed);
}

bool TVNCustomEdit::Accepts(const QString &typed)
{
  const bool isFull = FMaxLength > 0 && text().size() >= FMaxLength; // whatever is selected
  const bool accepted =
      !isFull && std::all_of(typed.begin(), typed.end(), [this](QChar key) { return IsValidChar(key); });
  if (!accepted)
    Beep();
  return accepted;
}

void TVNCustomEdit::keyPressEvent(QKeyEvent *event)
{
  if (event->key() == Qt::Key_Escape) {
    event->setAccepted(isUndoAvailable()); // else it may close the menu that the edit is in
    undo();
    deselect();
  } else if (!IsTypedText(*event) || Accepts(event->text()))
    QLineEdit::keyPressEvent(event);
}

void TVNCustomEdit::inputMethodEvent(QInputMethodEvent *event)
{
  if (event->commitString().isEmpty() || Accepts(event->commitString()))
    QLineEdit::inputMethodEvent(event);
  else
    QGuiApplication::inputMethod()->reset();
}

// What the program has put there is replaced by typing, however he has come, unless by a click into the text. In a
// search, where the button stands before the text, a click begins the next one, too.
void TVNCustomEdit::focusInEvent(QFocusEvent *event)
{
  TVNInput::focusInEvent(event);
  if (event->reason() != Qt::MouseFocusReason && !isModified() && !hasSelectedText() && cursorPosition() == 0)
    selectAll();
  if (event->reason() == Qt::MouseFocusReason && FLeftButton) // after the click has set the caret
    QMetaObject::invokeMethod(this, &QLineEdit::selectAll, Qt::QueuedConnection);
}

void TVNCustomEdit::focusOutEvent(QFocusEvent *event)
{
  TVNInput::focusOutEvent(event);
  const bool windowChanged = event->reason() == Qt::ActiveWindowFocusReason || event->reason() == Qt::PopupFocusReason;
  if (windowChanged || !isVisible() || ReturningEdit || DiscardsInput(QApplication::focusWidget()))
    return;
  RunGuarded([this] {
    if (CheckInput() && !text().isEmpty())
      emit Exited();
  });
}

bool TVNCustomEdit::focusNextPrevChild(bool next)
{
  return !CheckInput() || QLineEdit::focusNextPrevChild(next);
}

bool TVNCustomEdit::CheckInput()
{
  if (isReadOnly())
    return true;
  if (const QString trimmed = text().trimmed(); trimmed != text())
    setText(trimmed);
  if (text().isEmpty())
    ClearValue();
  else if (const QString fault = FaultOfText(); !fault.isEmpty()) {
    ShowFormatFehler(fault);
    return false;
  }
  if (IsFormatFehler()) // an error that the window has shown stays
    HideFehler();
  return true;
}

QString TVNCustomEdit::FaultOfText()
{
  const auto fault = [this]() -> QString {
    if (FMaxLength > 0 && text().size() > FMaxLength)
      return MLTranslate("Maximale Laenge der Eingabe") + ": " + QString::number(FMaxLength);
    return TextToValue() ? QString() : MLTranslate("Ungueltige Eingabe");
  };
  if (const QString found = fault(); !found.isEmpty())
    return found;
  ValueToText(); // the new text may be longer
  return fault();
}

void TVNCustomEdit::ShowFormatFehler(const QString &message)
{
  Beep();
  ShowFehler(message);
  Hint()->IsFormatFehler = true;
  if (std::exchange(ReturningEdit, this))
    return;
  const auto returnFocus = [this, cursor = cursorPosition()] {
    setFocus(Qt::OtherFocusReason);
    setCursorPosition(cursor);
    ReturningEdit = nullptr;
  };
  QMetaObject::invokeMethod(this, returnFocus, Qt::QueuedConnection);
}

void TVNCustomEdit::paintEvent(QPaintEvent *event)
{
  const QString shown = hasFocus() ? text() : DisplayText();
  if (shown == text()) {
    TVNInput::paintEvent(event);
    return;
  }
  QStyleOptionFrame option;
  initStyleOption(&option);
  QStylePainter painter(this);
  painter.drawPrimitive(QStyle::PE_PanelLineEdit, option);
  constexpr int TextSpace = 2; // as QLineEdit keeps it
  const QRect place = style()
                          ->subElementRect(QStyle::SE_LineEditContents, &option, this)
                          .marginsRemoved(textMargins())
                          .adjusted(TextSpace, 0, -TextSpace, 0);
  painter.drawItemText(place, int(alignment() & Qt::AlignHorizontal_Mask) | Qt::AlignVCenter | Qt::TextSingleLine,
                       palette(), isEnabled(), shown, QPalette::Text);
}
