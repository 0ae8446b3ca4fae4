/*
 * Converts fonts to and from their text form, finds an installed family for a name and measures
 * text. Parsing changes a TFont only where a field is usable. Measuring goes through GetFace,
 * which keeps one face per name, bold, italic and fixed pitch at ReferenceFontSize; GetScale then
 * turns its measures into the caller's units. ToQFont and the measures both resolve names through
 * InstalledFontFamily, so drawing and measuring use the same family.
 */
#include "platform/canvas/Font.h"

#include <QFile>
#include <QFontDatabase>
#include <QFontMetricsF>
#include <QHash>
#include <QtEndian>
#include <cmath>
#include <map>

// --- text form

static const struct {
  TFontStyle Style;
  QChar Letter;
} StyleLetters[] = {{fsBold, 'B'}, {fsItalic, 'I'}, {fsUnderline, 'U'}, {fsStrikeOut, 'S'}};

// The order matters where colours repeat: ColorToStr takes the first match, so black is written as
// clBlack, while StrToColor also reads clWindowText and clBtnText as black.
static const struct {
  const char *Name;
  QRgb Color;
} ColorNames[] = {
    {"clBlack", 0x000000},      {"clMaroon", 0x800000},    {"clGreen", 0x008000},    {"clOlive", 0x808000},
    {"clNavy", 0x000080},       {"clPurple", 0x800080},    {"clTeal", 0x008080},     {"clGray", 0x808080},
    {"clSilver", 0xC0C0C0},     {"clRed", 0xFF0000},       {"clLime", 0x00FF00},     {"clYellow", 0xFFFF00},
    {"clBlue", 0x0000FF},       {"clFuchsia", 0xFF00FF},   {"clAqua", 0x00FFFF},     {"clWhite", 0xFFFFFF},
    {"clMoneyGreen", 0xC0DCC0}, {"clSkyBlue", 0xA6CAF0},   {"clCream", 0xFFFBF0},    {"clMedGray", 0xA0A0A4},
    {"clWindowText", 0x000000}, {"clBtnText", 0x000000},   {"clMenuText", 0x000000}, {"clWindow", 0xFFFFFF},
    {"clGrayText", 0x808080},   {"clHighlight", 0x0078D7}, {"clBtnFace", 0xF0F0F0},
};

TFont CreateDefaultFont()
{
  return {};
}

QString FontStyleToStr(TFontStyles style)
{
  QString letters;
  for (const auto &entry : StyleLetters)
    if (style.testFlag(entry.Style))
      letters += entry.Letter;
  return letters;
}

TFontStyles StrToFontStyle(const QString &text)
{
  TFontStyles style;
  for (const auto &entry : StyleLetters)
    if (text.contains(entry.Letter, Qt::CaseInsensitive))
      style |= entry.Style;
  return style;
}

QString ColorToStr(const QColor &color)
{
  for (const auto &entry : ColorNames)
    if (QColor(entry.Color) == color)
      return entry.Name;
  // Blue comes first and red last: red 255, green 128, blue 0 becomes "$000080FF".
  return QString::asprintf("$00%02X%02X%02X", color.blue(), color.green(), color.red());
}

QColor StrToColor(const QString &text)
{
  for (const auto &entry : ColorNames)
    if (!text.compare(QLatin1String(entry.Name), Qt::CaseInsensitive))
      return QColor(entry.Color);
  bool isNumber = false;
  const uint value = text.startsWith('$') ? text.mid(1).toUInt(&isNumber, 16) : text.toUInt(&isNumber);
  // The lowest byte is red, so both "$FF" and "255" are pure red. Empty text, other words and
  // numbers above 0xFFFFFF give an invalid colour, which StrToFont ignores.
  return isNumber && value <= 0xFFFFFF ? QColor(value & 0xFF, value >> 8 & 0xFF, value >> 16) : QColor();
}

QString FontToStr(const TFont &font)
{
  return QString("%1,%2,%3,%4,%5,0")
      .arg(font.Name, QString::number(font.Size), FontStyleToStr(font.Style), QString::number(font.Pitch),
           ColorToStr(font.Color));
}

