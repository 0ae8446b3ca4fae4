#pragma once
#include "eventdb/event/OLWKDaten.h"

// No runner, but the second card of the one with this start number; also the row of a grid.
template <class TRecord> bool IsZusatzChip(const TRecord &teiln)
{
  return teiln.Int("ClubNr") == BckChipClubNr && teiln.Int("KatNr") == ReserveKatNr;
}
