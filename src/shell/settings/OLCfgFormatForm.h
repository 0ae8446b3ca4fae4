#pragma once

#include "shell/forms/BaseDlgForm.h"

// The formats of times and names that all lists, or all data windows, share.
class TOLCfgFormatForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  using TBaseDlgForm::TBaseDlgForm;

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override { CheckFormats(); }
  void DoOK() override;

private:
  void CheckFormats(); // clock times need a format with hours

  TVNCheckbox *fld_UseReportStdFormat, *fld_UseWorkStdFormat;
  TVNNAmeLayoutCombo *fld_ReportStdNameLayout, *fld_WorkStdNameLayout;
  TVNWKZeitFormatCombo *fld_ReportStdZeitFormat, *fld_WorkStdZeitFormat;
  TVNWKZeitAbsCombo *fld_ReportStdZeitAbs, *fld_WorkStdZeitAbs;
};
