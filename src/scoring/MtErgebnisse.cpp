// What points over several stages are counted from, out of the tables of the open event.
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "scoring/Auswertung.h"
#include "scoring/MtPunkte.h"

// Turns each ranked entry into its results per stage. letzteEtappe must not exceed MaxEtappen, for
// which the stages have room; those after letzteEtappe keep their defaults.
QList<TMtErgebnis> LoadMtErgebnisse(int letzteEtappe)
{
  TTable kat = WKDaten->CreateWKTable("Kat"), teiln = WKDaten->CreateWKTable("Teiln"),
         refTeiln = WKDaten->CreateWKTable("Teiln"), team = WKDaten->CreateWKTable("Team");
  const TOpenDBTables open(kat, teiln, refTeiln, team);
  QList<TMtErgebnis> ergebnisse;
  for (; !teiln.Eof(); teiln.Next()) {
    // Locate does more than test: it moves kat to the class of this entry, and the loop below
    // reads EtOK and the course from that row.
    if (!ZaehltInKat(teiln, team) || !kat.Locate("KatNr", teiln.Value("KatNr")))
      continue;
    TMtErgebnis ergebnis{.IdNr = teiln.Int("IdNr"), .KatNr = teiln.Int("KatNr")};
    for (int etappe = 1; etappe <= letzteEtappe; ++etappe) {
      const TWKZeit zeit = RangZeit(WKDaten->CalcErgZeiten(true, teiln, refTeiln, team, etappe, TErgRegeln::NachZeit));
      ergebnis.Etappen[etappe] = {zeit.Wert, zeit.ncKen, kat.Bool(Feld::EtOK[etappe]),
                                  GetTeilnBahnNr(teiln, kat, etappe).toInt()};
    }
    ergebnisse += ergebnis;
  }
  return ergebnisse;
}
