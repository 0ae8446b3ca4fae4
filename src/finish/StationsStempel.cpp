#include "finish/StationsStempel.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "eventdb/tables/PostenHelpers.h"

static int OpTypOfMode(int modeId)
{
  static const QHash<int, int> opTypen{{3, opStart},   {12, opStart}, {51, opStart}, {4, opFinish}, {13, opFinish},
                                       {52, opFinish}, {6, opClear},  {7, opClear},  {10, opCheck}};
  return opTypen.value(modeId, opControl);
}

void TStartZielStempel::Add(int opTyp, int zeit)
{
  const bool isImWald = opTyp == opControl && zeit >= 0; // before the zero time it is who sets the controls
  IsGestartet |= opTyp == opStart || opTyp == opCheck || isImWald;
  if (opTyp == opCheck && ErsterCheck == KeineZeit)
    ErsterCheck = zeit;
  for (const auto &[typ, stempel] :
       {std::pair{opClear, &Clear}, {opCheck, &Check}, {opStart, &Start}, {opFinish, &Ziel}})
    if (typ == opTyp)
      *stempel = zeit;
}

int TStartZielStempel::StartFuer(int startzeit) const
{
  if (Start != KeineZeit || startzeit != KeineZeit)
    return Start;
  return Check != KeineZeit ? Check : Clear;
}

bool TStartZielStempel::IsGestartetNach(int zeit) const
{
  return (Start > zeit && Start < ZeitMarken) || (Check > zeit && Check < ZeitMarken);
}

TStationsStempel::TStationsStempel(int etappe)
{
  TTable station = WKDaten->CreateWKTable(Tabelle::SIPunch[etappe]);
  station.SetIndexName("ChipNr");
  for (OpenDBTable(station); !station.Eof(); station.Next())
    if (const int chipNr = station.Int("ChipNr"); chipNr > 0)
      Stationen[chipNr].Add(OpTypOfMode(station.Int("ModeId")), ZeitFeld(station, "WKZeit"));

  TTable funk = WKDaten->CreateWKTable(Tabelle::SpPunch[etappe]);
  funk.SetIndexName("TeilnIdNr");
  for (OpenDBTable(funk); !funk.Eof(); funk.Next())
    Funk[funk.Int("TeilnIdNr")].append({funk.Int("opTyp"), funk.Int("CodeNr"), ZeitFeld(funk, "WKZeit")});
}

TStartZielStempel TStationsStempel::FunkStartZiel(int idNr) const
{
  TStartZielStempel stempel;
  for (const TFunkStempel &funk : Funk.value(idNr))
    stempel.Add(funk.opTyp, funk.Zeit);
  return stempel;
}
