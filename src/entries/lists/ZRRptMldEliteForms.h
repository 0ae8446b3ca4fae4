#pragma once
// The two lists of the elite window: whether the classes are set up, and the distribution with its protocol.

#include "reports/list/TeilnReportForm.h"

struct TElitePlatz;

class TZRRptMldEliteForm : public TTeilnReportForm
{
  Q_OBJECT
public:
  using TTeilnReportForm::TTeilnReportForm;

protected:
  void InitReport() override;
  void DoAfterCreate() override { cb_RelevantKat->setChecked(true); }
  void LoadRecord(int katNr) override;
  TFelder EliteFelder(); // of the class on which EliteKatDB stands

  TTable EliteKatDB, KatTypDB;

private:
  void cb_RelevantKatClick();

  TVNCheckbox *cb_RelevantKat;
};

class TZRRptMldEliteVerteilenForm : public TZRRptMldEliteForm
{
  Q_OBJECT
public:
  using TZRRptMldEliteForm::TZRRptMldEliteForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  void DoBeforeLoad() override;
  void LoadRecord(int katNr) override;
  void DoAfterLoad() override { ReportWriter.WriteLog(" ", true); }

private:
  void Run(bool isAction);
  bool MayRun();
  bool HatJemandZeit(const TEtappeName &feld);
  QList<TElitePlatz> Verteilen();
  void LoadTeiln(const TElitePlatz &platz);

  TVNRadioButton *rb_PunkteAb, *rb_PunkteAuf;
  bool IsAction = false; // else the run only reports
};
