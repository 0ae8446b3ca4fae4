/*
 * Shows the columns of a grid view as a check list and passes the user's ticks and moves back to
 * the view. Fill sets the view and must come before a tick or move, since the handlers find their
 * columns through it. Items keep the column's name instead of a position, so a moved row still
 * leads to its column.
 */
#include "shell/forms/ColumnChooser.h"

#include "foundation/controls/VNListbox.h"
#include "platform/grid/GridView.h"
#include "platform/windows/Abort.h"

namespace {
constexpr int RoomForTick = 60, MaxRows = 25;
constexpr int ColumnRole = Qt::UserRole + 10; // the column's name

bool IsListed(const TGridView &view, const TGridColumn &column, int band)
{
  const bool offered = !column.HasOption(coNotOffered);
  // Without bands, a column that is not offered is still listed while it is visible; with bands it
  // must be offered and belong to this band.
  return view.Bands().isEmpty() ? offered || column.Visible() : offered && column.Band() == band;
}
} // namespace

TColumnChooser::TColumnChooser(TVNAdvancedListbox *list)
    : QObject(list),
      FList(list)
{
  Connect(list, &TVNAdvancedListbox::ItemChecked, this, &TColumnChooser::Tick);
  Connect(list, &TVNAdvancedListbox::ItemsMoved, this, &TColumnChooser::TakeOrder);
}

void TColumnChooser::Fill(TGridView *view, int band)
{
  FView = view;
  FList->clear();
  int width = 0;
  for (TGridColumn *column : view->Columns())
    if (IsListed(*view, *column, band)) {
      FList->AddCheckItem(column->ChooserCaption(), column->Visible(), column->HasOption(coKeep) ? "*" : "")
          ->setData(ColumnRole, column->Name());
      width = std::max(width, FList->fontMetrics().horizontalAdvance(column->ChooserCaption()));
    }
  FList->SetMovable(view->ColumnMoving() && view->Bands().isEmpty());
  FList->setCurrentRow(0);
  // The hint is -1 for an empty list, hence the lower limit. With 40 columns of height 18 the list
  // shows 25 rows and is 25 * 18 + 9 = 459 high.
  const int itemHeight = std::max(1, FList->sizeHintForRow(0));
  const int rows = std::clamp(FList->count(), 1, MaxRows);
  FList->setFixedSize(width + itemHeight + RoomForTick, rows * itemHeight + itemHeight / 2);
}

TGridColumn *TColumnChooser::ColumnAt(int row) const
{
  return FView->FindColumn(FList->item(row)->data(ColumnRole).toString());
}

void TColumnChooser::Tick(int row)
{
  TGridColumn *column = ColumnAt(row);
  const bool visible = FList->IsChecked(row);
  // A column with coKeep cannot be hidden: its tick is set again and the view is left alone.
  if (visible || !column->HasOption(coKeep))
    column->SetVisible(visible);
  else
    FList->SetChecked(row, true);
}

// The columns that are not listed keep their places.
void TColumnChooser::TakeOrder()
{
  QList<TGridColumn *> listed;
  for (int row = 0; row < FList->count(); ++row)
    listed += ColumnAt(row);
  FView->ArrangeColumns(listed);
}
