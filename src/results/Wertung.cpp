/*
 * Reads the class on which the table stands into a TKatInfo, where the stage picks the columns and
 * must be a valid index for them; count, number of stages and fields keep their defaults.
 */
#include "results/Wertung.h"

#include "eventdb/tables/Felder.h"

TKatInfo::TKatInfo(const TTable &kat, int etappe)
    : KatNr(kat.Int("KatNr")),
      DoResult(kat.Bool("KatDoResult")),
      EtOK(kat.Bool(Feld::EtOK[etappe])),
      ZeitLimit(ZeitFeld(kat, Feld::ZeitLimit[etappe])),
      BahnNr(kat.Value(Feld::BahnNr[etappe])),
      BahnIndividuell(kat.Bool(Feld::BahnIndividuell[etappe]))
{
}
