#include "platform/grid/GridCellEdit.h"

#include "platform/grid/GridPick.h"
#include "platform/windows/Abort.h"
#include "platform/windows/AtWork.h"
#include "platform/windows/Feedback.h"

#include <QClipboard>
#include <QEvent>
#include <QFocusEvent>
#include <QGuiApplication>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QScreen>
#include <QToolButton>

TGridCellEdit::TGridCellEdit(TGridEditor &editor, const QVariant &value, QWidget *parent)
    : QLineEdit(parent),
      FEditor(editor)
{
  setFrame(false);
  setAutoFillBackground(true); // covers the old text
  setReadOnly(editor.ReadOnly);
  setAlignment(editor.Alignment() | Qt::AlignVCenter);
  if (editor.MaxLength > 0)
    setMaxLength(editor.MaxLength);
  if (editor.Button() != TGridButton::None) {
    FButton = new QToolButton(this);
    FButton->setFocusPolicy(Qt::NoFocus);
    FButton->setCursor(Qt::ArrowCursor);
    FButton->setAutoRaise(true);
    if (editor.Button() == TGridButton::DropDown)
      FButton->setArrowType(Qt::DownArrow);
    else
      FButton->setText(QStringLiteral("..."));
    Connect(FButton, &QToolButton::clicked, this, [this] { PressButton(); });
  }
  SetValue(value);
  connect(this, &QLineEdit::textEdited, this, [this] {
    FPicked.reset();
    CloseDropDown(); // the text counts now, not the entry that the list shows
    emit Changed();
  });
}

TGridCellEdit::~TGridCellEdit() = default;

void TGridCellEdit::SetValue(const QVariant &value)
{
  FValue = value;
  FPicked.reset();
  FChoosing = false;
  setText(FEditor.EditText(value));
  setModified(false);
  selectAll(); // what is typed replaces it
}

bool TGridCellEdit::IsAllMarked() const
{
  return hasSelectedText() && selectedText() == text();
}

void TGridCellEdit::KeepMarked(const std::function<void()> &change)
{
  const bool wasAll = IsAllMarked();
  const int caret = cursorPosition(), anchor = hasSelectedText() ? selectionStart() + selectionEnd() - caret : caret;
  change();
  if (wasAll)
    return selectAll();
  setCursorPosition(anchor);
  cursorForward(true, caret - anchor);
}

TGridInput TGridCellEdit::Input() const
{
  TGridInput input = FPicked ? TGridInput{true, *FPicked, {}} : FEditor.TextOver(FValue, text());
  if (input.Valid && FEditor.OnValidate)
    FEditor.OnValidate(input);
  return input;
}

bool TGridCellEdit::CheckInput()
{
  return !OnStore || RunGuarded(OnStore);
}

void TGridCellEdit::Dismiss(QWidget *next)
{
  OnLeave = {};
  CloseDropDown();
  if (hasFocus())
    next->setFocus();
  hide();
  setModified(false);
  blockSignals(true); // it may be in the middle of a key, which does nothing more
  DeleteAfterWork(*this);
}

void TGridCellEdit::Type(const QString &text)
{
  selectAll();
  InsertText(text);
}

// --- typing

void TGridCellEdit::InsertText(const QString &text)
{
  if (isReadOnly())
    return;
  QString rest = this->text();
  const int caret = hasSelectedText() ? selectionStart() : cursorPosition();
  rest.remove(caret, selectedText().size());
  if (text.size() == 1 && !FEditor.IsValidChar(rest, caret, text[0])) {
    if (FEditor.BeepOnError)
      Beep();
    return;
  }
  setModified(true);
  insert(text);
  if (!isModified())
    return; // the window refused to begin the edit, and is not asked again
  setModified(true);
  FPicked.reset();
  if (FEditor.CompletesText())
    CompletePrefix();
  else
    CloseDropDown();
  emit Changed();
}

