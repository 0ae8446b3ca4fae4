#pragma once
// What an entry has scored. Every list, window and slip asks here, so that all of them show the same.
//
//     TScoreAuswertung auswertung(etappe); // a new one for each list: it keeps the courses and rules
//     if (auswertung.Evaluate(teiln))      // the entry on which teiln stands; false: it has no read-out
//       punkte = auswertung.Satz.ScoreErgebnis;
//
//     auswertung.Satz.ReadFromSIKarte(karte); // a card just read
//     auswertung.StoreSatz(teiln);            // is that of the entry on which teiln stands
//     auswertung.Satz.CalcErgStempel();       // for slips: run times, split times

#include "scoring/Auswertung.h"
#include "scoring/ScoreChipSatz.h"

class TScoreAuswertung : public TAuswertung
{
public:
  explicit TScoreAuswertung(int etappe, TWKZeitFormat rptZeitFormat = SSMMSS, bool rptZeitAbsolut = false);

  TScoreChipSatz Satz;

  TErgebnis Ergebnis(const TTable &teiln); // evaluates the entry, or its team, for the ranking
  std::unique_ptr<TChipSatz> NeuerSatz(int idNr) const override { return std::make_unique<TScoreChipSatz>(Satz, idNr); }
  void ForgetCourses() override { FSoll.clear(); }

private:
  void CalcSoll(const TTable &teiln) override;
  void Werten(const TTable &teiln) override;

  struct TSoll {
    TChipSoll Posten;
    TScoreSoll Punkte;
  };
  QHash<int, TSoll> FSoll; // by class
};
