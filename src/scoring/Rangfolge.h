#pragma once
// The one ranking: every list, slip and export has its places from here.
//
//     QList<TErgebnis> ergebnisse;
//     for (teiln.First(); !teiln.Eof(); teiln.Next())
//       if (IsTeamLeaderOrEinzel(teiln, team))
//         ergebnisse += auswertung.Ergebnis(teiln);
//     for (const TRangZeile &zeile : Rangieren(ergebnisse, {.Wieviele = 3}).Zeilen)
//       WriteLine(ergebnisse[zeile.Index], zeile.Platz);

#include "foundation/text/WKZeit.h"
#include "scoring/ScoreZeitListe.h"

#include <QSet>
#include <limits>

// The status of a non-starter who stands behind those that do not compete, too.
inline constexpr int ncNichtAngetretenZuletzt = 31;

// What an entry or team is ranked by. Times alone rank as results without points.
struct TErgebnis : TScoreZeit {
  bool IstGemeldet = true; // entered for the stage, and no vacant place
  bool HatChip = false;    // of who has neither time nor status: he is listed for his punches
  bool HatErgebnis() const { return Zeit != KeineZeit || ncKen != ncOK || HatChip; }
  bool IstNichtAngetreten() const { return ncKen == ncNichtAngetreten || ncKen == ncNichtAngetretenZuletzt; }
};

struct TRangOptionen {
  int Wieviele = std::numeric_limits<int>::max(); // the rows end behind this place; who shares it is in
  bool MitUnplatzierten = true;                   // behind the placed ones, unless the rows ended before
  bool MitNichtAngetretenen = false;              // among the unplaced ones, and in the counts
};

struct TRangZeile {
  qsizetype Index; // in the results
  int IdNr;
  int Platz;                  // 0 = none
  int Rueckstand = KeineZeit; // behind the first
  bool IstGewertet = false;   // with a place, or among those who have one
};

struct TRangfolge {
  QList<TRangZeile> Zeilen; // equal results stand by their entry numbers
  // Of the whole group, however many rows there are:
  int Gemeldet = 0;    // with a result or still expected
  int MitErgebnis = 0; // with a time or a status
  int OhneWertung = 0; // those of them with a status
};

TRangfolge Rangieren(const QList<TErgebnis> &ergebnisse, const TRangOptionen &optionen = {});

// "Ours and the first N": the rows of our own entries, and those of the others down to this place.
QList<TRangZeile> EigeneUndErste(const TRangfolge &rang, const QSet<int> &eigene, int wieviele);
