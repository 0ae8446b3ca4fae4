/*
 * Helpers for texts, CSV lines, dates, names and field values, without state of their own.
 * ReadCSVField returns one field and moves the caller's position behind the delimiter, so repeated
 * calls walk through the line. GetCSVField trims the result, and DotStrToDate uses it to read a
 * date as three fields separated by points. Several conversions signal failure by the value
 * itself, such as -1 or an invalid date.
 */
#include "foundation/text/Allgemein.h"

#include "foundation/text/LocaleFormats.h"
#include "foundation/text/MLTranslate.h"

#include <QDateTime>

QString SubStr(const QString &text, int index, int count)
{
  // A negative count would mean "up to the end" to mid, hence the check. From "Event", index 2 and
  // count 3 give "ven".
  return count < 1 ? QString() : text.mid(index - 1, count);
}

QString DequoteStr(const QString &text, QChar quote)
{
  if (!text.startsWith(quote) || !text.endsWith(quote))
    return text;
  QString result;
  // A text of one single quote both begins and ends with it; after sliced(1) nothing is left to
  // chop.
  for (const QChar c : text.sliced(1).chopped(text.size() > 1 ? 1 : 0))
    if (c != quote || !result.endsWith(quote))
      result += c;
  return result;
}

QStringList SplitQuoted(const QString &text, QChar delimiter, QChar quote)
{
  QStringList parts;
  QString part;
  bool inside = false;
  for (const QChar c : text) {
    if (c == quote && !quote.isNull())
      inside = !inside;
    // exchange hands over the finished part and empties it for the next. The text a;"b;c"; gives a
    // and "b;c" with its quotes.
    if (c == delimiter && !inside)
      parts += std::exchange(part, {});
    else
      part += c;
  }
  if (!part.isEmpty())
    parts += part;
  return parts;
}

QString PadText(const QString &text, int width, int padding)
{
  width = qMax(width, 0);
  // Too long a text loses its end here, but its beginning with the other two paddings.
  if (padding == PadRight)
    return text.leftJustified(width, ' ', true);
  if (padding == PadLeft)
    return text.rightJustified(width).right(width);
  QString result = text.trimmed();
  // Blanks are added in pairs and may overshoot by one, which right() takes from the front: "ab"
  // at width 5 gets one blank before and two behind.
  while (result.size() < width)
    result = ' ' + result + ' ';
  return result.right(width);
}

QString StripFileNameChars(const QString &text)
{
  QString result = text.trimmed();
  result.removeIf([](QChar c) { return QStringLiteral(".,;:-?* /\\\"").contains(c); });
  return result;
}

QString MakeShortFileName(const QString &text)
{
  return StripFileNameChars(text).left(30);
}

QString InsertFileNamePrefix(const QString &prefix, const QString &fileName)
{
  // Without a slash lastIndexOf gives -1, so the name starts at 0 and the folder part is empty.
  const int name = fileName.lastIndexOf('/') + 1;
  return fileName.first(name) + prefix + '_' + fileName.sliced(name);
}

bool IsHexText(const QString &text)
{
  // An empty text passes, too.
  return std::all_of(text.begin(), text.end(),
                     [](QChar c) { return (c >= u'0' && c <= u'9') || (c >= u'A' && c <= u'F'); });
}

int TextToInt(const QString &text, bool zeroDefault)
{
  bool ok;
  const int value = text.toInt(&ok);
  return ok ? value : zeroDefault ? 0 : -1;
}

QString GetRangeText(int min, int max)
{
  return MLTranslate("Erlaubte Werte:") + QStringLiteral(" %1 - %2").arg(min).arg(max);
}

QString ReadCSVField(int &position, const QString &line, QChar delimiter, QChar quote)
{
  QString field;
  int i = position - 1;
  // Behind the end the position stays where it is, so further calls are harmless.
  if (i >= line.size())
    return field;
  if (line[i] == quote && !quote.isNull()) {
    i++;
    while (i < line.size()) {
      // Steps over a quote and stops unless another follows, which is then added once. From
      // "a""b";c this reads a"b, and the position becomes 8, where c stands.
      if (line[i] == quote && (++i >= line.size() || line[i] != quote))
        break;
      field += line[i++];
    }
  } else {
    while (i < line.size() && line[i] != delimiter)
      field += line[i++];
  }
  if (i < line.size() && line[i] == delimiter)
    i++;
  position = i + 1;
  return field;
}

QString GetCSVField(const QString &line, int &position, QChar delimiter, QChar quote)
{
  return ReadCSVField(position, line, delimiter, quote).trimmed();
}

QString WriteCSVField(const QString &field, QChar delimiter, QChar quote)
{
  // A quote further inside needs no quoting, since ReadCSVField looks for one only at the start of
  // a field. The field a;b becomes "a;b".
  if (!field.contains(delimiter) && !field.startsWith(quote))
    return field;
  return quote + QString(field).replace(quote, QString(2, quote)) + quote;
}

int ExpandYear(int year)
{
  if (!IsInRange(year, 0, 99))
    return year;
  // The border between the centuries moves with the current year; years outside 0 to 99 are taken
  // as complete.
  return year < QDate::currentDate().year() - 2000 ? 2000 + year : 1900 + year;
}

QDate DotStrToDate(const QString &text)
{
  int parts[3], position = 1;
  for (int &part : parts) {
    bool ok;
    // All three parts must be numbers. A day that does not exist, such as 31.2., becomes an
    // invalid QDate in the last line.
    part = GetCSVField(text, position, '.', '"').toInt(&ok);
    if (!ok)
      return {};
  }
  return QDate(ExpandYear(parts[2]), parts[1], parts[0]);
}

QString DateToDotStr(const QDate &date)
{
  return date.isValid() ? date.toString("dd.MM.") + QString::number(date.year()) : QString();
}

QString GetNowText()
{
  return LocaleFormats().Words.toString(QDate::currentDate(), "ddd " + LocaleFormats().ShortDate) + ' ' +
         LongTimeText();
}

QString GetTimeStamp()
{
  return QDateTime::currentDateTime().toString("yyyyMMdd_HHmmsszzz");
}

QString GetLayoutName(const QString &name, const QString &vorname, int layout)
{
  const QString last = name.trimmed(), first = vorname.trimmed();
  switch (layout) {
  case 1:
    return last.isEmpty() ? first : last + ' ' + first;
  case 2:
    return last + (last.isEmpty() || first.isEmpty() ? "" : ", ") + first;
  // Any number other than 1 and 2 ends up here, not just 0.
  default:
    return first.isEmpty() ? last : first + ' ' + last;
  }
}

QVariant IntToVar(int value)
{
  // Zero is not kept: written as Null, it comes back from VarToInt as -1.
  return value > 0 ? QVariant(value) : QVariant();
}

int VarToIntEx(const QVariant &value, bool zeroIfNull)
{
  bool ok = false;
  // For Null ok stays false, so Null and a value that is no number share the same fallback.
  const int result = value.isNull() ? 0 : value.toInt(&ok);
  return ok ? result : zeroIfNull ? 0 : -1;
}

int VarToInt(const QVariant &value)
{
  return VarToIntEx(value, false);
}
