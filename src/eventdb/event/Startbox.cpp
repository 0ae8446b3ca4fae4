#include "eventdb/event/Startbox.h"

#include "eventdb/tables/Felder.h"

int GetStartbox(const TTable &kat, TTable &bahnen, int etappe)
{
  int box = kat.Int(Feld::Startbox[etappe]);
  if (box <= 0 && !kat.IsNull(Feld::BahnNr[etappe]) &&
      bahnen.Locate("BahnNr;TbNr", QVariantList{kat.Value(Feld::BahnNr[etappe]), 1}))
    box = bahnen.Int(Feld::Startbox[etappe]);
  return box > 0 ? box : 1;
}
