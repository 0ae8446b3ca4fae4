/*
 * Offers one cursor on a table to its callers and leaves the work to the TTableImpl behind d,
 * which holds the binding, the state, the current row and the edit buffers. Binding closes the
 * table, and Open is a separate step after it. Reading a value turns the field reference into an
 * index, takes the cell and converts it by the field's type. Records are addressed in two ways: a
 * position counts within the rows this cursor shows, while a row id names the record in the shared
 * store.
 */
#include "platform/tables/Table.h"

#include "platform/tables/Folder.h"
#include "platform/tables/TableImpl.h"

TTable::TTable()
    : d(std::make_unique<TTableImpl>(*this))
{
}

TTable::TTable(const QString &folder, const QString &tableName)
    : TTable()
{
  Bind(folder, tableName);
}

TTable::~TTable()
{
  // The links hear of the end while the table is still as it was. The list is emptied before
  // Close, so that closing no longer reaches them.
  d->Tell([](TTableLink &link) { link.TableGone(); });
  d->Links.clear();
  d->Close();
}

// --- binding

void TTable::Bind(const QString &folder, const QString &tableName)
{
  Close();
  // Without this, a table once bound by BindList would keep its list definition under the new
  // name.
  d->ListDef.reset();
  d->Folder = folder;
  d->Name = tableName;
}

void TTable::BindList(const TTableDef &def)
{
  Bind(MemoryFolder, def.Name);
  // Must follow Bind, which clears the definition.
  d->ListDef = def;
}

void TTable::SetFolder(const QString &folder)
{
  // Goes through Bind, so the table is closed and a list definition is dropped even if the folder
  // is the same.
  Bind(folder, d->Name);
}

void TTable::SetTableName(const QString &name)
{
  Bind(d->Folder, name);
}

void TTable::SetExclusive(bool exclusive)
{
  // Closes the table even when the setting does not change.
  Close();
  d->Exclusive = exclusive;
}

QString TTable::Folder() const
{
  return d->Folder;
}

QString TTable::TableName() const
{
  return d->Name;
}

bool TTable::Exclusive() const
{
  return d->Exclusive;
}

// --- open and close

void TTable::Open()
{
  d->Open();
}

void TTable::Close()
{
  d->Close();
}

bool TTable::Active() const
{
  return d->State != TTableState::Closed;
}

bool TTable::CanModify() const
{
  // File is looked at only while the table is active.
  return Active() && d->File->CanModify();
}

void TTable::Refresh()
{
  d->Refresh();
}

void TTable::Lock()
{
  d->Store();
  // Locks are not counted: after two calls of Lock a single Unlock gives the lock back. The flag
  // is set last, so if locking throws, Unlock will not release what was never taken.
  if (!d->IsLocked)
    d->Table->Lock();
  d->IsLocked = true;
}

void TTable::Unlock()
{
  // The flag is cleared before the call, so a second Unlock does nothing.
  if (std::exchange(d->IsLocked, false))
    d->Table->Unlock();
}

// --- fields

const TTableDef &TTable::Def() const
{
  return d->Store().Layout.Def;
}

int TTable::LocaleId() const
{
  return d->Store().LocaleId;
}

int TTable::FieldCount() const
{
  return d->Store().Layout.Count();
}

int TTable::FieldIndex(const TFieldRef &field) const
{
  const TLayout &layout = d->Store().Layout;
  // A number that is not negative wins over the name. One past the end becomes -1: with five
  // fields, 4 stays 4 and 5 gives -1.
  const int index = field.Index >= 0 ? field.Index : layout.IndexOf(field.Name);
  return index < layout.Count() ? index : -1;
}

bool TTable::HasField(const TFieldRef &field) const
{
  return FieldIndex(field) >= 0;
}

const TFieldDef &TTable::FieldDef(const TFieldRef &field) const
{
  return d->Store().Layout.Field(d->Field(field));
}

// --- the current record

