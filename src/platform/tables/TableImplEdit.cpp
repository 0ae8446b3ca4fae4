// Editing, posting and deleting through a cursor.
#include "platform/tables/TableImpl.h"

#include "platform/tables/Folder.h"
#include "platform/windows/Abort.h"

#include <QScopeGuard>
#include <QScopedValueRollback>

void TTableImpl::FailChanged() const
{
  throw ETableError(ETableError::RecordChanged, Name, "Der Datensatz wurde inzwischen geaendert");
}

void TTableImpl::CheckCanModify() const
{
  Store();
  if (!File->CanModify())
    throw EReadOnlyError();
}

// Was the record changed or deleted elsewhere since this cursor saw it?
void TTableImpl::CheckSeen(TRow row, quint64 version) const
{
  if (!Store().Cells(row) || Store().Version(row) != version)
    FailChanged();
}

// Runs a step again for as long as the error event asks for it.
void TTableImpl::Attempt(const TErrorEvent &onError, const std::function<void()> &step)
{
  constexpr int Patience = 20;
  const QScopedValueRollback trying(FIsTrying, true);
  for (int attempt = 1;; ++attempt)
    try {
      return step();
    } catch (const EDatabaseError &error) {
      TErrorAction action = TErrorAction::Fail;
      if (onError)
        onError(error, action);
      if (action == TErrorAction::Abort)
        Abort();
      if (action == TErrorAction::Fail || attempt == Patience)
        throw;
    }
}

void TTableImpl::Edit()
{
  if (IsEditing())
    return;
  CheckCanModify();
  if (!Row)
    return Append();
  if (Owner.BeforeEdit)
    Owner.BeforeEdit();
  const TRow row = FEditRow = Row; // a refresh inside the error event looks at it
  try {
    Attempt(Owner.OnEditError, [&] {
      const quint64 version = Store().Cells(row) ? Store().Version(row) : 0;
      File->Sync(TDataFile::Now);
      CheckSeen(row, version);
    });
  } catch (...) {
    FEditRow = {};
    throw;
  }
  const TCell *cells = Store().Cells(row);
  Old = New = TCells(cells, cells + Store().Layout.Count());
  FEditVersion = Store().Version(row);
  FStays = Modified = false;
  FNumbers.clear();
  SetState(TTableState::Edit);
}

void TTableImpl::Append()
{
  CheckBrowse();
  CheckCanModify();
  if (Owner.BeforeInsert)
    Owner.BeforeInsert();
  Old = New = TCells(Store().Layout.Count());
  FNumbers.clear();
  SetState(TTableState::Insert);
  try {
    if (Owner.OnNewRecord)
      Owner.OnNewRecord();
  } catch (...) {
    SetState(TTableState::Browse);
    throw;
  }
  Modified = false;
  Tell([](TTableLink &link) { link.RecordMoved(); });
}

void TTableImpl::Set(int field, const QVariant &value)
{
  if (!IsEditing())
    throw EDatabaseError("Der Datensatz wird nicht bearbeitet: " + Name);
  New[field] = ToCell(Store().Layout.Field(field), value, Store().Texts);
  Modified = true;
  Tell([field](TTableLink &link) { link.FieldChanged(field); });
}

void TTableImpl::NumberOnPost(int field, int minimum)
{
  if (State != TTableState::Insert)
    return;
  if (const TFieldDef &def = Store().Layout.Field(field); def.Type == TFieldType::Text || def.Type == TFieldType::Float)
    throw ETableError(ETableError::Corrupt, Name, "Das Feld nimmt keine Nummer auf: " + def.Name);
  const int expected = Table->NextValue(field, minimum);
  std::erase_if(FNumbers, [field](const TNumber &number) { return number.Field == field; });
  FNumbers.push_back({field, minimum, expected});
  New[field].Int = expected;
  Tell([field](TTableLink &link) { link.FieldChanged(field); });
}

