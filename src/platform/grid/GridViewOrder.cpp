// What a view shows in which order: sorting, groups, filters, searching.
#include "platform/grid/GridFilterList.h"
#include "platform/grid/GridFilterRow.h"
#include "platform/grid/GridGeometry.h"
#include "platform/grid/GridRows.h"

// --- order

QList<TGridColumn *> TGridView::SortedColumns() const
{
  // An index below 0 means unsorted. The list begins with the main sort column.
  QList<TGridColumn *> sorted;
  std::ranges::copy_if(FColumns, std::back_inserter(sorted),
                       [](const TGridColumn *column) { return column->SortIndex() >= 0; });
  std::ranges::sort(sorted, {}, &TGridColumn::SortIndex);
  return sorted;
}

// Puts the column behind the ones that are sorted already, or takes it out. One that is sorted keeps its place.
void TGridView::SetSort(TGridColumn *column, TGridSort order)
{
  // Changes only the columns. The rows learn of it through SortingIsSet, which callers run once
  // after their last SetSort.
  column->FSort = order;
  // Read before the index is reset, so a column that is sorted already is still found at its old
  // place.
  QList<TGridColumn *> sorted = SortedColumns();
  if (order == TGridSort::None)
    sorted.removeOne(column);
  else if (!sorted.contains(column))
    sorted += column;
  // A column taken out keeps this -1, and the others close the gap: with A, B, C at 0, 1, 2,
  // removing B leaves A at 0 and C at 1.
  column->FSortIndex = -1;
  for (int index = 0; index < sorted.size(); ++index)
    sorted[index]->FSortIndex = index;
}

void TGridView::SortBy(const TColumnRef &column, TGridSort order, bool keepOthers)
{
  // SortedColumns returns a list of its own, so SetSort can renumber the columns during the loop.
  // The given column is cleared too and thus becomes the main one.
  if (!keepOthers)
    for (TGridColumn *sorted : SortedColumns())
      SetSort(sorted, TGridSort::None);
  SetSort(Column(column), order);
  SortingIsSet();
}

void TGridView::ClearSorting()
{
  for (TGridColumn *sorted : SortedColumns())
    SetSort(sorted, TGridSort::None);
  SortingIsSet();
}

void TGridView::SortingIsSet()
{
  // In table order the rows get an empty list, but the columns keep their sort settings. Turning
  // table order off therefore brings the old sorting back.
  FRows->Sorted = FTableOrder ? QList<TGridColumn *>() : SortedColumns();
  ColumnsChanged(ccRows);
}

void TGridView::SortByClick(TGridColumn *column, Qt::KeyboardModifiers pressed)
{
  if (column->HasOption(coNoSort))
    return;
  LeaveRecord(); // the row must not go away while it is being edited
  // Must be worked out before the loop below clears the column's sorting; otherwise a second click
  // could never give descending.
  const auto order = column->Sort() == TGridSort::Ascending ? TGridSort::Descending : TGridSort::Ascending;
  if (!(pressed & (Qt::ShiftModifier | Qt::ControlModifier | Qt::AltModifier)))
    for (TGridColumn *sorted : SortedColumns())
      SetSort(sorted, TGridSort::None);
  // A partner that is sorted already would keep its place in front of a newly added column. Taken
  // out first, it is appended after it: partner at 0 becomes column at 0, partner at 1. If the
  // column was sorted before, its place stays.
  if (column->SortPartner && column->Sort() == TGridSort::None) // comes right behind it
    SetSort(column->SortPartner, TGridSort::None);
  SetSort(column, order);
  if (column->SortPartner)
    SetSort(column->SortPartner, order);
  SortingIsSet();
  emit SortingChanged();
}

void TGridView::SetTableOrder(bool on)
{
  FTableOrder = on;
  SortingIsSet();
}

void TGridView::GroupBy(TGridColumn *column)
{
  FRows->Group = column;
  ColumnsChanged(ccRows);
}

TGridColumn *TGridView::GroupColumn() const
{
  return FRows->Group;
}

void TGridView::SetGroupOpen(int group, bool open)
{
  FRows->SetGroupOpen(group, open);
  ColumnsChanged(ccPlaces);
}

// A group with FirstRow 10 and Count 5 holds the rows 10 to 14. A row outside all groups changes
// nothing. The loop ends right after opening, so it does not go on over groups that have just been
// changed.
void TGridView::OpenGroupOf(int row)
{
  for (int group = 0; const TGridRows::TGroup &each : FRows->Groups()) {
    if (row >= each.FirstRow && row < each.FirstRow + each.Count) {
      SetGroupOpen(group, true);
      return;
    }
    ++group;
  }
}

// --- filter

const QList<TGridFilterTerm> &TGridView::Filter() const
{
  return FRows->Filter;
}

void TGridView::SetFilter(const QList<TGridFilterTerm> &terms)
{
  LeaveRecord();
  FRows->Filter = terms;
  ColumnsChanged(ccRows);
  // The filter may have left no row focused. If it lets no row through, the focus stays empty.
  if (FocusedRow() < 0 && RowCount() > 0)
    FocusRow(0);
}

// Replaces all terms of this column and keeps those of the others; without a term it only removes.
// It works on a copy, which SetFilter then stores.
void TGridView::SetColumnFilter(TGridColumn *column, const std::optional<TGridFilterTerm> &term)
{
  QList<TGridFilterTerm> terms = Filter();
  terms.removeIf([&](const TGridFilterTerm &each) { return each.Column == column; });
  if (term)
    terms += *term;
  SetFilter(terms);
}

void TGridView::SetFilterRow(bool on)
{
  FFilterRow = on;
  ColumnsChanged(ccPlaces);
}

void TGridView::EditFilter(TGridColumn *column)
{
  FFilterLine->Edit(column);
}

// Does nothing for a column that has no place in the geometry. The point handed over is the lower
// left corner of its filter cell, in screen coordinates.
void TGridView::ChooseOperator(TGridColumn *column)
{
  if (const TGridGeometry::TPlace *place = Geometry().PlaceOf(column))
    FFilterLine->ChooseOperator(column, viewport()->mapToGlobal(FGeometry->FilterCell(*place).bottomLeft()));
}

void TGridView::OpenFilterList(TGridColumn *column)
{
  LeaveRecord();
  FFilterList = new TGridFilterList(*this, *column); // deletes itself when it closes
  FFilterList->Place();
  FFilterList->show();
  emit FilterListOpened(column);
}

TGridFilterList *TGridView::FilterList() const
{
  return FFilterList;
}

// Here sortedColumn counts among the sorted columns, 0 being the main one; a number out of range
// finds nothing. An empty text counts as found and goes to the first row.
bool TGridView::Search(const QString &text, bool fromStart, int sortedColumn)
{
  const TGridColumn *column = SortedColumns().value(sortedColumn);
  if (!column || RowCount() == 0)
    return false;
  if (text.isEmpty()) {
    FocusRow(0);
    return true;
  }
  // Starting behind the focused row lets a repeated call find the next match. The search does not
  // begin again at the top.
  for (int row = fromStart ? 0 : FocusedRow() + 1; row < RowCount(); ++row)
    if (FRows->Text(FRows->RecordOf(row), *column).startsWith(text, Qt::CaseInsensitive)) {
      FocusRow(row);
      CentreRow(FocusedRow());
      return true;
    }
  return false;
}
