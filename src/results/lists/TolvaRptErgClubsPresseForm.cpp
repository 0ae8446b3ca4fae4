/*
 * Sets up the press list by club, which is a single list with press options that offers all clubs
 * for selection.
 */
#include "results/lists/TolvaRptErgClubsPresseForm.h"

static const TFormRegistration<TTolvaRptErgClubsPresseForm> Registration;

void TTolvaRptErgClubsPresseForm::InitReport()
{
  TTolvaRptErgBaseForm::InitReport();
  UseErgListen({{5500026, "Presse-Ergebnis nach Vereinen", "Ergebnis", elPresse}});
  UseGruppierung(NachVereinen, AlleClubsAuswahl());
  ReportWriter.TeilnReportTyp = rtKat; // its headers are classes
}
