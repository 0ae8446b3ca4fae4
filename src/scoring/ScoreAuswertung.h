#pragma once
// What an entry has scored. Every list, window and slip asks here, so that all of them show the same.
//
//     TScoreAuswertung auswertung(etappe); // a new one for each list: it keeps the courses and rules
//     if (auswertung.Evaluate(teiln))      // the entry on which teiln stands; false: it has no read-out
//       punkte = auswertung.Satz.ScoreErgebnis;
//
//     auswertung.Satz.ReadFromSIKarte(karte); // a card just read
//     if (auswertung.StoreSatz(teiln))        // is that of the entry on which teiln stands
//       auswertung.Satz.CalcErgStempel();     // for slips: run times, split times

#include "scoring/EtappenTabellen.h"
#include "scoring/Rangfolge.h"
#include "scoring/ScoreChipSatz.h"

// Who is ranked in his class, whether entered for the stage or not: a single runner or the leader of a team, but no
// vacant place and no additional chip.
bool ZaehltInKat(const TTable &teiln, TTable &team);

class TScoreAuswertung
{
public:
  explicit TScoreAuswertung(int etappe, TWKZeitFormat rptZeitFormat = SSMMSS, bool rptZeitAbsolut = false);

  TScoreChipSatz Satz;
  TErgZeiten ErgZeiten; // a team's as a whole
  TEtappenTabellen Tabellen;

  // withMember: when the entry of a team has no read-out, that of the first member who has one stands in.
  bool Evaluate(const TTable &teiln, bool withMember = false);
  TErgebnis Ergebnis(const TTable &teiln); // evaluates the entry, or its team, for the ranking
  void EvaluateSatz(const TTable &teiln);  // the read-out becomes that of the entry; nothing is stored
  // The same, stored in one step with the start, finish and run time of the entry that follow from it. False: the
  // message was shown, and nothing has changed.
  bool StoreSatz(TTable &teiln);
  void StoreSatzOrThrow(TTable &teiln);   // without a message: throws EDatabaseError, and nothing has changed
  void ForgetCourses() { FSoll.clear(); } // for a window that keeps it while they may change

private:
  void WriteZeiten(TTable &teiln);
  void Auswerten(const TTable &teiln);
  void CalcSoll(const TTable &teiln);
  bool ReadMember(int teamIdNr);

  struct TSoll {
    TChipSoll Posten;
    TScoreSoll Punkte;
  };
  QHash<int, TSoll> FSoll; // by class
};
