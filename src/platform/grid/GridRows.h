#pragma once
// Which records a view shows, and in which order: filtered, sorted, in groups.
//
// A row is a record as it is shown; a line is what takes the height of a row on the screen, which may be the header of
// a group, while the rows of a closed group have none.

#include "platform/grid/GridFilter.h"
#include "platform/grid/GridSource.h"

#include <QSet>

class TGridRows
{
public:
  explicit TGridRows(const QList<TGridColumn *> &columns);
  ~TGridRows();
  void SetSource(std::unique_ptr<TGridSource> source);
  TGridSource &Source() const { return *FSource; }
  TGridColumn *FindColumn(const TColumnRef &column) const; // null when there is none

  QVariant Value(int record, const TGridColumn &column) const
  {
    return record < 0 ? QVariant() : FSource->Value(record, column);
  }
  QString Text(int record, const TGridColumn &column) const;

  // --- order
  QList<TGridColumn *> Sorted; // the first sorted column first
  TGridColumn *Group = nullptr;
  QList<TGridFilterTerm> Filter;
  void Build();
  int Count() const { return static_cast<int>(FOrder.size()) + FSource->IsInserting(); }
  int RecordOf(int row) const;      // the number in the source, -1 = there is no such row
  int RowOf(int record) const;      // -1 when it is filtered out
  void Insert(int row, int record); // a new row of its own, before any sorting
  void Remove(int row, int record);

  // --- groups and lines
  struct TGroup {
    QString Text;
    int FirstRow, Count;
    int Line; // of its header
    bool Open;
  };
  const std::vector<TGroup> &Groups() const { return FGroups; }
  void SetGroupOpen(int group, bool open);
  int LineCount() const;
  int LineOf(int row) const;   // -1 in a closed group
  int RowAt(int line) const;   // -1 = the header of a group
  int GroupAt(int line) const; // -1 = a row, or no groups

private:
  class TSortKeys;
  void BuildGroups();
  void PlaceGroups();

  const QList<TGridColumn *> &FColumns;
  std::unique_ptr<TGridSource> FSource;
  std::vector<int> FOrder;         // row -> record
  mutable std::vector<int> FRowOf; // record -> row, empty = to be built
  std::vector<TSortKeys> FKeys;    // of the last sorting
  std::vector<TGroup> FGroups;
  QSet<QString> FOpenGroups;
  bool FAllOpen = false;
};

int CompareGridValues(const QVariant &a, const QVariant &b, int locale); // of a column, none of them Null
