#include "chipdrivers/SIFrames.h"

#include "chipdrivers/Bytes.h"

#include <utility>

namespace {
constexpr int Start = 0x02, End = 0x03, WakeUp = 0xFF, Overhead = 6;

bool IsSound(const QByteArray &frame)
{
  const qsizetype size = frame.size();
  return ByteAt(frame, size - 1) == End && ByteAt(frame, 1) >= 0x80 && size >= Overhead + 2 &&
         SIChecksum(frame.mid(1, size - 4)) == HighFirst(frame, size - 3, 2);
}
} // namespace

quint16 SIChecksum(const QByteArray &bytes)
{
  constexpr quint16 Polynomial = 0x8005;
  if (bytes.size() == 2)
    return HighFirst(bytes, 0, 2);
  const qsizetype even = bytes.size() / 2 * 2;
  quint16 sum = 0;
  for (qsizetype i = 0; i < even; ++i) {
    sum ^= ByteAt(bytes, i) << 8;
    for (int bit = 0; bit < 8; ++bit)
      sum = sum & 0x8000 ? sum << 1 ^ Polynomial : sum << 1;
  }
  return sum ^ ByteAt(bytes, even) << 8;
}

QByteArray SIRequest(int command, const QByteArray &data)
{
  const QByteArray body = BytesOf({quint32(command), quint32(data.size())}) + data;
  const quint32 sum = SIChecksum(body);
  return BytesOf({WakeUp, Start}) + body + BytesOf({sum >> 8, sum, End});
}

QList<TSIFrame> TSIFrameCutter::Cut(const QByteArray &bytes, bool isEnd)
{
  QList<TSIFrame> frames;
  FBytes += bytes;
  qsizetype at = 0;
  while (at < FBytes.size()) {
    if (ByteAt(FBytes, at) != Start) {
      if (ByteAt(FBytes, at++) == siNak && !FIsAstray)
        frames += TSIFrame{siNak};
      continue;
    }
    const int size = ByteAt(FBytes, at + 2) + Overhead;
    const QByteArray frame = FBytes.mid(at, size);
    const bool mayBeFrame = frame.size() < 2 || ByteAt(frame, 1) >= 0x80;
    if (frame.size() < size && mayBeFrame && !isEnd)
      break;
    if (frame.size() == size && IsSound(frame)) {
      frames += {ByteAt(frame, 1), int(HighFirst(frame, 3, 2)), frame.mid(5, size - Overhead - 2)};
      FIsAstray = false;
      at += size;
    } else {
      if (!std::exchange(FIsAstray, true))
        frames += TSIFrame{siDamaged};
      ++at;
    }
  }
  FBytes.remove(0, at);
  FIsAstray = FIsAstray && !FBytes.isEmpty();
  return frames;
}
