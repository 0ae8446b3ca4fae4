#include "archive/ArchivImport.h"

#include "platform/files/IniFile.h"

TArchivClubImport::TArchivClubImport(const TUrWKDaten &daten, const TImportHandler &wahl, TImportProtokoll &protokoll)
    : TClubImport(daten, wahl, protokoll),
      FGrenze(Option("DomaxImpClubNo", false) ? TIniFile(wahl.IniFilename).ReadInteger("Import", "maxImpClubNo", 100000)
                                              : 0)
{
}

bool TArchivClubImport::AcceptLine(const TOLClubExport &club)
{
  const bool istZuHoch = FGrenze > 0 && TextToInt(club.ClubNr) >= FGrenze;
  FZuHoch += istZuHoch;
  return !istZuHoch;
}

void TArchivClubImport::WriteWarnings()
{
  Protokoll.Anzahl("Nicht importierte Vereine (Clubnummer)", FZuHoch);
  TClubImport::WriteWarnings();
}