void TGridCellEdit::keyPressEvent(QKeyEvent *event)
{
  RunGuarded([&] {
    if (HandleListKey(*event) || (OnKey && OnKey(*event)))
      return;
    const QString text = event->text();
    const bool command = event->modifiers() & (Qt::ControlModifier | Qt::AltModifier);
    if (event->matches(QKeySequence::Paste))
      InsertText(QGuiApplication::clipboard()->text().simplified());
    else if (!command && !text.isEmpty() && text[0].isPrint())
      InsertText(text);
    else
      QLineEdit::keyPressEvent(event);
  });
  event->accept();
}

// The text typed so far is completed to the first entry of the list that begins with it.
void TGridCellEdit::CompletePrefix()
{
  DropDown();
  const QString typed = text().left(cursorPosition());
  if (!FDropDown || typed.isEmpty() || !FDropDown->SelectPrefix(typed)) {
    CloseDropDown(); // Enter must not take another entry than the typed one
    return;
  }
  FPicked = FDropDown->Selected();
  FChoosing = false;
  setText(FEditor.EditText(*FPicked));
  if (text() == FEditor.EditText(FValue)) { // of several with this text it is the stored one
    FPicked = FValue;
    FDropDown->Select(FValue);
  }
  setModified(true);
  setSelection(static_cast<int>(text().size()), static_cast<int>(typed.size() - text().size()));
}

// --- the list

void TGridCellEdit::PressButton()
{
  if (FEditor.Button() == TGridButton::Dots)
    FEditor.OnButtonClick();
  else if (IsDroppedDown())
    CloseDropDown();
  else
    DropDown();
}

void TGridCellEdit::DropDown()
{
  if (IsDroppedDown() || isReadOnly())
    return;
  if (!FDropDown)
    FDropDown = FEditor.CreateDropDown();
  if (!FDropDown)
    return;
  QWidget *list = FDropDown->Widget();
  list->setParent(this, Qt::ToolTip | Qt::FramelessWindowHint);
  list->setFocusPolicy(Qt::NoFocus);
  list->setFont(font());
  FDropDown->OnPicked = [this] { TakePicked(); };
  FChoosing = false;
  const TGridInput typed = isModified() ? FEditor.TextOver(FValue, text()) : TGridInput{false, {}, {}};
  FDropDown->Select(typed.Valid ? typed.Value : FPicked.value_or(FValue));
  const QSize size = FDropDown->Size(width());
  QPoint place = mapToGlobal(QPoint(0, height()));
  const QRect area = screen()->availableGeometry();
  if (place.y() + size.height() > area.bottom())
    place.setY(mapToGlobal(QPoint(0, 0)).y() - size.height());
  place.setX(std::max(area.left(), std::min(place.x(), area.right() - size.width())));
  list->setGeometry(QRect(place, size));
  list->show();
}

void TGridCellEdit::CloseDropDown()
{
  if (FDropDown)
    FDropDown->Widget()->hide();
}

bool TGridCellEdit::IsDroppedDown() const
{
  return FDropDown && FDropDown->Widget()->isVisible();
}

// The cell shows what is chosen in the list, and stores it however it is left.
bool TGridCellEdit::ShowChosen()
{
  const std::optional<QVariant> value = FDropDown->Selected();
  if (!value)
    return false;
  FPicked = value;
  setText(FEditor.EditText(*value));
  setModified(true);
  selectAll();
  emit Changed();
  return true;
}

void TGridCellEdit::TakePicked()
{
  CloseDropDown();
  if (ShowChosen())
    emit Picked();
}

void TGridCellEdit::Choose(int step)
{
  if (!std::exchange(FChoosing, true))
    FTyped = isModified() ? std::optional(text().left(cursorPosition())) : std::nullopt;
  FDropDown->MoveBy(step);
  ShowChosen();
}

void TGridCellEdit::TakeBackChosen()
{
  if (FTyped)
    Type(*FTyped);
  else {
    SetValue(FValue);
    emit TakenBack();
  }
}

