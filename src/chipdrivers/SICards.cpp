#include "chipdrivers/SICards.h"

#include "chipdrivers/Bytes.h"
#include "chipdrivers/SIFrames.h"
#include "platform/files/CodePages.h"

#include <optional>

namespace {

constexpr int HalberTag = ZeitTag / 2, RecordSize = 4;
constexpr quint32 Unused = 0xEEEEEEEE;

// The first that has the number holds.
constexpr TSICardKind Kinds[] = {
    {1, 499'999, 5, siCard5, 36, 0, 0},
    {500'000, 999'999, 6, siCard6, 192, 0, 0},
    {2'003'000, 2'003'400, 6, siCard6, 192, 0, 0},
    {16'711'680, 16'777'215, 6, siCard6, 192, 0, 0},
    {1'000'000, 1'999'999, 9, siCard8, 50, 0x38, 0x38},
    {2'000'000, 2'999'999, 8, siCard8, 30, 0x88, 0x80},
    {4'000'000, 4'999'999, 8, siCard8, 20, 0xB0, 0x80}, // pCard
    {6'000'000, 6'999'999, 8, siCard8, 0, 0x38, 0x38},  // tCard: nobody tells how it keeps its punches
    {7'000'000, 7'999'999, 10, siCard8, 128, 0x200, 0x80},
    {8'000'000, 8'999'999, 11, siCard8, 128, 0x200, 0x80}, // SIAC
    {9'000'000, 9'999'999, 11, siCard8, 128, 0x200, 0x80},
};

// --- times

// Two bytes of seconds; in their place may stand an error of the station, or nothing.
int ZeitOf(quint32 seconds, bool isAfternoon, int fraction = 0)
{
  constexpr quint32 FirstError = 0xF100, LastError = 0xFEFF;
  if (seconds >= FirstError && seconds <= LastError)
    return ZeitOhneWert + int(seconds >> 8 & 0x0F);
  if (seconds * 100 >= quint32(HalberTag))
    return ZeitOhneWert;
  return int(seconds) * 100 + fraction * 100 / 256 + (isAfternoon ? HalberTag : 0);
}

int TagOf(int ptd)
{
  const int tag = ptd >> 1 & 7;
  return tag == 7 ? -1 : tag;
}

TStempelRec PunchAt(const QByteArray &block, int at, bool mayHaveFraction = false)
{
  const int ptd = ByteAt(block, at), cn = ByteAt(block, at + 1);
  const bool hasFraction = mayHaveFraction && ptd & 0x80;
  const int zeit = ZeitOf(HighFirst(block, at + 2, 2), ptd & 1, hasFraction ? cn : 0);
  return {hasFraction ? 0 : cn + 256 * (ptd >> 6), zeit == ZeitOhneWert ? -1 : TagOf(ptd), zeit};
}

// Start, finish, check and clear were not punched when they have no time.
TStempelRec Special(const TStempelRec &stempel)
{
  return stempel.CodeZeit == ZeitOhneWert ? TStempelRec() : stempel;
}

QDate DateAt(const QByteArray &bytes, int at)
{
  return {2000 + ByteAt(bytes, at), ByteAt(bytes, at + 1), ByteAt(bytes, at + 2)};
}

// --- cards

// Cards were written in either code page; Latin-1 has no letters where the other one has its umlauts and accents.
QString NameOf(QByteArray bytes)
{
  for (const char end : {'\0', '\xEE'})
    if (bytes.contains(end))
      bytes.truncate(bytes.indexOf(end));
  const bool isOem =
      std::any_of(bytes.begin(), bytes.end(), [](char c) { return quint8(c) >= 0x80 && quint8(c) < 0xC0; });
  return (isOem ? CodePage850().Decode(bytes) : QString::fromLatin1(bytes)).simplified();
}

int PunchCount(const TSICardKind &kind, const QByteArray &block0)
{
  const int count = kind.SCVersion == 5 ? ByteAt(block0, 0x17) - 1 : ByteAt(block0, kind.SCVersion == 6 ? 0x12 : 0x16);
  return std::clamp(count, 0, kind.MaxPunches);
}

// Counted from the start of block 0; not for card 5.
int PunchPlace(const TSICardKind &kind, int index)
{
  constexpr int Card6Blocks[] = {6, 7, 2, 3, 4, 5}, PerBlock = SIBlockSize / RecordSize;
  return kind.SCVersion == 6 ? Card6Blocks[index / PerBlock] * SIBlockSize + index % PerBlock * RecordSize
                             : kind.FirstPunch + index * RecordSize;
}

void DecodeCard5(TSIControlCard &card, const TSICardKind &kind, const QByteArray &block)
{
  constexpr int WithTime = 30;
  const auto punch = [&](int code, int at) { return TStempelRec{code, -1, ZeitOf(HighFirst(block, at, 2), false)}; };
  card.StartStempel = Special(punch(0, 0x13));
  card.ZielStempel = Special(punch(0, 0x15));
  card.CHeckStempel = Special(punch(0, 0x19));
  const int count = PunchCount(kind, block);
  for (int i = 0; i < count; ++i) {
    const int at = i < WithTime ? 0x21 + 16 * (i / 5) + 3 * (i % 5) : 0x20 + 16 * (i - WithTime);
    card.Posten[i + 1] =
        i < WithTime ? punch(ByteAt(block, at), at + 1) : TStempelRec{ByteAt(block, at), -1, ZeitOhneWert};
  }
  card.PostenZeiger = count + 1;
}

void DecodeHead6(TSIControlCard &card, const QByteArray &block)
{
  constexpr quint32 MaxStartNr = 99'999;
  card.ZielStempel = Special(PunchAt(block, 0x14, true));
  card.StartStempel = Special(PunchAt(block, 0x18, true));
  card.CHeckStempel = Special(PunchAt(block, 0x1C));
  card.ClearStempel = Special(PunchAt(block, 0x20));
  if (const quint32 startNr = HighFirst(block, 0x28, 4); startNr <= MaxStartNr)
    card.StartNr = int(startNr);
  card.Nachname = NameOf(block.mid(0x30, 20));
  card.Vorname = NameOf(block.mid(0x44, 20));
}

void DecodeHead8(TSIControlCard &card, const TSICardKind &kind, const TSIBlocks &blocks)
{
  const QByteArray block = blocks[0];
  card.CHeckStempel = Special(PunchAt(block, 0x08));
  card.StartStempel = Special(PunchAt(block, 0x0C, true));
  card.ZielStempel = Special(PunchAt(block, 0x10, true));
  if (kind.IsSIAC() && blocks.contains(SIACClearBlock))
    card.ClearStempel = Special(PunchAt(blocks[SIACClearBlock], 0x38));
  if (const int year = ByteAt(block, 0x1D); year < 100)
    card.ProdDatum = QDate(2000 + year, ByteAt(block, 0x1C), 1).startOfDay();
  QStringList fields = NameOf(block.mid(0x20, kind.OwnerEnd - 0x20)).split(';');
  fields.removeLast(); // only those that are complete
  card.Vorname = fields.value(0).trimmed();
  card.Nachname = fields.value(1).trimmed();
}

// --- the memory of a read-out station: the blocks of each card as they were read, without their numbers

int CommandOfHead(const QByteArray &block) // 0: it is not the first of a card
{
  const quint32 mark = HighFirst(block, 4, 4);
  const bool isCard5 =
      HighFirst(block, 0x1E, 2) == 0x0007 && HighFirst(block, 0x04, 2) == HighFirst(block, 0x11, 2); // its number twice
  return mark == 0xEDEDEDED ? siCard6 : mark == 0xEAEAEAEA ? siCard8 : isCard5 ? siCard5 : 0;
}

std::optional<TSIControlCard> CardOfStoredBlocks(QByteArrayList stored)
{
  const QByteArray head = stored.takeFirst();
  const int command = CommandOfHead(head), chipNr = SICardNumberOfBlock(command, head);
  const TSICardKind *kind = TSICardKind::Of(chipNr);
  if (!kind || kind->Command != command)
    return {};
  TSIBlocks blocks{{0, head}};
  QList<int> numbers = SIPunchBlocks(*kind, head);
  if (stored.size() == 7) { // the whole card
    numbers = {1, 2, 3, 4, 5, 6, 7};
  } else if (kind->IsSIAC()) {
    stored.removeIf([&](const QByteArray &block) {
      if (block.mid(0x70, 4) == "siac")
        blocks[SIACClearBlock] = block;
      return block == blocks.value(SIACClearBlock);
    });
  }
  // Blocks beyond those in use must be empty; else there is no telling which ones hold the punches.
  const auto isEmpty = [](const QByteArray &block) { return HighFirst(block, 0, 4) == Unused; };
  const bool hasManyBlocks = kind->SCVersion == 6 || kind->SCVersion >= 10;
  if (stored.size() < numbers.size() ||
      (hasManyBlocks && !std::all_of(stored.begin() + numbers.size(), stored.end(), isEmpty)))
    return {};
  for (int i = 0; i < numbers.size(); ++i)
    blocks[numbers[i]] = stored[i];
  const TSIControlCard card = DecodeSICard(*kind, chipNr, blocks);
  return card.PostenZeiger >= PunchCount(*kind, head) ? std::optional(card) : std::nullopt;
}

} // namespace

const TSICardKind *TSICardKind::Of(int chipNr)
{
  for (const TSICardKind &kind : Kinds)
    if (chipNr >= kind.First && chipNr <= kind.Last)
      return &kind;
  return nullptr;
}

int SICardNumber(const QByteArray &bytes, qsizetype at)
{
  constexpr int LastSeries5 = 4;
  const int series = ByteAt(bytes, at);
  if (series > LastSeries5)
    return int(HighFirst(bytes, at, 3));
  return (series > 1 ? series * 100'000 : 0) + int(HighFirst(bytes, at + 1, 2));
}

int SICardNumberOfBlock(int command, const QByteArray &block0)
{
  if (command == siCard5)
    return SICardNumber(block0.mid(6, 1) + block0.mid(4, 2), 0);
  return SICardNumber(block0, command == siCard6 ? 0x0B : 0x19);
}

QList<int> SIPunchBlocks(const TSICardKind &kind, const QByteArray &block0)
{
  QList<int> blocks;
  for (int i = 0; kind.SCVersion > 5 && i < PunchCount(kind, block0); ++i)
    if (const int block = PunchPlace(kind, i) / SIBlockSize; block > 0 && !blocks.contains(block))
      blocks += block;
  return blocks;
}

TSIControlCard DecodeSICard(const TSICardKind &kind, int chipNr, const TSIBlocks &blocks)
{
  TSIControlCard card;
  card.ChipNr = card.SNrKarte = chipNr;
  card.SCVersion = kind.SCVersion;
  if (!blocks.contains(0))
    return card;
  if (kind.SCVersion == 5) {
    DecodeCard5(card, kind, blocks[0]);
    return card;
  }
  if (kind.SCVersion == 6)
    DecodeHead6(card, blocks[0]);
  else
    DecodeHead8(card, kind, blocks);
  for (int i = 0, count = PunchCount(kind, blocks[0]); i < count; ++i) {
    const int place = PunchPlace(kind, i), at = place % SIBlockSize;
    const QByteArray block = blocks.value(place / SIBlockSize);
    if (!block.isEmpty() && HighFirst(block, at, RecordSize) != Unused)
      card.LastpostenStempel = card.Posten[++card.PostenZeiger] = PunchAt(block, at);
  }
  return card;
}

// --- stations

TPostenDaten DecodePostenDaten(const QByteArray &values)
{
  const int protocol = ByteAt(values, 0x74);
  return {.Boardnumber = int(HighFirst(values, 0x00, 4)),
          .BoardVersion = ByteAt(values, 0x0C) & 0x0F,
          .SoftVersion = QString::fromLatin1(values.mid(0x05, 3)),
          .ProdDate = DateAt(values, 0x08),
          .BattDatum = DateAt(values, 0x15),
          .ModeId = ByteAt(values, 0x71),
          .CodeNr = ByteAt(values, 0x72) + 256 * (ByteAt(values, 0x73) >> 6),
          .CPCExtended = bool(protocol & 1),
          .CPCAutoSend = bool(protocol & 2),
          .CPCHandshake = bool(protocol & 4),
          .MemorySize = ByteAt(values, 0x0D) * 1024,
          .MemoryEnd = int(ByteAt(values, 0x1D) << 16 | HighFirst(values, 0x21, 2)),
          .IsOverflown = ByteAt(values, 0x3D) != 0};
}

TSIStationPunch DecodeSentPunch(const QByteArray &data)
{
  const int ptd = ByteAt(data, 4);
  return {SICardNumber(data, 1), TagOf(ptd), ZeitOf(HighFirst(data, 5, 2), ptd & 1, ByteAt(data, 7))};
}

QList<TSIStationPunch> DecodePunchMemory(const TPostenDaten &station, const QByteArray &memory)
{
  constexpr int FirstWithDate = 555;
  const bool hasDate = station.CPCExtended && station.SoftVersion.toInt() >= FirstWithDate;
  const int size = station.CPCExtended ? 8 : 6;
  QList<TSIStationPunch> punches;
  for (qsizetype at = 0; at + size <= memory.size(); at += size) {
    const QByteArray record = memory.mid(at, size);
    if (record.count('\xFF') == size) // erased
      continue;
    if (hasDate) {
      const int bits = int(HighFirst(record, 3, 2));
      const QDate date(2000 + (bits >> 10), bits >> 6 & 15, bits >> 1 & 31);
      punches += {SICardNumber(record, 0), date.isValid() ? date.dayOfWeek() % 7 : -1,
                  ZeitOf(HighFirst(record, 5, 2), bits & 1, ByteAt(record, 7)), date};
    } else {
      const int ptd = ByteAt(record, 4);
      punches += {SICardNumber(record.mid(5, 1) + record.left(2), 0), TagOf(ptd),
                  ZeitOf(HighFirst(record, 2, 2), ptd & 1, ByteAt(record, 6))};
    }
  }
  return punches;
}

QList<TSIControlCard> DecodeCardMemory(const QByteArray &memory, int &incomplete)
{
  QList<QByteArrayList> groups;
  for (qsizetype at = 0; at < memory.size(); at += SIBlockSize) {
    const QByteArray block = memory.mid(at, SIBlockSize);
    if (block.count('\xFF') == block.size())
      continue;
    if (groups.isEmpty() || CommandOfHead(block))
      groups.emplace_back();
    groups.last() += block;
  }
  QList<TSIControlCard> cards;
  for (const QByteArrayList &group : std::as_const(groups))
    if (const auto card = CardOfStoredBlocks(group))
      cards += *card;
  incomplete = int(groups.size() - cards.size());
  return cards;
}
