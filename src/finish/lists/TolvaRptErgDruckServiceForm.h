#pragma once

#include "chipreading/slips/TolvaRptErgExtLib.h"
#include "finish/lists/ZRRptErgDruckServiceForm.h"
#include "results/lists/RptErgKategorienForm.h"

// The print service, for results by points and by time.
class TTolvaRptErgDruckServiceForm : public TZRRptErgDruckServiceForm
{
  Q_OBJECT
public:
  using TZRRptErgDruckServiceForm::TZRRptErgDruckServiceForm;

protected:
  void BuildSettings(TBuild &panel) override;
  TKatDruck &CreateErgForm(int reportId, TErgUmfang umfang) override;
  void DefineLabelFields() override { TTolvaRptErgExtLib::DefineErgLabelFields(LabelLayout, IsErweitert()); }
  void LoadLabels() override;

private:
  std::unique_ptr<TTolvaRptErgExtLib> ScoreErgExtLabel; // of the last slip: its tables stay in memory for the next one
};

// Its result of a class. Only the service opens it.
class TTolvaRptErgKategorienServiceForm : public TRptErgKategorienForm
{
  Q_OBJECT
public:
  using TRptErgKategorienForm::TRptErgKategorienForm;
  TKatDruck Druck{*this};

protected:
  void BuildSettings(TBuild &panel) override;
  void DoAfterCreate() override { Druck.Prepare(); }
  void WriteCaption() override { setWindowTitle(MLTranslate("Druck-Service") + " - " + FormCaption); }
  void DoBeforeLoad() override;
};