bool TGridCellEdit::HandleListKey(QKeyEvent &key)
{
  const bool alt = key.modifiers() & Qt::AltModifier;
  const bool opens = key.key() == Qt::Key_F4 || (alt && (key.key() == Qt::Key_Down || key.key() == Qt::Key_Up));
  if (opens && FEditor.Button() != TGridButton::None) {
    PressButton();
    return true;
  }
  if (!IsDroppedDown())
    return false;
  static const QHash<int, int> Steps{
      {Qt::Key_Down, 1}, {Qt::Key_Up, -1}, {Qt::Key_PageDown, 10}, {Qt::Key_PageUp, -10}};
  if (const int step = Steps.value(key.key())) {
    Choose(step);
    return true;
  }
  switch (key.key()) {
  case Qt::Key_Return:
  case Qt::Key_Enter:
    if (FPicked && !FChoosing) { // it was typed, so Enter does what it does in any other cell
      CloseDropDown();
      return false;
    }
    TakePicked();
    return true;
  case Qt::Key_Escape:
    if (FChoosing)
      TakeBackChosen();
    CloseDropDown();
    return true;
  default:
    return false;
  }
}

// --- events

bool TGridCellEdit::event(QEvent *event)
{
  // Escape takes back what was typed before it closes a dialog.
  if (event->type() == QEvent::ShortcutOverride && static_cast<QKeyEvent *>(event)->key() == Qt::Key_Escape &&
      (isModified() || IsDroppedDown())) {
    event->accept();
    return true;
  }
  // Tab moves in the grid and would never reach keyPressEvent.
  if (event->type() == QEvent::KeyPress) {
    const int key = static_cast<QKeyEvent *>(event)->key();
    if (key == Qt::Key_Tab || key == Qt::Key_Backtab) {
      keyPressEvent(static_cast<QKeyEvent *>(event));
      return true;
    }
  }
  return QLineEdit::event(event);
}

// A letter that was put together is checked and completed as one that was typed.
void TGridCellEdit::inputMethodEvent(QInputMethodEvent *event)
{
  if (event->commitString().isEmpty())
    return QLineEdit::inputMethodEvent(event);
  QInputMethodEvent composingEnds;
  QLineEdit::inputMethodEvent(&composingEnds);
  RunGuarded([&] { InsertText(event->commitString()); });
}

void TGridCellEdit::focusInEvent(QFocusEvent *event)
{
  QLineEdit::focusInEvent(event);
  FMarksAll = event->reason() == Qt::MouseFocusReason && IsAllMarked();
}

void TGridCellEdit::mousePressEvent(QMouseEvent *event)
{
  FWasPressed = true;
  QLineEdit::mousePressEvent(event);
  if (FMarksAll)
    selectAll();
}

void TGridCellEdit::mouseDoubleClickEvent(QMouseEvent *event)
{
  if (FWasPressed)
    return QLineEdit::mouseDoubleClickEvent(event);
  FMarksAll = true; // its first click has opened the cell
  selectAll();
}

void TGridCellEdit::mouseMoveEvent(QMouseEvent *event)
{
  if (!FMarksAll)
    QLineEdit::mouseMoveEvent(event);
}

void TGridCellEdit::mouseReleaseEvent(QMouseEvent *event)
{
  FMarksAll = false;
  QLineEdit::mouseReleaseEvent(event);
}

void TGridCellEdit::focusOutEvent(QFocusEvent *event)
{
  KeepMarked([&] { QLineEdit::focusOutEvent(event); }); // for when he comes back
  if (event->reason() == Qt::PopupFocusReason || event->reason() == Qt::ActiveWindowFocusReason) {
    if (event->reason() == Qt::ActiveWindowFocusReason)
      CloseDropDown();
    return;
  }
  CloseDropDown();
  if (OnLeave)
    RunGuarded(OnLeave);
}

void TGridCellEdit::resizeEvent(QResizeEvent *event)
{
  QLineEdit::resizeEvent(event);
  if (!FButton)
    return;
  const int size = height();
  FButton->setGeometry(width() - size, 0, size, size);
  setTextMargins(0, 0, size, 0);
}
