#include "results/lists/RptErgClubsPresseForm.h"

static const TFormVariant Registration[] = {
    FormVariant<TRptErgClubsPresseForm, NachPunkten>("TTolvaRptErgClubsPresseForm"),
};

void TRptErgClubsPresseForm::InitReport()
{
  TRptErgBaseForm::InitReport();
  UseErgListen({{5500026, "Presse-Ergebnis nach Vereinen", "Ergebnis", elPresse}});
  UseGruppierung(NachVereinen, AlleClubsAuswahl());
  ReportWriter.TeilnReportTyp = rtKat; // its headers are classes
}
