#pragma once

#include "eventdb/event/OLLookups.h"
#include "foundation/text/FieldText.h"
#include "reports/list/Zeile.h"

// The class that a runner asked for, and his standing in the ranking, which decides whether he gets it.
inline TFelder RangFelder(const TTable &teiln, TTable &kat)
{
  return {
      {fidMldKatLang, GetKatLangStr(teiln.Value("MldKatNr"), kat)},
      {fidMldKatKurz, GetKatKurzStr(teiln.Value("MldKatNr"), kat)},
      {fidRang, teiln.Str("Rang")},
      {fidRangPunkte, VarToFloatStr(teiln.Value("RangPunkte"), 3)},
  };
}
