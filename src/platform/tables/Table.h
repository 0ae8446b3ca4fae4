#pragma once
// The table engine: a table with a cursor, over one SQLite file per data folder.
//
//     TTable teiln(folder, "Teiln");          // bound, not yet open
//     teiln.Open();
//     teiln.SetIndexName("KatNr");
//     teiln.SetFilter("KatNr=5");
//     teiln.SetFiltered(true);
//     for (teiln.First(); !teiln.Eof(); teiln.Next())
//       names += teiln.Str("Name");
//     if (teiln.Locate("IdNr", 17)) {
//       teiln.Edit();
//       teiln.Set("Name", "Dvořák");
//       teiln.Post();
//     }
//
// All cursors on one table share its records in memory; a post writes through to the file at once. Everything runs on
// the main thread.

#include "platform/tables/Moment.h"
#include "platform/tables/TableDef.h"

#include <QDate>
#include <QVariant>
#include <functional>
#include <memory>

// The folder name of tables that live in memory only. Tables of one name share their records until DeleteTable.
// CreateTable makes them; for a list that only one window needs see TTable::BindList.
inline const QString MemoryFolder = QStringLiteral("Memory");

enum class TTableState { Closed, Browse, Edit, Insert };
enum class TErrorAction { Fail, Abort, Retry };
enum TLocateOption { loExact = 0, loCaseInsensitive = 1 };

// A field by its name or, for loops that must be fast, by its number. Names are found without regard to case.
class TFieldRef
{
public:
  TFieldRef(int index)
      : Index(index)
  {
  }
  TFieldRef(const char *name)
      : Name(QLatin1StringView(name))
  {
  }
  TFieldRef(const QString &name)
      : Name(name)
  {
  }
  int Index = -1;
  QAnyStringView Name;
};

// One comparison with a value that comes from a file or a user. Several of them are joined by "and".
struct TFilterTerm {
  QString Field;
  QString Operator; // = <> < <= > >=
  QVariant Value;   // invalid = Null
};

class TTable;

// Whoever shows a table (a grid, an edit field) follows it as a link. Changes are told after they happened.
class TTableLink
{
public:
  virtual ~TTableLink() = default;
  virtual void StateChanged() {}    // opened, closed, browsing, editing, inserting
  virtual void RecordMoved() {}     // the cursor stands on another record
  virtual void FieldChanged(int) {} // a field of the record in edit got another value, -1 = any
  virtual void RecordsChanged() {}  // posted, deleted, refreshed, filter or index changed: read the rows again
  virtual void TableGone() {}       // the table object is being destroyed
  virtual void LeaveRecord() {}     // the cursor is about to leave a record in edit, which posts it; throw to refuse
  virtual void UpdateRecord() {}    // asked before any post: write pending input into the fields, or throw to refuse
};

class TTable
{
public:
  TTable();
  TTable(const QString &folder, const QString &tableName);
  ~TTable();
  Q_DISABLE_COPY(TTable)

  // --- binding; changing any of these closes the table
  void Bind(const QString &folder, const QString &tableName);
  // A list in memory that belongs to this table alone: opening it gives it empty, closing drops its rows. Another
  // cursor on the open list binds to its Folder() and TableName().
  void BindList(const TTableDef &def);
  void SetFolder(const QString &folder);
  void SetTableName(const QString &name);
  void SetExclusive(bool exclusive);
  QString Folder() const;
  QString TableName() const;
  bool Exclusive() const;

  // --- open and close
  void Open(); // throws ETableError; an open table stays as it is
  void Close();
  bool Active() const;
  bool CanModify() const; // false for a read-only file or folder
  // Shows the changes of other computers; keeps the record. In an open edit the fields that were not set follow them;
  // when the record in edit is gone it throws error 8708.
  void Refresh();
  void Lock(); // other computers read but do not write; refused at once with error 10241
  void Unlock();

  // --- fields
  const TTableDef &Def() const; // of the open table
  int LocaleId() const;         // its text order
  int FieldCount() const;
  int FieldIndex(const TFieldRef &field) const; // -1 when there is none
  bool HasField(const TFieldRef &field) const;
  const TFieldDef &FieldDef(const TFieldRef &field) const; // throws EDatabaseError for an unknown field

