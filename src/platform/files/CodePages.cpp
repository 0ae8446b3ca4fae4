/*
 * Translates text to and from 8-bit code pages that share ASCII and differ in their upper 128
 * characters. The constructor keeps that upper half twice: as a string that Decode reads by
 * position, and as a hash in which Append looks up the code of a character. Encode tries each
 * character as it stands, then in the form Plainer gives it, and falls back on the replacement
 * last. The two pages are built on first use and shared from then on.
 */
#include "platform/files/CodePages.h"

#include <algorithm>

namespace {
constexpr int HalfSize = 128;

// 81, 8D, 8F, 90 and 9D belong to no letter; they stay what they are.
constexpr char16_t Windows1252Begin[] = u"\u20ac\x81\u201a\u0192\u201e\u2026\u2020\u2021\u02c6\u2030\u0160\u2039\u0152"
                                        u"\x8d\u017d\x8f\x90\u2018\u2019\u201c\u201d\u2022\u2013\u2014\u02dc\u2122"
                                        u"\u0161\u203a\u0153\x9d\u017e\u0178";

constexpr char16_t CodePage850Upper[] = u"ÇüéâäàåçêëèïîìÄÅÉæÆôöòûùÿÖÜø£Ø×ƒ"
                                        u"áíóúñÑªº¿®¬½¼¡«»░▒▓│┤ÁÂÀ©╣║╗╝¢¥┐"
                                        u"└┴┬├─┼ãÃ╚╔╩╦╠═╬¤ðÐÊËÈıÍÎÏ┘┌█▄¦Ì▀"
                                        u"ÓßÔÒõÕµþÞÚÛÙýÝ¯´\u00ad±‗¾¶§÷¸°¨·¹³²■\u00a0";

// Letters that do not fall apart into a plain letter and an accent, and what looks like them.
constexpr char16_t Similar[][2] = {{u'\u0141', u'L'}, {u'\u0142', u'l'}, {u'\u0110', u'D'}, {u'\u0111', u'd'},
                                   {u'\u0126', u'H'}, {u'\u0127', u'h'}, {u'\u0131', u'i'}, {u'\u0166', u'T'},
                                   {u'\u0167', u't'}, {u'\u2010', u'-'}, {u'\u2011', u'-'}, {u'\u2212', u'-'}};

QString Latin1Half(QStringView begin)
{
  QString half = begin.toString();
  // The 32 characters given fill 128 to 159, so the loop goes on at 128 + 32 = 0xA0, where the
  // codes equal those of Latin-1.
  for (char16_t c = HalfSize + half.size(); c <= 0xFF; ++c)
    half += QChar(c);
  return half;
}

// The same text in plainer letters: without accents, ligatures as letters.
QString Plainer(QStringView character)
{
  for (const auto &pair : Similar)
    if (character.size() == 1 && character[0] == pair[0])
      return QString(QChar(pair[1]));
  // The decomposition splits "ő" into "o" and a combining mark, and the ligature "ﬁ" into "f" and
  // "i"; dropping the marks leaves the plain letters.
  QString plain = character.toString().normalized(QString::NormalizationForm_KD);
  const qsizetype size = plain.size();
  plain.removeIf([](QChar c) { return c.isMark(); });
  // Empty when nothing became plainer, which Append refuses, so that Encode takes the replacement.
  return plain.size() == size && character == plain ? QString() : plain;
}
} // namespace

TCodePage::TCodePage(QStringView upperHalf)
    : FUpper(upperHalf.toString())
{
  // Decode uses code - 128 as an index without checking it, so a shorter half would be read past
  // its end.
  Q_ASSERT(FUpper.size() == HalfSize);
  for (int i = 0; i < FUpper.size(); ++i)
    FCodes.insert(FUpper[i], char(HalfSize + i));
}

QString TCodePage::Decode(const QByteArray &bytes) const
{
  QString text(bytes.size(), Qt::Uninitialized);
  std::transform(bytes.begin(), bytes.end(), text.begin(), [this](char byte) {
    const auto code = static_cast<unsigned char>(byte);
    return code < HalfSize ? QChar(code) : FUpper[code - HalfSize];
  });
  return text;
}

QByteArray TCodePage::Encode(const QString &text, char replacement) const
{
  // Composing first turns "e" with a separate accent into the one character "é", which may have a
  // code of its own.
  const QString composed = text.normalized(QString::NormalizationForm_C);
  QByteArray bytes;
  bytes.reserve(composed.size());
  for (qsizetype i = 0; i < composed.size();) {
    // Both halves of a surrogate pair go together, so such a character yields one replacement and
    // not two.
    const int units = composed[i].isHighSurrogate() && i + 1 < composed.size() ? 2 : 1;
    const QStringView character = QStringView(composed).mid(i, units);
    if (!Append(bytes, character) && !Append(bytes, Plainer(character)))
      bytes += replacement;
    i += units;
  }
  return bytes;
}

// All or nothing: "⅓" becomes "1", a fraction slash and "3" in Plainer; the slash has no code in
// either page, so the "1" already appended is taken back.
bool TCodePage::Append(QByteArray &bytes, QStringView text) const
{
  const qsizetype size = bytes.size();
  for (const QChar c : text)
    if (c < QChar(HalfSize)) {
      bytes += char(c.unicode());
    } else if (const auto code = FCodes.constFind(c); code != FCodes.cend()) {
      bytes += *code;
    } else {
      bytes.truncate(size);
      return false;
    }
  return !text.isEmpty();
}

const TCodePage &Windows1252()
{
  static const TCodePage page(Latin1Half(Windows1252Begin));
  return page;
}

const TCodePage &CodePage850()
{
  static const TCodePage page(CodePage850Upper);
  return page;
}
