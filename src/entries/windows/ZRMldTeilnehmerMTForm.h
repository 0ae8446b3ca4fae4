#pragma once
// The entries window of an event with several stages: starts, cards and the entry itself for each of them.

#include "entries/windows/ZRMldTeilnehmerForm.h"

class TZRMldTeilnehmerMTForm : public TZRMldTeilnehmerForm
{
  Q_OBJECT
public:
  using TZRMldTeilnehmerForm::TZRMldTeilnehmerForm;

protected:
  bool IsAlleEtappen() const override { return true; }
  void DoBeforeInit() override { IsSpecialFormat = true; }
  void BuildCommands(TBuild &menu) override;
  void NewTeilnRecord() override;
  void DoEtappeChange() override;
  void UpdateWKZeitSpalte() override;

private:
  void miMldMtChipsKopierenClick();
};
