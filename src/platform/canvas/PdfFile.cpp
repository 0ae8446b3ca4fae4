/*
 * Builds a PDF file in memory, object by object. Each object has a number, and FPlaces keeps the
 * offset at which it begins, from which Finish writes the cross-reference table. Fonts and
 * pictures take several objects, the inner ones added first because the outer ones hold references
 * to them. A number from Reserve can be referred to before its object exists, but the object must
 * be written before Finish, which comes last and only once.
 */
#include "platform/canvas/PdfFile.h"

#include "platform/canvas/CompactFont.h"

#include <QBuffer>
#include <QCache>
#include <QImage>
#include <charconv>
#include <span>

// --- values

QByteArray PdfReference(int number)
{
  return QByteArray::number(number) + " 0 R";
}

QByteArray PdfNumbers(std::initializer_list<double> values)
{
  constexpr double Steps = 1000, Limit = 1e9;
  QByteArray numbers;
  for (const double value : values) {
    char digits[32];
    // Numbers get three decimals at most and no exponent, which PDF does not know. The limit keeps
    // the longest one at 14 characters, well within the buffer.
    const double rounded = std::round(qBound(-Limit, value, Limit) * Steps) / Steps + 0.0; // no "-0"
    numbers.append(digits, std::to_chars(digits, std::end(digits), rounded, std::chars_format::fixed).ptr - digits);
    numbers += ' ';
  }
  return numbers;
}

QByteArray PdfCode(qsizetype code)
{
  // The added 0x10000 keeps the leading zeros: 42 becomes 1002a and then 002a. Codes must stay
  // below 0x10000.
  return QByteArray::number(0x10000 + code, 16).mid(1);
}

static QByteArray Utf16Hex(const QString &text)
{
  QByteArray hex;
  for (const QChar unit : text)
    hex += PdfCode(unit.unicode());
  return hex;
}

QByteArray PdfText(const QString &text)
{
  return "<feff" + Utf16Hex(text) + '>';
}

static QByteArray Deflated(const QByteArray &data)
{
  // qCompress puts the length of the data in front, in four bytes that are no part of the zlib
  // stream FlateDecode expects.
  constexpr int Level = 3, LengthInFront = 4;
  return qCompress(data, Level).mid(LengthInFront);
}

// --- objects

int TPdfFile::Reserve()
{
  // Numbers count from 1, so object n has its place at index n - 1. It is 0 until the object is
  // written.
  FPlaces += 0;
  return int(FPlaces.size());
}

void TPdfFile::WriteObject(int number, const QByteArray &object)
{
  FPlaces[number - 1] = FData.size();
  FData += QByteArray::number(number) + " 0 obj\n" + object + "\nendobj\n";
}

void TPdfFile::Write(int number, const QByteArray &entries)
{
  WriteObject(number, "<<" + entries + ">>");
}

QByteArray TPdfFile::Add(const QByteArray &entries)
{
  const int number = Reserve();
  Write(number, entries);
  return PdfReference(number);
}

QByteArray TPdfFile::AddEncoded(const QByteArray &entries, const QByteArray &data)
{
  const int number = Reserve();
  WriteObject(number,
              "<<" + entries + "/Length " + QByteArray::number(data.size()) + ">>\nstream\n" + data + "\nendstream");
  return PdfReference(number);
}

QByteArray TPdfFile::AddStream(const QByteArray &entries, const QByteArray &data)
{
  return AddEncoded(entries + "/Filter/FlateDecode", Deflated(data));
}

QByteArray TPdfFile::Finish(const QByteArray &catalog, const QByteArray &info)
{
  // Catalog and info are objects too, so they are added before the count and the start of the
  // table are taken. The count includes entry 0, the head of the free list.
  const QByteArray roots = "/Root " + Add(catalog), about = "/Info " + Add(info);
  const QByteArray count = QByteArray::number(FPlaces.size() + 1), start = QByteArray::number(FData.size());
  FData += "xref\n0 " + count + "\n0000000000 65535 f \n";
  // An entry has exactly 20 bytes with its line end, since readers find entries by their position.
  for (const qsizetype place : std::as_const(FPlaces))
    FData += QByteArray::number(place).rightJustified(10, '0') + " 00000 n \n";
  return FData + "trailer\n<</Size " + count + roots + about + ">>\nstartxref\n" + start + "\n%%EOF\n";
}

