#pragma once
// What an entry has scored, kept for the lines of a list, and its fields.

#include "reports/list/Zeile.h"
#include "scoring/Rangfolge.h"

class TScoreAuswertung;
class TTable;

struct TSplit {
  QString Code, Zeit, TeilZeit;
};

struct TTeilnWertung {
  TErgebnis Ergebnis; // as it ranks
  TErgZeiten Zeiten;
  int ScorePunkte = 0, ScoreStrafe = 0, XtraPunkte = 0;
  QString XtraPunkteText;
  bool IsTeam = false, TeamKomplett = true; // complete: every member has a read-out
  QList<TSplit> Splits;                     // the finish is the last; none for who did not start
};

// Of the entry on which the table stands, or of its team.
TTeilnWertung Werten(TScoreAuswertung &auswertung, const TTable &teiln, bool mitSplits);

// Result or status, time, points, penalty, extra points, credit, surcharge and comment. A class without a ranking only
// tells who came back.
TFelder ScoreFelder(const TTeilnWertung &wertung, bool katDoResult, TWKZeitFormat format);
