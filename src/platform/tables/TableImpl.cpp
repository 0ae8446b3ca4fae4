/*
 * Opens a shared table and moves one cursor over its records, as the index, the filter and the
 * walk allow. Rows() gives the list as it is now: it applies a changed filter first and rebuilds
 * the list when the store's change counter differs. Next and Prior step through FWalk instead, a
 * list held since the last GoToPlace or BeginWalk. Setting FWalk to null makes the next step look
 * up the cursor's place again. The moves asked for by callers start with CheckBrowse, so an open
 * edit is posted or cancelled before the row changes.
 */
#include "platform/tables/TableImpl.h"

#include "platform/tables/Folder.h"
#include "platform/windows/Abort.h"

#include <QVarLengthArray>

// --- open and close

TStore &TTableImpl::Store() const
{
  if (!Table)
    throw EDatabaseError("Die Tabelle ist nicht geoeffnet: " + Name);
  return Table->Store;
}

int TTableImpl::Field(const TFieldRef &field) const
{
  const TLayout &layout = Store().Layout;
  const int index = field.Index >= 0 ? field.Index : layout.IndexOf(field.Name);
  if (index < 0 || index >= layout.Count())
    throw EDatabaseError(QString("Das Feld %1 fehlt in der Tabelle %2").arg(field.Name.toString(), Name));
  return index;
}

void TTableImpl::Open()
{
  if (Table)
    return;
  // The number goes into a copy, so ListDef keeps its plain name: a list "X" becomes "X#1", and
  // when opened again "X#2", not "X#1#2".
  if (ListDef) {
    static int number = 0;
    TTableDef def = *ListDef;
    def.Name += '#' + QString::number(++number);
    CreateTable(MemoryFolder, def);
    Name = def.Name;
  }
  const std::shared_ptr<TDataFile> file = TDataFile::Of(Folder, Name);
  const TSharedTablePtr table = file->OpenTable(Name, Exclusive);
  // The members are set only once the index is found; until then a failure has just the local
  // table to close.
  TIndex *order = table->Store.IndexNamed(IndexName);
  if (!order) {
    table->Close();
    throw EDatabaseError(QString("Der Index %1 fehlt in der Tabelle %2").arg(IndexName, Name));
  }
  File = file;
  Table = table;
  FOrder = order;
  Table->Store.Guests.push_back(this);
  IsFilterNew = true;
  State = TTableState::Browse;
  // The filter text or OnFilterRecord may throw here; Close then takes back the entry in Guests
  // and the state.
  try {
    ApplyFilter();
  } catch (...) {
    Close();
    throw;
  }
  Tell([](TTableLink &link) { link.StateChanged(); });
}

void TTableImpl::Close()
{
  if (!Table)
    return;
  // Table is null from here on, so a Close that comes in again returns at once, and links told of
  // the new state find a closed table.
  const TSharedTablePtr table = std::exchange(Table, nullptr);
  std::erase(table->Store.Guests, this);
  if (std::exchange(IsLocked, false))
    table->Unlock();
  table->Close();
  FRows = FWalk = nullptr;
  SetRow({});
  FEditRow = {};
  Bof = Eof = true;
  FLocateFields.clear();
  if (ListDef)
    DeleteTable(MemoryFolder, Name);
  SetState(TTableState::Closed);
  File = nullptr;
}

void TTableImpl::Refresh()
{
  Store();
  try {
    // This copy keeps the file alive during Sync, even if Close clears the member meanwhile.
    const std::shared_ptr<TDataFile> file = File;
    file->Sync();
  } catch (const ETableError &error) { // another file has taken the place of this one
    if (error.Code != ETableError::RecordChanged || IsEditing() || FIsTrying)
      throw;
    Close();
    Open();
  }
  FindAgain();
  FRows = FWalk = nullptr;
  const TCell *now = Store().Cells(FEditRow);
  if (FEditRow && !now)
    FailChanged();
  if (State == TTableState::Edit) {
    // With Old 5 and 7 now stored, an untouched New 5 becomes 7, while a New 8 set here stays 8.
    // Old becomes 7 in both cases, and the version moves along with it.
    for (size_t i = 0; i < New.size(); ++i) { // what was not touched here follows the others
      if (New[i] == Old[i])
        New[i] = now[i];
      Old[i] = now[i];
    }
    FEditVersion = Store().Version(FEditRow);
  }
  if (!IsEditing()) {
    if (IsFilterNew || !Row)
      First();
    else if (FGone || !Passes(Row))
      StepAside();
  }
  Tell([](TTableLink &link) { link.RecordsChanged(); });
}

