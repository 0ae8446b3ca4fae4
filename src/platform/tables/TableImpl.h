#pragma once
// What stands behind a TTable: its place among the shared records, and the record that is being edited.
//
// A walk (Next, Prior) goes over the list as it was when the walk began, so that posting and deleting on the way
// neither skips a record nor meets one twice. All other moves use the list as it is.

#include "platform/tables/DataFile.h"
#include "platform/tables/Filter.h"
#include "platform/tables/Table.h"

#include <span>

class TTableImpl final : public TStoreGuest
{
public:
  explicit TTableImpl(TTable &owner)
      : Owner(owner)
  {
  }
  TTable &Owner;

  // --- binding
  QString Folder, Name, IndexName;
  std::optional<TTableDef> ListDef; // of a list that lives only while it is open
  bool Exclusive = false, IsLocked = false;

  // --- open
  std::shared_ptr<TDataFile> File;
  TSharedTablePtr Table; // nullptr while closed
  TTableState State = TTableState::Closed;
  void Open();
  void Close();
  TStore &Store() const;                   // throws while closed
  int Field(const TFieldRef &field) const; // throws for an unknown field
  void Refresh();

  // --- the current record
  TRow StoredRow() const { return FAsked ? FAsked : State == TTableState::Insert ? TRow() : Row; }
  const TCell *Cells() const;
  TCell Cell(int field) const;
  void SelectIndex(const QString &name);

  // --- filter; a changed one takes effect with the next move, count or refresh
  QString FilterText;
  QList<TFilterTerm> FilterTerms;
  bool Filtered = false, IsFilterNew = false;
  bool Passes(TRow row);

  // --- moving
  TRow Row;
  bool Bof = true, Eof = true;
  void CheckBrowse(); // ends an open edit before the cursor moves: posts it when something was set
  void First();
  void Last();
  void Next();
  void Prior();
  void GoTo(TRow row);
  void GoToPlace(size_t place);
  int Count();
  const TRowList &Rows(); // as filtered and sorted now
  int PositionOf(TRow row);
  TRow Search(const std::vector<int> &fields, std::span<const TCell> values, bool ignoreCase);
  bool Locate(const QString &fields, const QVariant &values, bool ignoreCase);
  bool FindNearest(const QVariant &values);

  // --- editing
  TCells New, Old;
  bool Modified = false;
  bool IsEditing() const { return State == TTableState::Edit || State == TTableState::Insert; }
  void Edit();
  void Append();
  void Set(int field, const QVariant &value);
  void NumberOnPost(int field, int minimum);
  void Post();
  void Cancel();
  void Delete();

  // --- those who show the table
  std::vector<TTableLink *> Links;
  void ForEachLink(const std::function<void(TTableLink &)> &visit);
  void Tell(const std::function<void(TTableLink &)> &message);

  void RecordGoes(TRow row) override;
  void RecordsChanged() override;
  void TableGoes() override { Close(); }

private:
  using TErrorEvent = std::function<void(const EDatabaseError &, TErrorAction &)>;
  struct TNumber {
    int Field, Minimum, Expected;
  };

  void SetState(TTableState state);
  void ApplyFilter();
  bool IsFiltering() const;
  TSharedRows BuildRows();
  void BeginWalk(const TCell *like = nullptr);
  bool Step(int direction);
  void StepAside(const TCell *like = nullptr);
  void SetRow(TRow row);
  void FindAgain();
  void Attempt(const TErrorEvent &onError, const std::function<void()> &step);
  void CheckCanModify() const;
  void CheckSeen(TRow row, quint64 version) const;
  void TakeNumbers();
  void WriteRecord();
  void Write(bool asBatch, const std::function<void()> &change);
  void TellRecords();
  [[noreturn]] void FailChanged() const;

  TIndex *FOrder = nullptr;
  TFilter FFilter;
  TSharedRows FRows; // the list as it was at FRowsChange
  quint64 FRowsChange = 0;
  TSharedRows FWalk;
  quint64 FWalkChange = 0;
  size_t FWalkPlace = 0;
  bool FOnPlace = false; // false: the cursor's record is not in the list and would stand right before the place
  // The cursor fell onto the following record: Next has nothing left to do, unless somebody has read that one already.
  mutable bool FStays = false;
  int FTelling = 0;
  struct TGone {
    qint64 Id;
    quint64 Order;
    TCells Cells;
  };
  std::optional<TGone> FGone; // the current record as it was when somebody deleted it
  TRow FAsked;                // the record that OnFilterRecord is asked for

  QString FLocateFields;
  std::vector<int> FLocateIndexes;

  TRow FEditRow;
  quint64 FEditVersion = 0;
  std::vector<TNumber> FNumbers;
  bool FIsWriting = false, FIsTrying = false;
};

// Here, since every value that is read passes through them.
inline const TCell *TTableImpl::Cells() const
{
  if (FAsked)
    return Store().Cells(FAsked);
  return IsEditing() ? New.data() : FGone ? FGone->Cells.data() : Store().Cells(Row);
}

inline TCell TTableImpl::Cell(int field) const
{
  const TCell *cells = Cells();
  if (FTelling == 0)
    FStays = false;
  return cells ? cells[field] : TCell();
}
