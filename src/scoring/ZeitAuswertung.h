#pragma once
// The result of an entry where time alone counts, and whether his read-out has all controls.
//
//     TZeitAuswertung auswertung(etappe);      // a new one for each list: it keeps the courses
//     ergebnisse += auswertung.Ergebnis(teiln); // for the ranking: needs no read-out
//     if (auswertung.Evaluate(teiln)) {        // its read-out was checked; false: it has none
//       ncKen = auswertung.Satz.StatusNachCheck();
//       auswertung.CalcZwischenzeiten(teiln);  // for split times: Satz then has them
//     }

#include "scoring/Auswertung.h"
#include "scoring/VoidedLegs.h"

class TZeitAuswertung : public TAuswertung
{
public:
  explicit TZeitAuswertung(int etappe, TWKZeitFormat rptZeitFormat = SSMMSS, bool rptZeitAbsolut = false);

  TChipSatz Satz;

  TErgebnis Ergebnis(const TTable &teiln);
  void CalcZwischenzeiten(const TTable &teiln); // with the voided legs marked
  std::unique_ptr<TChipSatz> NeuerSatz(int idNr) const override { return std::make_unique<TChipSatz>(Satz, idNr); }
  void ForgetCourses() override { FSoll.clear(); }

private:
  void CalcSoll(const TTable &teiln) override;

  QHash<int, TChipSoll> FSoll; // by course
  TVoidedLegsList FVoidedLegs;
};