void TTableImpl::SetState(TTableState state)
{
  if (std::exchange(State, state) != state)
    Tell([](TTableLink &link) { link.StateChanged(); });
}

// A link that fails must not stop what has already happened; only UpdateRecord and LeaveRecord may refuse.
void TTableImpl::Tell(const std::function<void(TTableLink &)> &message)
{
  // While this is above zero, Cell leaves FStays alone. Otherwise a grid that repaints would count
  // as a reader, and Next would skip a record that the loop has not seen.
  ++FTelling;
  ForEachLink([&](TTableLink &link) { RunGuarded([&] { message(link); }); });
  --FTelling;
}

void TTableImpl::ForEachLink(const std::function<void(TTableLink &)> &visit)
{
  // Runs over a copy, because a link may add or remove links while it is visited. One removed on
  // the way is not called any more.
  for (TTableLink *link : std::vector(Links))
    if (std::find(Links.begin(), Links.end(), link) != Links.end())
      visit(*link);
}

void TTableImpl::RecordsChanged()
{
  FindAgain();
  if (!FIsWriting)
    Tell([](TTableLink &link) { link.RecordsChanged(); });
}

// --- the list

void TTableImpl::SelectIndex(const QString &name)
{
  if (Table) {
    // Looked up before CheckBrowse, so an unknown name neither ends the edit nor changes the
    // order. While the table is closed the name is just stored, and Open checks it.
    TIndex *order = Store().IndexNamed(name);
    if (!order)
      throw EDatabaseError(QString("Der Index %1 fehlt in der Tabelle %2").arg(name, Name));
    CheckBrowse();
    FOrder = order;
    FRows = FWalk = nullptr;
  }
  IndexName = name;
  if (Table)
    Tell([](TTableLink &link) { link.RecordsChanged(); });
}

bool TTableImpl::IsFiltering() const
{
  return Filtered && (!FFilter.IsEmpty() || Owner.OnFilterRecord);
}

bool TTableImpl::Passes(TRow row)
{
  // With the filter off even a deleted row passes, so callers check for that themselves.
  if (!Filtered)
    return true;
  const TCell *cells = Store().Cells(row);
  if (!cells || (!FFilter.IsEmpty() && !FFilter.Passes(cells))) // none: deleted elsewhere
    return false;
  if (!Owner.OnFilterRecord)
    return true;
  // The destructor puts the former row back also when the event throws or when one question is
  // asked inside another.
  struct TAsk { // the cursor stands on the record while it is asked for
    TRow &Asked;
    const TRow Before;
    ~TAsk() { Asked = Before; }
  } ask{FAsked, std::exchange(FAsked, row)};
  return Owner.OnFilterRecord(Owner);
}

void TTableImpl::ApplyFilter()
{
  if (!IsFilterNew)
    return;
  FFilter = Filtered ? TFilter(Store(), FilterText, FilterTerms) : TFilter();
  // Cleared before GoToPlace, which comes back here through Rows and would otherwise never end.
  // When the filter cannot be built the flag stays set, and the next move tries again.
  IsFilterNew = false;
  FRows = FWalk = nullptr;
  GoToPlace(0);
}

// The reference is good only as long as that list is held; do not keep it across a move or a
// write.
const TRowList &TTableImpl::Rows()
{
  ApplyFilter();
  if (!FRows || FRowsChange != Store().Changes()) {
    FRows = BuildRows();
    FRowsChange = Store().Changes();
  }
  return *FRows;
}

