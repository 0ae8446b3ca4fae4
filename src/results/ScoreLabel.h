#pragma once
// What a label tells of an entry and its score: result lists and slips fill it alike.

#include "eventdb/export/TeilnExport.h"
#include "results/ScoreFelder.h"

struct TEtappenTabellen;

void DefineScoreLabelFields(TVNLabelLayout &layout);
// Leaves the tables on the entry and its class. A place of 0 is none.
void LoadScoreLabel(TVNLabelPrintBase &label, const TTeilnWertung &wertung, int platz, const TTeilnQuelle &quelle,
                    TEtappenTabellen &tabellen, bool absolut);

QString ScorePostenText(int bahnNr, TTable &bahnen, TTable &posbes); // "24 P  600 Pkt"
