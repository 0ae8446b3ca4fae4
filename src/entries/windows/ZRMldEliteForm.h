#pragma once
// The limit of each elite class, and the class that takes those for whom it has no room.

#include "shell/forms/BaseWorkForm.h"

class TVNCheckCombobox;

class TZRMldEliteForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;

protected:
  void BuildCommands(TBuild &menu) override;
  void BuildViews() override;
  void ReadSettings() override;
  void DoAfterCreate() override { CalcKatAnz(); }
  void WriteSettings() override;
  void UpdateForm() override;
  void UpdateMenuExtra() override;
  void EingabePruefen() override;
  void WorkDBAfterPost(TTable &table) override;

private:
  void CalcKatAnz();

  TTable KatDB, TeilnDB;
  QHash<int, QString> FKatAnz; // "12/3" by the number of the class
  TVNCheckCombobox *fld_KatTyp;
  TVNMenuItem *miEliteVerteilen, *miRptUebersicht;
};
