#pragma once
// Stand under the names of windows that the main window opens.

#include "shell/forms/BaseDlgForm.h"
#include "shell/forms/WindowForm.h"

class TStandInWindow : public TWindowForm
{
  Q_OBJECT
public:
  using TWindowForm::TWindowForm;
  void Init() { FormIniDateiName = GetIniDateiName(); }
  bool Refuses = false;

protected:
  void DoCloseQuery(bool &canClose) override { canClose = !Refuses; }
  void WriteSettings() override {}
  void BuildViewMenu(TBuild &) override {}
  void BuildTitleMenus(TBuild &) override {}
  void RestoreLayout() override {}
  void SaveLayout() override {}
  void CheckSliderSizes() override {}
  std::optional<TFormate> StdFormate() const override { return {}; }
  void FocusGrid() override {}
};

class TStandInDialog : public TBaseDlgForm
{
  Q_OBJECT
public:
  using TBaseDlgForm::TBaseDlgForm;

protected:
  void BuildControls(TBuild &) override {}
  void DoOK() override {}
};
