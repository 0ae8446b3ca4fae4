/*
 * Writes glyph outlines as a CID-keyed font. ToCompactFont turns each glyph into a small drawing
 * program, packs the programs and dictionaries into indexes and joins them behind a header. The
 * top dictionary names the places of parts that follow it, so these depend on its own size; it is
 * therefore built twice, which works because Entry writes every number equally long.
 */
#include "platform/canvas/CompactFont.h"

#include <QByteArrayList>
#include <QRect>

namespace {

// The highest byte comes first: 258 in two bytes is 1, 2. Bits beyond the given bytes are lost, so
// the value must fit.
QByteArray BigEndian(qsizetype value, int bytes)
{
  QByteArray result;
  while (bytes-- > 0)
    result += char(value >> 8 * bytes);
  return result;
}

// A list of byte strings.
QByteArray Index(const QByteArrayList &items)
{
  constexpr int OffsetBytes = 4;
  // An empty index is its count alone, without an offset size or offsets.
  if (items.isEmpty())
    return BigEndian(0, 2);
  // Offsets count from the byte before the data, hence the 1. Items of 3 and 2 bytes give 1, 4, 6;
  // the last one marks the end.
  qsizetype offset = 1;
  QByteArray head = BigEndian(items.size(), 2) + char(OffsetBytes) + BigEndian(offset, OffsetBytes);
  for (const QByteArray &item : items)
    head += BigEndian(offset += item.size(), OffsetBytes);
  return head + items.join();
}

// --- dictionaries

enum TKey {
  FontBBox = 5,
  Charset = 15,
  CharStrings = 17,
  Private = 18,
  DefaultWidth = 20,
  Registry = 0x0C1E,
  CIDCount = 0x0C22,
  FontDicts = 0x0C24,
  FontDictSelect = 0x0C25
};

// All numbers are equally long, so a dictionary's size is known before the places that it names.
QByteArray Entry(TKey key, std::initializer_list<qsizetype> values)
{
  constexpr char LongNumber = 29;
  QByteArray entry;
  for (const qsizetype value : values)
    entry += LongNumber + BigEndian(value, 4);
  // The operator follows its operands. One above 0xFF takes two bytes: 0x0C1E becomes 12, 30.
  return entry + BigEndian(key, key > 0xFF ? 2 : 1);
}

// --- outlines

enum TStep : char { LineTo = 5, CurveTo = 8, EndChar = 14, MoveTo = 21 };

void AddNumber(QByteArray &program, int value)
{
  // 100 becomes the single byte 239; 108 needs three bytes. The long form holds 16 bits, so values
  // must lie between -32768 and 32767.
  constexpr int MostInOneByte = 107, Zero = 139;
  constexpr char TwoBytes = 28;
  if (std::abs(value) <= MostInOneByte)
    program += char(Zero + value);
  else
    program.append(TwoBytes).append(char(value >> 8)).append(char(value));
}

// Each step follows the ways to its points.
QByteArray CharString(const TGlyph &glyph)
{
  QByteArray program;
  // A number ahead of the first step's own operands is taken as the glyph's width.
  AddNumber(program, glyph.Advance);
  QPoint pen;
  for (int i = 0; i < glyph.Outline.elementCount();) {
    const QPainterPath::Element first = glyph.Outline.elementAt(i);
    for (const int end = i + (first.isCurveTo() ? 3 : 1); i < end; ++i) {
      // The point is rounded before the pen is subtracted, so errors do not add up: 10.4 and then
      // 20.8 give the ways 10 and 11 and end at 21.
      const QPoint way = QPointF(glyph.Outline.elementAt(i)).toPoint() - pen;
      AddNumber(program, way.x());
      AddNumber(program, way.y());
      pen += way;
    }
    program += first.isCurveTo() ? CurveTo : first.isLineTo() ? LineTo : MoveTo;
  }
  return program += EndChar;
}

} // namespace

QRect BoundsOf(const QList<const TGlyph *> &glyphs)
{
  QRectF bounds;
  // Control points of curves count too, so the box may be larger than the letters but does not cut
  // them.
  for (const TGlyph *glyph : glyphs)
    bounds |= glyph->Outline.controlPointRect();
  return bounds.toAlignedRect();
}

QByteArray ToCompactFont(const QByteArray &name, const QList<const TGlyph *> &glyphs)
{
  constexpr int FirstOwnString = 391;
  QByteArrayList programs{QByteArray(1, EndChar)}; // number 0 stands for what is missing
  for (const TGlyph *glyph : glyphs)
    programs += CharString(*glyph);
  const qsizetype count = programs.size();
  const QRect box = BoundsOf(glyphs);

  const QByteArray head = QByteArray("\1\0\4\4", 4) + Index({name});
  const QByteArray strings = Index({"Adobe", "Identity"}) + Index({});                      // and no subroutines
  // The range stores how many follow its first number: with three glyphs count is 4, and 1 plus 2
  // more covers 1 to 3.
  const QByteArray charset = '\2' + BigEndian(1, 2) + BigEndian(count - 2, 2);              // one range, from 1 on
  const QByteArray select = '\3' + BigEndian(1, 2) + BigEndian(0, 3) + BigEndian(count, 2); // one dictionary for all
  const QByteArray outlines = Index(programs), widths = Entry(DefaultWidth, {0});

  // The top dictionary with what it points to, when it takes that many bytes itself.
  const auto fromTop = [&](qsizetype topSize) {
    QByteArray parts = strings;
    const auto add = [&](const QByteArray &part) {
      // The place where the part begins. Calls must run in file order, since each one appends to
      // parts.
      return head.size() + topSize + parts.append(part).size() - part.size();
    };
    QByteArray top = Entry(Registry, {FirstOwnString, FirstOwnString + 1, 0}) + Entry(CIDCount, {count});
    // QRect::right() is left plus width minus 1, so the true edge is one further.
    top += Entry(FontBBox, {box.left(), box.top(), box.right() + 1, box.bottom() + 1});
    top += Entry(Charset, {add(charset)});
    top += Entry(FontDictSelect, {add(select)});
    top += Entry(CharStrings, {add(outlines)});
    top += Entry(FontDicts, {add(Index({Entry(Private, {widths.size(), add(widths)})}))});
    return std::pair(Index({top}), parts);
  };
  // The first pass only measures the top dictionary; its places are wrong, but its size is already
  // final.
  const auto [top, parts] = fromTop(fromTop(0).first.size());
  return head + top + parts;
}
