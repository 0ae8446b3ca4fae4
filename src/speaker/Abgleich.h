#pragma once
// After the finish a card holds the same punches that its runner's radio controls have sent. Those that got lost on the
// way are taken from the cards.

#include <QDateTime>

struct TAbgleich {
  int AnzChips = 0, AnzStempel = 0; // looked at
  int AnzNeu = 0;                   // stored
  QDateTime Letzte;                 // the last read-out among them
};

// Of all cards that were read or corrected from this moment on; an invalid one: of all. Throws EDatabaseError; what was
// stored until then stays.
TAbgleich UebernehmeChipStempel(int etappe, const QDateTime &ab);
