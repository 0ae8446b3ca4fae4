#pragma once
// Places at the controls of a course, or on its legs, among all who run it.
//
//     auswertung.CalcZwischenzeiten(teiln);
//     stempel += StempelZeiten(auswertung.Satz, auswertung.ErgZeiten.AKKen); // of each runner
//     ...
//     const QList<QList<TPostenPlatz>> plaetze = PostenPlaetze(stempel);
//     plaetze[i][k].Platz; // of runner i at control k

#include "foundation/text/WKZeit.h"

#include <QList>

class TChipSatz;

struct TPostenZeiten {
  QList<int> Zeiten;      // since the start, or of the legs
  qsizetype Gewertet = 0; // he counts at so many of them, from the first
};

struct TPostenPlatz {
  int Platz = 0;        // 0 = none
  int Diff = KeineZeit; // behind the best
};

QList<QList<TPostenPlatz>> PostenPlaetze(const QList<TPostenZeiten> &laeufer); // equal times share a place

// Of a read-out with split times: who misses a control counts up to there, who does not compete nowhere. The last leg
// leads to the finish, which is not among the punches.
TPostenZeiten StempelZeiten(const TChipSatz &satz, bool akKen);
TPostenZeiten TeilZeiten(const TChipSatz &satz, bool akKen);
