#pragma once
// Who gets a prize in a class, and whether its prize giving can begin.

#include "scoring/Rangfolge.h"

// Those of a class who can win something.
struct TBewerber {
  QList<TErgebnis> ImZiel;
  QList<TErgebnis> Unterwegs; // with the time that they have been out, or the points that they can still reach
};

struct TPreisZeile {
  TErgebnis Ergebnis;
  int Platz = 0;         // 0 while he is out
  bool HatChance = true; // of a prize
};

struct TPreisListe {
  QList<TPreisZeile> Gewinner;  // who shares the last place with a prize is in
  QList<TPreisZeile> Unterwegs; // those of whom the organiser should know
  bool Bereit = true;
};

// Everybody who is out holds the class back.
TPreisListe PreiseNachPunkten(const TBewerber &bewerber, int preise);
// Only who can still win a prize does so, or who is overdue.
TPreisListe PreiseNachZeit(const TBewerber &bewerber, int preise);