void StrToFont(const QString &text, TFont &font)
{
  QStringList tokens = QString(text).replace(';', ',').split(',');
  for (QString &token : tokens)
    token = token.trimmed();
  // A missing field reads as empty text, fails to convert and keeps the old value, as does one out
  // of range: a size of 0 or 1001 changes nothing.
  const auto number = [&](int index, int low, int high, int old) {
    bool isNumber = false;
    const int value = tokens.value(index).toInt(&isNumber);
    return isNumber && value >= low && value <= high ? value : old;
  };
  // Splitting yields at least one token even for empty text, so index 0 exists.
  if (!tokens[0].isEmpty())
    font.Name = tokens[0];
  font.Size = number(1, 1, 1000, font.Size);
  // Unlike the other fields, an empty style field counts: "ARIAL,12,,1" takes bold and the rest
  // away, while "ARIAL,12" keeps them.
  if (tokens.size() > 2)
    font.Style = StrToFontStyle(tokens[2]);
  font.Pitch = number(3, 0, 2, font.Pitch);
  if (const QColor color = StrToColor(tokens.value(4)); color.isValid())
    font.Color = color;
}

TFontStyles ExtractStyleCodes(QString &text)
{
  TFontStyles style;
  int count = 0;
  // Code n sets bit n - 1, so 3 gives 4, fsUnderline. 0 and 5 to 7 are removed without effect, and
  // the first character from 8 on ends the run.
  for (; count < text.size() && text[count].unicode() < 8; ++count)
    if (const int code = text[count].unicode(); code >= 1 && code <= 4)
      style |= TFontStyle(1 << (code - 1));
  if (count > 0)
    text.remove(0, count);
  return style;
}

// --- families

// Qt thickens a family that has no bold letters only below 64 pixels: they would be bold in the preview, not on paper.
static const bool ThickensAtEverySize = qputenv("QT_NO_SYNTHESIZED_BOLD_LIMIT", "1");

// Families of the same widths; one with a file is loaded by the program itself.
static const struct {
  const char *Name, *Twin, *File;
} Twins[] = {
    {"Arial", "Liberation Sans"},
    {"Helvetica", "Liberation Sans"},
    {"Tahoma", "Tahoma", "/usr/share/wine/fonts/tahoma.ttf"}, // not its bold file, whose letters are as thin
    {"Arial Narrow", "Liberation Sans Narrow"},
    {"Times New Roman", "Liberation Serif"},
    {"Courier New", "Liberation Mono"},
};

// The free Tahoma carries bitmaps whose measures, and a flag whose line height, are lower than its letters: lines would
// touch each other. Without both it has the line height of the original.
static QByteArray WithOwnLineHeight(const QString &fileName)
{
  // A table entry holds tag, checksum, offset and length, four bytes each, so the offset stands at
  // 8. Byte 63 of OS/2 is the low byte of its selection flags.
  constexpr int Header = 12, Entry = 16, OffsetInEntry = 8, SelectionInOS2 = 63;
  constexpr char UseTypoMetrics = char(0x80);
  QFile file(fileName);
  QByteArray font = file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
  // A file that cannot be read or is too short counts as having no tables, and its bytes are
  // returned unchanged.
  const int tables = font.size() > Header ? qFromBigEndian<quint16>(font.constData() + 4) : 0;
  for (int at = Header; at < Header + tables * Entry && at + Entry <= font.size(); at += Entry) {
    const QByteArray tag = font.mid(at, 4);
    const qint64 flags = qFromBigEndian<quint32>(font.constData() + at + OffsetInEntry) + qint64(SelectionInOS2);
    // With its last letter replaced the tag is unknown to a font reader, which then passes over
    // the bitmaps. Nothing moves, so the other offsets stay valid.
    if (tag == "EBLC" || tag == "EBDT")
      font[at + 3] = '_';
    else if (tag == "OS/2" && flags < font.size())
      font[flags] = char(font[flags] & ~UseTypoMetrics);
  }
  return font;
}

// An installed family wins over its twin, whatever the case of the name. A name without either is
// returned as it is, which leaves the choice of a substitute to Qt.
static QString FindFamily(const QString &name)
{
  const QStringList installed = QFontDatabase::families();
  const auto find = [&](const QString &family) {
    for (const QString &entry : installed)
      if (!entry.compare(family, Qt::CaseInsensitive))
        return entry;
    return QString();
  };
  if (const QString family = find(name); !family.isEmpty())
    return family;
  for (const auto &twin : Twins) {
    if (name.compare(QLatin1String(twin.Name), Qt::CaseInsensitive))
      continue;
    if (twin.File)
      QFontDatabase::addApplicationFontFromData(WithOwnLineHeight(twin.File));
    return twin.Twin;
  }
  return name;
}

