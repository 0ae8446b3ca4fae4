#pragma once

#include "foundation/report/VNReportWriter.h"

// A list of groups with a header definition, two line definitions and a series of split times.
enum { fidName = 1, fidVerein = 2, fidKat = 3, fidStnr = 5, fidZeit = 16, fidPosten = 23, fidKatKurz = 15 };
void DefineSampleLayout(TVNReportWriter &writer);
void FillSampleReport(TVNReportWriter &writer, int groups, int linesPerGroup);
