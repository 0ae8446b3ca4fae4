#pragma once
#include "eventdb/tables/Felder.h"
#include "foundation/text/WKZeit.h"

// Of the class on which the table stands, always with its hours: one minute must not look like one hour.
inline QString ZeitlimitText(const TTable &kat, int etappe, TWKZeitFormat format)
{
  return TWKZeit(ZeitFeld(kat, Feld::ZeitLimit[etappe]), format).RptExcelText();
}
