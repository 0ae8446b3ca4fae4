#pragma once

#include "reports/list/BaseReportForm.h"
#include "shell/events/DatenArt.h"

// Repairs the current event or archive when the user says so; its report is the protocol.
class TOLRptWKReparierenForm : public TBaseReportForm
{
  Q_OBJECT
public:
  TOLRptWKReparierenForm(QWidget *owner, TDatenArt art);

protected:
  void InitReport() override;
  void DoAfterCreate() override;
  void DoAfterVisible() override;
  void LoadReport() override;
  void DoAfterReport() override;

private:
  void CheckOrdner(QWidget *owner) const;
  void btn_StartClick();
  int StoredLocaleId() const;
  void WriteHeading(const QString &heading);

  const TDatenArt Art;
  const QString WKVerz;
  bool WKRepairing = false, WKRepairOK = false;

  TVNCombobox *fld_LocaleId;
  TVNProgressbar *Progressbar;
};
