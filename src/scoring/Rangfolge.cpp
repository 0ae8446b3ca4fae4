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
    if (ergebnis.ncKen == ncNichtAngetreten && !optionen.MitNichtAngetretenen)
      continue;
    rang.Gemeldet += ergebnis.HatErgebnis() || ergebnis.IstGemeldet;
    if (!ergebnis.HatErgebnis())
      continue;
    ++rang.MitErgebnis;
    rang.OhneWertung += ergebnis.ncKen != ncOK;
    liste += ergebnis;
    indexOf.insert(ergebnis.IdNr, i);
  }
  std::ranges::sort(liste, {}, &TScoreZeit::IdNr);
  liste.SortList();
  const QList<int> plaetze = liste.CalcPlaetze();
  for (qsizetype i = 0; i < liste.size(); ++i) {
    if (plaetze[i] > optionen.Wieviele || (plaetze[i] == 0 && !optionen.MitUnplatzierten))
      break;
    rang.Zeilen += {indexOf.value(liste[i].IdNr), liste[i].IdNr, plaetze[i]};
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
