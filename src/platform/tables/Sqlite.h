#pragma once
// SQLite calls that throw: ETableError with the number callers know, EReadOnlyError when writing is not allowed.

#include "platform/tables/TableError.h"

#include <memory>
#include <sqlite3.h>

class TStatement;

class TConnection
{
public:
  enum TMode { Existing, Create, Private }; // a private file is new, and of no use unless it is finished
  // name: what errors name as their table
  TConnection(const QString &fileName, const QString &name, TMode mode = Existing);
  ~TConnection();
  Q_DISABLE_COPY(TConnection)
  const QString FileName, Name;
  void Reopen(); // its statements must be gone; after a failure nothing else may be called
  bool ReadOnly() const;
  bool InTransaction() const { return !sqlite3_get_autocommit(FDb); }
  void Run(const char *sql);
  qint64 Number(const QString &sql); // the first value of the answer
  QByteArray ChangeCounter() const;  // as it is in the file now, whatever locks this connection believes it holds
  TStatement Prepare(const QString &sql, const QString &table = {});
  sqlite3 *Handle() const { return FDb; }

private:
  void Open(TMode mode);

  sqlite3 *FDb = nullptr;
};

class TStatement
{
public:
  TStatement() = default;
  TStatement(sqlite3 *db, const QString &sql, const QString &table);
  explicit operator bool() const { return FStatement != nullptr; }

  template <class... TValues> TStatement &With(TValues &&...values) // starts anew with these parameters
  {
    sqlite3_reset(FStatement.get());
    int number = 0;
    (Bind(++number, values), ...);
    return *this;
  }
  void Bind(int number, qint64 value) { sqlite3_bind_int64(FStatement.get(), number, value); }
  void Bind(int number, double value) { sqlite3_bind_double(FStatement.get(), number, value); }
  void Bind(int number, const QString &value);
  void BindNull(int number) { sqlite3_bind_null(FStatement.get(), number); }
  bool Step();                                      // false after the last record
  void Run();                                       // to the end
  void Reset() { sqlite3_reset(FStatement.get()); } // ends the reading, which others wait for

  bool IsNull(int column) const { return sqlite3_column_type(FStatement.get(), column) == SQLITE_NULL; }
  qint64 Int(int column) const { return sqlite3_column_int64(FStatement.get(), column); }
  double Float(int column) const { return sqlite3_column_double(FStatement.get(), column); }
  QString Str(int column) const;

private:
  struct TFinalize {
    void operator()(sqlite3_stmt *statement) const { sqlite3_finalize(statement); }
  };
  std::unique_ptr<sqlite3_stmt, TFinalize> FStatement;
  QString FTable;
};

// Throws what the result code of a call means.
[[noreturn]] void ThrowSqlite(sqlite3 *db, int result, const QString &table);
QString Quoted(const QString &name); // as a name inside SQL
