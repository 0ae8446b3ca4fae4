/*
 * Reads and writes the comma-separated values of a layout line. The Take functions cut a field and
 * its separator off the front of the string they are given, so their calls must follow the order
 * of the fields.
 */
#include "foundation/report/IniFields.h"

QString QuoteIniField(const QString &text)
{
  return '"' + QString(text).replace('"', "\"\"") + '"';
}

// A quote ends the text when a comma or the end follows; any other single quote belongs to it.
QString TakeQuotedField(QString &value)
{
  if (!value.startsWith('"'))
    return {};
  QString text;
  int i = 1;
  for (; i < value.size(); ++i) {
    if (value[i] == '"') {
      if (i + 1 == value.size() || value[i + 1] == ',')
        break;
      if (value[i + 1] == '"')
        ++i;
    }
    text += value[i];
  }
  // i is the index of the closing quote, so i + 2 characters reach through the comma: 5 of them
  // for "ab", with i at 3.
  value.remove(0, i + 2);
  return text;
}

QString TakeTextField(QString &value)
{
  if (value.startsWith('"'))
    return TakeQuotedField(value);
  const QString text = value.section(',', 0, 0);
  value.remove(0, text.size() + 1);
  return text;
}

QString TakeToken(QString &value)
{
  int end = 0;
  while (end < value.size() && value[end] != ',' && value[end] != ';')
    ++end;
  const QString token = value.left(end).trimmed();
  value.remove(0, end + 1);
  return token;
}

bool TakeNumbers(QString &value, const QList<int *> &targets)
{
  for (int *target : targets) {
    bool isNumber = false;
    const int number = TakeToken(value).toInt(&isNumber);
    // Targets before the failing one already hold their new numbers.
    if (!isNumber)
      return false;
    *target = number;
  }
  return true;
}
