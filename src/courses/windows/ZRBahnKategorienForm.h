/*
 * Supplies the shared assignment form with its view, its texts and its checks before a save.
 */
#pragma once
// The course of each class.

#include "courses/windows/BahnZuordnungForm.h"

class TZRBahnKategorienForm : public TBahnZuordnungForm
{
  Q_OBJECT
public:
  using TBahnZuordnungForm::TBahnZuordnungForm;

protected:
  void BuildViews() override;
  TZuordnung BahnZuordnung() const override;
  void EingabePruefen() override;
};
