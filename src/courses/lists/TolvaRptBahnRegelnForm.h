#pragma once
// The rules with their points for each time step, below a head that shows the steps.

#include "courses/Zeitstufen.h"
#include "courses/lists/BahnReportForm.h"

class TTolvaRptBahnRegelnForm : public TBahnReportForm
{
  Q_OBJECT
public:
  using TBahnReportForm::TBahnReportForm;

protected:
  void InitReport() override;
  void DoBeforeLoad() override;
  void LoadRecord(int regelNr) override;
  void DoAfterLoad() override { LoadAnzahl("Anzahl Regeln gesamt:", Anz); }
  QString LoadExportCSVLabel() override;
  QString LoadExportCSVLine(int regelNr) override;

private:
  QStringList Punkte(const TZeitstufen &stufen) const; // of the rule on which the table stands

  TTable RegelDB;
  int Anz = 0;
};
