#include "finish/Korrekturen.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "platform/tables/Folder.h"
#include "scoring/Korrektur.h"
#include "scoring/ScoreAuswertung.h"

bool PostenWerten(int codeNr, const TTable &teiln, TScoreAuswertung &auswertung)
{
  const TThrowDBErrors throwing;
  TEtappenTabellen &tabellen = auswertung.Tabellen;
  TScoreChipSatz satz(auswertung.Satz, teiln.Int("IdNr")); // not evaluated: its times are stored as they were
  if (!IsChipDa(satz.IdNr, tabellen.ChipDB) || !satz.ReadFromDB(tabellen.ChipDB) || satz.Stempel.isEmpty())
    return false;
  satz.CalcSollPosten(teiln, tabellen);
  const int realCodeNr = satz.HiddenCodeMode ? GetReserveCodeNr(codeNr, tabellen.PosReservDB) : codeNr;
  if (!satz.Sollposten.contains(codeNr) || satz.GetCodeNrIndex(realCodeNr) >= 0)
    return false;
  if (satz.Stempel.size() >= 3 * PostenJeSatz) // all that is stored
    throw EDatabaseError(MLTranslate("Der Chip hat keinen Platz fuer einen weiteren Stempel."));
  satz.Stempel.Add(0, realCodeNr, ZeitOhneWert); // any real time would move with the card's clock and the zero time
  satz.WriteToDBOrThrow(tabellen.ChipDB, false);
  return true;
}

void StoreZielUndWertung(int idNr, int etappe, int ziel, int ncKen, const std::function<void(TTable &teiln)> &alsoStore)
{
  const TThrowDBErrors throwing;
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  TBatch batch(teiln.Folder());
  OpenDBTable(teiln);
  if (!teiln.Locate("IdNr", idNr))
    throw EDatabaseError(MLTranslate("Startnummer unbekannt"));
  TEtappenTabellen tabellen(etappe);
  teiln.Edit();
  teiln.Set(Feld::Ziel[etappe], ziel);
  teiln.Set(Feld::NCKen[etappe], ncKen);
  WriteKorrektur(teiln, tabellen);
  if (alsoStore)
    alsoStore(teiln);
  teiln.Post();
  batch.Commit();
}
