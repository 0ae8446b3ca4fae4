#pragma once

#include "foundation/report/FeldKatalog.h"
#include "foundation/report/VNReportWriter.h"

// A list of groups with a header definition, two line definitions and a series of split times.
void DefineSampleLayout(TVNReportWriter &writer);
void FillSampleReport(TVNReportWriter &writer, int groups, int linesPerGroup);
