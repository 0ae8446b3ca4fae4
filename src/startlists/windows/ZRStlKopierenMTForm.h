#pragma once

#include "shell/forms/BaseDlgForm.h"

class TVNSpinEdit;

// From which stage the organisation of the start is copied.
class TZRStlKopierenMTForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  TZRStlKopierenMTForm(QWidget *owner, int ziel);
  int Quelle() const;

protected:
  void BuildControls(TBuild &page) override;
  void EingabePruefen() override;
  void DoOK() override {}

private:
  const int FZiel;
  TVNSpinEdit *fld_QuellEtappe, *fld_ZielEtappe;
};

int AskQuellEtappe(QWidget *owner, int ziel); // 0 = cancelled
