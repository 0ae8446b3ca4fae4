#pragma once
// CSV files in the format of the settings, each cell followed by the delimiter.
//
//     TCSVLine line;
//     line.Value(startNr).Text(name).Text(ort); // 17;"Berger";"Bad ""Ischl""";
//
// Whatever a cell holds, GetCSVField reads the same. Texts may have line breaks, so files are cut by SplitCSVLines.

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

// The columns of a layout are described once: for the header, for writing a line and for reading one. Text is written
// in text delimiters.
//
//     static void OrtColumns(TCSVColumns &csv, TOrt &ort)
//     {
//       csv.PlainColumn("Nr", ort.Nr).TextColumn("Ort", ort.Name);
//     }
//     TCSVColumns header, write(TCSVColumns::Write), read(line);
//     OrtColumns(read, ort); // the values are as they stand in the line, never null
class TCSVColumns
{
public:
  enum TMode { Header, Write };
  explicit TCSVColumns(TMode mode = Header)
      : FMode(mode)
  {
  }
  explicit TCSVColumns(const QString &line); // in the format of the settings

  TCSVColumns &PlainColumn(const MLText &label, QString &value, const QString &suffix = {});
  TCSVColumns &TextColumn(const MLText &label, QString &value, const QString &suffix = {});
  TCSVColumns &Cell(const QString &caption, QString &value, bool isText); // under the same name in every language
  bool IsHeader() const { return FMode == Header; }
  bool IsWriting() const { return FMode == Write; }
  TCSVLine Line; // the header, or what was written

private:
  static constexpr int Read = Write + 1;
  bool TakesText(QString &value, bool isText);

  const int FMode;
  const QString FSource;
  int FPosition = 1;
};

QChar GetCSVQuote(); // of the settings; files without text delimiters may still have a double quote

QStringList SplitCSVLines(const QString &text); // in the format of the settings
QStringList SplitCSVLines(const QString &text, QChar delimiter, QChar quote);
