#include "finish/Maximalzeit.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "platform/tables/Folder.h"

QList<int> FindUeberMaximalzeit(int etappe, int maximalzeit)
{
  TTable teiln = WKDaten->CreateWKTable("Teiln"), refTeiln = WKDaten->CreateWKTable("Teiln"),
         team = WKDaten->CreateWKTable("Team");
  QList<int> gefunden;
  const TOpenDBTables open(teiln, refTeiln, team);
  for (; !teiln.Eof(); teiln.Next()) {
    if (!IsTeamLeaderOrEinzel(teiln, team))
      continue;
    const TErgZeiten erg = WKDaten->CalcErgZeiten(true, teiln, refTeiln, team, etappe, TErgRegeln::NachZeit);
    const int zeit = erg.ErgZeit.Wert;
    if (!erg.AKKen && erg.ErgZeit.ncKen == ncOK && zeit > maximalzeit && zeit < KeineZeit)
      gefunden += teiln.Int("IdNr");
  }
  return gefunden;
}

int StoreUeberMaximalzeit(int etappe, int maximalzeit, const QList<int> &teiln)
{
  const TThrowDBErrors throwing;
  TBatch batch(WKDaten->aktWKVerz);
  TTable table = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(table);
  int anzahl = 0;
  for (const int idNr : FindUeberMaximalzeit(etappe, maximalzeit))
    if (teiln.contains(idNr) && table.Locate("IdNr", idNr)) {
      table.Edit();
      table.Set(Feld::NCKen[etappe], ncZeitUeberschritten);
      table.Post();
      ++anzahl;
    }
  batch.Commit();
  return anzahl;
}
