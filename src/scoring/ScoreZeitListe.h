#pragma once
// The entries of a class or course in the order of their results, and their places.
//
//     TScoreZeitListe liste;
//     liste.append({idNr, zeit, ncKen, punkte});
//     liste.SortList();
//     const QList<int> plaetze = liste.CalcPlaetze(); // of each entry, 0 = none

#include "foundation/text/WKZeit.h"

#include <QList>

struct TScoreZeit {
  int IdNr = 0;
  int Zeit = 0;
  int ncKen = ncOK;
  int Punkte = 0;
  bool IstKomplett = true;    // else some of the team are still out: it stands behind the others and has no place
  bool AusserWertung = false; // a valid result that has no place, but stands among those who have one

  bool IstGueltig() const { return ncKen == ncOK && Zeit < ZeitMarken && IstKomplett; }
};

bool CompareScoreZeit(const TScoreZeit &a, const TScoreZeit &b); // a stands before b

class TScoreZeitListe : public QList<TScoreZeit>
{
public:
  void SortList(); // equal ones keep their order
  QList<int> CalcPlaetze() const;
};
