/*
 * Turns one line of text into a card and encodes that card as the bytes a SportIdent or emit
 * reader delivers. The constructor parses and checks the line; the const methods then only read
 * its fields, so they can be called in any order. SportIdent images start as filled blocks into
 * which Put writes records at fixed offsets, chosen by the generation that the number implies.
 * Emit messages are built by appending instead, with sums taken over the bytes before them.
 */
#include "simulator/SimCard.h"

#include <QMap>
#include <QStringList>
#include <algorithm>
#include <numeric>
#include <stdexcept>

namespace {
constexpr int Block = 128, HalfDay = 43200;

int Seconds(const QDateTime &time)
{
  return time.time().msecsSinceStartOfDay() / 1000;
}

QByteArray Clock12(const QDateTime &time)
{
  // Counting from midnight or noon keeps the seconds below 43,200, so two bytes hold them:
  // 10:05:00 is 36,300, or 8D CC. Without a time both bytes are EE.
  return SimHighFirst(time.isValid() ? Seconds(time) % HalfDay : 0xEEEE, 2);
}

QByteArray Record(int code, const QDateTime &time)
{
  // Sunday becomes 0. No weekday gives 7, so it marks a missing time.
  const int day = time.isValid() ? time.date().dayOfWeek() % 7 : 7;
  // Bits 8 and 9 of the code go to the top of the first byte, above the weekday and the afternoon
  // bit. Code 300 on a Saturday at 13:00 gives 4D 2C 0E 10.
  return SimHighFirst((code >> 8 << 6 | day << 1 | (time.isValid() && Seconds(time) >= HalfDay)) << 8 | (code & 255),
                      2) +
         Clock12(time);
}

QByteArray Special(const QDateTime &time)
{
  return time.isValid() ? Record(1, time) : QByteArray(4, '\xEE');
}

void Put(QByteArray &image, int at, const QByteArray &bytes)
{
  // Cuts out as many bytes as it puts in, so the later offsets of the image do not shift.
  image.replace(at, bytes.size(), bytes);
}

char Sum(const QByteArray &bytes)
{
  return char(std::accumulate(bytes.begin(), bytes.end(), 0));
}

QByteArray Checked(const QByteArray &bytes) // with the byte that makes their sum 0
{
  return bytes + char(-Sum(bytes));
}
} // namespace

QByteArray SimLowFirst(quint32 number, int count)
{
  QByteArray bytes;
  // The count must not exceed 4, as a shift by 32 bits is undefined.
  for (int i = 0; i < count; ++i)
    bytes += char(number >> 8 * i);
  return bytes;
}

QByteArray SimHighFirst(quint32 number, int count)
{
  QByteArray bytes = SimLowFirst(number, count);
  std::reverse(bytes.begin(), bytes.end());
  return bytes;
}

TSimCard::TSimCard(const QString &line)
{
  const QMap<QString, QDateTime *> specials{
      {"clear", &Clear}, {"check", &Check}, {"start", &Start}, {"finish", &Finish}, {"read", &Read}};
  QStringList words = line.simplified().split(' ');
  Number = words.takeFirst().toInt();
  // An empty line ends here too, since its single empty word converts to 0. The upper limit is
  // what three bytes hold.
  if (Number <= 0 || Number > 0xFFFFFF)
    throw std::invalid_argument("no card number: " + line.toStdString());
  QDate day(2026, 5, 2);
  QDateTime last(day, QTime(0, 0));
  for (const QString &word : std::as_const(words)) {
    const QString what = word.section('@', 0, 0);
    const QTime clock = QTime::fromString(word.section('@', 1), "H:mm:ss");
    const QDateTime time = clock.isValid() ? QDateTime(day, clock) : QDateTime();
    if (word.startsWith("name=")) {
      Vorname = word.mid(5).section('_', 0, 0);
      Nachname = word.section('_', 1);
    } else if (const QDate date = QDate::fromString(word, Qt::ISODate); date.isValid() && what == word) {
      // Holds for the words after it; times already read keep their day.
      day = date;
    } else if (specials.contains(what) && clock.isValid()) {
      *specials[what] = time;
    } else if (what.toInt() > 0 && (clock.isValid() || what == word)) {
      Punches += {what.toInt(), time};
    } else {
      throw std::invalid_argument("not understood: " + word.toStdString());
    }
    // The last time in the order of the line, which need not be the latest one.
    if (time.isValid())
      last = time;
  }
  if (!Read.isValid())
    Read = last.addSecs(60);
}

