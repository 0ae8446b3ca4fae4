#pragma once

#include "courses/windows/StartortWahl.h"
#include "finish/StartVerschiebung.h"
#include "finish/lists/ZielReportForm.h"

// "Start-Unterbrechung": after a break at the start all later start times move. The report is the protocol of all runs.
class TZRRptZielStartBreakForm : public TZielReportForm
{
  Q_OBJECT
public:
  using TZielReportForm::TZielReportForm;

  TVNWKZeitEdit *fld_MoveStartZ1, *fld_MoveDiff;
  TVNCheckbox *fld_MoveFinishers;
  TStartortWahl Startorte;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  void DoAfterCreate() override { Startorte.Fill(FormEtappe); }
  void UpdateWKZeitSpalte() override;
  void DoBeforeLoad() override;
  void LoadReport() override;
  void DoAfterLoad() override;

private:
  void btn_StartClick();
  void CheckMoveEingabe();
  void LoadStart(const TVerschobenerStart &start);
  TStartVerschiebung Verschiebung() const;
  QList<TVerschobenerStart> Verschiebe();

  QList<TVerschobenerStart> Verschoben; // in this run
};
