#pragma once
// The course of each runner whose class has individual courses.

#include "courses/windows/BahnZuordnungForm.h"

class TZRBahnTeilnehmerForm : public TBahnZuordnungForm
{
  Q_OBJECT
public:
  using TBahnZuordnungForm::TBahnZuordnungForm;

protected:
  void BuildViews() override;
  TZuordnung BahnZuordnung() const override;
  TGridColumn *FindWKZeitSpalte() override { return tvWorkGridDB->Column("Start#"); }
  void EingabePruefen() override { WarnWhenChipsDa(); }

private:
  void SetTexte();

  TTable KatDB, FilterKatDB, ClubDB, TeamDB;
};
