#pragma once
// The lists about the cards that were read. Those of a score event are the same lists, with the points of the runner.

#include "finish/lists/ZielReportForm.h"
#include "scoring/ScoreAuswertung.h"
#include "scoring/ZeitAuswertung.h"

enum TChipListenArt { OhnePunkte, MitPunkten };

class TZielChipsForm : public TZielReportForm
{
  Q_OBJECT
public:
  explicit TZielChipsForm(QWidget *owner, TChipListenArt art = MitPunkten)
      : TZielReportForm(owner),
        Art(art)
  {
  }

protected:
  void InitReport() override;
  void DoBeforeLoad() override;
  void DoAfterReport() override { Auswertung.reset(); }

  TAuswahl ChipAuswahl() const; // the runners who may have a card
  TChipSatz &ChipTeilnRpt() { return Auswertung->ChipSatz(); }
  TScoreAuswertung &Score() { return static_cast<TScoreAuswertung &>(*Auswertung); } // of a list with points
  TZeitAuswertung &Zeiten() { return static_cast<TZeitAuswertung &>(*Auswertung); }  // of one without
  TZeile TeilnZeile();    // evaluates the entry on which TeilnDB stands
  void WriteKeineChips(); // when the list has no runner

  const TChipListenArt Art;
  std::unique_ptr<TAuswertung> Auswertung; // during a build

private:
  TFelder PunkteFelder();

  QHash<int, TFelder> FBahnFelder; // by course, for one run of the list
};
