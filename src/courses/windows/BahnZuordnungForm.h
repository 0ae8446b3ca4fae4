#pragma once
// What the windows share that give courses to classes and to runners. While an assignment runs the user marks several
// rows, and what he stores in one of them goes into all, in one batch with it.

#include "shell/forms/BaseWorkForm.h"

class TBahnZuordnungForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;

protected:
  struct TZuordnung {
    MLText Caption, Markieren, Waehlen; // of the help panel
    QStringList Spalten;                // that are copied; no other can be changed meanwhile
  };
  virtual TZuordnung BahnZuordnung() const = 0;
  // The table's first field is its key. "#" in the name of a column stands for the stage.
  void BuildZuordnung(const QString &tableName, const TGridColumns &columns, const MLText &noDataText);
  TGridColumnDef BahnSpalte();
  void StartAssign(const TZuordnung &zuordnung);
  virtual void btn_AutoAssignOKClick();
  bool AutoAssigning() const { return !AutoSpalten.isEmpty(); }
  void WarnWhenChipsDa();

  void BuildCommands(TBuild &menu) override;
  void OpenDatabase() override;
  void DoAfterCreate() override { CheckEtappeFeld(); }
  void UpdateMenuExtra() override;
  void WriteWithPost() override;
  void WorkDBAfterPost(TTable &table) override;

  QStringList AutoSpalten; // of the assignment that runs
  TVNMenuItem *miAutoAssign;

private:
  void BuildHelpPanel();

  TTable BahnenDB, ChipDB, RefWorkDB;
  QList<TGridColumn *> FGesperrt; // while an assignment runs
  TVNGroupbox *gb_AutoAssign;
  TVNLabel *lbl_Markieren, *lbl_AutoAssign;
  TVNButton *btn_AutoAssignOK;
};
