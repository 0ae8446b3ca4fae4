/*
 * Declares a work form with two further tables and a lookup from int to int; its check command is
 * enabled only while no edit is pending, so it is not offered over a half-entered record.
 */
#pragma once

#include "shell/forms/BaseWorkForm.h"

// "Siegerehrung": how many prizes each class gets, and when.
class TZRZielPreiseForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;

protected:
  void BuildCommands(TBuild &menu) override;
  void BuildViews() override;
  void OpenDatabase() override;
  void UpdateForm() override;
  void UpdateMenuExtra() override { miPruefen->setEnabled(!FGeaendert); }
  void EingabePruefen() override;
  void HandleFormMessage(TFormMessage &message) override;

private:
  void CalcKatAnz();
  void miPruefenClick();

  TTable TeilnDB, TeamDB;
  TVNMenuItem *miPruefen = nullptr;
  QHash<int, int> KatAnzListe;
};
