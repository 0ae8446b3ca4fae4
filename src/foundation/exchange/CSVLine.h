#pragma once
// CSV files in the format of the settings, each cell followed by the delimiter.
//
//     TCSVLine line;
//     line.Value(startNr).Text(name).Text(ort); // 17;"Berger";"Bad ""Ischl""";
//
// Whatever a cell holds, GetCSVField reads the same. Texts may have line breaks, so files are read by ReadCSVLines.

#include "foundation/text/MLTranslate.h"

#include <QStringList>

class TCSVLine
{
public:
  TCSVLine();
  TCSVLine &Text(const QString &text);                              // in text delimiters
  TCSVLine &Value(const QString &value);                            // a number or a time, bare where possible
  TCSVLine &Label(const MLText &label, const QString &suffix = {}); // a column of the header
  TCSVLine &Empty(int count);
  TCSVLine &Add(const QString &cells); // of another line
  operator QString() const { return FLine; }

private:
  QString FLine;
  const QChar FDelimiter;
  const QString FQuote; // empty for none
};

QChar GetCSVQuote(); // of the settings; files without text delimiters may still have a double quote

QStringList ReadCSVLines(const QString &fileName); // in the format of the settings
QStringList SplitCSVLines(const QString &text, QChar delimiter, QChar quote);
