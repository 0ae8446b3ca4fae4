/*
 * Converts between the bytes of a file and QString, and cuts texts into lines. Reading goes from
 * the bytes through DetectEncoding to the fitting decoder, and the encoding found can be handed
 * back to the caller for writing the text again. Writing encodes the whole text first and then
 * replaces the file in one go.
 */
#include "platform/files/TextFile.h"

#include "platform/files/CodePages.h"
#include "platform/files/FileBytes.h"

#include <QStringDecoder>

namespace {
struct TMark {
  TEncoding Encoding;
  const char *Bytes;
};
constexpr TMark Marks[] = {
    {TEncoding::Utf8Bom, "\xEF\xBB\xBF"}, {TEncoding::Utf16LE, "\xFF\xFE"}, {TEncoding::Utf16BE, "\xFE\xFF"}};

QByteArray Encoded(const QString &text, QStringConverter::Encoding encoding, bool mark)
{
  return QStringEncoder(encoding, mark ? QStringConverter::Flag::WriteBom : QStringConverter::Flag::Default)(text);
}

// The decoder works only when its result becomes a QString, so the variable is needed though
// nobody reads it. Stateless makes a character that is cut off at the end an error too: "caf\xE9"
// is not UTF-8. Plain ASCII and empty input are.
bool IsUtf8(const QByteArray &bytes)
{
  QStringDecoder decoder(QStringConverter::Utf8, QStringConverter::Flag::Stateless);
  [[maybe_unused]] const QString text = decoder(bytes);
  return !decoder.hasError();
}
} // namespace

QString DecodeAnsi(const QByteArray &bytes)
{
  return Windows1252().Decode(bytes);
}

QByteArray EncodeAnsi(const QString &text, char replacement)
{
  return Windows1252().Encode(text, replacement);
}

QByteArray EncodeText(const QString &text, TEncoding encoding)
{
  switch (encoding) {
  case TEncoding::Utf8:
    return text.toUtf8();
  case TEncoding::Utf8Bom:
    return Encoded(text, QStringConverter::Utf8, true);
  case TEncoding::Utf16LE:
    return Encoded(text, QStringConverter::Utf16LE, true);
  case TEncoding::Utf16BE:
    return Encoded(text, QStringConverter::Utf16BE, true);
  case TEncoding::Dos850:
    return CodePage850().Encode(text, '?');
  case TEncoding::Ansi:
    break;
  }
  return EncodeAnsi(text);
}

TEncoding DetectEncoding(const QByteArray &bytes)
{
  for (const TMark &mark : Marks)
    if (bytes.startsWith(mark.Bytes))
      return mark.Encoding;
  return IsUtf8(bytes) ? TEncoding::Utf8 : TEncoding::Ansi;
}

// Dos850 is never found: such a text comes out as UTF-8 or ANSI. The Qt decoders drop the byte
// order mark, so it does not become part of the text.
QString DecodeText(const QByteArray &bytes, TEncoding *found)
{
  const TEncoding encoding = DetectEncoding(bytes);
  if (found)
    *found = encoding;
  switch (encoding) {
  case TEncoding::Utf16LE:
    return QStringDecoder(QStringConverter::Utf16LE)(bytes);
  case TEncoding::Utf16BE:
    return QStringDecoder(QStringConverter::Utf16BE)(bytes);
  case TEncoding::Ansi:
    return DecodeAnsi(bytes);
  default:
    return QStringDecoder(QStringConverter::Utf8)(bytes);
  }
}

QStringList SplitLines(const QString &text)
{
  QStringList lines;
  for (qsizetype begin = 0; begin < text.size();) {
    qsizetype end = begin;
    while (end < text.size() && text[end] != u'\n' && text[end] != u'\r')
      ++end;
    lines.append(text.mid(begin, end - begin));
    // CR LF is one break: "a\r\n\nb" gives "a", "" and "b". After a last line without a break this
    // steps past the end, which ends the loop.
    begin = end + (QStringView(text).mid(end).startsWith(u"\r\n") ? 2 : 1);
  }
  return lines;
}

QString ReadTextFile(const QString &fileName, TEncoding *found)
{
  return DecodeText(ReadFileBytes(fileName), found);
}

QStringList ReadLines(const QString &fileName, TEncoding *found)
{
  return SplitLines(ReadTextFile(fileName, found));
}

void WriteTextFile(const QString &fileName, const QString &text, TEncoding encoding)
{
  WriteFileAtomic(fileName, EncodeText(text, encoding));
}
