#pragma once
// What emit devices send, and how it is found in bytes as they arrive.

#include "scoring/ControlCard.h"

enum TEmitTyp { em250 = 0, emMTR = 1, emETR = 2, emRTR = 3, emOnline = 4, emText = 5 };

struct TEmitMessage {
  enum { Damaged, Card, Status, Passing, Unknown } Kind = Damaged;
  TEmitControlCard Karte; // a passing has number and time in it; a damaged card its number, when that much came
  int CodeNr = 0, ProdWoche = 0, ProdJahr = 0;
  QString Device;      // MTR: its serial number; text status: what it is
  quint32 Package = 0; // MTR: of the card, or the newest one
  quint32 Stored = 0;  // status: how many messages the memory holds; 0 = none or unknown
  QByteArray Text;     // of an unknown one
};

// Takes the finished messages off the front of the bytes. At their end, what is unfinished is damaged.
QList<TEmitMessage> CutEmitMessages(int emTyp, QByteArray &bytes, bool isEnd);
