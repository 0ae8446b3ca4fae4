/*
 * Passes the events of the window (shown, refreshed, closed) and its selections on to Live, while
 * the lines themselves come from the list by class.
 */
#pragma once

#include "reports/list/LiveAnzeige.h"
#include "results/lists/RptErgKategorienForm.h"

// "Live-Ergebnisse": the preliminary result of some classes, for a screen in the event centre.
class TRptErgLiveKategorienForm : public TRptErgKategorienForm
{
  Q_OBJECT
public:
  using TRptErgKategorienForm::TRptErgKategorienForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  bool NenntMannschaft() const override { return true; }
  void DoAfterVisible() override { Live.Show(); }
  void miRefreshClick() override { Live.Refresh(); }
  void DoDestroy() override;
  QString GetIniDateiName() const override;
  QString GetSelections() const override { return Live.GetSelections(); }
  void SetSelections(const QString &text) override { Live.SetSelections(text); }

private:
  // Gets the form while that is still being constructed, and is destroyed before the base parts of
  // the form.
  TLiveAnzeige Live{*this};
};
