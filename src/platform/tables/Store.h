#pragma once
// The records of one table in memory, shared by all its cursors, and the sorted indexes over them.

#include "platform/tables/Cell.h"
#include "platform/tables/Layout.h"

#include <QHash>
#include <memory>

// A record for as long as it exists; a deleted one is never mistaken for a later one in its place.
struct TRow {
  quint32 Slot = 0;
  quint32 Life = 0; // 0 = no record
  explicit operator bool() const { return Life != 0; }
  bool operator==(const TRow &) const = default;
};

struct TIndexEntry {
  quint64 Prefix; // of the first field, so that most comparisons need not look at the record
  TRow Row;
};
using TRowList = std::vector<TIndexEntry>;
using TSharedRows = std::shared_ptr<const TRowList>;

class TStore;

// Records in the order of some fields; equal ones follow the primary key, then the order of their creation.
class TIndex
{
public:
  TIndex(const TStore &store, const TIndexDef &def);
  const TIndexDef Def;
  const std::vector<int> Fields; // of the key alone

  TSharedRows Rows(); // stays as it is while somebody holds it; built at the first call
  bool IsBuilt() const { return FRows != nullptr; }
  // In a list sorted by this index: the first entry that does not stand before such a record.
  size_t Place(const TRowList &rows, const TCell *cells, quint64 order) const;
  // The entries whose first fields equal the values.
  std::pair<size_t, size_t> Range(const TRowList &rows, const TCell *values, size_t count) const;
  void SortRows(TRowList &rows) const;
  bool IsBefore(TRow a, TRow b) const;
  TIndexEntry Entry(TRow row) const;
  bool SameKey(const TCell *a, const TCell *b) const; // no difference that this index could see

  void Add(TRow row);
  void Remove(TRow row);

private:
  int Compare(const TCell *a, quint64 orderA, const TCell *b, quint64 orderB) const;
  quint64 Prefix(const TCell *cells, quint64 order) const;
  TRowList &Changeable();

  const TStore &FStore;
  const std::vector<int> FOrder; // the key and what tells equal ones apart
  std::shared_ptr<TRowList> FRows;
};

// Told before a record goes, so that a cursor on it can step aside.
class TStoreGuest
{
public:
  virtual void RecordGoes(TRow row) = 0;
  virtual void RecordsChanged() = 0; // after the change as a whole
  virtual void TableGoes() = 0;      // its file is being closed

protected:
  ~TStoreGuest() = default;
};

class TStore
{
public:
  TStore(const TTableDef &def, int localeId); // ETableError for an unknown locale
  ~TStore();
  Q_DISABLE_COPY(TStore)
  const TLayout Layout;
  const int LocaleId;
  TTextPool Texts;

  // --- records
  size_t Count() const { return FIds.size(); }
  const TCell *Cells(TRow row) const; // nullptr when there is no such record any more
  void Prefetch(TRow row) const;      // one wait for the memory, in place of one for every few fields
  qint64 Id(TRow row) const { return FHeads[row.Slot].Id; }
  quint64 Order(TRow row) const { return quint64(Id(row)); } // that of their creation
  quint64 Version(TRow row) const { return FHeads[row.Slot].Version; }
  TRow Find(qint64 id) const;
  TRow Add(qint64 id, const TCell *cells);
  void Change(TRow row, const TCell *cells);
  void Remove(TRow row);
  TRowList NaturalRows() const; // in the order of their creation
  void ForEach(const auto &visit) const
  {
    for (quint32 slot = 0; slot < FHeads.size(); ++slot)
      if (FHeads[slot].Life % 2)
        visit(TRow{slot, FHeads[slot].Life});
  }
  quint64 Changes() const { return FChanges; } // grows with every change

  // --- indexes
  TIndex &Primary() { return *FIndexes.front(); } // without a primary key: in the order of creation
  TIndex *IndexNamed(const QString &name) const;  // nullptr when there is none
  TIndex *IndexOn(int field) const;               // one that begins with the field
  // The same; a field that is asked for again and again gets one.
  TIndex *IndexFor(int field);
  const std::vector<std::unique_ptr<TIndex>> &Indexes() const { return FIndexes; }
  void AddIndex(const TIndexDef &def);

  std::vector<TStoreGuest *> Guests;

private:
  struct THead {
    qint64 Id = 0;
    quint64 Version = 0;
    quint32 Life = 0; // odd while the record exists
  };
  TCell *Slot(quint32 slot) const { return FBlocks[slot / BlockSize].get() + slot % BlockSize * Layout.Count(); }
  static constexpr quint32 BlockSize = 64;

  std::vector<std::unique_ptr<TCell[]>> FBlocks;
  std::vector<THead> FHeads;
  std::vector<quint32> FFree;
  QHash<qint64, quint32> FIds;
  std::vector<std::unique_ptr<TIndex>> FIndexes;
  std::vector<int> FAsked; // how often an index was missed, by field
  quint64 FChanges = 0;
};

// Here, since every value that is read passes through it.
inline const TCell *TStore::Cells(TRow row) const
{
  return row && FHeads[row.Slot].Life == row.Life ? Slot(row.Slot) : nullptr;
}
