#include "platform/grid/GridEditing.h"

#include "platform/grid/GridKeys.h"
#include "platform/grid/GridMarks.h"
#include "platform/grid/GridRows.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Feedback.h"

TGridEditing::TGridEditing(TGridView &view, TGridRows &rows)
    : FView(view),
      FRows(rows)
{
}

bool TGridEditing::CanEdit(const TGridColumn *column) const
{
  const int row = FView.FocusedRow();
  if (!column || row < 0 || FView.ReadOnly() || column->HasOption(coReadOnly) || column->HasOption(coNoFocus))
    return false;
  return FRows.Source().CanModify() && (!FView.OnCanEdit || FView.OnCanEdit(FView.Record(row), *column));
}

bool TGridEditing::IsUntouchedNew() const
{
  return FRows.Source().IsInserting() && !FRows.Source().HasChanges() && !(FEdit && FEdit->isModified());
}

// --- the editor

void TGridEditing::Open()
{
  TGridColumn *column = FView.FocusedColumn();
  if (FEdit)
    FEdit->setFocus();
  if (FEdit || !CanEdit(column) || column->Editor().IsCheckBox())
    return;
  FView.ShowFocusedCell();
  FHasBegun = false;
  FRecordId = FView.RowId(FView.FocusedRow());
  FEdit = new TGridCellEdit(column->Editor(), FView.Value(FView.FocusedRow(), column), FView.viewport());
  FEdit->setFont(FView.font());
  FEdit->OnKey = [this](QKeyEvent &key) { return FView.FKeys->Handle(key); };
  FEdit->OnStore = [this] { Store(); };
  FEdit->OnLeave = [this] { LeftByFocus(); };
  Connect(FEdit.data(), &TGridCellEdit::Changed, &FView, [this] { BeginRecord(); });
  Connect(FEdit.data(), &TGridCellEdit::Picked, &FView, [this] { Store(); });
  Connect(FEdit.data(), &TGridCellEdit::TakenBack, &FView, [this] { EndUntouched(); });
  Place();
  FEdit->show();
  FEdit->setFocus();
  emit FView.EditChanged();
}

void TGridEditing::Type(const QString &text)
{
  Open();
  if (FEdit)
    FEdit->Type(text);
}

void TGridEditing::Close()
{
  if (!FEdit)
    return;
  std::exchange(FEdit, nullptr)->Dismiss(&FView);
  emit FView.EditChanged();
}

void TGridEditing::Place()
{
  if (!FEdit)
    return;
  const QRect cell = FView.CellRect(FView.FocusedRow(), FView.FocusedColumn(), false);
  FEdit->setGeometry(cell.adjusted(1, 1, -1, -1));
}

void TGridEditing::CheckRecord()
{
  const bool other = FView.RowId(FView.FocusedRow()) != FRecordId;
  if (FEdit && other && !FEdit->isModified()) // else storing it tells the user that the record is gone
    Close();
}

void TGridEditing::Reload()
{
  if (!FEdit || FEdit->isModified()) // asking for a value would sort the rows
    return;
  if (const QVariant value = FView.Value(FView.FocusedRow(), FView.FocusedColumn()); value != FEdit->OldValue())
    FEdit->SetValue(value);
}

// The user went to another control of the window: the text is taken over, or he comes back to it. What he clicked on
// comes first, it may be the button that cancels the edit. The editor stays open for a menu that gives the focus back.
void TGridEditing::LeftByFocus()
{
  const auto check = [this, edit = FEdit.data()] {
    if (edit != FEdit || FView.hasFocus() || edit->hasFocus())
      return;
    if (!edit->CheckInput())
      edit->setFocus(Qt::OtherFocusReason);
  };
  QMetaObject::invokeMethod(FEdit.data(), check, Qt::QueuedConnection);
}

// --- values

void TGridEditing::BeginRecord()
{
  FView.FMarks->Clear(true);
  if (!FRows.Source().IsEditing()) {
    try {
      FRows.Source().BeginEdit();
      FHasBegun = true;
    } catch (...) {
      if (FEdit)
        FEdit->SetValue(FEdit->OldValue());
      throw;
    }
  }
  emit FView.EditChanged();
}

// Who has only looked into the list of this cell has changed nothing, and can go on to another record.
void TGridEditing::EndUntouched()
{
  if (std::exchange(FHasBegun, false) && !FRows.Source().HasChanges())
    FRows.Source().Cancel();
}

void TGridEditing::StoreValue(TGridColumn &column, const QVariant &value)
{
  const int row = FView.FocusedRow();
  if (FView.Value(row, &column) == value)
    return;
  BeginRecord();
  FRows.Source().Store(column, value, FRows.RecordOf(row));
  FChanged = true;
  FView.viewport()->update();
  emit FView.ValueChanged(&column);
  if (column.Editor().PostAtOnce)
    FRows.Source().Post();
}

void TGridEditing::Store()
{
  if (!FEdit || !FEdit->isModified())
    return;
  TGridColumn &column = *FView.FocusedColumn();
  const TGridInput input = FEdit->Input();
  if (!input.Valid && !column.Editor().RestoreOnError)
    Refuse(input);
  const QString text = FEdit->text();
  const QVariant value = input.Valid ? input.Value : FEdit->OldValue();
  FEdit->KeepMarked([&] { FEdit->SetValue(value); });
  try {
    StoreValue(column, value);
  } catch (...) {
    if (FEdit) { // the text is still to be stored
      FEdit->setText(text);
      FEdit->setModified(true);
    }
    throw;
  }
}

// The caret stays where it is, so that the user goes on typing there.
void TGridEditing::Refuse(const TGridInput &input)
{
  if (FEdit->Editor().BeepOnError)
    Beep();
  FView.FMarks->Clear(true);
  if (!input.Error.isEmpty())
    FView.FMarks->Add(FView.FocusedColumn(), input.Error, true);
  FEdit->setFocus();
  Abort();
}

void TGridEditing::ToggleCheckBox()
{
  TGridColumn *column = FView.FocusedColumn();
  if (CanEdit(column) && !column->Editor().ReadOnly)
    StoreValue(*column, !FView.Value(FView.FocusedRow(), column).toBool());
}

// --- the record

void TGridEditing::LeaveRecord()
{
  TGridSource &source = FRows.Source();
  try {
    Store();
    source.Leave();
  } catch (...) {
    if (FEdit)
      FEdit->setFocus(); // a click elsewhere has taken it
    throw;
  }
  if (source.IsEditing()) // the window began the next record
    Abort();
  Close();
  if (std::exchange(FChanged, false))
    FView.Resort();
}

void TGridEditing::CancelStep()
{
  TGridSource &source = FRows.Source();
  FView.FMarks->Clear(true);
  const bool textOnly = FEdit && FEdit->isModified() && (source.HasChanges() || source.IsInserting());
  Close();
  if (!textOnly && source.IsEditing())
    source.Cancel();
}
