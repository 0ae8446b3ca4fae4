#pragma once

#include "chipreading/windows/ZielNachlesenForm.h"
#include "reports/list/LogDateiWahl.h"

// "Log-Dateien einlesen": the cards of the read-out log, of the emergency log, or of a log from another computer.
class TTolvaZielLogDateienForm : public TZielNachlesenForm
{
  Q_OBJECT
public:
  explicit TTolvaZielLogDateienForm(QWidget *owner);
  TLogDateiWahl Log;

protected:
  void InitReport() override;
  void DoAfterVisible() override;
  TTexte Texte() const override;
  QString Herkunft() const override { return Log.Herkunft(); }
  void BuildHerkunft(TBuild &row) override { Log.Build(row); }
  void CheckHerkunft() override { Log.CheckEtappe(FormEtappe); }
  QList<TKarte> LadeKarten() override;
  bool IsVorgewaehlt(const TKarte &karte) const override;

private:
  std::optional<TWettkampfDauer> FDauer;
};
