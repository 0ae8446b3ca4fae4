#pragma once

#include "chipreading/slips/TolvaRptErgExtLib.h"
#include "finish/lists/ZielChipsForm.h"

// Slips for the runners whom the user chooses.
class TTolvaRptZielChipsSchnellwertungAuswahlForm : public TZielChipsForm
{
  Q_OBJECT
public:
  using TZielChipsForm::TZielChipsForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  void DoAfterCreate() override { ApplyReportIds(); }
  TReportIds ReportIds() const override;
  void LoadRecord(int idNr) override;
  void DoAfterLoad() override { WriteKeineChips(); }
  void DefineLabelFields() override;
  void LoadLabels() override;
  void LoadLabelPrint(int idNr) override { ErgExtLabel->LoadErgLabelPrint(*LabelPrintout, idNr); }

private:
  TVNCheckbox *fld_SplitExt;
  TTolvaRptErgExtLib *ErgExtLabel = nullptr; // while labels are made
};
