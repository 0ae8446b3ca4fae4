#pragma once

#include "finish/Verbleib.h"
#include "finish/lists/ZRRptZielPreiseForm.h"
#include "results/ScoreFelder.h"
#include "scoring/ScoreAuswertung.h"

// "Siegerehrung" of a score event: by points, and ready only when nobody is out.
class TTolvaRptZielPreiseForm : public TZRRptZielPreiseForm
{
  Q_OBJECT
public:
  using TZRRptZielPreiseForm::TZRRptZielPreiseForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  void OpenDatabase() override;
  void CloseDatabase() override;
  void DoBeforeLoad() override;

  void AddBewerber(TKlasse &klasse) override;
  TPreisListe Verteilen(const TKlasse &klasse) const override;
  TFelder KopfFelder() override;
  TFelder ErgebnisFelder(const TKlasse &klasse, const TPreisZeile &zeile) override;

private:
  int ScoreMax();
  QList<TTeilnVerbleib> TakeFehlende();

  TTable PosbesDB;
  QMap<int, TTeilnVerbleib> FFehlende;           // by entry: the missing ones who have no line yet
  std::unique_ptr<TScoreAuswertung> FAuswertung; // while the tables are open
};