// Nobody else can take a number between this and the end of the transaction. A number that was changed by hand stays.
void TTableImpl::TakeNumbers()
{
  for (TNumber &number : FNumbers)
    if (New[number.Field].Int == number.Expected) {
      number.Expected = Table->NextValue(number.Field, number.Minimum);
      New[number.Field].Int = number.Expected;
    }
}

// The links hear of it when the cursor has found its new place.
void TTableImpl::Write(bool asBatch, const std::function<void()> &change)
{
  const QScopedValueRollback writing(FIsWriting, true);
  std::optional<TBatch> batch;
  if (asBatch)
    batch.emplace(Folder);
  const std::shared_ptr<TDataFile> file = File;
  file->Write([&] {
    if (!Table) // where locks do not work, another computer can replace it at any time
      FailChanged();
    change();
  });
  if (batch)
    batch->Commit();
}

void TTableImpl::TellRecords()
{
  if (File->Depth() == 0) // a batch tells it at its end
    Tell([](TTableLink &link) { link.RecordsChanged(); });
}

void TTableImpl::WriteRecord()
{
  const bool isNew = State == TTableState::Insert;
  if (!isNew && New == Old && !Owner.WithPost)
    return;
  if (isNew && FWalkChange == Store().Changes())
    FWalk = nullptr; // it ends on the new record, and after a refusal goes on in the same list
  if (!FWalk)
    FRows = nullptr; // so that the index need not copy its list for nobody
  TRow row = FEditRow;
  auto takeBack = qScopeGuard([this, cells = New, numbers = FNumbers] {
    New = cells;
    FNumbers = numbers;
  });
  Write(bool(Owner.WithPost), [&] {
    if (isNew)
      TakeNumbers();
    else
      CheckSeen(FEditRow, FEditVersion);
    if (Owner.WithPost)
      Owner.WithPost();
    if (isNew)
      row = Table->Add(New);
    else if (New != Old)
      Table->Change(FEditRow, New);
  });
  takeBack.dismiss();
  FEditRow = row;
}

void TTableImpl::Post()
{
  if (!IsEditing())
    return;
  ForEachLink([](TTableLink &link) { link.UpdateRecord(); });
  if (Owner.BeforePost)
    Owner.BeforePost();
  Attempt(Owner.OnPostError, [this] { WriteRecord(); });
  const bool isNew = State == TTableState::Insert;
  State = TTableState::Browse;
  if (const TRow row = std::exchange(FEditRow, {}); isNew)
    GoTo(row);
  else if (row == Row && !IsFilterNew && !Passes(row))
    StepAside(Old.data());
  Tell([](TTableLink &link) { link.StateChanged(); });
  TellRecords();
  if (Owner.AfterPost)
    Owner.AfterPost();
}

void TTableImpl::Cancel()
{
  if (!IsEditing())
    return;
  FEditRow = {};
  Modified = false;
  SetState(TTableState::Browse);
  Tell([](TTableLink &link) { link.RecordMoved(); });
  if (Owner.AfterCancel)
    Owner.AfterCancel();
}

void TTableImpl::Delete()
{
  if (State == TTableState::Insert)
    return Cancel();
  FEditRow = {};
  SetState(TTableState::Browse);
  CheckCanModify();
  if (!Row)
    throw EDatabaseError("Kein Datensatz zum Loeschen: " + Name);
  if (Owner.BeforeDelete)
    Owner.BeforeDelete();
  const TRow row = Row;
  Attempt(Owner.OnDeleteError, [&] {
    if (!Store().Cells(row))
      return; // somebody else has deleted it already
    const quint64 version = Store().Version(row);
    Write(bool(Owner.WithDelete), [&] {
      CheckSeen(row, version);
      if (Owner.WithDelete)
        Owner.WithDelete();
      Table->Remove(row);
    });
  });
  StepAside();
  TellRecords();
  if (Owner.AfterDelete)
    Owner.AfterDelete();
}
