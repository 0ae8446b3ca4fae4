#include "scoring/ScoreZeitListe.h"

#include "foundation/text/WKZeit.h"

bool CompareScoreZeit(const TScoreZeit &a, const TScoreZeit &b)
{
  if (a.ncKen == b.ncKen && a.IstKomplett != b.IstKomplett)
    return a.IstKomplett;
  if (a.ncKen == b.ncKen && a.Punkte != b.Punkte)
    return a.Punkte > b.Punkte;
  const int order = TWKZeit(a.Zeit, a.ncKen).CompareTo(TWKZeit(b.Zeit, b.ncKen));
  return order != 0 ? order < 0 : a.ncKen < b.ncKen; // some states are of the same rank
}

void TScoreZeitListe::SortList()
{
  std::stable_sort(begin(), end(), CompareScoreZeit);
}

QList<int> TScoreZeitListe::CalcPlaetze() const
{
  QList<int> places;
  int count = 0;
  const TScoreZeit *before = nullptr; // the last one with a place
  for (const TScoreZeit &entry : *this) {
    if (!entry.IstGueltig() || entry.AusserWertung) {
      places += 0;
      continue;
    }
    ++count;
    const bool isEqual = before && before->Punkte == entry.Punkte && before->Zeit == entry.Zeit;
    places += isEqual ? places[before - data()] : count;
    before = &entry;
  }
  return places;
}
