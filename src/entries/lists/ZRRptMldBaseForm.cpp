/*
 * Takes every entry into a list for all stages, else only those entered for the window's stage.
 */
#include "entries/lists/ZRRptMldBaseForm.h"

#include "eventdb/event/TolvaWKDaten.h"

void TZRRptMldBaseForm::InitReport()
{
  TTeilnReportForm::InitReport();
  HelpContext = 2200;
  if (IsSpecialFormat)
    fld_MT->hide();
}

bool TZRRptMldBaseForm::NimmtTeil()
{
  return IsSpecialFormat || TeilnDB.Bool(Feld::MldKen[FormEtappe]);
}
