/*
 * Builds a ranking from results: counts the group, sorts those with a result, then writes rows
 * until the wanted place is passed. The counts come first, so the cut does not change them.
 */
#include "scoring/Rangfolge.h"

#include <QHash>
#include <algorithm>

TRangfolge Rangieren(const QList<TErgebnis> &ergebnisse, const TRangOptionen &optionen)
{
  TRangfolge rang;
  TScoreZeitListe liste;
  QHash<int, qsizetype> indexOf;
  for (qsizetype i = 0; i < ergebnisse.size(); ++i) {
    const TErgebnis &ergebnis = ergebnisse[i];
    if (ergebnis.IstNichtAngetreten() && !optionen.MitNichtAngetretenen)
      continue;
    rang.Gemeldet += ergebnis.HatErgebnis() || ergebnis.IstGemeldet;
    if (!ergebnis.HatErgebnis())
      continue;
    ++rang.MitErgebnis;
    rang.OhneWertung += ergebnis.ncKen != ncOK;
    liste += ergebnis;
    // Leads back from the sorted list to the caller's results, so each IdNr may occur only once.
    indexOf.insert(ergebnis.IdNr, i);
  }
  std::ranges::sort(liste, {}, &TScoreZeit::IdNr);
  liste.SortList();
  const QList<int> plaetze = liste.CalcPlaetze();
  int gewertet = 0, besteZeit = KeineZeit;
  for (qsizetype i = 0; i < liste.size(); ++i) {
    const TScoreZeit &ergebnis = liste[i];
    const int platz = plaetze[i];
    const bool istGleich = i > 0 && ergebnis.Zeit == liste[i - 1].Zeit;
    // Places 1, 2, 3, 3, 5 with Wieviele 3 end before the 5. Rows with AusserWertung have no place
    // to compare, so the number of placed rows so far decides.
    if (ergebnis.AusserWertung ? gewertet >= optionen.Wieviele && !istGleich
                               : platz > optionen.Wieviele || (platz == 0 && !optionen.MitUnplatzierten))
      break;
    if (platz > 0 && gewertet++ == 0)
      besteZeit = ergebnis.Zeit;
    rang.Zeilen += {indexOf.value(ergebnis.IdNr), ergebnis.IdNr, platz,
                    platz > 0 ? ergebnis.Zeit - besteZeit : KeineZeit, platz > 0 || ergebnis.AusserWertung};
  }
  return rang;
}

QList<TRangZeile> EigeneUndErste(const TRangfolge &rang, const QSet<int> &eigene, int wieviele)
{
  QList<TRangZeile> zeilen;
  for (const TRangZeile &zeile : rang.Zeilen)
    if (eigene.contains(zeile.IdNr) || (zeile.Platz > 0 && zeile.Platz <= wieviele))
      zeilen += zeile;
  return zeilen;
}
