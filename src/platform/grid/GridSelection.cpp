/*
 * Remembers the selected rows of a view as a set of key texts; without Multi the focused row alone
 * counts as selected. KeyOf turns a row into its key, so rows with equal keys are selected
 * together. Apply works from the focused row, so the focus has to move first.
 */
#include "platform/grid/GridSelection.h"

#include "platform/grid/GridRows.h"

TGridSelection::TGridSelection(TGridView &view, TGridRows &rows)
    : FView(view),
      FRows(rows)
{
}

QString TGridSelection::KeyOf(int row) const
{
  const TGridRecord record(FRows, FRows.RecordOf(row));
  return KeyField.isEmpty() ? QString::number(record.Id()) : record.Str(KeyField);
}

bool TGridSelection::Contains(int row) const
{
  return Multi ? FKeys.contains(KeyOf(row)) : row == FView.FocusedRow();
}

void TGridSelection::Set(int row, bool on)
{
  if (on)
    FKeys.insert(KeyOf(row));
  else
    FKeys.remove(KeyOf(row));
}

void TGridSelection::Clear()
{
  FKeys.clear();
}

void TGridSelection::SetWhere(const std::function<bool(const TGridRecord &record)> &test)
{
  FKeys.clear();
  for (int row = 0; row < FRows.Count(); ++row)
    if (test(TGridRecord(FRows, FRows.RecordOf(row))))
      Set(row, true);
}

void TGridSelection::KeepShown()
{
  QSet<QString> shown;
  // Collected aside, because Rows() still looks into FKeys.
  for (const int row : Rows())
    shown.insert(KeyOf(row));
  FKeys = shown;
}

int TGridSelection::Count() const
{
  return Multi ? static_cast<int>(FKeys.size()) : FView.FocusedRow() >= 0;
}

QList<int> TGridSelection::Rows() const
{
  QList<int> rows;
  for (int row = 0; row < FRows.Count(); ++row)
    if (Contains(row))
      rows += row;
  return rows;
}

void TGridSelection::Apply(Qt::KeyboardModifiers modifiers, bool byArrow)
{
  const int row = FView.FocusedRow();
  if (!Multi || row < 0)
    return;
  // Ctrl with a click toggles the row; Ctrl with an arrow leaves the selection alone and moves
  // just the anchor.
  const bool extend = modifiers & Qt::ShiftModifier, keep = modifiers & Qt::ControlModifier;
  if (!keep)
    Clear();
  // Without a known anchor the range begins at row 0.
  const int start = std::max(0, FView.RowOf(FAnchorId));
  if (extend)
    for (int other = std::min(row, start); other <= std::max(row, start); ++other)
      Set(other, true);
  else if (!keep || !byArrow)
    Set(row, !keep || !Contains(row));
  // The anchor stays during Shift, so the range can grow and shrink around it.
  if (!extend)
    FAnchorId = FView.RowId(row);
}
