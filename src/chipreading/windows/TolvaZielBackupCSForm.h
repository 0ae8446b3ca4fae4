#pragma once

#include "chipdrivers/windows/ChipStation.h"
#include "chipreading/windows/ZielNachlesenForm.h"

// "Lesegeraet-Backup einlesen": the cards that a station remembers.
class TTolvaZielBackupCSForm : public TZielNachlesenForm
{
  Q_OBJECT
public:
  using TZielNachlesenForm::TZielNachlesenForm;
  TChipStation Station{this, FormEtappe};
  TVNButton *btn_StationAuslesen;

protected:
  void InitReport() override;
  void DoAfterCreate() override;
  void DoBeforeClose() override;
  TTexte Texte() const override;
  QString Herkunft() const override;
  void BuildHerkunft(TBuild &row) override;
  QList<TKarte> LadeKarten() override { return FSpeicher; }

private:
  void btn_StationAuslesenClick();
  TCardMemory ReadMemory();

  QList<TKarte> FSpeicher;
  QString FGeraet, FWarnung; // the device, and what it told while its memory came
};
