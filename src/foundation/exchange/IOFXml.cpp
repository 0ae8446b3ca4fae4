/*
 * Builds the pieces of IOF XML files as strings and reads dates and times back from such files.
 * Both prologs leave the root element open, so the text has to end with XMLEndTag of the same
 * name. The finished text goes through EncodeXML with the same utf8 flag as the prolog, because
 * the declaration names the encoding of the bytes. Values are escaped on their way into a tag or
 * attribute, whereas names are written as given.
 */
#include "foundation/exchange/IOFXml.h"

#include "foundation/settings/AppCfg.h"
#include "foundation/text/LocaleFormats.h"
#include "foundation/text/WKZeit.h"
#include "platform/files/TextFile.h"

#include <QRegularExpression>

namespace {
constexpr char LineEnd[] = "\r\n";
constexpr char DateTimeFormat[] = "yyyy-MM-ddTHH:mm:ss.zzz";

QString XMLQuoted(const QString &text)
{
  return '"' + XMLEscape(text) + '"';
}

QString Declaration(bool utf8)
{
  return "<?xml version=\"1.0\" encoding=" + XMLQuoted(XMLEncodingName(utf8)) + "?>";
}

QByteArray AnsiOrReference(char32_t c)
{
  const QString text = QString::fromUcs4(&c, 1);
  const QByteArray code = EncodeAnsi(text);
  // A character the code page lacks does not survive encoding and decoding, which is how it is
  // recognised. U+4E2D then becomes "&#20013;", which XML readers turn back into the character.
  return DecodeAnsi(code) == text ? code : "&#" + QByteArray::number(uint(c)) + ';';
}
} // namespace

bool IsXMLChar(QChar c)
{
  // XML 1.0 does not allow other control characters even as references, so they can only be left
  // out. Halves of surrogate pairs pass, which keeps characters beyond 16 bits whole.
  return c >= u' ' ? c != QChar(0xFFFE) && c != QChar(0xFFFF) : c == u'\t' || c == u'\r' || c == u'\n';
}

// Expects raw text: escaping twice would turn "&lt;" into "&amp;lt;".
QString XMLEscape(const QString &text)
{
  if (std::ranges::all_of(text, [](QChar c) { return c.isLetterOrNumber(); })) // most values are numbers
    return text;
  static const QHash<QChar, QString> Entities = {
      {u'&', "&amp;"}, {u'<', "&lt;"}, {u'>', "&gt;"}, {u'"', "&quot;"}, {u'\'', "&apos;"}};
  // A doubled ampersand counts as one, so "A&&B" ends up as "A&amp;B".
  const QString plain = QString(text).replace("&&", "&");
  QString result;
  result.reserve(text.size());
  // One pass over the characters keeps the ampersand of an inserted entity from being escaped
  // again.
  for (const QChar c : plain)
    if (const auto entity = Entities.constFind(c); entity != Entities.cend())
      result += *entity;
    else if (IsXMLChar(c))
      result += c;
  return result;
}

QString XMLStartTag(const QString &name)
{
  return '<' + name + '>';
}

QString XMLStartTagAttr(const QString &name, const TXMLAttributes &attributes)
{
  QString result = '<' + name;
  for (const auto &[attribute, value] : attributes)
    result += ' ' + attribute + '=' + XMLQuoted(value);
  return result + '>';
}

QString XMLStartTagAttr(const QString &name, const QString &attribute, const QString &value)
{
  return XMLStartTagAttr(name, {{attribute, value}});
}

QString XMLEmptyTagAttr(const QString &name, const QString &attribute, const QString &value)
{
  return '<' + name + ' ' + attribute + '=' + XMLQuoted(value) + "/>";
}

QString XMLEndTag(const QString &name)
{
  return "</" + name + '>';
}

QString XMLTag(const QString &name, const QString &value)
{
  return XMLStartTag(name) + XMLEscape(value) + XMLEndTag(name);
}

QString WriteXMLPrologIOF2(const QString &root, bool utf8)
{
  return QStringList{Declaration(utf8), "<!DOCTYPE " + root + " SYSTEM \"IOFdata.dtd\">", XMLStartTag(root),
                     "<IOFVersion version=\"2.0.3\" />"}
      .join(LineEnd);
}

QString WriteXMLPrologIOF3(const QString &root, bool utf8)
{
  return QStringList{Declaration(utf8),
                     " <" + root + " xmlns=\"http://www.orienteering.org/datastandard/3.0\"",
                     " xmlns:xsi=\"http://www.w3.org/2001/XMLSchema-instance\"",
                     " iofVersion=\"3.0\"",
                     " createTime=" + XMLQuoted(DateTimeToXML(QDateTime::currentDateTime())),
                     " creator=" + XMLQuoted("Brenvold " + GetAppNameVersion()) + ">"}
      .join(LineEnd);
}

