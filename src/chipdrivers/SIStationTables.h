#pragma once

#include "chipdrivers/SITreiber.h"

// Stores the station and its punches in the open event, all or nothing, and answers how many of the punches are new.
int StorePunchMemory(const TPunchMemory &memory, const QString &punchTableName, const QString &stationTableName);
