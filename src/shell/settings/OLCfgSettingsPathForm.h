#pragma once

#include "shell/forms/BaseDlgForm.h"

// The folders of the program: where its settings, the events and the archives are. At the first start it states them
// and ends by OK only.
class TOLCfgSettingsPathForm : public TBaseDlgForm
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
  QList<TVNTextEdit *> Fields() const { return {fld_AppSettingsVerz, fld_aktDatenVerz, fld_aktArchivDatenVerz}; }
  void SelectFolder(TVNTextEdit *field);
  void btn_PresetClick();

  void CheckNewSettings();
  void ChangeAppSettingsVerz();

  QString NeuAppSettingsVerz, NeuaktDatenVerz, NeuaktArchivDatenVerz;
  bool DoCopyAppSettings = false;

  TVNTextEdit *fld_AppInstallVerz, *fld_AppSettingsVerz, *fld_aktDatenVerz, *fld_aktArchivDatenVerz;
  TVNRadioButton *rb_VN, *rb_Programm;
};
