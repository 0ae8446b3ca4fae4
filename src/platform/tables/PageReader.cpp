// The format is described at https://www.sqlite.org/fileformat2.html
#include "platform/tables/PageReader.h"

#include <bit>

namespace {
constexpr int InnerPage = 5, LeafPage = 13, FileHeaderSize = 100;

// Thrown for bytes that make no sense and caught per cell or inner page, so damage costs a record
// or a branch, not the whole reading.
struct TUnreadable {
};

// Walks over bytes; beyond their end it throws TUnreadable.
class TBytes
{
public:
  TBytes(QByteArrayView bytes, qint64 place)
      : FBytes(bytes),
        FPlace(place)
  {
  }
  qint64 Place() const { return FPlace; }

  QByteArrayView Take(qint64 count)
  {
    // Written as a subtraction, because a count from a damaged file could overflow a sum.
    if (FPlace < 0 || count < 0 || FPlace > FBytes.size() || count > FBytes.size() - FPlace)
      throw TUnreadable();
    return FBytes.sliced(std::exchange(FPlace, FPlace + count), count);
  }
  qint64 Unsigned(int size)
  {
    quint64 value = 0;
    for (const char byte : Take(size))
      value = value << 8 | uchar(byte);
    return qint64(value);
  }
  // Moves the sign bit to the top and shifts back with it: one byte 0xFF gives -1, not 255.
  qint64 Signed(int size) { return Unsigned(size) << (64 - 8 * size) >> (64 - 8 * size); }
  // Seven bits a byte, highest first, for as long as the top bit is set; a ninth byte gives all
  // eight. 0x81 0x00 is 128.
  qint64 Variable()
  {
    quint64 value = 0;
    for (int i = 0; i < 8; ++i) {
      const qint64 byte = Unsigned(1);
      value = value << 7 | (byte & 0x7f);
      if (byte < 0x80)
        return qint64(value);
    }
    return qint64(value << 8 | Unsigned(1));
  }

private:
  const QByteArrayView FBytes;
  qint64 FPlace;
};

QVariant ReadValue(qint64 type, TBytes &bytes)
{
  constexpr int IntegerSizes[] = {1, 2, 3, 4, 6, 8};
  if (type == 0)
    return {};
  if (type >= 1 && type <= 6)
    return bytes.Signed(IntegerSizes[type - 1]);
  if (type == 7)
    return std::bit_cast<double>(bytes.Unsigned(8));
  if (type == 8 || type == 9)
    return type - 8;
  if (type < 12)
    throw TUnreadable();
  // Even and odd types are both read as text: 22 and 23 each stand for five bytes.
  return QString::fromUtf8(bytes.Take((type - 12) / 2));
}

// Types and contents are walked side by side: a header of 3 bytes with the types 1 and 23 is
// followed by 1 + 5 bytes. The contents must end exactly where the record does, which helps to
// refuse bytes that only look like a record.
QVariantList ReadValues(const QByteArray &record)
{
  TBytes types(record, 0);
  const qint64 headerSize = types.Variable();
  TBytes content(record, headerSize);
  QVariantList values;
  while (types.Place() < headerSize)
    values.append(ReadValue(types.Variable(), content));
  if (content.Place() != record.size())
    throw TUnreadable();
  return values;
}

// How much of a record lies on its page; the rest follows on a chain of others.
qint64 LocalSize(qint64 size)
{
  constexpr int Most = DataPageSize - 35, Least = (DataPageSize - 12) * 32 / 255 - 23;
  if (size <= Most)
    return size;
  // Chosen so that the pages of the chain are full. If a page had 4096 bytes, a record of 5000
  // would keep 489 + 4511 % 4092 = 908 here and fill one more page with 4092.
  const qint64 rest = Least + (size - Least) % (DataPageSize - 4);
  return rest <= Most ? rest : Least;
}
} // namespace

TPageReader::TPageReader(const QString &fileName)
    : FFile(fileName)
{
  if (FFile.open(QIODevice::ReadOnly | QIODevice::Unbuffered))
    FVisited.resize((FFile.size() + DataPageSize - 1) / DataPageSize + 1);
}

// Each page once; empty when it is not there or the disk does not give it.
QByteArray TPageReader::Page(qint64 number)
{
  // A page given once counts as missing afterwards, so damaged links that form a ring come to an
  // end.
  if (number < 1 || number >= qint64(FVisited.size()) || FVisited[number] || !FFile.seek((number - 1) * DataPageSize))
    return {};
  FVisited[number] = true;
  return FFile.read(DataPageSize);
}

bool TPageReader::ReadTree(qint64 rootPage, const TTake &take)
{
  bool isWhole = true;
  for (std::vector<qint64> open{rootPage}; !open.empty();) {
    const qint64 number = open.back();
    open.pop_back();
    const QByteArray page = Page(number);
    const int header = number == 1 ? FileHeaderSize : 0;
    if (page.size() < DataPageSize || page[header] != InnerPage) {
      // Missing pages also come here as empty ones; ReadLeaf refuses them, and the tree is
      // reported as not whole.
      isWhole &= ReadLeaf(page, header, take);
      continue;
    }
    try {
      // The last child goes on the stack first, so the leaves come off it from left to right.
      open.push_back(TBytes(page, header + 8).Unsigned(4));
      for (qint64 cell = TBytes(page, header + 3).Unsigned(2); cell-- > 0;)
        open.push_back(TBytes(page, TBytes(page, header + 12 + 2 * cell).Unsigned(2)).Unsigned(4));
    } catch (const TUnreadable &) {
      isWhole = false;
    }
  }
  return isWhole;
}

// To be called after the trees: it tries the pages that no ReadTree has reached.
void TPageReader::ReadStrayPages(const TTake &take)
{
  for (qint64 number = 2; number < qint64(FVisited.size()); ++number)
    if (!FVisited[number] && !ReadLeaf(Page(number), 0, take))
      FVisited[number] = false; // it may continue a record that is still to come
}

bool TPageReader::ReadLeaf(QByteArrayView page, int header, const TTake &take)
{
  if (page.size() < header + 8 || page[header] != LeafPage)
    return false;
  bool isWhole = true;
  const qint64 cells = std::min<qint64>(TBytes(page, header + 3).Unsigned(2), DataPageSize / 4);
  for (qint64 cell = 0; cell < cells; ++cell)
    try {
      take(ReadCell(page, int(TBytes(page, header + 8 + 2 * cell).Unsigned(2))));
    } catch (const TUnreadable &) {
      isWhole = false;
    }
  return isWhole;
}

TRawRecord TPageReader::ReadCell(QByteArrayView page, int place)
{
  TBytes cell(page, place);
  const qint64 size = cell.Variable(), id = cell.Variable();
  QByteArray record = cell.Take(LocalSize(size)).toByteArray();
  for (qint64 next = record.size() < size ? cell.Unsigned(4) : 0; record.size() < size;) {
    // A missing or already used page is empty and makes the next read throw, so a broken chain
    // gives up its record.
    const QByteArray more = Page(next);
    TBytes bytes(more, 0);
    next = bytes.Unsigned(4);
    record.append(bytes.Take(std::min<qint64>(size - record.size(), DataPageSize - 4)));
  }
  return {id, ReadValues(record)};
}
