#pragma once
// The lists about the cards that were read, each with the points of its runner.

#include "finish/lists/ZielReportForm.h"
#include "scoring/ScoreAuswertung.h"

class TTolvaRptZielChipsBaseForm : public TZielReportForm
{
  Q_OBJECT
public:
  using TZielReportForm::TZielReportForm;

protected:
  void InitReport() override;
  void DoBeforeLoad() override;
  void DoAfterReport() override { Auswertung.reset(); }

  TScoreChipSatz &ChipTeilnRpt() { return Auswertung->Satz; }
  TZeile TeilnZeile();    // evaluates the entry on which TeilnDB stands
  void WriteKeineChips(); // when the list has no runner

  std::unique_ptr<TScoreAuswertung> Auswertung; // during a build

private:
  QHash<int, TFelder> FBahnFelder; // by class, for one run of the list
};
