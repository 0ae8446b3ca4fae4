#include "chipdrivers/OnlineStempel.h"

#include "foundation/text/Allgemein.h"
#include "foundation/text/Cipher.h"
#include "foundation/text/MLTranslate.h"
#include "platform/files/CodePages.h"

#include <QDataStream>
#include <QIODevice>

namespace {
constexpr int NameLength = 20;

QByteArray KeyOf(const QString &password)
{
  return password.isEmpty() ? QByteArray("q7Lm2Xv9Tz") : password.toUtf8();
}
} // namespace

QByteArray TOnlineStempelRec::ToBytes() const
{
  const QByteArray name = Windows1252().Encode(ClientName, '?').left(NameLength);
  QByteArray bytes = char(name.size()) + name.leftJustified(NameLength, '\0');
  QDataStream out(&bytes, QIODevice::Append);
  out.setByteOrder(QDataStream::LittleEndian);
  out << opTyp << CodeNr << ChipNr << CodeTag << CodeZeit;
  return bytes;
}

TOnlineStempelRec TOnlineStempelRec::FromBytes(const QByteArray &bytes)
{
  Q_ASSERT(bytes.size() == OnlineStempelRecSize);
  TOnlineStempelRec rec{Windows1252().Decode(bytes.mid(1, std::min<int>(quint8(bytes[0]), NameLength)))};
  QDataStream in(bytes);
  in.setByteOrder(QDataStream::LittleEndian);
  in.skipRawData(1 + NameLength);
  in >> rec.opTyp >> rec.CodeNr >> rec.ChipNr >> rec.CodeTag >> rec.CodeZeit;
  return rec;
}

bool TOnlineStempelRec::IsValid(TStempelArt art) const
{
  constexpr int GroessteChipNr = 99'999'999;
  const bool hasZeit = IsInRange(CodeZeit, 0, 2 * ZeitTag - 1) || IsInRange(CodeZeit, ZeitMarken, ZeitOhneWert);
  if (art == TStempelArt::Offen)
    return hasZeit && CodeNr <= SHRT_MAX && IsInRange(ChipNr, -1, GroessteChipNr);
  static const QList<int> opTypen{opControl, opStart, opClear, opCheck, opFinish, opOhneChip};
  return hasZeit && opTypen.contains(opTyp) && IsInRange(CodeTag, -1, 7);
}

void EncodeStempelBytes(QByteArray &bytes, const QString &password)
{
  bytes = EncipherBytes(bytes, KeyOf(password));
}

void DecodeStempelBytes(QByteArray &bytes, const QString &password)
{
  bytes = DecipherBytes(bytes, KeyOf(password));
}

void TBaseOnlineStempel::CopyToRec(TOnlineStempelRec &rec) const
{
  rec = {rec.ClientName, quint8(opTyp), quint16(CodeNr), ChipNr, CodeTag, CodeZeit};
}

void TBAseOnlineStempelList::Add(std::unique_ptr<TBaseOnlineStempel> stempel)
{
  const QMutexLocker lock(&FMutex);
  FList.push_back(std::move(stempel));
}

int TBAseOnlineStempelList::GetCount() const
{
  const QMutexLocker lock(&FMutex);
  return int(FList.size());
}

TBAseOnlineStempelList::TList &TBAseOnlineStempelList::LockList()
{
  FMutex.lock();
  return FList;
}

void TBAseOnlineStempelList::UnlockList()
{
  FMutex.unlock();
}

void TBAseOnlineStempelList::ClearTempList(TList &list, int count)
{
  list.erase(list.begin(), count > 0 && count < std::ssize(list) ? list.begin() + count : list.end());
}

QString GetStationModeText(int modeId)
{
  struct TModeText {
    int Id;
    MLText Text;
  };
  static const QList<TModeText> texts{{1, "SIAC-Wartung (AIR+)"}, {3, "Start"},           {4, "Ziel"},
                                      {5, "SI-Karten lesen"},     {6, "op_Clear"},        {7, "op_Clear"},
                                      {10, "op_Check"},           {11, "Thermo-Drucker"}, {12, "Start mit Zeitgeber"},
                                      {13, "Ziel mit Zeitgeber"}, {14, "Time Master"},    {17, "SIAC-Wartung (AIR+)"},
                                      {20, "SRR Dongle"},         {50, "Beacon Posten"},  {51, "Beacon Start"},
                                      {52, "Beacon Ziel"}};
  const auto mode = std::ranges::find(texts, modeId, &TModeText::Id);
  return MLTranslate(mode == texts.end() ? "Posten" : mode->Text);
}
