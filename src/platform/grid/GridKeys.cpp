/*
 * Turns key presses into moves of the focus, changes of the selection and edits of the cell.
 * Handle offers a key first to OnKeyDown, then to the row keys, the column keys and the editing
 * keys; the first that returns true consumes it, and false hands it back to the caller. A key such
 * as Home can mean a row or a column, so that order matters. Rows refused by OnCanFocusRow and
 * columns with coNoFocus are stepped over.
 */
#include "platform/grid/GridKeys.h"

#include "platform/grid/GridRows.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QKeyEvent>

TGridKeys::TGridKeys(TGridView &view, TGridRows &rows, TGridEditing &editing)
    : FView(view),
      FRows(rows),
      FEditing(editing)
{
}

bool TGridKeys::Handle(QKeyEvent &key)
{
  if (FView.OnKeyDown && FView.OnKeyDown(key))
    return true;
  return MoveByRow(key) || MoveByColumn(key) || Edit(key);
}

// --- rows

bool TGridKeys::MoveByRow(QKeyEvent &key)
{
  const int row = FView.FocusedRow(), last = FView.RowCount() - 1, page = FView.VisibleRowCount() - 1;
  // Home and End go to the first or last row with Ctrl, or in a read-only view without an editor;
  // otherwise MoveByColumn gets them.
  const bool toEnds = (key.modifiers() & Qt::ControlModifier) || (FView.ReadOnly() && !FView.CellEdit());
  switch (key.key()) {
  case Qt::Key_Up:
    if (row <= 0 && FView.FilterRow() && FView.FocusedColumn())
      FView.EditFilter(FView.FocusedColumn());
    else
      FocusRow(row - 1, -1, key.modifiers());
    return true;
  case Qt::Key_Down:
    if (key.modifiers() & Qt::AltModifier)
      return OpenFilterList();
    // Down on the last row appends a record, but a held key does not add a series of them, and an
    // untouched new record is not followed by another.
    if (row == last && FView.Appending() && !FView.ReadOnly()) {
      if (!key.isAutoRepeat() && !FEditing.IsUntouchedNew())
        FRows.Source().Append(); // or is refused, as the way to any other row
    } else
      FocusRow(row + 1, 1, key.modifiers());
    return true;
  // Starts at the far row and searches back towards the old one: with 10 visible rows, from row 12
  // it tries 3, then 4.
  case Qt::Key_PageUp:
    FocusRow(std::max(0, row - page), 1, key.modifiers());
    return true;
  case Qt::Key_PageDown:
    FocusRow(std::min(last, row + page), -1, key.modifiers());
    return true;
  case Qt::Key_Home:
    // Ctrl only chose the row here, so it is taken away before the selection sees it.
    if (toEnds)
      FocusRow(0, 1, key.modifiers() & ~Qt::ControlModifier);
    return toEnds;
  case Qt::Key_End:
    if (toEnds)
      FocusRow(last, -1, key.modifiers() & ~Qt::ControlModifier);
    return toEnds;
  default:
    return false;
  }
}

bool TGridKeys::OpenFilterList()
{
  TGridColumn *column = FView.FocusedColumn();
  if (column && column->HasOption(coFilter))
    FView.OpenFilterList(column);
  // The key counts as used even when the column has no filter list.
  return true;
}

// Begins with the row itself; the step must not be 0. Leaving the range gives -1, and a row that
// starts outside it is not brought back in.
int TGridKeys::NextFocusableRow(int row, int step) const
{
  const int count = FRows.Count();
  while (row >= 0 && row < count && FView.OnCanFocusRow &&
         !FView.OnCanFocusRow(TGridRecord(FRows, FRows.RecordOf(row))))
    row += step;
  return row >= 0 && row < count ? row : -1;
}

int TGridKeys::FocusableRow(int row) const
{
  const int below = NextFocusableRow(row, 1);
  return below >= 0 ? below : NextFocusableRow(row, -1);
}

void TGridKeys::FocusRow(int row, int step, Qt::KeyboardModifiers modifiers)
{
  row = NextFocusableRow(row, step);
  if (row < 0)
    return;
  FView.FocusRow(row);
  FView.ShowFocusedCell(); // going into a closed group opens it
  FView.SelectBy(modifiers, true);
}

// --- columns

