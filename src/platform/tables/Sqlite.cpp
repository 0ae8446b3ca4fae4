#include "platform/tables/Sqlite.h"

#include "platform/files/FileBytes.h"
#include "platform/tables/SystemCalls.h"
#include "platform/tables/Waiting.h"

#include <cerrno>

namespace {
int CodeOf(int result, int systemError)
{
  switch (result & 0xff) {
  case SQLITE_CORRUPT: // also when the drive was pulled out
    return systemError == EIO || systemError == ENXIO ? ETableError::NoFolder : ETableError::Corrupt;
  case SQLITE_NOTADB:
    return ETableError::Corrupt;
  case SQLITE_FULL:
    return ETableError::DiskFull;
  case SQLITE_BUSY:
  case SQLITE_LOCKED:
    return ETableError::Busy;
  case SQLITE_NOMEM:
    return ETableError::NoMemory;
  case SQLITE_IOERR:
    return systemError == ENOSPC || systemError == EDQUOT || systemError == EFBIG ? ETableError::DiskFull
                                                                                  : ETableError::NoFolder;
  case SQLITE_CANTOPEN:
  case SQLITE_READONLY: // the file is no longer where it was
    return ETableError::NoFolder;
  default:
    return ETableError::Other;
  }
}
} // namespace

void ThrowSqlite(sqlite3 *db, int result, const QString &table)
{
  const int systemError = std::exchange(errno, 0); // SQLite's own account of it is always 0
  const int kind = result & 0xff;
  if (result != SQLITE_READONLY_DBMOVED && (kind == SQLITE_READONLY || kind == SQLITE_PERM || kind == SQLITE_AUTH))
    throw EReadOnlyError();
  const QString message = QString::fromUtf8(db ? sqlite3_errmsg(db) : sqlite3_errstr(result));
  throw ETableError(CodeOf(result, systemError), table, message);
}

QString Quoted(const QString &name)
{
  return '"' + QString(name).replace('"', "\"\"") + '"';
}

TConnection::TConnection(const QString &fileName, const QString &name, TMode mode)
    : FileName(fileName),
      Name(name)
{
  InstallSystemCalls();
  Open(mode);
}

void TConnection::Reopen()
{
  sqlite3_close_v2(std::exchange(FDb, nullptr));
  Open(Existing);
}

void TConnection::Open(TMode mode)
{
  for (const QString &name : {FileName, FileName + JournalEnding})
    DropForeignLink(name);
  if (NamesOtherFile(FileName + JournalEnding))
    throw ETableError(ETableError::ForeignJournal, Name, "Die unfertige Aenderung betrifft andere Dateien");
  const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX | (mode != Existing ? SQLITE_OPEN_CREATE : 0);
  const int result = sqlite3_open_v2(FileName.toUtf8().constData(), &FDb, flags, nullptr);
  try {
    if (result != SQLITE_OK)
      ThrowSqlite(FDb, result, Name);
    sqlite3_extended_result_codes(FDb, 1);
    sqlite3_busy_handler(FDb, WaitForOthers, nullptr);
    // The file may come from elsewhere: nothing in it is run.
    for (const int option :
         {SQLITE_DBCONFIG_TRUSTED_SCHEMA, SQLITE_DBCONFIG_ENABLE_TRIGGER, SQLITE_DBCONFIG_ENABLE_VIEW})
      sqlite3_db_config(FDb, option, 0, nullptr);
    sqlite3_db_config(FDb, SQLITE_DBCONFIG_DEFENSIVE, 1, nullptr);
    // The journal stays between commits: network folders cache for a while that a file is not there.
    Run(mode == Private ? "PRAGMA journal_mode=MEMORY"
                        : "PRAGMA journal_mode=PERSIST; PRAGMA journal_size_limit=262144");
    // A large batch must not shut out readers before it ends, and a repair must not bring back what was deleted.
    Run("PRAGMA synchronous=FULL; PRAGMA mmap_size=0; PRAGMA cache_spill=OFF; PRAGMA secure_delete=ON;"
        "PRAGMA cell_size_check=ON");
  } catch (...) {
    sqlite3_close(std::exchange(FDb, nullptr));
    throw;
  }
}

TConnection::~TConnection()
{
  sqlite3_close_v2(FDb);
}

bool TConnection::ReadOnly() const
{
  return sqlite3_db_readonly(FDb, "main") != 0;
}

void TConnection::Run(const char *sql)
{
  const int result = sqlite3_exec(FDb, sql, nullptr, nullptr, nullptr);
  EndWaiting();
  if (result != SQLITE_OK)
    ThrowSqlite(FDb, result, Name);
}

qint64 TConnection::Number(const QString &sql)
{
  TStatement statement = Prepare(sql);
  return statement.Step() ? statement.Int(0) : 0;
}

QByteArray TConnection::ChangeCounter() const
{
  constexpr int Place = 24, Size = 4;
  sqlite3_file *file = nullptr;
  sqlite3_file_control(FDb, "main", SQLITE_FCNTL_FILE_POINTER, &file);
  QByteArray counter(Size, 0);
  if (const int result = file->pMethods->xRead(file, counter.data(), Size, Place); result != SQLITE_OK)
    ThrowSqlite(nullptr, result, Name);
  return counter;
}

TStatement TConnection::Prepare(const QString &sql, const QString &table)
{
  return TStatement(FDb, sql, table.isEmpty() ? Name : table);
}

TStatement::TStatement(sqlite3 *db, const QString &sql, const QString &table)
    : FTable(table)
{
  sqlite3_stmt *statement = nullptr;
  const QByteArray text = sql.toUtf8();
  const int result =
      sqlite3_prepare_v3(db, text.constData(), int(text.size()), SQLITE_PREPARE_PERSISTENT, &statement, nullptr);
  FStatement.reset(statement);
  EndWaiting();
  if (result != SQLITE_OK)
    ThrowSqlite(db, result, table);
}

void TStatement::Bind(int number, const QString &value)
{
  const QByteArray text = value.toUtf8();
  sqlite3_bind_text(FStatement.get(), number, text.constData(), int(text.size()), SQLITE_TRANSIENT);
}

bool TStatement::Step()
{
  const int result = sqlite3_step(FStatement.get());
  EndWaiting();
  if (result == SQLITE_ROW)
    return true;
  const int reason = sqlite3_reset(FStatement.get());
  if (result != SQLITE_DONE)
    ThrowSqlite(sqlite3_db_handle(FStatement.get()), reason, FTable);
  return false;
}

void TStatement::Run()
{
  while (Step())
    ;
}

QString TStatement::Str(int column) const
{
  const auto text = reinterpret_cast<const char *>(sqlite3_column_text(FStatement.get(), column));
  return QString::fromUtf8(text, sqlite3_column_bytes(FStatement.get(), column));
}
