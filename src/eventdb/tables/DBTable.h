#pragma once
// How the whole program opens, closes and fills tables. An error of the engine becomes one message to the user and ends
// the operation with the silent abort.
//
//     TTable teiln = WKDaten->CreateWKTable("Teiln");
//     OpenDBTable(teiln);                     // closed when it leaves its scope
//
//     TOpenDBTables open(TeilnDB, KatDB);     // tables that live longer: open for this scope

#include "platform/tables/Table.h"

#include <tuple>

class QWidget;
class TGridView;
struct TWKZeit;

// The text order of every new table. Windows that create an event or an archive, or repair one, choose it.
extern int DBLocaleId;

void OpenDBTable(TTable &table);  // opens or refreshes it; a failure shows its message and aborts
bool CloseDBTable(TTable &table); // never throws
void StopDBEngine();              // closes every table and file at the end of the program

template <class... TTables> class TOpenDBTables
{
public:
  explicit TOpenDBTables(TTables &...tables)
      : FTables(tables...)
  {
    try {
      (OpenDBTable(tables), ...);
    } catch (...) {
      Close();
      throw;
    }
  }
  ~TOpenDBTables() { Close(); }
  Q_DISABLE_COPY(TOpenDBTables)

private:
  void Close()
  {
    std::apply([](auto &...tables) { (CloseDBTable(tables), ...); }, FTables);
  }
  std::tuple<TTables &...> FTables;
};

// --- errors
void ShowTableError(QWidget *owner, const ETableError &error, const QString &tableName);
void ShowDatabaseError(const EDatabaseError &error, const QString &tableName = {}); // of the engine or any other
// Runs a step that works on tables: a database error is shown and ends the operation.
void RunDBStep(const std::function<void()> &step, const QString &tableName = {});
// For a scope: nothing here shows a database error; it is thrown as EDatabaseError to whoever has opened the scope.
class TThrowDBErrors
{
public:
  TThrowDBErrors();
  ~TThrowDBErrors();
  Q_DISABLE_COPY(TThrowDBErrors)
};
// For OnEditError and OnPostError of tables in edit windows: a record that another computer changed is read anew and
// the action tried again.
void HandleDataSetError(TTable &table, const EDatabaseError &error, TErrorAction &action);

// --- binding and copying
void LinkTableToFolder(TTable &table, const QString &folder);
void CopyTableSettings(const TTable &source, TTable &dest);      // folder, name, index, exclusive
void EmptyTableExclusive(TTable &table, bool wasLocked = false); // the table is open, and open again afterwards
bool SameTableStructure(const TTable &a, const TTable &b);       // every field of a exists in b with the same type
void CopyFieldsByName(const TTable &source, TTable &dest);       // Null included
// Gives every record to the function, in edit. Throws EDatabaseError; for steps of a batch.
void EditRecords(const QString &folder, const QString &tableName, const std::function<void(TTable &)> &change);

// --- numbers and values
int GetNextIdNr(TTable &table, const QString &field = {}, int minimum = 1); // no field = the first one
void SetNewIdNr(TTable &table); // the new record gets its number when it is posted, so that no other computer takes it
// May the record in edit have this value? No other record may hold it; without regard to case.
bool IsFieldValueUnique(TTable &table, const QString &field);

// Focuses the next row whose text in the n-th sorted column begins so; beeps when the view is not sorted.
bool SearchInGrid(TGridView &view, const QString &text, bool fromStart, int sortedColumn = 0);

// --- texts of edits; an empty text is Null, or no time
void SetFieldFromIntText(TTable &table, const QString &field, const QString &text);
void SetFieldFromCurrText(TTable &table, const QString &field, const QString &text, bool zeroWhenNull = false);
double CurrTextToFloat(const QString &text);

// --- tables in memory, one per window
void EmptyMemTable(TTable &table); // empty and open; also one of BindList
