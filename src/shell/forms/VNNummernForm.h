#pragma once

#include "shell/forms/BaseDlgForm.h"

// Asks for one whole number.
//     const int number = AskStartNr(this, miStartNr, 1);
//     if (number < 0)
//       return; // cancelled
class TVNNummernForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  TVNNummernForm(QWidget *owner, int preset, const MLText &label, const MLText &caption); // preset below 0: empty
  int Nummer() const;                                                                     // -1 when empty

  int minWert = 1; // 0 for a preset of 0
  int maxWert = 0; // 0 = no limit

protected:
  void BuildControls(TBuild &page) override;
  void EingabePruefen() override;
  void DoOK() override {}

private:
  const int FPreset;
  const QString FLabel, FCaption;
  TVNIntegerEdit *fld_Nummer;
};

int AskStartNr(QWidget *owner, const QAbstractButton *menuItem, int preset); // -1 = cancelled
