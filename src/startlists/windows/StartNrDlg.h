#pragma once
// From which number on start numbers are given, and whether they rise or fall with the starts.
//
//     if (const auto wahl = AskStartNrWahl(this, {.Nr = 1}))
//       NummeriereStarter(auftrag, wahl->Nr, wahl->Aufsteigend);

#include "shell/forms/BaseDlgForm.h"

#include <optional>

struct TStartNrWahl {
  int Nr = 1;
  bool Aufsteigend = true;
  // of the numbers of one stage
  QString Text;
  int NurDieErsten = -1; // -1 = all
};
std::optional<TStartNrWahl> AskStartNrWahl(QWidget *owner, const TStartNrWahl &wahl);
std::optional<TStartNrWahl> AskXStartNrWahl(QWidget *owner, const TStartNrWahl &wahl);

class TZRStlStartNrDlgForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  TZRStlStartNrDlgForm(QWidget *owner, const TStartNrWahl &wahl);
  TStartNrWahl Wahl;

protected:
  void BuildControls(TBuild &page) override;
  void BuildNummer(TBuild &page);
  void DoAfterShow() override;
  void EingabePruefen() override;
  void DoOK() override;

  TVNIntegerEdit *fld_Startnr1;
  TVNRadioButton *rb_StartNrUp, *rb_StartNrDown;
};

class TZRStlXStartNrDlgForm : public TZRStlStartNrDlgForm
{
  Q_OBJECT
public:
  using TZRStlStartNrDlgForm::TZRStlStartNrDlgForm;

protected:
  void BuildControls(TBuild &page) override;
  void DoAfterShow() override;
  void EingabePruefen() override;
  void DoOK() override;

private:
  TVNTextEdit *fld_NlText;
  TVNCheckbox *cb_TopN;
  TVNIntegerEdit *fld_TopN;
};
