#pragma once
// The courses of a stage and, in a second view, the net of all its controls.

#include "shell/forms/BaseWorkForm.h"

class TZRBahnBahnenForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;

protected:
  void BuildCommands(TBuild &menu) override;
  void BuildViews() override;
  void OpenDatabase() override;
  void DoAfterCreate() override { CheckEtappeFeld(); }
  void DoAfterShow() override { ShowCodeCheckColumns(); }
  void RestoreOrgLayout() override;
  void UpdateMenuExtra() override;
  void HandleFormMessage(TFormMessage &message) override;
  virtual void ShowCodeCheckColumns();

  void DoNewRecord() override;
  void WorkDBBeforeEdit(TTable &) override { PostenlisteEdited = false; }
  void EingabePruefen() override;
  QString FremdesDaneben() const override;
  void WriteWithPost() override;
  void DoBeforeDelete() override;
  void WriteWithDelete() override;

  bool IsBahnView() const { return ActiveView() == tvWorkGridDB; }
  void RunBahnCommand(const std::function<int(int bahnNr)> &command); // which answers the course to stand on

  TTable PosbesDB;
  TGridView *tvPosten = nullptr;
  TVNMenuItem *miBahnDuplizieren;
  bool ChipsDa = false; // and their check would have to be repeated

private:
  void BuildBahnView();
  void BuildPostenView();
  QList<int> PostenOf(const TGridRecord &bahn); // with what was changed in the dialog
  QList<int> aktPosten() { return PostenOf(tvWorkGridDB->Record(tvWorkGridDB->FocusedRow())); }
  void EditPosten();
  void PruefeBahn();
  void PruefeTeiler();
  void PruefePosten();
  void PruefeUmnummerieren();
  void PruefeNeuePosten(const QList<int> &posten);

  TTable RefBahnenDB, ChipDB;
  QList<int> aktPostenListe;      // of the course in edit, when it is new or the dialog has changed it
  QList<int> FBegonnen;           // the stored list with which the dialog began
  bool PostenlisteEdited = false; // else the stored list holds, also one that another computer changes meanwhile
};