TSharedRows TTableImpl::BuildRows()
{
  if (!IsFiltering())
    return FOrder->Rows();
  // The fewest records that an index can give for one of the comparisons.
  TSharedRows source = FOrder->Rows();
  std::pair<size_t, size_t> range{0, source->size()};
  const TIndex *index = FOrder;
  // Takes over an index only when it leaves fewer rows. If 40 of 1000 records have KatNr=5, only
  // those 40 go through Passes.
  const auto narrow = [&](TIndex *candidate, const TCell &value) {
    if (!candidate)
      return;
    const TSharedRows rows = candidate->Rows();
    const auto found = candidate->Range(*rows, &value, 1);
    if (found.second - found.first >= range.second - range.first)
      return;
    source = rows;
    range = found;
    index = candidate;
  };
  const std::vector<TFilter::TEquality> &equalities = FFilter.Equalities();
  for (const TFilter::TEquality &equality : equalities)
    narrow(Store().IndexOn(equality.Field), equality.Value);
  // No index at hand excluded even one row, so one is requested for the first comparison.
  if (range.second - range.first == source->size() && !equalities.empty())
    narrow(Store().IndexFor(equalities[0].Field), equalities[0].Value);
  auto rows = std::make_shared<TRowList>();
  // The range covers one comparison at most, so each row is still tested in full. Rows found
  // through another index get entries of the current one and are sorted afterwards.
  for (size_t i = range.first; i < range.second; ++i)
    if (const TRow row = (*source)[i].Row; Passes(row))
      rows->push_back(index == FOrder ? (*source)[i] : FOrder->Entry(row));
  if (index != FOrder)
    FOrder->SortRows(*rows);
  return rows;
}

int TTableImpl::Count()
{
  ApplyFilter();
  return int(IsFiltering() ? Rows().size() : Store().Count());
}

int TTableImpl::PositionOf(TRow row)
{
  const TRowList &rows = Rows();
  const TCell *cells = Store().Cells(row);
  if (!cells)
    return -1;
  const size_t place = FOrder->Place(rows, cells, Store().Order(row));
  // Place tells where the record would stand; if the filter hides it, another row or the end is
  // found there.
  return place < rows.size() && rows[place].Row == row ? int(place) : -1;
}

// --- moving

void TTableImpl::CheckBrowse()
{
  if (!IsEditing())
    return;
  // Visited directly, not through Tell, so that an exception reaches the caller and stops the
  // move. Modified is read afterwards, since UpdateRecord may have set fields.
  ForEachLink([](TTableLink &link) { link.UpdateRecord(); });
  ForEachLink([](TTableLink &link) { link.LeaveRecord(); });
  if (Modified)
    Post();
  else
    Cancel();
}

void TTableImpl::GoToPlace(size_t place)
{
  const TRowList &rows = Rows();
  FWalk = FRows;
  FWalkChange = FRowsChange;
  FWalkPlace = place;
  FOnPlace = place < rows.size();
  FStays = false;
  SetRow(FOnPlace ? rows[place].Row : TRow());
  // Both are true only for an empty list; otherwise Eof waits until a Next finds nothing more.
  Bof = Eof = !Row;
  Tell([](TTableLink &link) { link.RecordMoved(); });
}

void TTableImpl::GoTo(TRow row)
{
  Bof = Eof = false;
  if (row == Row)
    return; // a walk goes on from here
  SetRow(row);
  FWalk = nullptr;
  FStays = false;
  Tell([](TTableLink &link) { link.RecordMoved(); });
}

void TTableImpl::First()
{
  CheckBrowse();
  GoToPlace(0);
}

void TTableImpl::Last()
{
  CheckBrowse();
  // An empty list gives place 0 instead of wrapping below zero; five rows give place 4.
  GoToPlace(std::max<size_t>(Rows().size(), 1) - 1);
}

