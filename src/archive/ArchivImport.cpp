#include "archive/ArchivImport.h"

#include "eventdb/event/OLWKDaten.h"
#include "eventdb/event/TeilnHelpers.h"
#include "platform/files/IniFile.h"

TArchivClubImport::TArchivClubImport(const TUrWKDaten &daten, const TImportHandler &wahl, TImportProtokoll &protokoll)
    : TClubImport(daten, wahl, protokoll),
      FGrenze(Option("DomaxImpClubNo", false) ? TIniFile(wahl.IniFilename).ReadInteger("Import", "maxImpClubNo", 100000)
                                              : 0)
{
}

// An event gives out numbers of its own.
void TArchivClubImport::ReadHeader(const QString &line)
{
  FremdeNummern = line.contains(WettkampfClubs);
  TClubImport::ReadHeader(line);
}

bool TArchivClubImport::AcceptLine(const TOLClubExport &club)
{
  const int clubNr = TextToInt(club.ClubNr);
  const bool istZuHoch = FGrenze > 0 && clubNr >= FGrenze;
  FZuHoch += istZuHoch;
  return !istZuHoch && clubNr != VakantClubNr && clubNr != BckChipClubNr; // those are no clubs
}

void TArchivClubImport::WriteWarnings()
{
  Protokoll.Anzahl("Nicht importierte Vereine (Clubnummer)", FZuHoch);
  TClubImport::WriteWarnings();
}
