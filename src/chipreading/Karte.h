#pragma once
// A card as it was read, on its own clock, wherever it comes from: a station, its memory, a log or the network.

#include "chipdrivers/BaseChipTreiber.h"
#include "scoring/ChipSatz.h"

struct TKarte {
  TControlCard Card;
  QDateTime LeseZeit;
  bool IsFromLog = false; // so the read-out log may have it already

  static TKarte JustRead(const TControlCard &card, int etappe); // now, unless its reading device tells the time

  int ChipNr() const { return Card.ChipNr(); }
  // Read by a device with a clock. A 250 reader has none, so all times of its cards go by that of its computer.
  bool HatGeraeteZeit() const { return Card.Emit() && Card.Emit()->TimeStamp.isValid(); }
  TChipSatz Satz(int etappe) const;
};

// What is read after its end is of another event. Its date may be wrong, so the day on which it has got most cards
// counts, too; not one on which it was open by mistake.
struct TWettkampfDauer {
  explicit TWettkampfDauer(int etappe);
  bool Umfasst(const QDateTime &gelesen) const { return gelesen <= Ende || Tage.contains(gelesen.date()); }

  QDateTime Ende; // when the last card was read at the latest
  QSet<QDate> Tage;
};

// The memory of a SportIdent station, the oldest first. It does not tell when a card was read, and a card knows the day
// of the week only. But who came again had ended his run before he began the next one.
struct TFruehereWochen {
  explicit TFruehereWochen(const QList<TKarte> &karten);
  bool IstAlt(qsizetype nr) const { return Erstmals[nr] < Alte; }

  qsizetype Alte = 0;        // so many were read a week ago or earlier
  qsizetype Neue = 0;        // the first one that was not; those between them may be of either week
  QList<qsizetype> Erstmals; // when each run was first read: some try out their card before they start
};

// Logs of read-outs serve any zero time and any event. Both throw EDatabaseError.
void WriteKartenLog(TTable &log, const TKarte &karte, int etappe);
QList<TKarte> ReadKartenLog(TTable &log); // the oldest first; also of an older layout, which stays as it is
