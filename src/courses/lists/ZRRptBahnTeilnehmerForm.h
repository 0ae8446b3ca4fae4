#pragma once
// The runners who have courses of their own, with these.

#include "courses/lists/BahnReportForm.h"

class TZRRptBahnTeilnehmerForm : public TBahnReportForm
{
  Q_OBJECT
public:
  using TBahnReportForm::TBahnReportForm;

protected:
  void InitReport() override;
  void LoadRecord(int idNr) override;

private:
  static TAuswahl Auswahl();

  TTable TeilnDB, ClubDB;
};
