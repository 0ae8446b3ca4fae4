/*
 * Matches the records of the finish log with the entries, and uses that match to hand a refused
 * finish back to its runner or to detach the records of an entry. LocateTeilnDerLinie leaves teiln
 * on the entry it found, and ZeitenDerLinie reads the IdNr there to group the times. The two
 * functions that change the log find their records again by the IdNr kept in TLinienZeit.
 */
#include "scoring/ZeitenDerLinie.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/event/ZusatzChip.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"

bool LocateTeilnDerLinie(int startNr, int chipNr, int etappe, TTable &teiln, bool isEmitag)
{
  const QString ersteKarte = Feld::ChipNr[etappe], emitag = "Num2";
  if (startNr <= 0) {
    if (chipNr <= 0 || (!teiln.Locate(ersteKarte, chipNr) && !(isEmitag && teiln.Locate(emitag, chipNr))))
      return false;
    // The record of an additional chip leads to its runner through the start number. That call has
    // a number above 0, so it does not come back to this branch.
    return !IsZusatzChip(teiln) ||
           (teiln.Int("StartNr") > 0 && LocateTeilnDerLinie(teiln.Int("StartNr"), chipNr, etappe, teiln, isEmitag));
  }
  if (chipNr > 0)
    for (const QString &karte : {ersteKarte, QString(Feld::ChipNrBck[etappe]), isEmitag ? emitag : ersteKarte})
      if (teiln.Locate("StartNr;" + karte, QVariantList{startNr, chipNr}) && !IsZusatzChip(teiln))
        return true;
  if (!teiln.Locate("StartNr", startNr))
    return false;
  if (!IsZusatzChip(teiln))
    return true;
  // Locate stopped at an additional chip, so the others with this number are searched for a real
  // entry.
  const TFilterScope sameNr(teiln, "StartNr=" + QString::number(startNr));
  for (teiln.First(); !teiln.Eof(); teiln.Next())
    if (!IsZusatzChip(teiln))
      return true;
  return false;
}

QHash<int, QList<TLinienZeit>> ZeitenDerLinie(int etappe, const QString &filter)
{
  QHash<int, QList<TLinienZeit>> zeiten;
  TTable log = WKDaten->CreateWKTable(Tabelle::FinishLog[etappe]), teiln = WKDaten->CreateWKTable("Teiln");
  log.SetFilter(filter);
  log.SetFiltered(!filter.isEmpty());
  OpenDBTable(log);
  // With an empty log the entries need not be opened.
  if (!log.Eof())
    OpenDBTable(teiln);
  for (; !log.Eof(); log.Next())
    if (LocateTeilnDerLinie(log.Int("StartNr"), log.Int("ChipNr"), etappe, teiln))
      zeiten[teiln.Int("IdNr")] += {log.Int("IdNr"), log.Int("ZTyp"), ZeitFeld(log, "Zeit"), log.Int("FCode")};
  return zeiten;
}

void HoleZielNach(TTable &teiln, int etappe, bool mayWriteLog)
{
  const int start = ZeitFeld(teiln, Feld::Start[etappe]);
  // A finish that is already there is never replaced.
  if (start >= KeineZeit || ZeitFeld(teiln, Feld::Ziel[etappe]) < KeineZeit)
    return;
  const TWKZeitFormat format = WKDaten->EtappeChipOptions[etappe].WKCalcZeitFormat;
  const auto abgelehnt = ZeitenDerLinie(etappe, "FCode=" + QString::number(zfZielVorStart));
  // The first refused time after the start wins: with a start of 1000, 900 is passed over and 1200
  // taken.
  for (const TLinienZeit &zeit : abgelehnt.value(teiln.Int("IdNr")))
    if (const int ziel = TWKZeit(zeit.Zeit, format).RoundValue(zeit.Zeit); ziel > start && ziel < KeineZeit) {
      teiln.Set(Feld::Ziel[etappe], ziel);
      // Without the right to write, the record stays refused, and a later call finds it again.
      if (!mayWriteLog)
        return;
      TTable log = WKDaten->CreateWKTable(Tabelle::FinishLog[etappe]);
      OpenDBTable(log);
      log.Locate("IdNr", zeit.IdNr);
      log.Edit();
      log.Set("FCode", zfKeiner);
      log.Set("ChipCnt", log.Int("ChipCnt") | zrNachgeholt);
      log.Post();
      return;
    }
}

void LoeseZeitenDerLinie(int idNr, int etappe)
{
  const QList<TLinienZeit> zeiten = ZeitenDerLinie(etappe).value(idNr);
  if (zeiten.isEmpty())
    return;
  TTable log = WKDaten->CreateWKTable(Tabelle::FinishLog[etappe]);
  OpenDBTable(log);
  for (const TLinienZeit &zeit : zeiten) {
    if (!log.Locate("IdNr", zeit.IdNr))
      continue;
    if (zeit.Zeit >= KeineZeit) {
      log.Delete();
      continue;
    }
    log.Edit();
    for (const char *feld : {"StartNr", "ChipNr"})
      log.Clear(feld);
    log.Set("FCode", zfOffen);
    // The other bits stay: 2048 becomes 6144.
    log.Set("ChipCnt", log.Int("ChipCnt") | zrVerlassen);
    log.Post();
  }
}
