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

// An error of the engine itself, with its number and the table it happened on.
class ETableError : public EDatabaseError
{
public:
  enum TCode {
    RecordChanged = 8708, // changed or deleted by another computer since it was read
    Corrupt = 8961,
    DiskFull = 9218,
    KeyExists = 9729,
    Locked = 10241,
    ExclusiveNeeded = 10253,
    Busy = 10258,
    NoTable = 11010,
    NoFolder = 11023,
    UnknownLocale = 15878,
    Other = 1,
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
