/*
 * Lets Tab leave the field, makes Escape undo, and beeps when a typed character would pass the
 * limit; Backspace and shortcuts still work there.
 */
#include "foundation/controls/VNMemoEdit.h"

#include "platform/windows/Feedback.h"

TVNMemoEdit::TVNMemoEdit(QWidget *parent)
    : TVNInput<QPlainTextEdit>(parent)
{
  setTabChangesFocus(true);
  connect(this, &QPlainTextEdit::textChanged, this, &TVNMemoEdit::Changed);
}

void TVNMemoEdit::keyPressEvent(QKeyEvent *event)
{
  if (event->key() == Qt::Key_Escape) {
    undo();
    // With the selection gone, the next typed character cannot replace restored text.
    QTextCursor cursor = textCursor();
    cursor.clearSelection();
    setTextCursor(cursor);
  } else if (FMaxLength > 0 && Text().size() >= FMaxLength && IsTypedText(*event))
    Beep();
  else
    QPlainTextEdit::keyPressEvent(event);
}
