/*
 * Keeps the records of one table as cells in blocks of 64 slots and answers searches through
 * sorted lists of rows. A row is named by its slot and a life number that Add and Remove both
 * raise, so a row kept from before a deletion no longer matches. The lists are built when first
 * asked for; afterwards Add, Change and Remove keep them in step. An index reads a record's key
 * out of the store, so its entry must be taken out before the cells change or the record goes, and
 * put in only after the new cells are there.
 */
#include "platform/tables/Store.h"

#include "platform/tables/TableError.h"

namespace {
// The index's own fields come first, then those primary key fields not yet among them. With a
// primary key of (A, B), an index on (B) sorts by B, A.
std::vector<int> OrderOf(const TStore &store, const TIndexDef &def)
{
  std::vector<int> fields = def.Fields.isEmpty() ? std::vector<int>() : store.Layout.IndexesOf(def.Fields);
  for (const TIndexDef &index : store.Layout.Def.Indexes)
    if (index.Name.isEmpty())
      for (int field : store.Layout.IndexesOf(index.Fields))
        if (std::find(fields.begin(), fields.end(), field) == fields.end())
          fields.push_back(field);
  return fields;
}

// Runs while the store's members are being initialised, so an unknown locale ends the construction
// before the text pool exists.
const TCollation *KnownCollation(int localeId, const QString &table)
{
  const TCollation *collation = TCollation::Find(localeId);
  if (!collation)
    throw ETableError(ETableError::UnknownLocale, table, QString("Sortierordnung %1 unbekannt").arg(localeId));
  return collation;
}
} // namespace

TIndex::TIndex(const TStore &store, const TIndexDef &def)
    : Def(def),
      Fields(def.Fields.isEmpty() ? std::vector<int>() : store.Layout.IndexesOf(def.Fields)),
      FStore(store),
      FOrder(OrderOf(store, def))
{
}

// Without sort fields the creation order itself serves as the prefix. Otherwise equal prefixes
// settle nothing yet, and the callers go on to compare the cells.
quint64 TIndex::Prefix(const TCell *cells, quint64 order) const
{
  return FOrder.empty() ? order : SortPrefix(FStore.Layout.Field(FOrder[0]).Type, cells[FOrder[0]]);
}

int TIndex::Compare(const TCell *a, quint64 orderA, const TCell *b, quint64 orderB) const
{
  for (int field : FOrder)
    if (const int order = CompareCells(FStore.Layout.Field(field).Type, a[field], b[field]))
      return order;
  // Ids are unique in a store, so 0 comes out only for the same record. Place relies on this to
  // hit one exact entry among equal keys.
  return orderA == orderB ? 0 : orderA < orderB ? -1 : 1;
}

TIndexEntry TIndex::Entry(TRow row) const
{
  return {Prefix(FStore.Cells(row), FStore.Order(row)), row};
}

bool TIndex::IsBefore(TRow a, TRow b) const
{
  return Compare(FStore.Cells(a), FStore.Order(a), FStore.Cells(b), FStore.Order(b)) < 0;
}

void TIndex::SortRows(TRowList &rows) const
{
  std::sort(rows.begin(), rows.end(), [this](const TIndexEntry &a, const TIndexEntry &b) {
    return a.Prefix != b.Prefix ? a.Prefix < b.Prefix : IsBefore(a.Row, b.Row);
  });
}

// The caller shares the list itself, not a copy. Changeable copies it before the next change if it
// is still held then.
TSharedRows TIndex::Rows()
{
  if (!FRows) {
    auto rows = std::make_shared<TRowList>();
    rows->reserve(FStore.Count());
    FStore.ForEach([&](TRow row) { rows->push_back(Entry(row)); });
    SortRows(*rows);
    FRows = std::move(rows);
  }
  return FRows;
}

// For a row that is in the list this is its own position; for another it is where the row has to
// be inserted to keep the order.
size_t TIndex::Place(const TRowList &rows, const TCell *cells, quint64 order) const
{
  const quint64 prefix = Prefix(cells, order);
  const auto place = std::partition_point(rows.begin(), rows.end(), [&](const TIndexEntry &entry) {
    return entry.Prefix != prefix ? entry.Prefix < prefix
                                  : Compare(FStore.Cells(entry.Row), FStore.Order(entry.Row), cells, order) < 0;
  });
  return place - rows.begin();
}

