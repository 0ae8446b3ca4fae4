#pragma once
// The frames of SportIdent's extended protocol: 02, command, length, data, checksum, 03.

#include <QByteArray>
#include <QList>

enum TSICommand {
  siNak = 0x15,
  siBackup = 0x81,
  siValues = 0x83,
  siCard5 = 0xB1,
  siPunch = 0xD3,
  siCard6 = 0xE1,
  siCard5In = 0xE5,
  siCard6In = 0xE6,
  siCardOut = 0xE7,
  siCard8In = 0xE8,
  siCard8 = 0xEF,
  siMSMode = 0xF0,
  siDamaged = -1,
};

struct TSIFrame {
  int Command = siDamaged;
  int CodeNr = 0;  // of the station
  QByteArray Data; // behind that
};

quint16 SIChecksum(const QByteArray &bytes);
QByteArray SIRequest(int command, const QByteArray &data = {}); // with the byte that wakes the station

// Finds the frames in bytes as they arrive.
class TSIFrameCutter
{
public:
  QList<TSIFrame> Add(const QByteArray &bytes) { return Cut(bytes, false); }
  QList<TSIFrame> Finish() { return Cut({}, true); } // no more will come: what is unfinished is damaged
  bool IsEmpty() const { return FBytes.isEmpty(); }

private:
  QList<TSIFrame> Cut(const QByteArray &bytes, bool isEnd);

  QByteArray FBytes;
  bool FIsAstray = false; // in the remains of a damaged frame
};
