/*
 * Evaluates entries in score events, ranking them by the points of their read-out.
 */
#include "scoring/ScoreAuswertung.h"

#include "eventdb/event/ZRWKDaten.h"

// The base class is built before Satz, so its constructor may keep a reference but not read from
// it.
TScoreAuswertung::TScoreAuswertung(int etappe, TWKZeitFormat rptZeitFormat, bool rptZeitAbsolut)
    : TAuswertung(etappe, Satz, TErgRegeln::DesWettkampfs),
      Satz(TChipSatzCfg(etappe, rptZeitFormat, rptZeitAbsolut))
{
}

TErgebnis TScoreAuswertung::Ergebnis(const TTable &teiln)
{
  const bool isRead = Evaluate(teiln, true);
  return Rangwert(teiln, Satz.ScoreErgebnis, Satz.TeamKomplett || !isRead);
}

void TScoreAuswertung::Werten(const TTable &teiln)
{
  Satz.CheckCodeTeam(teiln.IsNull("TeamIdNr") ? -1 : teiln.Int("TeamIdNr"), ErgZeiten, Tabellen);
  Satz.CalcScorepunkte(ErgZeiten);
}

// A list evaluates many entries of one class.
void TScoreAuswertung::CalcSoll(const TTable &teiln)
{
  const int katNr = teiln.Int("KatNr");
  // Controls and points are worked out once per class and then copied into Satz, so they must not
  // differ within a class.
  if (const auto known = FSoll.constFind(katNr); known != FSoll.constEnd()) {
    static_cast<TChipSoll &>(Satz) = known->Posten;
    static_cast<TScoreSoll &>(Satz) = known->Punkte;
    return;
  }
  Satz.CalcSollPosten(teiln, Tabellen);
  FSoll.insert(katNr, {Satz, Satz});
}
