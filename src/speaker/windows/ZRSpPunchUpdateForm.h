#pragma once
// "Online-Stempel Abgleich": takes the radio punches that got lost from the cards that were read, once or again and
// again.

#include "reports/list/AutoTakt.h"
#include "reports/list/BaseReportForm.h"
#include "speaker/Abgleich.h"

class TVNWKZeitEdit;

class TZRSpPunchUpdateForm : public TBaseReportForm
{
  Q_OBJECT
public:
  explicit TZRSpPunchUpdateForm(QWidget *owner);

protected:
  void InitReport() override;
  void DoAfterVisible() override;

private:
  void btn_StartAutoClick();
  void btn_StopAutoClick();
  void RunAbgleich();
  void TakeGetippt();
  void EnableButtons();

  TVNWKZeitEdit *fld_UpdateChipsZeitVon, *fld_UpdateChipsIntervall;
  TVNButton *btn_StartUpdate, *btn_StartAuto, *btn_StopAuto;
  TAutoTakt Takt{*this};
  bool IsAuto = false;
  TAbgleichWahl Wahl;
  // The field shows the limit of the next run; only one that the user typed is kept for another event.
  int GezeigteZeit = KeineZeit, GetippteZeit = KeineZeit;
};
