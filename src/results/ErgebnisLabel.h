#pragma once
// What the labels of all results have in common.

#include "eventdb/export/TeilnExport.h"
#include "reports/list/Zeile.h"

// Event, date, time of the day, and the town of the entry on which the table stands.
TFelder AllgemeineLabelFelder(const TTeilnQuelle &quelle);
void ReplaceLabelFelder(TVNLabelPrintBase &label, const TFelder &felder); // the entry has written some of them
