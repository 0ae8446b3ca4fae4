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

// A SportIdent station remembers the order of its cards, the oldest first, but not when it read them, and a card knows
// the day of the week only. Who came again was read before he began his next run, and so were all before him: a run
// that ended later than that is of an earlier week. Dates it back; false when there is none.
bool DatiereAlteLaeufe(QList<TKarte> &karten, int etappe);

// Logs of read-outs serve any zero time and any event. Both throw EDatabaseError.
void WriteKartenLog(TTable &log, const TKarte &karte, int etappe);
QList<TKarte> ReadKartenLog(TTable &log); // the oldest first; also of an older layout, which stays as it is
