#pragma once
// The entries of an event, counted by what became of them. Vacant places and additional chips are none.

#include <QList>

class TTable;

struct TStatistik {
  int Gemeldet = 0, NichtErfasst = 0, NichtAngetreten = 0, Aufgegeben = 0;
  int Fehlstempel = 0, Disqualifiziert = 0, Zeitueberschreitung = 0;

  int AmStart() const { return Gemeldet - NichtAngetreten - NichtErfasst; }
  int ImZiel() const { return AmStart() - Aufgegeben; }
};

// With the table of read-outs, who has one is back even without a finish time.
TStatistik ZaehleEtappe(TTable &teiln, int etappe, TTable *chip = nullptr);
// Over the stages up to this one: who ran any of them has started, who completed all is in the finish.
TStatistik ZaehleGesamt(TTable &teiln, int letzteEtappe);
