/*
 * Presents a table as a numbered source and passes the table's events on to the view. Values of
 * columns with a field come from the table, those of other columns from FExtra, kept by record id.
 * A record being inserted has the number Count() and the id NewId until it is posted. Without
 * followsCursor, Current() is -1 and nothing about cursor or editing is passed on.
 */
#include "platform/grid/GridTable.h"

TTableRows::TTableRows(TTable &table, bool followsCursor)
    : FTable(&table),
      FFollowsCursor(followsCursor),
      FWasOpen(table.Active())
{
  table.AddLink(this);
  // For a table that is opened later, StateChanged fetches the locale.
  if (!FWasOpen)
    return;
  FLocale = table.LocaleId();
  FLastId = table.RowId();
}

TTableRows::~TTableRows()
{
  if (FTable)
    FTable->RemoveLink(this);
}

// --- records

bool TTableRows::IsInserting() const
{
  return IsOpen() && FFollowsCursor && FTable->State() == TTableState::Insert;
}

bool TTableRows::IsInUse(int index) const
{
  return FTable->IsEditing() && index == Current();
}

qint64 TTableRows::Id(int index) const
{
  return index == Count() ? NewId : FTable->RowIdAt(index);
}

int TTableRows::IndexOf(qint64 id) const
{
  if (!IsOpen())
    return -1;
  // NewId can be found only while a record is being inserted.
  return id == NewId ? (IsInserting() ? Count() : -1) : FTable->PositionOf(id);
}

QVariant TTableRows::Value(int index, const TGridColumn &column) const
{
  if (column.FieldIndex() < 0)
    return FExtra.value(Id(index)).value(column.Slot());
  // The record in edit is read through the table's current values, any other by its position.
  return IsInUse(index) ? FTable->Value(column.FieldIndex()) : FTable->ValueAt(index, column.FieldIndex());
}

QVariant TTableRows::FieldValue(int index, const QString &field) const
{
  return IsInUse(index) ? FTable->Value(field) : FTable->ValueAt(index, field);
}

void TTableRows::SetValue(int index, const TGridColumn &column, const QVariant &value)
{
  // Kept by id and not by index, so the values stay with their record when the order changes.
  QVariantList &values = FExtra[Id(index)];
  if (values.size() <= column.Slot())
    values.resize(column.Slot() + 1);
  values[column.Slot()] = value;
}

// --- columns

namespace {

std::unique_ptr<TGridEditor> EditorFor(const TFieldDef &field)
{
  switch (field.Type) {
  case TFieldType::Text:
    return GridText(field.Size)();
  case TFieldType::Int16:
  case TFieldType::Int32:
  case TFieldType::AutoInc:
    return GridInteger()();
  case TFieldType::Boolean:
    return GridCheck()();
  case TFieldType::Float:
    return GridFloat(TGridFloatEditor::AsNeeded)();
  case TFieldType::Currency:
    return GridFloat(2)();
  case TFieldType::Date:
    return GridDate()();
  case TFieldType::Time:
    return GridTimeOfDay()();
  case TFieldType::DateTime:
    return GridCell<TGridDateEditor>([](auto &editor) { editor.Kind = TGridDateEditor::TKind::DateTime; })();
  }
  // Any type not listed above is edited as text.
  return GridText()();
}

} // namespace

void TTableRows::BindColumn(TGridColumn &column)
{
  // -1 sends reading and storing of this column to FExtra.
  column.FFieldIndex = IsOpen() && !column.HasOption(coUnbound) ? FTable->FieldIndex(column.Field()) : -1;
  if (column.FFieldIndex < 0)
    return;
  const TFieldDef &field = FTable->FieldDef(column.FFieldIndex);
  // An editor chosen for the column is kept and merely gets the field's length if it has no limit;
  // any other is made anew at each binding.
  if (!column.FOwnEditor)
    column.FEditor = EditorFor(field);
  else if (field.Type == TFieldType::Text && column.Editor().MaxLength == 0)
    column.Editor().MaxLength = field.Size;
  auto *integer = column.EditorAs<TGridIntegerEditor>();
  // Equal limits count as no limits set. A 16-bit field then takes -32768 to 32767, or 0 to 32767
  // without negative numbers.
  if (integer && field.Type == TFieldType::Int16 && integer->MinValue == integer->MaxValue) {
    integer->MinValue = integer->NegativErlaubt ? std::numeric_limits<qint16>::min() : 0;
    integer->MaxValue = std::numeric_limits<qint16>::max();
  }
}

// --- the cursor

int TTableRows::Current() const
{
  if (!IsOpen() || !FFollowsCursor)
    return -1;
  return FTable->State() == TTableState::Insert ? Count() : FTable->Position();
}

void TTableRows::GoTo(int index)
{
  if (FFollowsCursor)
    FTable->GotoPosition(index);
}

void TTableRows::Store(const TGridColumn &column, const QVariant &value, int index)
{
  if (column.FieldIndex() < 0)
    SetValue(index, column, value);
  else
    FTable->Set(column.FieldIndex(), value);
}

void TTableRows::TakeFromLast(const TGridColumn &column)
{
  // FLastId still names the record used before, because RecordMoved leaves it alone during an
  // insert.
  const int last = IndexOf(FLastId);
  if (last >= 0 && column.FieldIndex() >= 0)
    FTable->Set(column.FieldIndex(), FTable->ValueAt(last, column.FieldIndex()));
}

// What the table does before its cursor moves: post what was changed, drop a new record that was not touched.
void TTableRows::Leave()
{
  if (IsEditing())
    FTable->GotoRowId(FTable->RowId());
}

// --- changes

void TTableRows::Tell(TSourceChange change)
{
  if (OnChange && (FFollowsCursor || change == TSourceChange::Records || change == TSourceChange::Fields))
    OnChange(change);
}

void TTableRows::RecordMoved()
{
  if (!IsInserting()) {
    FLastId = FTable->RowId();
    // Has to happen before StateChanged, which drops whatever is still kept under NewId.
    if (FExtra.contains(NewId)) // the new record was posted
      FExtra.insert(FLastId, FExtra.take(NewId));
  }
  Tell(TSourceChange::Cursor);
}

void TTableRows::StateChanged()
{
  if (!IsInserting())
    FExtra.remove(NewId); // or not
  // Equal values mean that the table was neither opened nor closed, so just its editing state
  // changed. Otherwise the extra values go, and FWasOpen already holds the new state below.
  if (std::exchange(FWasOpen, FTable->Active()) == FTable->Active()) {
    Tell(TSourceChange::State);
    return;
  }
  if (FWasOpen)
    FLocale = FTable->LocaleId();
  FExtra.clear();
  Tell(TSourceChange::Fields);
}

void TTableRows::UpdateRecord()
{
  if (OnUpdateRecord && FFollowsCursor)
    OnUpdateRecord();
}

void TTableRows::TableGone()
{
  // Cleared before telling, so that the view finds a closed, empty source and the destructor does
  // not touch the table.
  FTable = nullptr;
  Tell(TSourceChange::Fields);
}
