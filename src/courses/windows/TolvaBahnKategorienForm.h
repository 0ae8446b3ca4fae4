#pragma once
// The course, time limit and rule of each class of a score event.

#include "courses/windows/ZRBahnKategorienForm.h"

class TTolvaBahnKategorienForm : public TZRBahnKategorienForm
{
  Q_OBJECT
public:
  using TZRBahnKategorienForm::TZRBahnKategorienForm;

protected:
  void BuildCommands(TBuild &menu) override;
  void BuildViews() override;
  void ReadSettings() override;
  void UpdateWKZeitSpalte() override;
  void DoAfterVisible() override { CheckVollst(); }
  void UpdateForm() override;
  void UpdateMenuExtra() override;
  void EingabePruefen() override;
  void WriteWithPost() override;
  void WorkDBAfterPost(TTable &table) override;
  void btn_AutoAssignOKClick() override;

private:
  void CheckVollst();

  QList<int> FLimits; // before the record was stored
  TTable RegelDB;
  TVNMenuItem *miAutoAssignRegel;
};
