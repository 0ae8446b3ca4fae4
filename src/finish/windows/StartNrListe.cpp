/*
 * Shows a list of start numbers that the operator can reorder by dragging and shorten by a right
 * click. The grid rows are the only store, so their order is the order in which First hands the
 * numbers out. While a drag lasts, FDragged holds the number, not the row, because rows can vanish
 * meanwhile.
 */
#include "finish/windows/StartNrListe.h"

#include "platform/windows/Abort.h"

TStartNrListe::TStartNrListe(QWidget *parent)
    : TGrid(parent),
      FView(AddView("tvStartNr"))
{
  // HatZeit stays hidden and only steers the warning colour and the "! " in front of the number.
  FView->AddColumns({{"StartNr", "Stnr", 80, GridInteger(), coReadOnly | coNoSort}, {"HatZeit", "", 10, {}, coHidden}});
  FView->SetReadOnly(true);
  FView->SetShowHeader(false);
  FView->OnDrawCell = [](TGridCellLook &cell) {
    if (!cell.Record.Bool("HatZeit"))
      return;
    cell.Fill = TGridView::Style().ErrorFill;
    cell.Text = "! " + cell.Text;
  };
  FView->OnStartDrag = [this] {
    FDragged = FView->Value(FView->FocusedRow(), "StartNr").toInt();
    OnDrag();
    return QString::number(*FDragged);
  };
  FView->OnDragOver = [this](TGridView *, int row, TGridColumn *) {
    // A row cannot be dropped on itself.
    return row != FView->FindRow("StartNr", *FDragged);
  };
  FView->OnDragDrop = [this](TGridView *, int row, TGridColumn *) { Move(FView->FindRow("StartNr", *FDragged), row); };
  FView->OnEndDrag = [this] {
    FDragged.reset();
    OnDrag();
  };
  FView->viewport()->setContextMenuPolicy(Qt::CustomContextMenu);
  Connect(FView->viewport(), &QWidget::customContextMenuRequested, this, [this](const QPoint &point) {
    if (const int row = FView->HitTest(point).Row; row >= 0)
      FView->DeleteRow(row);
  });
}

void TStartNrListe::Add(int startNr, bool hatZeit)
{
  FView->AppendRow({startNr, hatZeit});
}

int TStartNrListe::First() const
{
  return IsEmpty() ? -1 : FView->Value(0, "StartNr").toInt();
}

void TStartNrListe::Remove(int startNr)
{
  if (const int row = FView->FindRow("StartNr", startNr); row >= 0)
    FView->DeleteRow(row);
}

bool TStartNrListe::Contains(int startNr) const
{
  return FView->FindRow("StartNr", startNr) >= 0;
}

void TStartNrListe::Clear()
{
  FView->ClearRows();
}

void TStartNrListe::Move(int from, int to)
{
  if (from < 0) // he has got his time meanwhile
    return;
  // Both values are read before the row is deleted, since they are needed to insert it again.
  const QVariantList values{FView->Value(from, "StartNr"), FView->Value(from, "HatZeit")};
  FView->DeleteRow(from);
  // The target was found before the deletion and is not adjusted. In A B C D, dragging A to row 2
  // gives B C A D, and dragging D to row 1 gives A D B C.
  const int row = to < 0 ? FView->RowCount() : to; // below the last one
  FView->InsertRow(row, values);
  FView->FocusRow(row);
}
