#pragma once
// What a user does in a grid, for tests of every window that has one. Keys go where the focus is.
//
//     ClickCell(Form->tvClubDB, 1, "Ort");
//     TypeText("Lund");
//     PressKey(Qt::Key_Return);
//     EXPECT_EQ(ShownTexts(Form->tvClubDB, "Ort"), "Alm Lund");

#include "kit/TestKit.h"
#include "platform/grid/GridView.h"

inline void ClickCell(TGridView *view, int row, const TColumnRef &column, Qt::KeyboardModifiers modifiers = {})
{
  view->ShowColumn(view->Column(column)); // the window may be narrow
  const QPoint cell = view->CellRect(row, view->Column(column)).center();
  QTest::mouseClick(view->viewport(), Qt::LeftButton, modifiers, cell);
}

inline void ClickHeader(TGridView *view, const TColumnRef &column, Qt::KeyboardModifiers modifiers = {})
{
  const QRect cell = view->CellRect(view->TopRow(), view->Column(column));
  const QPoint header(cell.center().x(), cell.top() - (view->FilterRow() ? 2 : 1) * cell.height() + cell.height() / 2);
  QTest::mouseClick(view->viewport(), Qt::LeftButton, modifiers, header);
}

inline void PressKey(int key, Qt::KeyboardModifiers modifiers = {})
{
  QTest::keyClick(QApplication::focusWidget(), static_cast<Qt::Key>(key), modifiers);
}

inline void TypeText(const QString &text)
{
  for (const QChar character : text) // the first one opens the editor, which takes the others
    if (character.unicode() < 128)
      QTest::keyClick(QApplication::focusWidget(), character.toLatin1());
    else
      QTest::sendKeyEvent(QTest::Click, QApplication::focusWidget(), Qt::Key_unknown, QString(character), {});
}

// Tab is "\t", Enter "\n", Escape "\033", Insert "+" and Down "|".
inline void Keys(const QString &keys)
{
  static const QHash<QChar, Qt::Key> Named{{'\t', Qt::Key_Tab},
                                           {'\n', Qt::Key_Return},
                                           {'\033', Qt::Key_Escape},
                                           {'+', Qt::Key_Insert},
                                           {'|', Qt::Key_Down}};
  for (const QChar key : keys)
    if (Named.contains(key))
      PressKey(Named[key]);
    else
      TypeText(key);
}

// The texts of a column from top to bottom.
inline QString ShownTexts(const TGridView *view, const TColumnRef &column)
{
  QStringList texts;
  for (int row = 0; row < view->RowCount(); ++row)
    texts += view->Text(row, column);
  return texts.join(' ');
}

// The texts below cells that say what is wrong with them.
inline int MarkCount(const TGridView *view)
{
  return int(view->viewport()->findChildren<QLabel *>(Qt::FindDirectChildrenOnly).size());
}
