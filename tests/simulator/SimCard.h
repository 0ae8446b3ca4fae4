#pragma once
// A card of the simulated station, written as a line of text:
//
//     8000001 name=Anna_Berger check@9:58:00 start@10:00:00 31@10:05:00 32 2026-05-03 33@0:10:00 finish@0:40:00
//
// The number comes first and tells the kind of a SportIdent card. Times are those of the clock, on 2 May 2026 until a
// date names another day; a code without a time is a punch without one. There is also clear@. An emit card counts from
// start@, takes finish@ as code 248, and is read at read@, else a minute after its last time.

#include <QDateTime>

struct TSimCard {
  explicit TSimCard(const QString &line); // throws std::invalid_argument

  struct TPunch {
    int Code;
    QDateTime Time;
  };
  int Number = 0;
  QString Vorname, Nachname;
  QDateTime Clear, Check, Start, Finish, Read;
  QList<TPunch> Punches;

  int SIGeneration() const;           // 5, 6, or 8 for all later ones
  QByteArray SINumber() const;        // three bytes
  QByteArray SIImage() const;         // all its blocks
  QByteArray SIBackupRecords() const; // what its punches leave in the memory of a control
  QByteArray Emit250Message() const;  // as on the wire
  QByteArray MTRMessage(quint32 package) const;

private:
  QByteArray Image5() const;
  QByteArray Image6() const;
  QByteArray Image8() const;
  QByteArray EmitEntries() const;
};

QByteArray SimHighFirst(quint32 number, int count);
QByteArray SimLowFirst(quint32 number, int count);
QByteArray SimMTRMessage(char kind, const QDateTime &clock, const QByteArray &content);