QString XMLEncodingName(bool utf8)
{
  return utf8 ? "utf-8" : "windows-1252";
}

QByteArray EncodeXML(const QString &text, bool utf8)
{
  if (utf8)
    return EncodeText(text, TEncoding::Utf8Bom);
  // Kept between calls, so that the round trip in AnsiOrReference is made once for each character.
  static QHash<char32_t, QByteArray> codes; // of what is not ASCII
  QByteArray bytes;
  bytes.reserve(text.size());
  // UCS-4 joins surrogate pairs, so a character beyond 16 bits gets one reference instead of two
  // invalid halves.
  for (const char32_t c : text.toUcs4())
    if (c < 128)
      bytes += char(c);
    else if (const auto known = codes.constFind(c); known != codes.cend())
      bytes += *known;
    else
      bytes += codes[c] = AnsiOrReference(c);
  return bytes;
}

QString XMLCountry(const QString &nation)
{
  static const QString Known =
      " ARG AUS AUT BEL BLR BRA BUL CAN CHI CHN COL CRO CUB CZE DEN ECU ESP EST FIN FRA GBR GER "
      "GRE HKG HUN INA IND IRL ISR ITA JAM JPN KAZ KOR LAT LTU MAS MDA MKD NED NOR NZL PAK POL "
      "POR PRK ROM RSA RUS SLO SUI SVK SWE TPE UKR URU USA VEN YOG ";
  const QString code = nation.toUpper();
  // The blanks keep parts of codes from matching, and the length keeps out a text such as "AUS
  // AUT", which the list also contains. "aut" gives "AUT"; an empty or unlisted nation gives
  // "other".
  const bool isKnown = code.size() == 3 && Known.contains(' ' + code + ' ');
  return XMLEmptyTagAttr("CountryId", "value", isKnown ? code : "other") + LineEnd;
}

QString XMLResultStatus(int ncKen)
{
  static const QHash<int, QString> Names = {{ncOK, "OK"},
                                            {ncNichtAngetreten, "DidNotStart"},
                                            {ncAufgegeben, "DidNotFinish"},
                                            {ncFehlstempel, "MissingPunch"},
                                            {ncDisqualifiziert, "Disqualified"},
                                            {ncZeitUeberschritten, "OverTime"},
                                            {ncSweResOK, "OverTime"},
                                            {ncAusserKonkurrenz, "NotCompeting"}};
  // A code without an entry in the table is reported as "Inactive".
  return Names.value(ncKen, "Inactive");
}

QString XMLResultListMode(bool hasResult)
{
  return hasResult ? "Default" : "UnorderedNoTimes";
}

QString FloatToXML(const QVariant &value)
{
  // Only the number of decimals comes from the locale; the separator is always a point. With two
  // decimals, 12.5 becomes "12.50".
  return value.isNull() ? QString() : QString::number(value.toDouble(), 'f', LocaleFormats().CurrencyDecimals);
}

QString DateTimeToXML(const QDateTime &value)
{
  return value.toString(DateTimeFormat);
}

QString DateToXML(QDate value)
{
  return value.toString(Qt::ISODate);
}

QString TimeToXML(QTime value)
{
  return value.toString("HH:mm:ss.zzz");
}

QDateTime XMLToDateTime(const QString &text)
{
  const QDate date = XMLToDate(text);
  // A date alone means midnight, but an unreadable time behind the "T" makes the whole result
  // invalid.
  const QTime time = text.contains('T') ? XMLToTime(text.section('T', 1)) : QTime(0, 0);
  return date.isValid() && time.isValid() ? QDateTime(date, time, Qt::UTC) : QDateTime();
}

QDate XMLToDate(const QString &text)
{
  // The first ten characters are the yyyy-MM-dd part, so a text with a time behind it works too.
  return QDate::fromString(text.trimmed().left(10), Qt::ISODate);
}

QTime XMLToTime(const QString &text)
{
  static const QRegularExpression Form("^\\s*(\\d\\d:\\d\\d:\\d\\d(?:\\.\\d+)?)");
  // The pattern ends before a zone such as "Z", which is not part of a time. Without a match the
  // captured text is empty and the result is an invalid QTime.
  return QTime::fromString(Form.match(text).captured(1), Qt::ISODateWithMs);
}
