#pragma once
// "Funkposten definieren": the controls that report their punches at once, for each class.

#include "shell/forms/BaseWorkForm.h"

class TVNIntegerEdit;

class TZRSpFunkpostenForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;

  TVNIntegerEdit *fld_CodeNr;
  TVNButton *btn_CreateFunkposten, *btn_DeleteFunkposten, *btn_CreateopTyp;
  TVNCombobox *fld_OpTyp;
  TVNMenuItem *miRptUebersicht;

protected:
  void BuildCommands(TBuild &menu) override;
  void BuildViews() override;
  void DoAfterCreate() override { CheckEtappeFeld(); }
  void DoBeforeInsert() override { neuKatNr = WorkDB.Int("KatNr"); }
  void DoNewRecord() override;
  void EingabePruefen() override;
  void UpdateMenuExtra() override;
  void DoEtappeChange() override;
  void DoBeforeClose() override;
  bool eventFilter(QObject *watched, QEvent *event) override;

private:
  int CodeNr(bool withZiel);
  void Change(const std::function<void()> &change);
  void btn_CreateFunkpostenClick();
  void btn_DeleteFunkpostenClick();
  void btn_CreateopTypClick();
  void SaveEmitZielCodes();

  TTable KatDB, BahnenDB, PosbesDB;
  int neuKatNr = 0;      // the class of the row from which a new one was begun
  int altFormEtappe = 1; // whose controls are in the grid
};
