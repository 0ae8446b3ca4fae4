#include "chipdrivers/EmitMessages.h"

#include "chipdrivers/Bytes.h"

#include <QRegularExpression>
#include <numeric>
#include <optional>

namespace {

// What stands at the front of the bytes, and how many of them it takes. None: more must come.
struct TCut {
  qsizetype Size;
  std::optional<TEmitMessage> Message;
};
using TMaybeCut = std::optional<TCut>;
const TCut Noise{1};

quint8 Sum(const QByteArray &bytes)
{
  return std::accumulate(bytes.begin(), bytes.end(), 0U, [](unsigned sum, char c) { return sum + quint8(c); });
}

// --- the binary devices

// A message that broke off is filled up by the next one, and one time in 256 the sum would not tell.
bool BeginsAgain(const QByteArray &message, int headSize)
{
  return message.indexOf(message.left(headSize), 1) > 0;
}

void ReadEntries(TEmitControlCard &card, const QByteArray &bytes, int at)
{
  constexpr int Entries = 50;
  for (int i = 1; i <= Entries && (i == 1 || ByteAt(bytes, at) != 0); ++i, at += 3)
    card.Posten[i] = {ByteAt(bytes, at), -1, int(LowFirst(bytes, at + 1, 2)) * 100};
}

TMaybeCut Cut250(const QByteArray &wire, bool isEnd)
{
  constexpr int Size = 217, HeadSize = 10;
  QByteArray bytes = wire.left(Size);
  for (char &byte : bytes)
    byte ^= '\xDF';
  if (!QByteArray("\xFF\xFF").startsWith(bytes.left(2)))
    return Noise;
  if (bytes.size() < HeadSize)
    return isEnd ? TMaybeCut(Noise) : std::nullopt;
  TEmitMessage message;
  message.Karte.ChipNr = int(LowFirst(bytes, 2, 3));
  if (Sum(bytes.mid(2, 8)) != 0 || message.Karte.ChipNr == 0)
    return Noise;
  if (bytes.size() < Size && !isEnd)
    return {};
  if (bytes.size() < Size || Sum(bytes) != 0 || BeginsAgain(bytes, HeadSize))
    return TCut{1, message};
  message.Kind = TEmitMessage::Card;
  message.ProdWoche = ByteAt(bytes, 6);
  message.ProdJahr = ByteAt(bytes, 7);
  ReadEntries(message.Karte, bytes, HeadSize);
  return TCut{Size, message};
}

TEmitMessage DecodeMTR(const QByteArray &bytes, bool isCard)
{
  constexpr quint32 MostStored = 100'000; // a real one told of an oldest package that it no longer had
  TEmitMessage message{isCard ? TEmitMessage::Card : TEmitMessage::Status};
  message.Device = QString::number(LowFirst(bytes, 6, 2));
  message.Package = LowFirst(bytes, isCard ? 16 : 17, 4);
  const int year = ByteAt(bytes, 8);
  message.Karte.TimeStamp = QDateTime(QDate(year + (year >= 90 ? 1900 : 2000), ByteAt(bytes, 9), ByteAt(bytes, 10)),
                                      QTime(ByteAt(bytes, 11), ByteAt(bytes, 12), ByteAt(bytes, 13)));
  if (!isCard) {
    if (const quint32 stored = message.Package - LowFirst(bytes, 21, 4) + 1; message.Package && stored < MostStored)
      message.Stored = stored;
    return message;
  }
  message.Karte.ChipNr = int(LowFirst(bytes, 20, 3));
  message.ProdWoche = ByteAt(bytes, 23);
  message.ProdJahr = ByteAt(bytes, 24);
  ReadEntries(message.Karte, bytes, 26);
  return message;
}

TMaybeCut CutMTR(const QByteArray &bytes, bool isEnd)
{
  static const QByteArray cardHead("\xFF\xFF\xFF\xFF\xE6M"), statusHead("\xFF\xFF\xFF\xFF\x37S");
  const QByteArray head = bytes.left(cardHead.size());
  if (!cardHead.startsWith(head) && !statusHead.startsWith(head))
    return Noise;
  const bool isCard = head == cardHead;
  const int size = isCard ? 234 : 59;
  if (bytes.size() < size && !isEnd)
    return {};
  if (bytes.size() < size || Sum(bytes.left(size - 2)) != ByteAt(bytes, size - 2) || ByteAt(bytes, size - 1) != 0 ||
      BeginsAgain(bytes.left(size), int(head.size())))
    return isCard ? TCut{1, TEmitMessage()} : Noise;
  if (isCard && ByteAt(bytes, 25) != 0 && Sum(bytes.mid(20, 6)) != 0)
    return TCut{size, TEmitMessage()};
  return TCut{size, DecodeMTR(bytes, isCard)};
}

// --- the devices that send text

// "h:mm:ss.mmm", or a number of milliseconds
std::optional<qint64> MillisecondsOf(const QString &text)
{
  static const QRegularExpression clock(R"(^(\d{1,4}):(\d\d):(\d\d)\.(\d{3})$)"), number(R"(^\d{1,15}$)");
  if (const auto match = clock.match(text); match.hasMatch())
    return ((match.captured(1).toLongLong() * 60 + match.captured(2).toInt()) * 60 + match.captured(3).toInt()) * 1000 +
           match.captured(4).toInt();
  return text.contains(number) ? std::optional(text.toLongLong()) : std::nullopt;
}

void ReadTextEntries(TEmitControlCard &card, const QList<QStringList> &entries)
{
  const QString first = entries.first().value(2);
  const qint64 zero = first.contains(':') ? 0 : MillisecondsOf(first).value_or(0); // else counted from its making
  for (int i = 0; i < qMin(int(entries.size()), MaxPosten); ++i) {
    const qint64 zeit = (MillisecondsOf(entries[i].value(2)).value_or(zero - 10) - zero) / 10;
    card.Posten[i + 1] = {entries[i].value(1).toInt(), -1, zeit >= 0 && zeit < ZeitMarken ? int(zeit) : ZeitOhneWert};
  }
}

TEmitMessage DecodeTextMessage(const QByteArray &text)
{
  static const QRegularExpression entry(R"(^[PQ]\d+-\d+-)");
  QHash<QChar, QString> fields;
  QList<QStringList> entries;
  bool isInFreeText = false;
  for (const QString &field : QString::fromLatin1(text).simplified().split(' ', Qt::SkipEmptyParts)) {
    if (field.contains(entry)) {
      entries += field.split('-');
      isInFreeText = false;
    } else if (!isInFreeText) {
      fields.insert(field[0], field.mid(1));
      isInFreeText = field[0] == 'D';
    }
  }
  const auto timeOf = [&](QChar letter) { return QTime::fromString(fields.value(letter).left(12), "HH:mm:ss.zzz"); };
  TEmitMessage message{TEmitMessage::Unknown};
  message.Karte.ChipNr = fields.value('N').toInt();
  message.CodeNr = fields.value('C').toInt();
  if (fields.contains('I')) {
    message.Kind = TEmitMessage::Status;
    message.Device = fields['I'];
    message.Stored = fields.value('M').section('-', 0, 0).toUInt();
  } else if (message.Karte.ChipNr > 0 && !entries.isEmpty()) {
    message.Kind = TEmitMessage::Card;
    if (timeOf('W').isValid())
      message.Karte.TimeStamp = QDateTime(QDate::fromString(fields.value('U'), "dd.MM.yyyy"), timeOf('W'));
    ReadTextEntries(message.Karte, entries);
  } else if (timeOf('E').isValid()) {
    message.Kind = TEmitMessage::Passing;
    message.Karte.TimeStamp = QDateTime(QDate::currentDate(), timeOf('E'));
  } else {
    message.Text = text;
  }
  return message;
}

TMaybeCut CutText(const QByteArray &bytes, bool isEnd)
{
  constexpr int Longest = 65'536;
  if (!bytes.startsWith('\x02'))
    return Noise;
  const qsizetype end = bytes.indexOf('\x03'), next = bytes.indexOf('\x02', 1);
  if (next > 0 && (end < 0 || next < end))
    return TCut{next, TEmitMessage()};
  if (end < 0)
    return isEnd || bytes.size() > Longest ? TMaybeCut({bytes.size(), TEmitMessage()}) : std::nullopt;
  const QByteArray frame = bytes.mid(1, end - 1).trimmed();
  const qsizetype check = frame.lastIndexOf('R');
  const QByteArray text = frame.left(check);
  bool isNumber = false;
  const uint sum = frame.mid(check + 1).toUInt(&isNumber, 16);
  const bool isSound = check > 0 && isNumber && sum == Sum(QByteArray(text).replace(" ", "").replace("\t", ""));
  return TCut{end + 1, isSound ? DecodeTextMessage(text) : TEmitMessage()};
}

} // namespace

QList<TEmitMessage> CutEmitMessages(int emTyp, QByteArray &bytes, bool isEnd)
{
  const auto cut = emTyp == em250 ? Cut250 : emTyp == emMTR ? CutMTR : CutText;
  QList<TEmitMessage> messages;
  while (!bytes.isEmpty()) {
    const TMaybeCut front = cut(bytes, isEnd);
    if (!front)
      break;
    bytes.remove(0, front->Size);
    if (front->Message) {
      messages += *front->Message;
      messages.last().Karte.emTyp = emTyp;
    }
  }
  return messages;
}