// --- fonts

// Printers keep fonts by their names, so six letters in front tell one choice of glyphs from another.
static QByteArray SubsetName(const QList<const TGlyph *> &glyphs)
{
  QByteArray name;
  // The letters are the digits of the hash to base 26; a small hash is filled up with A.
  for (size_t hash = qHash(glyphs); name.size() < 6; hash /= 26)
    name += char('A' + hash % 26);
  name += '+';
  for (const QChar letter : glyphs.first()->Typeface->Name)
    if (letter == '-' || (letter.unicode() < 128 && letter.isLetterOrNumber()))
      name += letter.toLatin1();
  return name;
}

// Lets a reader search and copy the texts.
static QByteArray ToUnicodeMap(const QList<const TGlyph *> &glyphs)
{
  // A block of a CMap may hold 100 entries, so 250 pairs make blocks of 100, 100 and 50.
  constexpr int MostInBlock = 100;
  QByteArrayList pairs;
  for (qsizetype i = 0; i < glyphs.size(); ++i)
    if (!glyphs[i]->Text.isEmpty())
      pairs += '<' + PdfCode(i + 1) + "> <" + Utf16Hex(glyphs[i]->Text) + ">\n";
  QByteArray map = "/CIDInit /ProcSet findresource begin\n12 dict begin\nbegincmap\n"
                   "/CIDSystemInfo <</Registry (Adobe) /Ordering (UCS) /Supplement 0>> def\n"
                   "/CMapName /Adobe-Identity-UCS def\n/CMapType 2 def\n"
                   "1 begincodespacerange\n<0000> <ffff>\nendcodespacerange\n";
  for (qsizetype first = 0; first < pairs.size(); first += MostInBlock) {
    const QByteArrayList block = pairs.mid(first, MostInBlock);
    map += QByteArray::number(block.size()) + " beginbfchar\n" + block.join() + "endbfchar\n";
  }
  return map + "endcmap\nCMapName currentdict /CMap defineresource pop\nend\nend\n";
}

// Makes the chain that PDF asks for: font program, descriptor, CID font and on top the Type0 font,
// whose reference is returned. The list must not be empty, and its order is binding: the widths
// and the Unicode map both give the first glyph code 1, the second 2 and so on, and the texts on
// the pages use these codes.
QByteArray TPdfFile::AddFont(const QList<const TGlyph *> &glyphs)
{
  const TTypeface &typeface = *glyphs.first()->Typeface;
  const QByteArray name = SubsetName(glyphs);
  const QRectF box = BoundsOf(glyphs);
  QByteArray widths;
  for (const TGlyph *glyph : glyphs)
    widths += QByteArray::number(glyph->Advance) + ' ';

  const QByteArray file = AddStream("/Subtype/CIDFontType0C", ToCompactFont(name, glyphs));
  const QByteArray ascent = QByteArray::number(typeface.Ascent);
  const QByteArray descriptor =
      Add("/Type/FontDescriptor/FontName/" + name + "/Flags 4/ItalicAngle 0/StemV 80/FontBBox[" +
          PdfNumbers({box.left(), box.top(), box.right(), box.bottom()}) + "]/Ascent " + ascent + "/CapHeight " +
          ascent + "/Descent " + QByteArray::number(-typeface.Descent) + "/FontFile3 " + file);
  const QByteArray font = Add("/Type/Font/Subtype/CIDFontType0/BaseFont/" + name +
                              "/CIDSystemInfo<</Registry(Adobe)/Ordering(Identity)/Supplement 0>>/FontDescriptor " +
                              descriptor + "/W[1[" + widths + "]]");
  return Add("/Type/Font/Subtype/Type0/BaseFont/" + name + "/Encoding/Identity-H/DescendantFonts[" + font +
             "]/ToUnicode " + AddStream({}, ToUnicodeMap(glyphs)));
}

// --- pictures