bool TGridKeys::MoveColumn(int step, bool overRows)
{
  const QList<TGridColumn *> columns = FView.VisibleColumns();
  const auto canFocus = [](const TGridColumn *column) { return !column->HasOption(coNoFocus); };
  // Without a focused column indexOf gives -1, so a step of 1 starts at the first column.
  for (auto next = columns.indexOf(FView.FocusedColumn()) + step; next >= 0 && next < columns.size(); next += step)
    if (canFocus(columns[next])) {
      FView.FocusColumn(columns[next]);
      return true;
    }
  const int row = overRows ? NextFocusableRow(FView.FocusedRow() + step, step) : -1;
  // There is no further row, but a changed record is still left before false hands the key on.
  if (row < 0 && overRows && FView.IsRecordChanged())
    FEditing.LeaveRecord(); // it may be refused as on the way to another row
  if (row < 0)
    return false;
  // Going forward enters the new row at its first focusable column, going back at its last.
  const auto first = std::ranges::find_if(columns, canFocus);
  const auto last = std::find_if(columns.rbegin(), columns.rend(), canFocus);
  if (first != columns.end())
    FView.FocusCell(row, step > 0 ? *first : *last);
  return true;
}

bool TGridKeys::MoveByColumn(QKeyEvent &key)
{
  const TGridCellEdit *edit = FView.CellEdit();
  // In an open editor an arrow leaves the cell only from that end of the text, and with nothing
  // selected.
  const bool atStart = !edit || (!edit->hasSelectedText() && edit->cursorPosition() == 0);
  const bool atEnd = !edit || (!edit->hasSelectedText() && edit->cursorPosition() == edit->text().size());
  const bool plain = !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::ShiftModifier));
  switch (key.key()) {
  case Qt::Key_Left:
    // Without an editor the key is consumed even at the outermost column; with one it is left to
    // the editor.
    return plain && atStart && (MoveColumn(-1) || !edit);
  case Qt::Key_Right:
    return plain && atEnd && (MoveColumn(1) || !edit);
  case Qt::Key_Tab:
    return !FView.ReadOnly() && MoveColumn(1, true);
  case Qt::Key_Backtab:
    return !FView.ReadOnly() && MoveColumn(-1, true);
  case Qt::Key_Home:
  case Qt::Key_End:
    if (edit || !plain)
      return false;
    // Ends because MoveColumn without overRows returns false once no column follows.
    while (MoveColumn(key.key() == Qt::Key_Home ? -1 : 1)) {
    }
    return true;
  default:
    return false;
  }
}

// --- editing and selecting

// The text of the cell; where whole rows are chosen, all that they show.
void TGridKeys::Copy() const
{
  const bool rowsOnly = FView.ReadOnly() || !FView.FocusedColumn();
  const QList<int> rows = rowsOnly ? FView.SelectedRows() : QList{FView.FocusedRow()};
  const QList<TGridColumn *> columns = rowsOnly ? FView.VisibleColumns() : QList{FView.FocusedColumn()};
  QStringList lines;
  for (const int row : rows) {
    QStringList texts;
    for (const TGridColumn *column : columns)
      texts += FView.Text(row, column);
    lines += texts.join('\t');
  }
  QGuiApplication::clipboard()->setText(lines.join('\n'));
}

bool TGridKeys::Edit(QKeyEvent &key)
{
  const bool isOpen = FView.CellEdit(), canEdit = FView.CanEdit(FView.FocusedColumn());
  const bool command = key.modifiers() & (Qt::ControlModifier | Qt::AltModifier);
  switch (key.key()) {
  case Qt::Key_F2:
    FEditing.Open();
    return true;
  case Qt::Key_Return:
  case Qt::Key_Enter:
    if (!isOpen && !canEdit)
      return false; // the default button of a dialog
    if (isOpen) {
      FEditing.Store();
      FEditing.Close();
    } else {
      FEditing.Open();
    }
    return true;
  case Qt::Key_Escape:
    // With nothing to cancel the key is passed on, so that Escape can close a dialog.
    if (!isOpen && !FView.IsRecordChanged())
      return false;
    FEditing.CancelStep();
    return true;
  default:
    break;
  }
  if (isOpen)
    return false;
  if (key.matches(QKeySequence::Copy)) {
    Copy();
    return true;
  }
  if (key.key() == Qt::Key_Space && canEdit && FView.FocusedColumn()->Editor().IsCheckBox()) {
    // A held key ticks once, but its repeats are still consumed.
    if (!key.isAutoRepeat())
      FEditing.ToggleCheckBox();
    return true;
  }
  if (key.key() == Qt::Key_Space && FView.MultiSelect()) {
    FView.SelectBy(key.modifiers() | Qt::ControlModifier, false);
    return true;
  }
  if (key.matches(QKeySequence::SelectAll) && FView.MultiSelect()) {
    FView.SelectAll();
    return true;
  }
  if (!canEdit)
    return false;
  if (key.key() == Qt::Key_Delete && !command) {
    FEditing.Type({});
    return true;
  }
  if (key.matches(QKeySequence::Paste)) {
    // Line breaks and runs of blanks become single blanks, so a text of several lines fits into
    // one.
    FEditing.Type(QGuiApplication::clipboard()->text().simplified());
    return true;
  }
  if (command || key.text().isEmpty() || !key.text()[0].isPrint())
    return false;
  FEditing.Type(key.text());
  return true;
}