QVariant TTable::Value(const TFieldRef &field) const
{
  const int index = d->Field(field);
  return ToVariant(d->Store().Layout.Field(index), d->Cell(index));
}

bool TTable::IsNull(const TFieldRef &field) const
{
  return d->Cell(d->Field(field)).IsNull();
}

int TTable::Int(const TFieldRef &field) const
{
  const int index = d->Field(field);
  const TCell cell = d->Cell(index);
  // Null reads as 0, so callers who must tell the two apart need IsNull. Bool inherits this and
  // reads null as false.
  if (cell.IsNull())
    return 0;
  switch (d->Store().Layout.Field(index).Type) {
  case TFieldType::Int16:
  case TFieldType::Int32:
  case TFieldType::AutoInc:
  case TFieldType::Boolean:
    return int(cell.Int);
  default:
    // The other types take the way through QVariant, where text that is not a number also ends as
    // 0.
    return Value(index).toInt();
  }
}

bool TTable::Bool(const TFieldRef &field) const
{
  return Int(field) != 0;
}

double TTable::Float(const TFieldRef &field) const
{
  return Value(field).toDouble();
}

QString TTable::Str(const TFieldRef &field) const
{
  const int index = d->Field(field);
  const TCell cell = d->Cell(index);
  if (cell.IsNull())
    return {};
  // Text comes straight from the cell without a QVariant in between; other types are converted to
  // text.
  return d->Store().Layout.Field(index).Type == TFieldType::Text ? cell.Text->Text : Value(index).toString();
}

QDate TTable::Date(const TFieldRef &field) const
{
  return Value(field).toDate();
}

QDateTime TTable::DateTime(const TFieldRef &field) const
{
  return Value(field).toDateTime();
}

TMoment TTable::Moment(const TFieldRef &field) const
{
  const int index = d->Field(field);
  const TCell cell = d->Cell(index);
  if (cell.IsNull())
    return {};
  // Only DateTime cells can be turned into a moment directly. Other types go through QVariant and
  // QDateTime.
  return d->Store().Layout.Field(index).Type == TFieldType::DateTime ? ToMoment(cell) : DateTime(index);
}

QVariant TTable::OldValue(const TFieldRef &field) const
{
  const int index = d->Field(field);
  // While editing, this is the value from the buffer d->Old. Otherwise nothing is pending, and the
  // current value is the answer.
  return d->IsEditing() ? ToVariant(d->Store().Layout.Field(index), d->Old[index]) : Value(index);
}

void TTable::Set(const TFieldRef &field, const QVariant &value)
{
  d->Set(d->Field(field), value);
}

// --- moving

void TTable::First()
{
  d->First();
}

void TTable::Last()
{
  d->Last();
}

void TTable::Next()
{
  d->Next();
}

void TTable::Prior()
{
  d->Prior();
}

void TTable::MoveBy(int records)
{
  d->CheckBrowse();
  const int last = RecordCount() - 1;
  const int wanted = Position() + records;
  // With no records there is nowhere to go, and Bof and Eof stay as they are.
  if (last < 0)
    return;
  d->GoToPlace(std::clamp(wanted, 0, last));
  // Both flags follow the wanted place, not the one reached. With 10 records and position 8, a
  // move by 5 wants 13, lands on 9 and sets Eof; a move by 1 also lands on 9 but leaves Eof false.
  d->Bof = wanted < 0;
  d->Eof = wanted > last;
}

bool TTable::Bof() const
{
  return d->Bof;
}

bool TTable::Eof() const
{
  return d->Eof;
}

int TTable::RecordCount() const
{
  return d->Count();
}

bool TTable::Locate(const QString &fields, const QVariant &values, TLocateOption option)
{
  return d->Locate(fields, values, option == loCaseInsensitive);
}

bool TTable::FindNearest(const QVariant &values)
{
  return d->FindNearest(values);
}

// --- order and filter

void TTable::SetIndexName(const QString &name)
{
  d->SelectIndex(name);
}