// Finds the place of the current record, or of one that looked like this, in the list as it is now.
void TTableImpl::BeginWalk(const TCell *like)
{
  if (FWalk)
    return;
  const TRowList &rows = Rows();
  FWalk = FRows;
  FWalkChange = FRowsChange;
  // A deleted record is placed by its saved cells and order, as the store may no longer have them.
  FWalkPlace = FGone ? FOrder->Place(rows, FGone->Cells.data(), FGone->Order)
                     : FOrder->Place(rows, like ? like : Store().Cells(Row), Store().Order(Row));
  FOnPlace = FWalkPlace < rows.size() && rows[FWalkPlace].Row == Row;
}

// Goes to the next record in this direction that still exists and passes.
bool TTableImpl::Step(int direction)
{
  const bool isOld = FWalkChange != Store().Changes();
  // If the record is not in the list, FWalkPlace is already the following one: with place 1,
  // forward starts at 1 and backward at 0. Signed, so that -1 ends the loop.
  const qsizetype start = qsizetype(FWalkPlace) + (direction < 0 ? -1 : FOnPlace ? 1 : 0);
  for (qsizetype place = start; place >= 0 && place < qsizetype(FWalk->size()); place += direction) {
    const TRow row = (*FWalk)[place].Row;
    // Rows are checked again only if the store has changed since the list was taken.
    if (isOld && (row == Row || !Store().Cells(row) || !Passes(row)))
      continue;
    FWalkPlace = place;
    FOnPlace = true;
    SetRow(row);
    return true;
  }
  return false;
}

void TTableImpl::Next()
{
  CheckBrowse();
  ApplyFilter();
  // After 2 is deleted from 1, 2, 3 the cursor is on 3, and this Next leaves it there for the loop
  // to read.
  if (std::exchange(FStays, false))
    return;
  if (Row)
    BeginWalk();
  if (!Row || !Step(1)) {
    Eof = true;
    return;
  }
  Bof = false;
  Tell([](TTableLink &link) { link.RecordMoved(); });
}

void TTableImpl::Prior()
{
  CheckBrowse();
  ApplyFilter();
  FStays = false;
  if (Row)
    BeginWalk();
  if (!Row || !Step(-1)) {
    Bof = true;
    return;
  }
  Eof = false;
  Tell([](TTableLink &link) { link.RecordMoved(); });
}

// The current record leaves the list: to the following one, at the end to the last.
void TTableImpl::StepAside(const TCell *like)
{
  BeginWalk(like);
  if (Step(1)) {
    FStays = true;
  } else {
    // Eof is set although the cursor falls back to the last record, so that a forward loop ends.
    Eof = true;
    if (!Step(-1)) {
      SetRow({});
      Bof = true;
    }
  }
  Tell([](TTableLink &link) { link.RecordMoved(); });
}

void TTableImpl::SetRow(TRow row)
{
  Row = row;
  FGone.reset();
}

// Somebody deletes the current record. The cursor goes on showing it until it is moved or refreshed, so that nobody
// reads or edits another record by mistake.
void TTableImpl::RecordGoes(TRow row)
{
  if (row != Row)
    return;
  try {
    // Finds the place while the record is still in the store. With a new filter pending this is
    // left out, since Rows would apply it and move the cursor.
    if (!IsFilterNew)
      BeginWalk();
  } catch (...) { // a filter event failed, and the record goes all the same
    FWalk = nullptr;
  }
  const TCell *cells = Store().Cells(row);
  FGone = {Store().Id(row), Store().Order(row), TCells(cells, cells + Store().Layout.Count())};
}

// The deletion was taken back.
void TTableImpl::FindAgain()
{
  const TRow row = FGone ? Store().Find(FGone->Id) : TRow();
  if (!row)
    return;
  // Compared before SetRow changes Row, so that an open edit moves to the restored record too.
  if (FEditRow == Row) {
    FEditRow = row;
    FEditVersion = Store().Version(row);
  }
  SetRow(row);
  FWalk = nullptr;
}

// --- searching

using TKey = QVarLengthArray<TCell, 4>;

