#pragma once
// After the finish a card holds the same punches that its runner's radio controls have sent. Those that got lost on the
// way are taken from the cards.

#include <QDateTime>
#include <QHash>

struct TAbgleich {
  int AnzChips = 0, AnzStempel = 0; // looked at
  int AnzNeu = 0;                   // stored
  QDateTime Letzte;                 // the last read-out among them
};

// Which cards are looked at: those that were read or corrected from this moment on, an invalid one: all; and others
// that were not looked at before, since the clock of another laptop may be slow.
struct TAbgleichWahl {
  QDateTime Ab;
  QDateTime Grenze;               // that was typed: nothing before it counts
  QHash<int, QDateTime> Gesehene; // by entry, when its card was read
};
// Throws EDatabaseError; what was stored until then stays.
TAbgleich UebernehmeChipStempel(int etappe, TAbgleichWahl &wahl);
