#pragma once
// The cards of one stage, "0031_V12": the columns write the file and read it.

#include "foundation/exchange/CSVLine.h"

struct TChipNrSatz {
  QString IOFIdNr, DBIdNr, NachName, Vorname, ChipNr, ChipNrBck;
};

inline void ChipNrColumns(TCSVColumns &csv, TChipNrSatz &satz)
{
  csv.PlainColumn("IOF Id", satz.IOFIdNr).PlainColumn("Datenbank Id", satz.DBIdNr);
  csv.TextColumn("Nachname", satz.NachName).TextColumn("Vorname", satz.Vorname);
  csv.PlainColumn("Chipnr", satz.ChipNr).PlainColumn("2 Chipnr", satz.ChipNrBck);
}
