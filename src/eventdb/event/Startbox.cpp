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

int GetStartplanNr(const TTable &kat, int etappe)
{
  const bool hatPlan = ZeitFeld(kat, Feld::StartZ1[etappe]) < ZeitMarken;
  return hatPlan ? kat.Int("KatNr") : -kat.Int(Feld::BahnNr[etappe]);
}

TTable &GetStartplan(TTable &kat, TTable &bahnen, int etappe)
{
  return bahnen.Locate("BahnNr;TbNr", QVariantList{-GetStartplanNr(kat, etappe), 1}) ? bahnen : kat;
}
