#pragma once
// Numbers in what a station sends. What lies behind the end of the bytes counts as 0.

#include <QByteArray>

inline int ByteAt(const QByteArray &bytes, qsizetype at)
{
  return at < bytes.size() ? quint8(bytes[at]) : 0;
}

inline quint32 HighFirst(const QByteArray &bytes, qsizetype at, int count)
{
  quint32 number = 0;
  for (int i = 0; i < count; ++i)
    number = number << 8 | ByteAt(bytes, at + i);
  return number;
}

inline quint32 LowFirst(const QByteArray &bytes, qsizetype at, int count)
{
  quint32 number = 0;
  for (int i = count - 1; i >= 0; --i)
    number = number << 8 | ByteAt(bytes, at + i);
  return number;
}

inline QByteArray BytesOf(std::initializer_list<quint32> values) // the lowest byte of each
{
  QByteArray bytes;
  for (const quint32 value : values)
    bytes += char(value);
  return bytes;
}