namespace {

struct TEncodedImage {
  QByteArray Filter, Colors, Mask; // no mask: nothing shines through
  bool IsMaskSoft = false;         // else each pixel is there or not
};

QByteArray DeflatedPixels(const QImage &image)
{
  QByteArray pixels;
  // Qt pads its lines to four bytes, PDF only to whole bytes: 5 pixels of 24 bits are 15 bytes
  // here but 16 in the image.
  for (int y = 0; y < image.height(); ++y)
    pixels.append(reinterpret_cast<const char *>(image.constScanLine(y)), (image.width() * image.depth() + 7) / 8);
  return Deflated(pixels);
}

// For a PostScript printer a page with a soft mask becomes one picture, texts and all: only what needs it gets one.
void AddMask(TEncodedImage &encoded, const QImage &image)
{
  bool isOpaque = true;
  for (int y = 0; y < image.height(); ++y)
    for (const QRgb pixel : std::span(reinterpret_cast<const QRgb *>(image.constScanLine(y)), image.width())) {
      isOpaque &= qAlpha(pixel) == 255;
      encoded.IsMaskSoft |= qAlpha(pixel) != 255 && qAlpha(pixel) != 0;
    }
  // Mono has the leftmost pixel in the highest bit, which is how PDF reads it.
  if (!isOpaque)
    encoded.Mask = DeflatedPixels(encoded.IsMaskSoft ? image.convertedTo(QImage::Format_Alpha8)
                                                     : image.createAlphaMask().convertedTo(QImage::Format_Mono));
}

// Logos and drawings keep every pixel; only what is large even then, a photograph, becomes a JPEG.
TEncodedImage Encode(const QImage &image)
{
  constexpr int Large = 300'000, Quality = 92;
  // ARGB32 comes first because it undoes premultiplied alpha: the colors stay whole and the mask
  // alone weakens them. AddMask also needs this format to read pixels as QRgb.
  const QImage plain = image.convertedTo(QImage::Format_ARGB32), colors = plain.convertedTo(QImage::Format_RGB888);
  TEncodedImage encoded{"/FlateDecode", DeflatedPixels(colors), {}};
  // The size is that after deflating. If the JPEG cannot be made, the deflated pixels stay.
  if (QBuffer jpeg; encoded.Colors.size() > Large && colors.save(&jpeg, "JPEG", Quality))
    encoded = {"/DCTDecode", jpeg.data(), {}};
  // The mask comes after the choice of the JPEG, which replaces the whole struct and would drop
  // it.
  if (image.hasAlphaChannel())
    AddMask(encoded, plain);
  return encoded;
}

// The club's logo is on every slip.
TEncodedImage EncodeOnce(const QImage &image)
{
  static QCache<qint64, TEncodedImage> known(16 << 20); // bytes
  if (const TEncodedImage *encoded = known.object(image.cacheKey()))
    return *encoded;
  // A copy of our own is returned, because the cache owns what it is given and deletes it at once
  // when it exceeds the whole limit.
  const TEncodedImage encoded = Encode(image);
  known.insert(image.cacheKey(), new TEncodedImage(encoded), encoded.Colors.size() + encoded.Mask.size());
  return encoded;
}

} // namespace

QByteArray TPdfFile::AddImage(const QImage &image)
{
  const TEncodedImage encoded = EncodeOnce(image);
  const QByteArray both = "/Type/XObject/Subtype/Image/Width " + QByteArray::number(image.width()) + "/Height " +
                          QByteArray::number(image.height());
  QByteArray entries = both + "/BitsPerComponent 8/ColorSpace/DeviceRGB/Filter" + encoded.Filter;
  const QByteArray mask = both + "/Filter/FlateDecode";
  // A soft mask is a gray picture of the alpha values. A hard one has one bit for each pixel, and
  // Decode[1 0] makes 1 the painted pixel, where PDF by default takes 0.
  if (encoded.IsMaskSoft)
    entries += "/SMask " + AddEncoded(mask + "/BitsPerComponent 8/ColorSpace/DeviceGray", encoded.Mask);
  else if (!encoded.Mask.isEmpty())
    entries += "/Mask " + AddEncoded(mask + "/BitsPerComponent 1/ImageMask true/Decode[1 0]", encoded.Mask);
  return AddEncoded(entries, encoded.Colors);
}
