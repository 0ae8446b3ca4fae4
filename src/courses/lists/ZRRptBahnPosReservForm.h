#pragma once
// The reserve controls, with remarks on those that look doubtful.

#include "courses/lists/BahnReportForm.h"

class TZRRptBahnPosReservForm : public TBahnReportForm
{
  Q_OBJECT
public:
  using TBahnReportForm::TBahnReportForm;

protected:
  void InitReport() override;
  void DoAfterCreate() override { spAuswahl->SetSelections({}); } // a check begins with all
  void LoadRecord(int idNr) override;
  void DoAfterLoad() override { LoadAnzahl("Anzahl ausgewaehlte Posten:", tvReportAuswahl->SelectedCount()); }

private:
  QStringList Bemerkungen(); // about the pair on which the table stands

  TTable PosReservDB;
};