// Needs at least one value and no more values than the index has key fields. The result is half
// open, so two equal numbers mean that nothing was found.
std::pair<size_t, size_t> TIndex::Range(const TRowList &rows, const TCell *values, size_t count) const
{
  const TFieldType type = FStore.Layout.Field(Fields[0]).Type;
  const quint64 prefix = SortPrefix(type, values[0]);
  // For a single value that is not text, the prefix alone decides and the records need not be
  // read. Texts with the same prefix can still differ.
  const bool prefixIsAll = count == 1 && type != TFieldType::Text;
  const auto compare = [&](const TIndexEntry &entry) {
    if (entry.Prefix != prefix || prefixIsAll)
      return entry.Prefix == prefix ? 0 : entry.Prefix < prefix ? -1 : 1;
    const TCell *cells = FStore.Cells(entry.Row);
    for (size_t i = 0; i < count; ++i)
      if (const int order = CompareCells(FStore.Layout.Field(Fields[i]).Type, cells[Fields[i]], values[i]))
        return order;
    return 0;
  };
  const auto first = std::partition_point(rows.begin(), rows.end(), [&](const auto &e) { return compare(e) < 0; });
  auto last = first; // most keys have few records
  // With three matches this loop finds the end by itself. With ten it stops after four, and the
  // binary search below finds the rest.
  for (int i = 0; i < 4 && last != rows.end() && compare(*last) == 0; ++i)
    ++last;
  if (last != rows.end() && compare(*last) == 0)
    last = std::partition_point(last, rows.end(), [&](const auto &e) { return compare(e) == 0; });
  return {first - rows.begin(), last - rows.begin()};
}

bool TIndex::SameKey(const TCell *a, const TCell *b) const
{
  // The primary key fields in FOrder count too, so changing them moves the record in the other
  // indexes as well. With no sort fields the answer is true, since creation order does not depend
  // on cells.
  return std::all_of(FOrder.begin(), FOrder.end(), [&](int field) { return a[field] == b[field]; });
}

TRowList &TIndex::Changeable()
{
  // A count above one means that somebody still reads a list from Rows. They keep the old one, and
  // this index goes on with a copy.
  if (FRows.use_count() > 1)
    FRows = std::make_shared<TRowList>(*FRows);
  return *FRows;
}

void TIndex::Add(TRow row)
{
  // A list not yet built needs no care: Rows will collect the records from the store as they are
  // then.
  if (!FRows)
    return;
  TRowList &rows = Changeable();
  rows.insert(rows.begin() + Place(rows, FStore.Cells(row), FStore.Order(row)), Entry(row));
}

void TIndex::Remove(TRow row)
{
  if (!FRows)
    return;
  TRowList &rows = Changeable();
  // Erases whatever stands at the place found, so the row must be in the list and its cells must
  // still be those it was sorted by.
  rows.erase(rows.begin() + Place(rows, FStore.Cells(row), FStore.Order(row)));
}

TStore::TStore(const TTableDef &def, int localeId)
    : Layout(def),
      LocaleId(localeId),
      Texts(KnownCollation(localeId, def.Name)),
      FAsked(def.Fields.size())
{
  const auto isPrimary = [](const TIndexDef &index) { return index.Name.isEmpty(); };
  // A table without a primary key gets a nameless index without fields, which sorts by creation.
  if (std::none_of(def.Indexes.begin(), def.Indexes.end(), isPrimary))
    AddIndex({});
  for (const TIndexDef &index : def.Indexes)
    AddIndex(index);
  // Primary takes the front index, wherever the definition lists the primary key.
  std::stable_partition(FIndexes.begin(), FIndexes.end(), [&](const auto &index) { return isPrimary(index->Def); });
}

TStore::~TStore() = default;

void TStore::Prefetch(TRow row) const
{
  constexpr int CellsAtOnce = 64 / sizeof(TCell);
  for (int field = 0; field < Layout.Count(); field += CellsAtOnce)
    __builtin_prefetch(Slot(row.Slot) + field);
}

