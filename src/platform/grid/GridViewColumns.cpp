// The columns of a view: which there are, in which order, band and line.
#include "platform/grid/GridGeometry.h"
#include "platform/grid/GridRows.h"
#include "platform/grid/GridView.h"
#include "platform/tables/Table.h"

void TGridView::AddColumns(const TGridColumns &columns)
{
  TGridUpdate update(this);
  for (const TGridColumnDef &column : columns)
    AddColumn(column);
}

// FOwned keeps the column alive, while FColumns holds its place in the order. FSlot comes from a
// counter that RemoveColumn never lowers, so a slot is not given out twice, and moving the column
// does not change it.
TGridColumn *TGridView::AddColumn(const TGridColumnDef &def)
{
  FOwned.push_back(std::make_unique<TGridColumn>(this, def));
  TGridColumn *column = FOwned.back().get();
  column->FSlot = FNextSlot++;
  FColumns.append(column);
  // The sign gives the direction and the size the rank, counted from 1: -2 sorts descending with
  // FSortIndex 1, and 0 leaves the column unsorted.
  if (def.Sort != 0) {
    column->FSort = def.Sort > 0 ? TGridSort::Ascending : TGridSort::Descending;
    column->FSortIndex = std::abs(def.Sort) - 1;
    FRows->Sorted = SortedColumns();
  }
  FRows->Source().BindColumn(*column);
  // The focus goes to the first column added that can take it; later ones find it taken.
  if (!FFocusedColumn && column->Visible() && !column->HasOption(coNoFocus))
    SetFocusedColumn(column);
  ColumnsChanged(ccRows);
  return column;
}

void TGridView::RemoveColumn(TGridColumn *column)
{
  // The editor, focus, grouping, filter, marks and sort partners let go of the column first,
  // because erasing it from FOwned destroys it and leaves any remaining pointer dangling.
  CancelCell();
  if (FFocusedColumn == column)
    SetFocusedColumn(nullptr);
  if (FRows->Group == column)
    FRows->Group = nullptr;
  FRows->Filter.removeIf([&](const TGridFilterTerm &term) { return term.Column == column; });
  ClearMarks();
  FColumns.removeOne(column);
  for (TGridColumn *other : FColumns)
    if (other->SortPartner == column)
      other->SortPartner = nullptr;
  std::erase_if(FOwned, [&](const auto &owned) { return owned.get() == column; });
  FRows->Sorted = SortedColumns();
  ColumnsChanged(ccRows);
}

TGridColumn *TGridView::Column(const TColumnRef &column) const
{
  // An empty name that finds nothing gives null instead of an exception.
  TGridColumn *found = FindColumn(column);
  if (!found && !column.Name.isEmpty())
    throw std::logic_error((objectName() + " has no column " + column.Name.toString()).toStdString());
  return found;
}

TGridColumn *TGridView::FindColumn(const TColumnRef &column) const
{
  return FRows->FindColumn(column);
}

void TGridView::CheckFields() const
{
  // Without an open table there are no fields to compare with, so the check passes.
  if (!Table() || !Table()->Active())
    return;
  for (const TGridColumn *column : Columns())
    if (column->FieldIndex() < 0 && !column->HasOption(coUnbound) && !column->OnGetText)
      throw std::logic_error((Table()->TableName() + " has no field " + column->Field()).toStdString());
}

QList<TGridColumn *> TGridView::VisibleColumns() const
{
  QList<TGridColumn *> columns;
  for (const TGridGeometry::TPlace &place : Geometry().Places())
    columns += place.Column;
  return columns;
}

void TGridView::MoveColumn(int from, int to)
{
  FColumns.move(from, to);
  ColumnsChanged(ccPlaces);
}

void TGridView::ArrangeColumns(const QList<TGridColumn *> &columns)
{
  // With A B C D and the list D, B, the places of B and D are filled in turn, which gives A D C B.
  // Each listed column must stand in FColumns exactly once, or another one loses its place.
  for (int next = 0; TGridColumn * &place : FColumns)
    if (columns.contains(place))
      place = columns[next++];
  ColumnsChanged(ccPlaces);
}

void TGridView::SetBands(const QList<MLText> &captions)
{
  FBands.clear();
  for (const MLText &caption : captions)
    FBands += Translated(caption);
  ColumnsChanged(ccPlaces);
}

void TGridView::SetBandCaption(int band, const QString &caption)
{
  FBands[band] = caption;
  viewport()->update();
}

int TGridView::BandWidth(int band) const
{
  // Widths add up within a line, and the widest line counts: 60 + 90 in one and 120 in another
  // make 150.
  QHash<int, int> widths;
  for (const TGridColumn *column : FColumns)
    if (column->Visible() && column->Band() == band)
      widths[column->Line()] += column->Width();
  return widths.isEmpty() ? 0 : std::ranges::max(widths);
}

void TGridView::SetBandWidth(int band, int width)
{
  const int old = BandWidth(band);
  QHash<int, int> ends; // of the columns so far, in each line; so rounding adds up to the new width
  for (TGridColumn *column : FColumns)
    if (column->Visible() && column->Band() == band && old > 0) {
      // Each width is the difference of two scaled edges. Shrinking 33, 33, 34 from 100 to 50 puts
      // the edges at 16, 33 and 50, so the widths are 16, 17 and 17; rounding each alone would
      // give 49. The old width must be added to the edge before SetWidth replaces it.
      int &end = ends[column->Line()];
      const int left = end * width / old;
      end += column->Width();
      column->SetWidth(end * width / old - left);
    }
}

void TGridView::CopyBandLayout(int from, int to)
{
  // The outer loop runs over the leaders, so the followers are gathered in the leaders' order,
  // which ArrangeColumns then applies. Columns without a matching caption stay as they are.
  QList<TGridColumn *> followers;
  for (const TGridColumn *leader : FColumns)
    for (TGridColumn *column : FColumns)
      if (leader->Band() == from && column->Band() == to && column->Caption() == leader->Caption()) {
        column->SetLine(leader->Line());
        column->SetWidth(leader->Width());
        column->SetVisible(leader->Visible());
        followers += column;
      }
  ArrangeColumns(followers);
}
