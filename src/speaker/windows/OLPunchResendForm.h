/*
 * Declares the modal dialog that turns the user's selection of punches into a TStempelFilter;
 * Execute creates it, shows it and fetches the result.
 */
#pragma once

#include "shell/forms/BaseDlgForm.h"
#include "speaker/PunchLog.h"

class TVNIntegerEdit;
class TVNWKZeitEdit;

// "Stempel neu senden": which ones.
class TOLPunchResendForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  TOLPunchResendForm(QWidget *owner, bool withStartNr);
  static std::optional<TStempelFilter> Execute(QWidget *owner, bool withStartNr = false); // none: cancelled

  TVNRadioButton *fld_Fehlende, *fld_Auswahl;
  TVNWKZeitEdit *fld_StempelVon, *fld_StempelBis;
  // fld_StartNr stays null unless withStartNr is set, so test it before use.
  TVNIntegerEdit *fld_CodeNr, *fld_ChipNr, *fld_StartNr = nullptr;

protected:
  void BuildControls(TBuild &page) override;
  void DoOK() override;
  bool eventFilter(QObject *watched, QEvent *event) override;

private:
  const bool FWithStartNr;
  TStempelFilter FFilter;
};
