#pragma once
// "Teilstrecken annullieren": legs of courses whose time does not count, for all or some classes.

#include "shell/forms/BaseWorkForm.h"

class TVNIntegerEdit;

class TZRZielVoidLegsForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;

  TVNIntegerEdit *fld_CodeNr;
  TVNButton *btn_CreateVoidedLegs, *btn_DeleteVoidedLegs;
  TVNMenuItem *miRptUebersicht, *miCheckZeiten;

protected:
  void BuildCommands(TBuild &menu) override;
  void BuildViews() override;
  void DoAfterCreate() override { CheckEtappeFeld(); }
  void DoNewRecord() override;
  void EingabePruefen() override;
  void UpdateMenuExtra() override;
  void DoEtappeChange() override;
  void DoBeforeClose() override;

private:
  void PackKategorien();
  void ChangeLegs(void (*change)(int codeNr, int etappe));
  int CodeNr();

  TTable PosbesDB, KatDB;
  int EtappeDerZeiten = 1; // whose run times follow from the legs in the grid
};
