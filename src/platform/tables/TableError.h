#pragma once

#include <QString>
#include <exception>

// What callers catch when a table cannot do what they ask: an unknown field, a read-only table, a value out of range.
class EDatabaseError : public std::exception
{
public:
  explicit EDatabaseError(const QString &message)
      : Message(message),
        FWhat(message.toUtf8())
  {
  }
  const char *what() const noexcept override { return FWhat.constData(); }
  const QString Message;

private:
  QByteArray FWhat;
};

// The file or its folder may be read but not written.
class EReadOnlyError : public EDatabaseError
{
public:
  EReadOnlyError()
      : EDatabaseError(QStringLiteral("Eine Datenmenge, die nur zum Lesen ist, kann nicht geändert werden"))
  {
  }
};

// An error of the engine itself, with its number and the table it happened on.
class ETableError : public EDatabaseError
{
public:
  enum TCode {
    RecordChanged = 8708, // changed or deleted elsewhere since it was read
    Corrupt = 8961,
    DiskFull = 9218,
    KeyExists = 9729,        // a unique index has this key already
    Locked = 10241,          // another computer holds the table locked or open for itself alone
    ExclusiveNeeded = 10253, // others have the table open
    Busy = 10258,            // another computer has been writing for too long
    NoTable = 11010,
    NoMemory = 11016,
    NoFolder = 11023, // the folder or its drive is gone
    UnknownLocale = 15878,
    Other = 1,
    ForeignJournal = 2, // an unfinished change that would reach other files
  };
  ETableError(int code, const QString &tableName, const QString &message)
      : EDatabaseError(message),
        Code(code),
        TableName(tableName)
  {
  }
  const int Code;
  const QString TableName;
};
