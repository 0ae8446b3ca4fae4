/*
 * Ranks entries by time and keeps the target controls of each course, so that entries on the same
 * course share one calculation until ForgetCourses.
 */
#include "scoring/ZeitAuswertung.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"

TZeitAuswertung::TZeitAuswertung(int etappe, TWKZeitFormat rptZeitFormat, bool rptZeitAbsolut)
    : TAuswertung(etappe, Satz, TErgRegeln::NachZeit),
      Satz(TChipSatzCfg(etappe, rptZeitFormat, rptZeitAbsolut))
{
  FVoidedLegs.ReadfromDB(etappe);
}

TErgebnis TZeitAuswertung::Ergebnis(const TTable &teiln)
{
  CalcErgZeiten(teiln);
  return Rangwert(teiln);
}

void TZeitAuswertung::CalcZwischenzeiten(const TTable &teiln)
{
  Satz.CalcErgStempel();
  // Called for the marks it leaves in Satz; the returned time is dropped.
  if (ErgZeiten.TeamVoidOK)
    Satz.GetVoidedTime(FVoidedLegs, teiln.Int("KatNr"));
}

void TZeitAuswertung::CalcSoll(const TTable &teiln)
{
  const QVariant bahnNr = GetTeilnBahnNr(teiln, Tabellen.KatDB, Tabellen.Etappe);
  // Entries without a course share the key -1.
  const int key = bahnNr.isNull() ? -1 : bahnNr.toInt();
  auto soll = FSoll.constFind(key);
  if (soll == FSoll.constEnd()) {
    Satz.CalcSollPosten(teiln, Tabellen);
    soll = FSoll.insert(key, Satz);
  }
  // Copies the TChipSoll part alone, so the rest of Satz stays.
  static_cast<TChipSoll &>(Satz) = *soll;
}
