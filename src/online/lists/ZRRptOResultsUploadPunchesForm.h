#pragma once
// "Online-Stempel senden": takes the punches that an online monitor forwards, and passes each on to OResults.

#include "chipdrivers/windows/StempelPanels.h"
#include "online/LiveStempel.h"
#include "reports/list/EtappenLog.h"
#include "reports/list/TeilnReportForm.h"

class TVNIntegerEdit;

class TZRRptOResultsUploadPunchesForm : public TEtappenLog<TTeilnReportForm>
{
  Q_OBJECT
public:
  explicit TZRRptOResultsUploadPunchesForm(QWidget *owner);

  TEmpfaengerPanel Empfang{this, TStempelArt::Offen,
                           TEmpfaengerTexte{"Online-Transfer gestartet", "Online-Transfer angehalten",
                                            "Online-Transfer konnte nicht gestartet werden."}};

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  void ReadSettings() override;
  void WriteSettings() override;
  void DoAfterVisible() override { Empfang.Start(); }
  void DoCloseQuery(bool &canClose) override;
  void DoBeforeClose() override;

private:
  void ShowWartende();
  void LoadPunchLine(const TOnlineStempelRec &rec, const QString &meldung);

  TVNIntegerEdit *fld_Nottransferred;
  TLiveStempel FLiveStempel;
  TStempelGedaechtnis FGedaechtnis; // the last ones come again after a break
};
