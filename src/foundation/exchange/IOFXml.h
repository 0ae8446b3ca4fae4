#pragma once
// XML output as text. Values are escaped, so that any name comes back as it was; no function writes a line end unless
// it says so.
//
//     QString text = WriteXMLPrologIOF3("StartList", true) + "\r\n";
//     text += XMLStartTag("Person") + XMLTag("Given", vorname) + XMLEndTag("Person") + "\r\n";
//     text += XMLEndTag("StartList");
//     WriteFileAtomic(fileName, EncodeXML(text, true));

#include "foundation/exchange/XMLAttributes.h"

#include <QDateTime>
#include <QVariant>

QString XMLEscape(const QString &text); // "&&" stands for one "&", as in captions
bool IsXMLChar(QChar c);                // most control characters must not be in a document, not even escaped

QString XMLStartTag(const QString &name);
QString XMLStartTagAttr(const QString &name, const TXMLAttributes &attributes); // {{"raceNumber", "1"}, ...}
QString XMLStartTagAttr(const QString &name, const QString &attribute, const QString &value);
QString XMLEmptyTagAttr(const QString &name, const QString &attribute, const QString &value);
QString XMLEndTag(const QString &name);
QString XMLTag(const QString &name, const QString &value);

// The head of a document with its open root element, several lines.
QString WriteXMLPrologIOF2(const QString &root, bool utf8);
QString WriteXMLPrologIOF3(const QString &root, bool utf8);
QString XMLEncodingName(bool utf8);

// UTF-8 with its byte order mark, or ANSI, where a character without a code becomes a character reference.
QByteArray EncodeXML(const QString &text, bool utf8);

QString XMLCountry(const QString &nation); // an element and CR LF; "other" for an unknown nation
QString XMLResultStatus(int ncKen);        // "OK", "DidNotStart" ...
QString XMLResultListMode(bool hasResult);

QString FloatToXML(const QVariant &value);     // with the decimals of the user's currency, Null = ""
QString DateTimeToXML(const QDateTime &value); // "2026-03-05T10:30:00.000"
QString DateToXML(QDate value);
QString TimeToXML(QTime value);
// Times are read as they are written, whatever offset follows, and have no time zone (UTC). Invalid for a text that is
// none.
QDateTime XMLToDateTime(const QString &text);
QDate XMLToDate(const QString &text);
QTime XMLToTime(const QString &text);
