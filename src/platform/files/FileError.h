#pragma once

#include "platform/windows/Abort.h"

#include <QString>
#include <cerrno>

// A file or folder that cannot be read or written; the message names it and the reason.
class EFileError : public EUserError
{
public:
  EFileError(const QString &fileName, const QString &reason);
  EFileError(const QString &fileName, int systemError); // an errno value
  const char *what() const noexcept override { return FWhat.constData(); }
  const QString FileName, Message;

private:
  QByteArray FWhat;
};

// The user's words for an errno value; an empty answer leaves the system's own. Set once, by the translation.
void SetFileErrorTexts(QString (*text)(int systemError));
