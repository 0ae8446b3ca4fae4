#include "foundation/exchange/CSVLine.h"

#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/TextFile.h"

#include <QRegularExpression>

// Without text delimiters a cell must not hold what separates cells and lines. A decimal comma becomes a point, which
// every reader takes too. Readers also take a double quote at the beginning for a text delimiter; behind a blank, which
// they trim, they do not.
static QString BareText(const QString &text, QChar delimiter)
{
  static const QRegularExpression lineBreak("\r\n|\r|\n"), decimalComma("(?<=\\d),(?=\\d)");
  const QChar substitute = delimiter == ' ' ? '_' : ' ';
  QString bare = QString(text).replace(lineBreak, substitute);
  if (delimiter == ',')
    bare.replace(decimalComma, ".");
  bare.replace(delimiter, substitute);
  return bare.startsWith('"') ? substitute + bare : bare;
}

TCSVLine::TCSVLine()
    : FDelimiter(GetCSVDelimiter()),
      FQuote(GetCSVStringDelimiter())
{
}

TCSVLine &TCSVLine::Text(const QString &text)
{
  FLine +=
      FQuote.isEmpty() ? BareText(text, FDelimiter) : FQuote + QString(text).replace(FQuote, FQuote + FQuote) + FQuote;
  FLine += FDelimiter;
  return *this;
}

TCSVLine &TCSVLine::Value(const QString &value)
{
  if (value.contains(FDelimiter) || value.startsWith('"') || value.startsWith('\''))
    return Text(value);
  FLine += value;
  FLine += FDelimiter;
  return *this;
}

TCSVLine &TCSVLine::Label(const MLText &label, const QString &suffix)
{
  return Value(MLTranslate(label) + suffix);
}

TCSVLine &TCSVLine::Empty(int count)
{
  return Add(QString(count, FDelimiter));
}

TCSVLine &TCSVLine::Add(const QString &cells)
{
  FLine += cells;
  return *this;
}

TCSVColumns::TCSVColumns(const QString &line)
    : FMode(Read),
      FSource(line)
{
}

// False for a header, which has a caption instead.
bool TCSVColumns::TakesText(QString &value, bool isText)
{
  if (FMode == Read)
    value = "" + GetCSVField(FSource, FPosition, GetCSVDelimiter(), GetCSVQuote());
  else if (FMode == Write)
    isText ? Line.Text(value) : Line.Value(value);
  return !IsHeader();
}

TCSVColumns &TCSVColumns::PlainColumn(const MLText &label, QString &value, const QString &suffix)
{
  if (!TakesText(value, false))
    Line.Label(label, suffix);
  return *this;
}

TCSVColumns &TCSVColumns::TextColumn(const MLText &label, QString &value, const QString &suffix)
{
  if (!TakesText(value, true))
    Line.Label(label, suffix);
  return *this;
}

TCSVColumns &TCSVColumns::Cell(const QString &caption, QString &value, bool isText)
{
  if (!TakesText(value, isText))
    Line.Value(caption);
  return *this;
}

// Behind the text that begins with this quote. One that is not closed in front of a delimiter or line break is an
// ordinary character.
static qsizetype SkipQuoted(QStringView text, qsizetype start, QChar delimiter, QChar quote)
{
  constexpr int longest = 1000;
  const QStringView cell = text.mid(start, longest);
  for (qsizetype i = 1; (i = cell.indexOf(quote, i)) > 0; i += 2) {
    const QChar next = i + 1 < cell.size() ? cell[i + 1] : QChar('\n');
    if (next == delimiter || next == '\r' || next == '\n')
      return start + i + 1;
    if (next != quote)
      break;
  }
  return start + 1;
}

QChar GetCSVQuote()
{
  return GetCSVStringDelimiter().isEmpty() ? '"' : GetCSVStringDelimiter()[0];
}

QStringList SplitCSVLines(const QString &text)
{
  return SplitCSVLines(text, GetCSVDelimiter(), GetCSVQuote());
}

QStringList SplitCSVLines(const QString &text, QChar delimiter, QChar quote)
{
  QStringList lines;
  qsizetype lineStart = 0, cellStart = 0;
  for (qsizetype i = 0; i < text.size(); ++i) {
    if (i == cellStart && text[i] == quote)
      i = SkipQuoted(text, i, delimiter, quote);
    if (i == text.size())
      break;
    if (text[i] == delimiter)
      cellStart = i + 1;
    if (text[i] != '\r' && text[i] != '\n')
      continue;
    lines += text.mid(lineStart, i - lineStart);
    i += text[i] == '\r' && i + 1 < text.size() && text[i + 1] == '\n';
    lineStart = cellStart = i + 1;
  }
  if (lineStart < text.size())
    lines += text.mid(lineStart);
  return lines;
}