QString InstalledFontFamily(const QString &name)
{
  static QHash<QString, QString> known;
  // The answer is kept for the whole run, so a twin's file is loaded once per spelling of the
  // name, and a family installed later goes unnoticed for names already asked. FindFamily must not
  // touch this table, because the reference points into it.
  QString &family = known[name];
  if (family.isEmpty())
    family = FindFamily(name.isEmpty() ? QString("Arial") : name);
  return family;
}

QFont ToQFont(const TFont &font, double zoom)
{
  QFont result(InstalledFontFamily(font.Name));
  // Qt does not accept sizes of zero or less, which a tiny zoom could come close to.
  result.setPointSizeF(std::max(0.5, font.Size * zoom));
  result.setBold(font.Style.testFlag(fsBold));
  result.setItalic(font.Style.testFlag(fsItalic));
  result.setUnderline(font.Style.testFlag(fsUnderline));
  result.setStrikeOut(font.Style.testFlag(fsStrikeOut));
  result.setFixedPitch(font.Pitch == 2);
  // Letters keep their true widths at every size, so that a text is as long on the screen as on paper.
  result.setHintingPreference(QFont::PreferNoHinting);
  result.setStyleStrategy(QFont::PreferAntialias);
  return result;
}

// --- measures

struct TFaceMetrics {
  QFont Font;
  double AvgCharWidth, Ascent, Descent, Leading;
  QHash<QChar, double> Widths; // of the letters that were asked for
};

static TFaceMetrics &GetFace(const TFont &font)
{
  static std::map<std::tuple<QString, int, bool>, TFaceMetrics> faces;
  // Size, colour, underline and strike-out are left out because they do not change the widths at
  // the reference size. Whatever does must be part of the key.
  const std::tuple key(font.Name, int(font.Style & (fsBold | fsItalic)), font.Pitch == 2);
  const auto found = faces.find(key);
  if (found != faces.end())
    return found->second;
  QString letters;
  for (char letter = 'A'; letter <= 'Z'; ++letter)
    letters += QString(QChar(letter)) + QChar(letter).toLower();
  QFont face = ToQFont(font);
  face.setUnderline(false);
  face.setStrikeOut(false);
  face.setPixelSize(ReferenceFontSize);
  const QFontMetricsF metrics(face);
  double width = 0; // letter by letter, without kerning
  for (const QChar letter : letters)
    width += metrics.horizontalAdvance(letter);
  // Entries are never removed and a std::map does not move them, so the references handed out stay
  // valid. Glyphs.cpp even uses the address of the font as a key.
  return faces[key] = {face, width / letters.size(), metrics.ascent(), metrics.descent(), metrics.leading(), {}};
}

const QFont &ReferenceFont(const TFont &font)
{
  return GetFace(font).Font;
}

static double GetScale(const TFont &font, double unitsPerInch)
{
  // A point is 1/72 inch: 12 points at 254 units per inch give about 0.0423, so 1000 reference
  // pixels become 42.3 units.
  return font.Size * unitsPerInch / 72 / ReferenceFontSize;
}

TTextMetrics GetTextMetricsInfo(const TFont &font, double unitsPerInch)
{
  const TFaceMetrics &face = GetFace(font);
  const double scale = GetScale(font, unitsPerInch);
  const auto round = [&](double value) { return int(std::lrint(value * scale)); };
  TTextMetrics result;
  // The average is cut off, not rounded like the heights: 22.9 becomes 22.
  result.AvgCharWidth = int(face.AvgCharWidth * scale);
  result.Height = round(face.Ascent + face.Descent);
  result.ExternalLeading = round(std::max(0.0, face.Leading));
  result.Descent = round(face.Descent);
  result.PenWidth = std::max(1, int(std::lrint(result.Height / 16.0)));
  return result;
}

double GetTextWidth(const TFont &font, const QString &text, double unitsPerInch)
{
  return QFontMetricsF(GetFace(font).Font).horizontalAdvance(text) * GetScale(font, unitsPerInch);
}

qsizetype CountFitting(const TFont &font, const QString &text, double width, double unitsPerInch)
{
  TFaceMetrics &face = GetFace(font);
  // The room is converted once into reference pixels, which saves scaling each letter.
  double room = width / GetScale(font, unitsPerInch);
  for (qsizetype i = 0; i < text.size(); ++i) {
    auto letter = face.Widths.constFind(text[i]);
    if (letter == face.Widths.constEnd())
      letter = face.Widths.insert(text[i], QFontMetricsF(face.Font).horizontalAdvance(text[i]));
    room -= *letter;
    // A letter that fills the room exactly still fits. Without kerning the sum can differ slightly
    // from GetTextWidth.
    if (room < 0)
      return i;
  }
  return text.size();
}
