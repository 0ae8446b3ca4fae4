#pragma once

#include "chipdrivers/SITreiber.h"

struct TGespeicherteStempel {
  int Neu = 0, Frueher = 0; // were not there yet; belong to an earlier event
};

// Stores the station and its punches in the open event, all or nothing. Nobody empties stations between events, so what
// was punched before the day of the stage is left out.
TGespeicherteStempel StorePunchMemory(const TPunchMemory &memory, int etappe);
