#pragma once
// Asks for the code of a control that shall count. The event remembers the codes that were asked for.

#include "shell/forms/BaseDlgForm.h"

class TVNCombobox;
class TVNLabel;

class TOLChipInsCodeForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  using TBaseDlgForm::TBaseDlgForm;
  int GetInsCodeNr(const QString &wem, bool isForMany); // shows the dialog, with who gets the control; -1 = cancelled

protected:
  void BuildControls(TBuild &page) override;
  void EingabePruefen() override;
  void DoOK() override;

private:
  int CodeNr() const;

  TVNCombobox *fld_CodeNr;
  TVNLabel *lbl_Spaetere;
};
