#include "finish/Statistik.h"

#include "entries/Meldungen.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "scoring/ChipSatz.h"

namespace {
bool IsLaeufer(const TTable &teiln)
{
  return !IsVakant(teiln) && teiln.Int("KatNr") != ReserveKatNr;
}

class TZaehler
{
public:
  TZaehler()
      : FRefTeiln(WKDaten->CreateWKTable("Teiln")),
        FTeam(WKDaten->CreateWKTable("Team"))
  {
    OpenDBTable(FRefTeiln);
    OpenDBTable(FTeam);
  }
  void Zaehle(TStatistik &statistik, const TTable &teiln, int etappe, TTable *chip);

private:
  TTable FRefTeiln, FTeam;
};

void TZaehler::Zaehle(TStatistik &statistik, const TTable &teiln, int etappe, TTable *chip)
{
  if (!teiln.Bool(Feld::MldKen[etappe]))
    return;
  const int ncKen = GetTeilnNCKen(teiln, etappe, FRefTeiln, FTeam);
  ++statistik.Gemeldet;
  statistik.NichtErfasst += ncKen == ncOK && ZeitFeld(teiln, Feld::Ziel[etappe]) == KeineZeit &&
                            !(chip && IsChipDa(teiln.Int("IdNr"), *chip));
  statistik.NichtAngetreten += ncKen == ncNichtAngetreten;
  statistik.Aufgegeben += ncKen == ncAufgegeben;
  statistik.Fehlstempel += ncKen == ncFehlstempel;
  statistik.Disqualifiziert += ncKen == ncDisqualifiziert;
  statistik.Zeitueberschreitung += ncKen == ncZeitUeberschritten;
}
} // namespace

TStatistik ZaehleEtappe(TTable &teiln, int etappe, TTable *chip)
{
  TStatistik statistik;
  TZaehler zaehler;
  for (teiln.First(); !teiln.Eof(); teiln.Next())
    if (IsLaeufer(teiln))
      zaehler.Zaehle(statistik, teiln, etappe, chip);
  return statistik;
}

TStatistik ZaehleGesamt(TTable &teiln, int letzteEtappe)
{
  TStatistik gesamt;
  TZaehler zaehler;
  for (teiln.First(); !teiln.Eof(); teiln.Next()) {
    if (!IsLaeufer(teiln))
      continue;
    TStatistik etappen; // of this entry
    for (int etappe = 1; etappe <= letzteEtappe; ++etappe)
      zaehler.Zaehle(etappen, teiln, etappe, nullptr);
    const int gueltig = etappen.ImZiel() - etappen.Fehlstempel - etappen.Disqualifiziert - etappen.Zeitueberschreitung;
    ++gesamt.Gemeldet;
    if (etappen.AmStart() == 0)
      ++gesamt.NichtAngetreten;
    else if (gueltig < letzteEtappe)
      ++gesamt.Aufgegeben;
  }
  return gesamt;
}