TRow TStore::Find(qint64 id) const
{
  const auto found = FIds.constFind(id);
  return found == FIds.constEnd() ? TRow() : TRow{*found, FHeads[*found].Life};
}

// The id must not be in the store yet: FIds would then point to the new slot while the old one
// still counted as existing.
TRow TStore::Add(qint64 id, const TCell *cells)
{
  if (FFree.empty()) {
    // Pushed from high to low because slots are taken from the back: the first block hands out 0,
    // 1, 2 and so on to 63.
    for (quint32 i = BlockSize; i-- > 0;)
      FFree.push_back(quint32(FHeads.size()) + i);
    FHeads.resize(FHeads.size() + BlockSize);
    FBlocks.push_back(std::make_unique<TCell[]>(size_t(BlockSize) * Layout.Count()));
  }
  const quint32 slot = FFree.back();
  FFree.pop_back();
  THead &head = FHeads[slot];
  // The life of a free slot is even, so adding one makes it odd, which marks an existing record. A
  // first use gives 1, a reuse after one deletion gives 3.
  head = {id, ++FChanges, head.Life + 1};
  std::copy_n(cells, Layout.Count(), Slot(slot));
  FIds.insert(id, slot);
  const TRow row{slot, head.Life};
  for (const auto &index : FIndexes)
    index->Add(row);
  return row;
}

void TStore::Change(TRow row, const TCell *cells)
{
  TCell *old = Slot(row.Slot);
  std::vector<TIndex *> moved;
  // Indexes whose sort fields stay equal are left alone. The others must give up the entry now,
  // while the old cells can still lead to it.
  for (const auto &index : FIndexes)
    if (index->IsBuilt() && !index->SameKey(old, cells)) {
      index->Remove(row);
      moved.push_back(index.get());
    }
  std::copy_n(cells, Layout.Count(), old);
  FHeads[row.Slot].Version = ++FChanges;
  for (TIndex *index : moved)
    index->Add(row);
}

void TStore::Remove(TRow row)
{
  // Guests are told while the record can still be read. The loop runs over a copy, so a guest may
  // leave the list meanwhile.
  for (TStoreGuest *guest : std::vector(Guests))
    guest->RecordGoes(row);
  for (const auto &index : FIndexes)
    index->Remove(row);
  ++FChanges;
  FIds.remove(FHeads[row.Slot].Id);
  // Only after the indexes are done, since Cells returns nullptr for this row from here on.
  ++FHeads[row.Slot].Life;
  FFree.push_back(row.Slot);
}

TRowList TStore::NaturalRows() const
{
  TRowList rows;
  // The prefix here is the creation order, not that of a key, so such a list does not suit Place
  // or Range of an index with fields.
  ForEach([&](TRow row) { rows.push_back({Order(row), row}); });
  std::sort(rows.begin(), rows.end(), [](const auto &a, const auto &b) { return a.Prefix < b.Prefix; });
  return rows;
}

TIndex *TStore::IndexNamed(const QString &name) const
{
  // An empty name finds the primary key, or the index that stands in for it.
  for (const auto &index : FIndexes)
    if (index->Def.Name.compare(name, Qt::CaseInsensitive) == 0)
      return index.get();
  return nullptr;
}

TIndex *TStore::IndexOn(int field) const
{
  for (const auto &index : FIndexes)
    if (!index->Fields.empty() && index->Fields[0] == field)
      return index.get();
  return nullptr;
}

TIndex *TStore::IndexFor(int field)
{
  if (TIndex *index = IndexOn(field))
    return index;
  constexpr int Patience = 3; // a few searches are cheaper than an index
  // The first three requests for a field get nullptr; the fourth creates the index.
  if (++FAsked[field] <= Patience)
    return nullptr;
  // The control character in front keeps the name apart from an index that is simply called like
  // the field.
  AddIndex({QStringLiteral("\u0001") + Layout.Field(field).Name, Layout.Field(field).Name});
  return FIndexes.back().get();
}

void TStore::AddIndex(const TIndexDef &def)
{
  // Held by pointer, so a TIndex handed out earlier stays where it is when the vector grows.
  FIndexes.push_back(std::make_unique<TIndex>(*this, def));
}
