#include "finish/StationsStempel.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "platform/tables/Folder.h"
#include "scoring/ChipSatz.h"

static int OpTypOfMode(int modeId)
{
  static const QHash<int, int> opTypen{{3, opStart},   {12, opStart}, {51, opStart}, {4, opFinish}, {13, opFinish},
                                       {52, opFinish}, {6, opClear},  {7, opClear},  {10, opCheck}};
  return opTypen.value(modeId, opControl);
}

void TStartZielStempel::Add(int opTyp, int zeit)
{
  const bool isImWald = opTyp == opControl && zeit >= 0; // before the zero time it is who sets the controls
  if (isImWald || (opTyp > opControl && opTyp <= opFinish))
    Arten |= StempelArt(TOpTyp(opTyp));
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
  const TChipSatz uhr{TChipSatzCfg(etappe)};
  TTable station = WKDaten->CreateWKTable(Tabelle::SIPunch[etappe]);
  station.SetIndexName("ChipNr");
  for (OpenDBTable(station); !station.Eof(); station.Next()) {
    const int opTyp = OpTypOfMode(station.Int("ModeId"));
    ++AnzStationen[opTyp];
    if (const int chipNr = station.Int("ChipNr"); chipNr > 0)
      Stationen[chipNr].Add(opTyp, StationsZeit(station, uhr));
  }

  TTable funk = WKDaten->CreateWKTable(Tabelle::SpPunch[etappe]);
  funk.SetIndexName("TeilnIdNr");
  for (OpenDBTable(funk); !funk.Eof(); funk.Next()) {
    ++AnzFunk[funk.Int("opTyp")];
    Funk[funk.Int("TeilnIdNr")].append({funk.Int("opTyp"), funk.Int("CodeNr"), ZeitFeld(funk, "WKZeit")});
  }
}

TStartZielStempel TStationsStempel::FunkStartZiel(int idNr) const
{
  TStartZielStempel stempel;
  for (const TFunkStempel &funk : Funk.value(idNr))
    stempel.Add(funk.opTyp, funk.Zeit);
  return stempel;
}

int StationsZeit(const TTable &punch, const TChipSatz &uhr)
{
  return uhr.GetWKZeitsc6(punch.Int("ChipStempelTag"), ZeitFeld(punch, "ChipStempel"));
}

void StoreStationsZeiten(int etappe)
{
  const TChipSatz uhr{TChipSatzCfg(etappe)};
  TTable punches = WKDaten->CreateWKTable(Tabelle::SIPunch[etappe]);
  QList<std::pair<int, int>> neu;
  for (OpenDBTable(punches); !punches.Eof(); punches.Next())
    if (const int zeit = StationsZeit(punches, uhr); zeit != ZeitFeld(punches, "WKZeit"))
      neu.append({punches.Int("IdNr"), zeit});
  if (neu.isEmpty())
    return;
  RunDBStep(
      [&] {
        TBatch batch(WKDaten->aktWKVerz);
        for (const auto &[idNr, zeit] : std::as_const(neu))
          if (punches.Locate("IdNr", idNr)) {
            punches.Edit();
            punches.Set("WKZeit", zeit);
            punches.Post();
          }
        batch.Commit();
      },
      punches.TableName());
}

QHash<int, int> TeilnNachChip(int etappe)
{
  QHash<int, int> ersteChips, zweiteChips, reserve;
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  for (OpenDBTable(teiln); !teiln.Eof(); teiln.Next()) {
    const bool isReserve = teiln.Int("KatNr") == ReserveKatNr;
    for (const auto &[chips, feld] : {std::pair{&ersteChips, &Feld::ChipNr}, {&zweiteChips, &Feld::ChipNrBck}})
      if (const int chipNr = teiln.Int((*feld)[etappe]); chipNr > 0)
        if (QHash<int, int> &inhaber = isReserve ? reserve : *chips; !inhaber.contains(chipNr))
          inhaber.insert(chipNr, teiln.Int("IdNr"));
  }
  reserve.insert(zweiteChips); // who is entered with a card counts for more
  reserve.insert(ersteChips);
  return reserve;
}
