#include "eventdb/event/Zeitlimit.h"

#include "eventdb/event/ZRWKDaten.h"
#include "eventdb/tables/DBTable.h"

QString ZuKurzeDauer(const TZRWKDaten &wk, int etappe, int dauerSI)
{
  if (wk.ChipSystem == 0) // emit does not ask for it
    return {};
  QStringList kategorien;
  TTable kat = wk.CreateWKTable("Kat");
  for (OpenDBTable(kat); !kat.Eof(); kat.Next())
    if (TChipOptions::DauerFuer(ZeitFeld(kat, Feld::ZeitLimit[etappe])) > dauerSI)
      kategorien += kat.Str("KatKurz");
  return kategorien.isEmpty() ? QString()
                              : MLTranslate("Das Zeitlimit von %1 erreicht die Wettkampfdauer. Wer zu spaet ins Ziel "
                                            "kommt, bekaeme eine viel zu kurze Zeit.")
                                    .arg(kategorien.join(", "));
}
