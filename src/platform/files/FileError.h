#pragma once

#include <QString>
#include <exception>

// A file or folder that cannot be read or written; the message names it and the reason.
class EFileError : public std::exception
{
public:
  EFileError(const QString &fileName, const QString &reason)
      : FileName(fileName),
        Message(fileName + ": " + reason),
        FWhat(Message.toUtf8())
  {
  }
  const char *what() const noexcept override { return FWhat.constData(); }
  const QString FileName, Message;

private:
  QByteArray FWhat;
};
