#pragma once
// Where a view takes its records from: rows of its own, or the cursor of a table. Records are numbered 0 .. Count()-1
// in the order of the source; a record being inserted has the number Count().

#include "platform/grid/GridColumn.h"

#include <QHash>
#include <vector>

class TTable;

enum class TSourceChange {
  Fields,  // opened or closed
  Records, // other records, or in another order
  Cursor,  // it stands on another record
  State,   // editing began or ended, a record is being inserted or no longer
  Field,   // a value of the record in edit
};

class TGridSource
{
public:
  virtual ~TGridSource() = default;
  virtual TTable *Table() const { return nullptr; }
  virtual int Locale() const; // of the order of texts
  virtual int Count() const = 0;
  virtual bool IsInserting() const { return false; }
  virtual qint64 Id(int index) const = 0;   // stays with a record
  virtual int IndexOf(qint64 id) const = 0; // -1 when it is gone
  virtual QVariant Value(int index, const TGridColumn &column) const = 0;
  virtual QVariant FieldValue(int, const QString &) const { return {}; } // of a field without a column
  virtual void SetValue(int index, const TGridColumn &column, const QVariant &value) = 0;

  virtual void BindColumn(TGridColumn &) {}
  virtual bool CanModify() const { return true; }

  // --- the record in use. All of these may be refused by an exception.
  virtual bool HasCursor() const { return false; }
  virtual int Current() const { return -1; } // where the cursor stands
  virtual void GoTo(int) {}
  virtual void BeginEdit() {} // before the first change
  virtual void Store(const TGridColumn &column, const QVariant &value, int index) { SetValue(index, column, value); }
  virtual bool IsEditing() const { return false; }
  virtual void Leave() {} // posts what was changed, drops a new record that was not touched
  virtual void Post() {}
  virtual void Cancel() {}
  virtual bool HasChanges() const { return false; }
  virtual void Append() {}
  virtual void TakeFromLast(const TGridColumn &) {} // into a new record, from the one that was in use before

  std::function<void(TSourceChange change)> OnChange;
  std::function<void()> OnUpdateRecord; // before the record is written: take over what is being typed
};

class TOwnRows : public TGridSource
{
public:
  int Count() const override { return static_cast<int>(FRows.size()); }
  qint64 Id(int index) const override { return FRows[index].Id; }
  int IndexOf(qint64 id) const override;
  QVariant Value(int index, const TGridColumn &column) const override;
  void SetValue(int index, const TGridColumn &column, const QVariant &value) override;
  void Insert(int index, const QVariantList &values);
  void Remove(int index);
  void Clear();

private:
  struct TRow {
    qint64 Id;
    QVariantList Values;
  };
  std::vector<TRow> FRows;
  qint64 FLastId = 0;
  mutable QHash<qint64, int> FIndexOf; // empty = to be built
};
