#pragma once

#include "platform/tables/Table.h"

// The tables of one stage from which read-outs are evaluated, open as long as this exists. They belong to the
// evaluation, so that no cursor of a window moves. A list has one for all its entries.
struct TEtappenTabellen {
  explicit TEtappenTabellen(int etappe);

  const int Etappe;
  TTable KatDB, BahnenDB, PosReservDB, PosbesDB, ScoRegelDB, ChipDB, TeamDB;
  TTable RefTeilnDB;         // for the members of a team: SetFilter("TeamIdNr=5")
  QSet<int> PostenAufBahnen; // of all courses, as whoever asked first has found them
};
