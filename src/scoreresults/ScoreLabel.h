#pragma once
// What a label tells of an entry and its score: result lists and slips fill it alike.

#include "eventdb/export/TeilnExport.h"

class TScoreAuswertung;

void DefineScoreLabelFields(TVNLabelLayout &layout);

// Evaluates the entry, or its team, and leaves the tables on it and its class. A place of 0 is none. False: there is no
// such entry.
bool LoadScoreLabel(TVNLabelPrintBase &label, int idNr, int platz, const TTeilnQuelle &quelle,
                    TScoreAuswertung &auswertung, bool absolut);
