/*
 * Turns a text into placed glyphs with outlines and the characters they stand for. ToGlyphs
 * answers from a cache or lets Shape lay out the text as one line at the reference size of 1000
 * pixels, which makes a pixel a thousandth of the font's size. Typefaces and glyphs are collected
 * in maps that are never emptied, so the pointers in a result stay valid. Names are given after
 * shaping, first by single characters, then by joined ones.
 */
#include "platform/canvas/Glyphs.h"

#include <QCache>
#include <QGlyphRun>
#include <QRawFont>
#include <QTextLayout>
#include <algorithm>
#include <map>

namespace {

struct TKnownTypeface {
  TTypeface Typeface;
  std::map<quint32, TGlyph> Glyphs;
};

// The style that was asked for counts too: Qt slants and thickens a family that lacks it.
TKnownTypeface &TypefaceOf(const QRawFont &font, const QFont &asked)
{
  // Each glyph points to the typeface stored here, so entries must keep their address, as they do
  // in a std::map. The first font of a name sets ascent and descent.
  static std::map<QString, TKnownTypeface> known;
  const QString name = font.familyName() + (asked.bold() ? "-Bold" : "") + (asked.italic() ? "-Italic" : "");
  return known.try_emplace(name, TTypeface{name, qRound(font.ascent()), qRound(font.descent())}).first->second;
}

TGlyph &GlyphOf(TKnownTypeface &known, const QRawFont &font, quint32 index)
{
  const auto [place, isNew] = known.Glyphs.try_emplace(index);
  if (isNew)
    place->second = {&known.Typeface,
                     QTransform::fromScale(1, -1).map(font.pathForGlyph(index)),
                     qRound(font.advancesForGlyphIndexes({index}, QRawFont::UseDesignMetrics).value(0).x()),
                     {}};
  return place->second;
}

// Qt does not tell which character became which glyph, so the font is asked for each one that may have. A name is for
// good, so ASCII comes first: other characters share its glyphs, and a text from right to left swaps its brackets.
void NameGlyphs(TKnownTypeface &known, const QRawFont &font, const QString &text)
{
  QString candidates;
  for (char ascii = ' '; ascii <= '~'; ++ascii)
    candidates += QChar(ascii);
  candidates += text;
  const QList<uint> codes = candidates.toUcs4();
  const QList<quint32> indexes = font.glyphIndexesForString(candidates);
  // Index 0 is the glyph for missing characters and gets no name. A glyph already named is
  // skipped, so the first candidate that maps to it wins.
  for (qsizetype i = 0; i < std::min(codes.size(), indexes.size()); ++i) {
    const auto glyph = known.Glyphs.find(indexes[i]);
    if (indexes[i] != 0 && glyph != known.Glyphs.end() && glyph->second.Text.isEmpty())
      glyph->second.Text = QStringView(QChar::fromUcs4(codes[i])).toString();
  }
}

// What is left are ligatures and the joined forms of letters: they stand for the characters at their place.
void NameJoinedGlyphs(const QTextLine &line, const QFont &font, const QString &text)
{
  // Gives a glyph and its position only if the character is shown by exactly one known glyph;
  // otherwise the pair is empty.
  const auto placeOf = [&](int character) {
    const QList<QGlyphRun> runs = line.glyphRuns(character, 1);
    const bool isOne = runs.size() == 1 && runs[0].glyphIndexes().size() == 1 && runs[0].glyphIndexes()[0] != 0;
    if (!isOne)
      return std::pair<TGlyph *, QPointF>();
    const QRawFont used = runs[0].rawFont();
    return std::pair(&GlyphOf(TypefaceOf(used, font), used, runs[0].glyphIndexes()[0]), runs[0].positions()[0]);
  };
  for (int first = 0, end = 0; first < text.size(); first = end) {
    const auto place = placeOf(end++);
    if (!place.first || !place.first->Text.isEmpty())
      continue;
    // Comparing the position too keeps equal neighbours apart. If the three characters of "ffi"
    // report one glyph at one place, end reaches 3 and the glyph is named "ffi".
    while (end < text.size() && placeOf(end) == place)
      ++end;
    place.first->Text = text.mid(first, end - first);
  }
}

TGlyphLine Shape(const QFont &font, const QString &text)
{
  QTextLayout layout(text, font);
  // AlignAbsolute keeps left at the left for texts that run from right to left.
  layout.setTextOption(QTextOption(Qt::AlignLeft | Qt::AlignAbsolute));
  layout.setCacheEnabled(true);
  layout.beginLayout();
  const QTextLine line = layout.createLine();
  layout.endLayout();
  TGlyphLine result;
  for (const QGlyphRun &run : line.glyphRuns()) {
    const QRawFont used = run.rawFont();
    const QList<quint32> indexes = run.glyphIndexes();
    const QList<QPointF> places = run.positions();
    TKnownTypeface &typeface = TypefaceOf(used, font);
    bool areNamed = true;
    for (qsizetype i = 0; i < indexes.size(); ++i) {
      const TGlyph &glyph = GlyphOf(typeface, used, indexes[i]);
      // Qt measures y from the top of the line: with an ascent of 905, a glyph at 905 lies on the
      // baseline and one at 805 lies 100 above it.
      result.Glyphs += {&glyph, QPointF(places[i].x(), line.ascent() - places[i].y()).toPoint()};
      // The farthest right edge counts, not a sum, so the order of the runs does not matter.
      result.Width = std::max(result.Width, places[i].x() + glyph.Advance);
      areNamed &= !glyph.Text.isEmpty();
    }
    if (!areNamed)
      NameGlyphs(typeface, used, text);
  }
  if (std::ranges::any_of(result.Glyphs,
                          [](const TGlyphLine::TPlaced &placed) { return placed.Glyph->Text.isEmpty(); }))
    NameJoinedGlyphs(line, font, text);
  // Glyphs at the same x keep the order in which Qt gave them.
  std::ranges::stable_sort(result.Glyphs, {}, [](const TGlyphLine::TPlaced &placed) { return placed.At.x(); });
  return result;
}

} // namespace

TGlyphLine ToGlyphs(const TFont &font, const QString &text)
{
  static QCache<std::pair<const QFont *, QString>, TGlyphLine> known(10'000);
  const QFont &face = ReferenceFont(font);
  if (const TGlyphLine *line = known.object({&face, text}))
    return *line;
  const TGlyphLine line = Shape(face, text);
  // The cache owns the new object and may delete it when a later text needs its place, so callers
  // get a copy.
  known.insert({&face, text}, new TGlyphLine(line));
  return line;
}
