#pragma once

#include "shell/forms/BaseDlgForm.h"

// "Neues Archiv anlegen": OK creates it below the folder of all archives and makes it the current one.
class TOLArchivNeuForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  using TBaseDlgForm::TBaseDlgForm;

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void DoAfterShow() override;
  void EingabePruefen() override;
  void DoOK() override;

private:
  QString NeuArchivVerz;
  bool IsVerzEdited = false;

  TVNTextEdit *fld_aktArchivDatenVerz, *fld_aktArchivVerz, *fld_WKBez;
  TVNDateEdit *fld_nzDatum;
};
