#include "entries/ArchivMeldung.h"

#include "entries/WKCursor.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"

QString GetArchivChipFeld()
{
  return WKDaten->ChipSystem == 0 ? "ChipNrEmit" : "ChipNr";
}

bool IstAndererLaeufer(const TTable &arTeiln, const TTable &teiln)
{
  const auto heisstAnders = [&](const char *feld) {
    return arTeiln.Str(feld).trimmed().compare(teiln.OldValue(feld).toString().trimmed(), Qt::CaseInsensitive) != 0;
  };
  const QVariant jgg = teiln.OldValue("Jgg");
  return !arTeiln.Bool("MietChip") && (heisstAnders("Name") || heisstAnders("Vorname") ||
                                       (!jgg.isNull() && !arTeiln.IsNull("Jgg") && jgg != arTeiln.Value("Jgg")));
}

void CopyArchivChip(const TTable &arTeiln, TTable &teiln, int etappe, bool ohneChipGemietet)
{
  if (const QVariant chipNr = arTeiln.Value(GetArchivChipFeld()); !chipNr.isNull()) {
    SetWerte(teiln, etappe > 0 ? TDefaults{{Feld::ChipNr[etappe], chipNr}}
                               : RepeatDefaults(MaxEtappen, {{"ChipNr#", chipNr}}));
    teiln.Set("MietChip", arTeiln.Bool("MietChip"));
  } else if (ohneChipGemietet && teiln.IsNull(Feld::ChipNr[std::max(1, etappe)]))
    teiln.Set("MietChip", true);
}

void CopyArchivTeiln(const TTable &arTeiln, TTable &teiln)
{
  SetWerte(teiln, GetWerte(arTeiln, {"Name", "Vorname", "Maennlich", "Jgg", "DBIdNr", "IOFIdNr", "Rang", "RangPunkte",
                                     "Text1", "Text2", "Text3", "Num1", "Num2", "Num3"}));
  teiln.Set("ArchivIdNr", arTeiln.Value("IdNr"));
}

int FindArchivClub(const TTable &arClub)
{
  TWKCursor club("Club");
  return LocateClub(arClub.Str("Ort"), arClub.Str("Abk"), club) ? club.Int("ClubNr") : -1;
}

int InsertArchivClub(TTable &arClub, TTable &arAdress, bool useArchivClubNr, bool silent)
{
  TWKCursor club("Club"), adress("Adress");
  const bool istBelegt = useArchivClubNr && club.Locate("ClubNr", arClub.Value("ClubNr"));
  if (!WKDaten->InsertClubFromArchiv(useArchivClubNr && !istBelegt, club, silent, arAdress, arClub, adress))
    return -1;
  if (istBelegt && club.Int("ClubNr") < ErsteEigeneClubNr)
    club.Change({{"ClubNr", ErsteEigeneClubNr}});
  return club.Int("ClubNr");
}
