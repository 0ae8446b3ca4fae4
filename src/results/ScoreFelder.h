#pragma once
// What an entry has scored, and its fields.

#include "results/Wertung.h"

class TScoreAuswertung;

// Of the entry on which the table stands, or of its team.
TTeilnWertung Werten(TScoreAuswertung &auswertung, const TTable &teiln, bool mitSplits);
// Of the one that it has just evaluated, without his rank.
TTeilnWertung LetzteWertung(const TScoreAuswertung &auswertung);

TFelder ZeitgutFelder(const TErgZeiten &zeiten, TWKZeitFormat format); // credit, surcharge and comment
// Result or status, time, points, penalty, extra points, credit, surcharge and comment. A class without a ranking only
// tells who came back.
TFelder ScoreFelder(const TTeilnWertung &wertung, bool katDoResult, TWKZeitFormat format);
