/*
 * Builds the message of a file error: an errno value becomes words through the function set by
 * SetFileErrorTexts, or else through strerror, before the constructor that takes a reason joins it
 * to the file name.
 */
#include "platform/files/FileError.h"

#include <cstring>

namespace {
QString (*Texts)(int) = nullptr;

QString ReasonText(int systemError)
{
  const QString text = Texts ? Texts(systemError) : QString();
  return text.isEmpty() ? QString::fromLocal8Bit(std::strerror(systemError)) : text;
}
} // namespace

EFileError::EFileError(const QString &fileName, const QString &reason)
    : FileName(fileName),
      Message(fileName + ": " + reason),
      FWhat(Message.toUtf8())
{
}

EFileError::EFileError(const QString &fileName, int systemError)
    : EFileError(fileName, ReasonText(systemError))
{
}

void SetFileErrorTexts(QString (*text)(int systemError))
{
  Texts = text;
}
