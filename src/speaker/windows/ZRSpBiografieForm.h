#pragma once
// "Biografien": what the speaker says about a runner. The notes belong to no field of an entry; while one is written,
// its entry counts as being changed, so that nobody leaves it by mistake.

#include "shell/forms/BaseWorkForm.h"

class TVNMemoEdit;

class TZRSpBiografieForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;

  TVNCheckbox *fld_SpVIP;
  TVNMemoEdit *fld_SpMemoText;
  TVNButton *btn_Post, *btn_Cancel;
  TVNMenuItem *miRptUebersicht;

protected:
  void BuildCommands(TBuild &menu) override;
  void BuildViews() override;
  void OpenDatabase() override;
  void DoAfterVisible() override { LoadMemo(); }
  void UpdateForm() override;
  void UpdateMenuExtra() override;
  void DoPost() override;
  void DoCancel() override;

private:
  void LoadMemo();
  void fld_SpMemoTextChange();

  TTable SpMemoDB, KatDB, ClubDB;
  QString FText;    // as it was before the last change
  QString FGesehen; // as it was stored when it was shown
  bool FVIPGesehen = false;
  bool FSpMemoUpdating = false;
};
