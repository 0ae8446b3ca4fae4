#pragma once

#include "finish/NichtGestartete.h"
#include "finish/lists/ZRRptZielReportsBaseForm.h"

// "Nicht gestartete": whoever has left no trace leaves the list of the missing. The report is the protocol of all runs.
class TZRRptZielSIStationenNotStartedForm : public TZRRptZielReportsBaseForm
{
  Q_OBJECT
public:
  using TZRRptZielReportsBaseForm::TZRRptZielReportsBaseForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  void DoEtappeChange() override;
  void DoBeforeLoad() override;
  void LoadSelectedRecords() override;
  void DoAfterLoad() override;

private:
  struct TStempelKiste {
    TVNCheckbox *Box;
    TOpTyp OpTyp;
    MLText Anzahl;
  };
  QList<TStempelKiste> StempelKisten() const;
  void Run(bool isZurueck);
  bool Bestaetigt();
  void Store();
  int StartArten() const;
  bool HatStempel() const; // of the ticked kinds

  TVNGroupbox *gb_StempelTyp;
  TVNCheckbox *fld_CheckStempel, *fld_StartStempel, *fld_ClearStempel;
  TVNButton *btn_Undo;
  bool IsZurueck = false;
  std::unique_ptr<TStartPruefung> Pruefung; // of the run
  QList<int> Gefunden, OhneMannschaft;
};