// The first record in the current order that has the values and passes the filter.
TRow TTableImpl::Search(const std::vector<int> &fields, std::span<const TCell> values, bool ignoreCase)
{
  // The index that knows most of the fields; the current one if it knows any, as its first match is the answer.
  const auto known = [&](const TIndex &index, TKey &key) {
    key.clear();
    // Only leading fields help: the index "Ort;Abk" knows one field of a search for Ort, but none
    // of a search for Abk.
    for (int field : index.Fields) {
      const auto found = std::find(fields.begin(), fields.end(), field);
      if (found == fields.end())
        break;
      key.push_back(values[found - fields.begin()]);
    }
    return size_t(key.size());
  };
  TKey key, best;
  TIndex *index = FOrder;
  if (known(*FOrder, best) < fields.size())
    for (const auto &candidate : Store().Indexes())
      if (known(*candidate, key) > size_t(best.size())) {
        index = candidate.get();
        best = key;
      }
  if (best.empty())
    if (TIndex *made = Store().IndexFor(fields[0])) {
      index = made;
      best = {values[0]};
    }
  const TSharedRows rows = index->Rows();
  const auto [first, last] =
      best.empty() ? std::pair<size_t, size_t>(0, rows->size()) : index->Range(*rows, best.data(), best.size());
  // Compares all fields again, because the range may cover only some of them.
  const auto matches = [&](const TCell *cells) {
    for (size_t i = 0; i < fields.size(); ++i)
      if (!(cells[fields[i]] == values[i]) &&
          (!ignoreCase || CompareCells(Store().Layout.Field(fields[i]).Type, cells[fields[i]], values[i]) != 0))
        return false;
    return true;
  };
  TRow found;
  for (size_t i = first; i < last; ++i) {
    const TRow row = (*rows)[i].Row;
    if (i == first)
      Store().Prefetch(row);
    if (!matches(Store().Cells(row)) || !Passes(row))
      continue;
    // In the current order the first match is the answer; from another index all matches are
    // compared and the earliest is kept.
    if (index == FOrder)
      return row;
    if (!found || FOrder->IsBefore(row, found))
      found = row;
  }
  return found;
}

bool TTableImpl::Locate(const QString &fields, const QVariant &values, bool ignoreCase)
{
  CheckBrowse();
  ApplyFilter();
  // The field numbers are kept for repeated searches; Close forgets them, as the next table may
  // have other fields.
  if (fields != FLocateFields) {
    FLocateIndexes = Store().Layout.IndexesOf(fields);
    FLocateFields = fields;
  }
  const bool isList = FLocateIndexes.size() > 1 || values.typeId() == QMetaType::QVariantList;
  const QVariantList list = isList ? values.toList() : QVariantList();
  if (isList && list.size() != qsizetype(FLocateIndexes.size()))
    throw EDatabaseError("Zu wenige Werte fuer die Suche nach " + fields);
  TKey cells;
  for (size_t i = 0; i < FLocateIndexes.size(); ++i) {
    const auto cell = ToProbe(Store().Layout.Field(FLocateIndexes[i]), isList ? list[i] : values, Store().Texts);
    if (!cell)
      return false;
    cells.push_back(*cell);
  }
  const TRow row = Search(FLocateIndexes, cells, ignoreCase);
  if (row)
    GoTo(row);
  return bool(row);
}

bool TTableImpl::FindNearest(const QVariant &values)
{
  CheckBrowse();
  const TRowList &rows = Rows();
  const QVariantList list = values.typeId() == QMetaType::QVariantList ? values.toList() : QVariantList{values};
  TCells cells;
  for (int i = 0; i < list.size() && i < int(FOrder->Fields.size()); ++i) {
    const auto cell = ToProbe(Store().Layout.Field(FOrder->Fields[i]), list[i], Store().Texts);
    if (!cell)
      return false;
    cells.push_back(*cell);
  }
  // Among 10, 20, 30 the value 15 gives place 1, the record 20; 31 gives place 3, the end, and so
  // false.
  const size_t place = cells.empty() ? rows.size() : FOrder->Range(rows, cells.data(), cells.size()).first;
  if (place == rows.size())
    return false;
  GoTo(rows[place].Row);
  return true;
}
