/*
 * Declares the form that joins a TCP receiver panel with a choice of function and a memory of
 * known punches. Received punches pass through Take, which drops the known ones.
 */
#pragma once
// "Online-Monitor Client TCP": takes plain punches of other programs, such as those that another server forwards.

#include "speaker/windows/FunkFunktion.h"
#include "speaker/windows/OLSpMonOnlineClientBaseForm.h"

class TZRSpMonOnlineClientTCPForm : public TOLSpMonOnlineClientBaseForm
{
  Q_OBJECT
public:
  explicit TZRSpMonOnlineClientTCPForm(QWidget *owner);

  // Its callbacks are set in the constructor; it is started in PrepareClient and stopped before
  // the form closes.
  TEmpfaengerPanel Empfang{this, TStempelArt::Offen,
                           TEmpfaengerTexte{"TCP-Empfaenger gestartet", "TCP-Empfaenger angehalten",
                                            "TCP-Empfaenger konnte nicht gestartet werden."},
                           "Receiver"};
  TFunkFunktion Funktion;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  void ReadSettings() override;
  void WriteSettings() override;
  void PrepareClient() override;
  void DoBeforeClose() override;

private:
  void Take(const QList<TOnlineStempelRec> &stempel);
  TStempelGedaechtnis FGedaechtnis;
};
