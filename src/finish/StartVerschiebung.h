#pragma once
// After a break at the start all later start times move.

#include "foundation/text/WKZeit.h"

#include <functional>

class TTable;

struct TStartVerschiebung {
  int Etappe = 1;
  int Ab = KeineZeit, Um = KeineZeit; // the first start that moves, and how far
  bool AuchImZiel = false;            // also of those who are back; a punched start stays all the same
  std::function<bool(const TTable &kat, TTable &bahnen)> IsGewaehlt; // do the starts of this class move?
};

struct TVerschobenerStart {
  int IdNr = -1;
  bool IsZeitNeu = false;                             // he is back: his run time was computed anew
  bool IsZeitFehler = false, IsStempelFehler = false; // no time is left; his first punch lies before his start
};

// All or nothing; throws EDatabaseError. By the former start time, start box and start number. Classes and courses
// whose first start had to wait are planned as much later, for late entries and start lists.
QList<TVerschobenerStart> VerschiebeStarts(const TStartVerschiebung &verschiebung);

int BleibenImZiel(const TStartVerschiebung &verschiebung); // how many keep their start since they are back