// --- SportIdent

int TSimCard::SIGeneration() const
{
  return Number < 500'000                                                                             ? 5
         : Number < 1'000'000 || Number >= 16'711'680 || (Number >= 2'003'000 && Number <= 2'003'400) ? 6
                                                                                                      : 8;
}

QByteArray TSimCard::SINumber() const
{
  if (SIGeneration() != 5)
    return SimHighFirst(Number, 3);
  // These cards have one byte for the hundred thousands and two for the rest, so a rest above
  // 65,535 does not fit. 112345 is refused because it would get the same bytes as 12345.
  if (Number % 100'000 > 0xFFFF || Number / 100'000 == 1)
    throw std::invalid_argument("no SportIdent card has the number " + std::to_string(Number));
  // 203456 becomes 02 0D 80, and 12345 becomes 01 30 39.
  return char(qMax(1, Number / 100'000)) + SimHighFirst(Number % 100'000, 2);
}

QByteArray TSimCard::SIImage() const
{
  return SIGeneration() == 5 ? Image5() : SIGeneration() == 6 ? Image6() : Image8();
}

QByteArray TSimCard::Image5() const
{
  const int count = qMin(int(Punches.size()), 36);
  QByteArray image(Block, 0);
  Put(image, 0x04, SINumber().mid(1) + SINumber().left(1));
  Put(image, 0x11, SINumber().mid(1) + Clock12(Start) + Clock12(Finish) + char(count + 1) + '\x56' + Clock12(Check));
  image[0x1F] = 7;
  // Five punches of three bytes follow the first byte of each 16-byte row: the punch with index 7
  // is at 0x21 + 16 + 6 = 0x37. Places without a punch get code 0 and the time EE EE.
  for (int i = 0; i < 30; ++i)
    Put(image, 0x21 + 16 * (i / 5) + 3 * (i % 5), char(Punches.value(i).Code) + Clock12(Punches.value(i).Time));
  // Punches 31 to 36 keep only their code, in the first byte of each row that the loop above left
  // free.
  for (int i = 30; i < count; ++i)
    image[0x20 + 16 * (i - 30)] = char(Punches[i].Code);
  return image;
}

QByteArray TSimCard::Image6() const
{
  // The block for each 32 punches. Index 40 is the ninth punch of block 7, at 7 * 128 + 32 = 928.
  constexpr int Order[] = {6, 7, 2, 3, 4, 5};
  const int count = qMin(int(Punches.size()), 192);
  QByteArray image(8 * Block, '\xEE');
  Put(image, 0x00, QByteArray::fromHex("01010101 EDEDEDED 55AA 00") + SINumber());
  Put(image, 0x12,
      SimHighFirst(count << 8 | (count + 1), 2) + Special(Finish) + Special(Start) + Special(Check) + Special(Clear));
  // Padded or cut to exactly 20 bytes each, so the first name starts at 0x44 whatever the length
  // of the surname.
  Put(image, 0x30, Nachname.toLatin1().leftJustified(20, ' ', true) + Vorname.toLatin1().leftJustified(20, ' ', true));
  for (int i = 0; i < count; ++i)
    Put(image, Order[i / 32] * Block + i % 32 * 4, Record(Punches[i].Code, Punches[i].Time));
  return image;
}

QByteArray TSimCard::Image8() const
{
  struct TLayout {
    int First, Most, OwnerSize;
  };
  // Keyed by the millions of the number. The owner text, which starts at 0x20, ends before the
  // first punch, and the last punch ends with block 1, or with block 7 for the default layout.
  static const QMap<int, TLayout> layouts{{1, {0x38, 50, 24}}, {2, {0x88, 30, 96}}, {4, {0xB0, 20, 96}}};
  const TLayout layout = layouts.value(Number / 1'000'000, {0x200, 128, 128});
  const int count = qMin(int(Punches.size()), layout.Most);
  QByteArray image(8 * Block, '\xEE');
  Put(image, 0x00, QByteArray::fromHex("12345678 EAEAEAEA") + Special(Check) + Special(Start) + Special(Finish));
  image[0x16] = char(count);
  Put(image, 0x18, '\x0F' + SINumber() + "\x06\x11");
  Put(image, 0x20, QString(Vorname + ';' + Nachname + ';').toLatin1().left(layout.OwnerSize));
  if (Number / 1'000'000 == 8) {
    Put(image, 3 * Block + 0x38, Special(Clear));
    Put(image, 3 * Block + 0x70, "siac");
  }
  for (int i = 0; i < count; ++i)
    Put(image, layout.First + 4 * i, Record(Punches[i].Code, Punches[i].Time));
  return image;
}

QByteArray TSimCard::SIBackupRecords() const
{
  QByteArray records;
  for (const TPunch &punch : Punches) {
    const QDate date = punch.Time.date();
    // Year, month, day and afternoon bit in 16 bits: the morning of 2 May 2026 is 26 << 10 | 5 <<
    // 6 | 2 << 1 = 0x6944.
    const int bits = date.year() % 100 << 10 | date.month() << 6 | date.day() << 1 | (Seconds(punch.Time) >= HalfDay);
    records += SINumber() + SimHighFirst(bits, 2) + Clock12(punch.Time) + '\0';
  }
  return records;
}

// --- emit

QByteArray TSimCard::EmitEntries() const
{
  constexpr int Size = 150;
  const QDateTime zero = Start.isValid() ? Start : Punches.isEmpty() ? Read : Punches.first().Time;
  // Code and seconds since zero, low byte first: 31 five minutes after the start is 1F 2C 01. A
  // punch without a time gets 0, as secsTo returns 0 for an invalid time.
  const auto entry = [&](int code, const QDateTime &time) { return char(code) + SimLowFirst(zero.secsTo(time), 2); };
  QByteArray entries = entry(0, zero);
  for (const TPunch &punch : Punches)
    entries += entry(punch.Code, punch.Time);
  if (Finish.isValid())
    entries += entry(248, Finish);
  // There is room for 50 entries of three bytes. Longer lists are cut at the end, so the entry of
  // the reading goes first.
  return QByteArray(entries + entry(250, Read)).leftJustified(Size, 0, true);
}

QByteArray TSimCard::Emit250Message() const
{
  // The inner sum covers number and constant, the outer one the whole message of 217 bytes. Both
  // hold before the XOR below, so a receiver must undo that first.
  QByteArray message = Checked("\xFF\xFF" + Checked(SimLowFirst(Number, 4) + SimHighFirst(0x1B0E00, 3)) +
                               EmitEntries() + QByteArray(56, ' '));
  for (char &byte : message)
    byte ^= '\xDF';
  return message;
}

QByteArray SimMTRMessage(char kind, const QDateTime &clock, const QByteArray &content)
{
  const QDate date = clock.date();
  const QTime time = clock.time();
  // The length byte counts from itself to the closing zero: 14 bytes besides the content. The
  // content can therefore have at most 241 bytes.
  QByteArray message = QByteArray(4, '\xFF') + char(content.size() + 14) + kind + SimLowFirst(4711, 2);
  for (const int part : {date.year() % 100, date.month(), date.day(), time.hour(), time.minute(), time.second(), 0, 0})
    message += char(part);
  message += content;
  // The sum includes the four leading FF bytes, but not the closing zero.
  return message + Sum(message) + '\0';
}

QByteArray TSimCard::MTRMessage(quint32 package) const
{
  return SimMTRMessage('M', Read,
                       SimLowFirst(package, 4) + Checked(SimLowFirst(Number, 3) + "\x1B\x0E") + EmitEntries() +
                           QByteArray(56, ' '));
}
