#pragma once
// Places without a list window.

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "scoring/ScoreAuswertung.h"

// Of everybody who is ranked in his class, by his number; 0 is none.
inline QHash<int, int> KlassenPlaetze()
{
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  const TOpenDBTables open(teiln);
  TScoreAuswertung auswertung(1);
  QHash<int, QList<TErgebnis>> klassen;
  for (; !teiln.Eof(); teiln.Next())
    if (ZaehltInKat(teiln, auswertung.Tabellen.TeamDB))
      klassen[teiln.Int("KatNr")] += auswertung.Ergebnis(teiln);
  QHash<int, int> plaetze;
  for (const QList<TErgebnis> &ergebnisse : std::as_const(klassen))
    for (const TRangZeile &zeile : Rangieren(ergebnisse).Zeilen)
      plaetze[zeile.IdNr] = zeile.Platz;
  return plaetze;
}
