#pragma once

#include "shell/forms/BaseDlgForm.h"

// The folder chosen for the settings holds settings already: are these to be used, or replaced by the current ones?
class TOLCfgSettingsCopyForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  TOLCfgSettingsCopyForm(QWidget *owner, const QString &newFolder);
  bool DoCopy() const { return fld_CopyCfg->isChecked(); }

protected:
  void BuildControls(TBuild &page) override;
  void DoOK() override {}

private:
  const QString FNewFolder;
  TVNTextEdit *fld_AppSettingsVerz;
  TVNRadioButton *fld_UseNewCfg, *fld_CopyCfg;
};
