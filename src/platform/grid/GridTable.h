#pragma once
// A table as the source of a view. The records are numbered by their position in the table's order.

#include "platform/grid/GridSource.h"
#include "platform/tables/Table.h"

class TTableRows : public TGridSource, private TTableLink
{
public:
  static constexpr qint64 NewId = -1; // of the record being inserted

  // Without followsCursor the table's cursor stays where it is: for lists to pick from.
  TTableRows(TTable &table, bool followsCursor);
  ~TTableRows() override;

  TTable *Table() const override { return FTable; }
  int Locale() const override { return FLocale; }
  int Count() const override { return IsOpen() ? FTable->RecordCount() : 0; }
  bool IsInserting() const override;
  qint64 Id(int index) const override;
  int IndexOf(qint64 id) const override;
  QVariant Value(int index, const TGridColumn &column) const override;
  QVariant FieldValue(int index, const QString &field) const override;
  void SetValue(int index, const TGridColumn &column, const QVariant &value) override;
  void BindColumn(TGridColumn &column) override;
  bool CanModify() const override { return IsOpen() && FTable->CanModify(); }

  bool HasCursor() const override { return FFollowsCursor; }
  int Current() const override;
  void GoTo(int index) override;
  void BeginEdit() override { FTable->Edit(); }
  void Store(const TGridColumn &column, const QVariant &value, int index) override;
  bool IsEditing() const override { return IsOpen() && FFollowsCursor && FTable->IsEditing(); }
  bool HasChanges() const override { return IsOpen() && FTable->Modified(); }
  void Leave() override;
  void Post() override { FTable->Post(); }
  void Cancel() override { FTable->Cancel(); }
  void Append() override { FTable->Append(); }
  void TakeFromLast(const TGridColumn &column) override;

private:
  void StateChanged() override;
  void RecordMoved() override;
  void FieldChanged(int) override { Tell(TSourceChange::Field); }
  void RecordsChanged() override { Tell(TSourceChange::Records); }
  void UpdateRecord() override;
  void TableGone() override;
  void Tell(TSourceChange change);
  bool IsOpen() const { return FTable && FTable->Active(); }
  bool IsInUse(int index) const; // the record that is being changed

  TTable *FTable;
  bool FFollowsCursor, FWasOpen = false;
  int FLocale = 0;
  qint64 FLastId = 0;                 // of the record in use, or before a new one was begun
  QHash<qint64, QVariantList> FExtra; // values of columns without a field
};
