#pragma once
#include "eventdb/tables/Felder.h"
#include "foundation/text/WKZeit.h"

class TZRWKDaten;

// Of the class on which the table stands, always with its hours: one minute must not look like one hour.
inline QString ZeitlimitText(const TTable &kat, int etappe, TWKZeitFormat format)
{
  return TWKZeit(ZeitFeld(kat, Feld::ZeitLimit[etappe]), format).RptExcelText();
}

// Names the classes for which an event of this duration is too short; empty without any.
QString ZuKurzeDauer(const TZRWKDaten &wk, int etappe, int dauerSI);