  // --- the current record; in an empty table all fields are Null. One that somebody else deletes stays readable until
  // the cursor moves or is refreshed; it has no position any more, and Edit throws error 8708.
  QVariant Value(const TFieldRef &field) const; // an invalid QVariant is Null
  bool IsNull(const TFieldRef &field) const;
  int Int(const TFieldRef &field) const;      // Null = 0
  bool Bool(const TFieldRef &field) const;    // Null = false
  double Float(const TFieldRef &field) const; // Null = 0; for currency too
  QString Str(const TFieldRef &field) const;  // Null = ""
  QDate Date(const TFieldRef &field) const;
  QDateTime DateTime(const TFieldRef &field) const;
  TMoment Moment(const TFieldRef &field) const;
  QVariant OldValue(const TFieldRef &field) const; // as it was before Edit

  // Only while editing or inserting. Text that is too long is cut, an empty text is Null.
  void Set(const TFieldRef &field, const QVariant &value);
  void Clear(const TFieldRef &field) { Set(field, QVariant()); }

  // --- moving; an open edit is posted first, or cancelled when nothing was set
  // A loop with Next or Prior meets each record once, also when it posts or deletes on the way. When the current record
  // is deleted, or its post takes it out of the filter, the cursor stands on the following one, and Next goes on from
  // there only when that one has been read. So both of these are right, and for a step of the user there is MoveBy:
  //     for (t.First(); !t.Eof(); t.Next()) if (IsOld(t)) t.Delete();
  //     for (t.First(); !t.Eof();) if (IsOld(t)) t.Delete(); else t.Next();
  void First();
  void Last();
  void Next();
  void Prior();
  void MoveBy(int records); // in the list as it is now, to its ends at most
  bool Bof() const;         // there was no record to go back to
  bool Eof() const;         // there was no record to go on to; the cursor still stands on the last one
  int RecordCount() const;

  // Field or "A;B" with one value or a list of values; whole values, Null equals Null. Lands on the first match in the
  // order of the current index and sees only records that pass the filter. When it answers false, the cursor stays.
  bool Locate(const QString &fields, const QVariant &values, TLocateOption option = loExact);
  // The first record whose value in the current index is not below the given one; false when all are below.
  bool FindNearest(const QVariant &values);

  // --- order and filter
  void SetIndexName(const QString &name); // empty = primary; keeps the record
  QString IndexName() const;
  // The text and the switch are independent of each other. A change takes effect with the next move, count or Refresh;
  // the cursor then stands on the first record.
  //     KatNr=5 | TeamIdNr= -5 | (KatNr=5) and (MldKen1=true) | ClubNr<>0 | TeamIdNr is not NULL | DBIdNr='A17'
  // Null equals only Null, so ClubNr<>0 holds for it. Values from files or users go through SetFilterTerms.
  void SetFilter(const QString &text);
  QString Filter() const;
  void SetFilterTerms(const QList<TFilterTerm> &terms); // joined with the text by "and"
  void SetFiltered(bool on);
  bool Filtered() const;
  std::function<bool(TTable &)>
      OnFilterRecord; // joined by "and"; the cursor given to it stands on the record asked for

  // --- editing
  TTableState State() const;
  bool IsEditing() const { return State() == TTableState::Edit || State() == TTableState::Insert; }
  bool Modified() const; // a field was set since Edit, Insert or Append
  void Edit();           // on an empty table it begins a new record
  void Append();
  // The record being inserted gets the highest value of the field + 1, at least the minimum, inside the transaction
  // that posts it, so that two computers never take the same number. The field shows the expected number until then.
  void NumberOnPost(const TFieldRef &field, int minimum = 1);
  void Post();
  void Cancel(); // harmless when nothing is in edit
  void Delete(); // then on the following record

  // --- rows, for those who show many of them: position 0 .. RecordCount()-1 in the current order. The record in edit
  // shows its new values; one that is being inserted has no position yet.
  int Position() const; // -1 while there is none
  void GotoPosition(int position);
  QVariant ValueAt(int position, const TFieldRef &field) const;
  qint64 RowId() const; // stays with a record as long as it exists; 0 for a new one
  qint64 RowIdAt(int position) const;
  int PositionOf(qint64 rowId) const; // -1 when the filter hides it or it is gone
  bool GotoRowId(qint64 rowId);

  // --- events. An exception in a "before" event stops the action and leaves the record as it was.
  std::function<void()> BeforeEdit, BeforeInsert, OnNewRecord, BeforePost, AfterPost, AfterCancel, BeforeDelete,
      AfterDelete;
  // What is written in one batch with the record, just before it: a new record has its final number, and fields can
  // still be set. After a failure they are as before, so that the event can run again.
  std::function<void()> WithPost, WithDelete;
  std::function<void(const EDatabaseError &, TErrorAction &)> OnEditError, OnPostError, OnDeleteError;

  void AddLink(TTableLink *link);
  void RemoveLink(TTableLink *link);

private:
  friend class TTableImpl;
  std::unique_ptr<class TTableImpl> d;
};
