#pragma once
// What a rented card costs, and the five special fees that clubs order by number.

#include "shell/forms/BaseDlgForm.h"

class TOLMldStgCfgForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  using TBaseDlgForm::TBaseDlgForm;

protected:
  void BuildControls(TBuild &page) override;
  void EingabePruefen() override;
  void DoOK() override;

private:
  void AddPreis(TBuild &zeile, const QString &name, double &preis);

  QList<QWidget *> FFelder;
};
