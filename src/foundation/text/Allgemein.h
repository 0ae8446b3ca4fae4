#pragma once
// Small helpers for texts, numbers, names and field values. Positions count from 1. What QString does already (replace,
// count, repeated, +) is not here; texts of field values for lists are in FieldText.h, files in SystemHelpers.h.

#include <QDate>
#include <QString>
#include <QStringList>
#include <QVariant>

// --- texts
QString SubStr(const QString &text, int index, int count = INT_MAX); // cut at the end of the text
QString DequoteStr(const QString &text, QChar quote);                // only when it begins and ends with the quote

// The parts between delimiters outside quotes, with their quotes. An empty part after the last delimiter is left out.
QStringList SplitQuoted(const QString &text, QChar delimiter, QChar quote = '"');

enum TPadding { PadRight = 0, PadCenter = 1, PadLeft = 2 }; // where the blanks go
QString PadText(const QString &text, int width, int padding);

QString StripFileNameChars(const QString &text);                              // without blanks and . , ; : - ? * / \ "
QString MakeShortFileName(const QString &text);                               // the same, at most 30 characters
QString InsertFileNamePrefix(const QString &prefix, const QString &fileName); // folder/prefix_name.ext

// --- numbers
bool IsHexText(const QString &text);                          // upper case only
int TextToInt(const QString &text, bool zeroDefault = false); // a text that is no number: -1, or 0 on demand
constexpr bool IsInRange(int value, int min, int max)
{
  return min <= value && value <= max;
}
QString GetRangeText(int min, int max); // "Erlaubte Werte: 1 - 99", translated

// --- CSV
//     int position = 1;
//     const QString name = GetCSVField(line, position, ';', '"');
//     const QString ort = GetCSVField(line, position, ';', '"');
// Behind the end of the line every field is empty. Inside quotes a doubled quote stands for one.
QString ReadCSVField(int &position, const QString &line, QChar delimiter, QChar quote);
QString GetCSVField(const QString &line, int &position, QChar delimiter, QChar quote); // trimmed
// The field as it must be written so that ReadCSVField reads the same text.
QString WriteCSVField(const QString &field, QChar delimiter, QChar quote);

// --- dates; an invalid QDate is no date
int ExpandYear(int year);                // 25 = 2025, 98 = 1998
QDate DotStrToDate(const QString &text); // "5.3.2026", "5.3.98"
QString DateToDotStr(const QDate &date); // "05.03.2026"
QString GetNowText();                    // weekday, date and time in the user's formats
QString GetTimeStamp();                  // "20260305_103059123", for file names

// --- names: layout 0 "Vorname Nachname", 1 "Nachname Vorname", 2 "Nachname, Vorname"
QString GetLayoutName(const QString &name, const QString &vorname, int layout);
// From the fields Name and Vorname + suffix of a table.
template <class TTableType> QString GetLayoutName(const TTableType &table, int layout, const QString &suffix = {})
{
  return GetLayoutName(table.Str("Name" + suffix), table.Str("Vorname" + suffix), layout);
}

// --- values of table fields; an invalid QVariant is Null
QVariant IntToVar(int value); // Null for what is not above 0
int VarToIntEx(const QVariant &value, bool zeroIfNull);
int VarToInt(const QVariant &value); // Null = -1