QString TTable::IndexName() const
{
  return d->IndexName;
}

void TTable::SetFilter(const QString &text)
{
  d->CheckBrowse();
  d->FilterText = text;
  // Only marks the filter as new, and only if filtering is on. An earlier mark is kept, so several
  // settings in a row add up to one pending change.
  d->IsFilterNew |= d->Filtered;
}

QString TTable::Filter() const
{
  return d->FilterText;
}

void TTable::SetFilterTerms(const QList<TFilterTerm> &terms)
{
  d->CheckBrowse();
  d->FilterTerms = terms;
  d->IsFilterNew |= d->Filtered;
}

void TTable::SetFiltered(bool on)
{
  d->CheckBrowse();
  // Marks the filter as new only when the switch really changes. A text or terms set while
  // filtering was off are picked up this way as soon as it is turned on.
  d->IsFilterNew |= std::exchange(d->Filtered, on) != on;
}

bool TTable::Filtered() const
{
  return d->Filtered;
}

// --- editing

TTableState TTable::State() const
{
  return d->State;
}

bool TTable::Modified() const
{
  // The flag in d counts only during an edit, so one left from before does not show.
  return d->IsEditing() && d->Modified;
}

void TTable::Edit()
{
  d->Edit();
}

void TTable::Append()
{
  d->Append();
}

void TTable::NumberOnPost(const TFieldRef &field, int minimum)
{
  d->NumberOnPost(d->Field(field), minimum);
}

void TTable::Post()
{
  d->Post();
}

void TTable::Cancel()
{
  d->Cancel();
}

void TTable::Delete()
{
  d->Delete();
}

// --- rows

int TTable::Position() const
{
  // A record being inserted has no place among the rows yet, hence -1.
  return d->State == TTableState::Insert ? -1 : d->PositionOf(d->Row);
}

void TTable::GotoPosition(int position)
{
  if (position >= 0 && position < RecordCount())
    GotoRowId(RowIdAt(position));
}

QVariant TTable::ValueAt(int position, const TFieldRef &field) const
{
  const int index = d->Field(field);
  const TRowList &rows = d->Rows();
  if (position < 0 || position >= int(rows.size()))
    return {};
  const TRow row = rows[position].Row;
  // The record being edited shows its unsaved values from the edit buffer; other rows show what
  // the store holds.
  const TCell *cells = d->State == TTableState::Edit && row == d->Row ? d->New.data() : d->Store().Cells(row);
  return ToVariant(d->Store().Layout.Field(index), cells[index]);
}

qint64 TTable::RowId() const
{
  const TRow row = d->StoredRow();
  // Id does not check whether the record still exists, so Cells is asked first. The answer is 0
  // when there is no record.
  return d->Store().Cells(row) ? d->Store().Id(row) : 0;
}

qint64 TTable::RowIdAt(int position) const
{
  const TRowList &rows = d->Rows();
  return position >= 0 && position < int(rows.size()) ? d->Store().Id(rows[position].Row) : 0;
}

int TTable::PositionOf(qint64 rowId) const
{
  // An unknown id becomes an empty row here, which PositionOf in d has to cope with.
  return d->PositionOf(d->Store().Find(rowId));
}

bool TTable::GotoRowId(qint64 rowId)
{
  d->CheckBrowse();
  const TRow row = d->Store().Find(rowId);
  // A record can be in the store and yet not among the rows of this cursor; that also gives false,
  // and the cursor stays where it is.
  if (!row || d->PositionOf(row) < 0)
    return false;
  // Already being on the record counts as success, without a move.
  if (row != d->Row)
    d->GoTo(row);
  return true;
}

void TTable::AddLink(TTableLink *link)
{
  // The table does not own the link. Whoever adds it must remove it before destroying it, unless
  // TableGone has come first.
  d->Links.push_back(link);
}

void TTable::RemoveLink(TTableLink *link)
{
  // Takes out all entries of this link, and does nothing if it was never added.
  std::erase(d->Links, link);
}
