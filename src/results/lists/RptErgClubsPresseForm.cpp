#include "results/lists/RptErgClubsPresseForm.h"

static const TFormVariant Registration[] = {
    FormVariant<TRptErgClubsPresseForm, NachPunkten>("TTolvaRptErgClubsPresseForm"),
    FormVariant<TRptErgClubsPresseForm, NachZeit>("TZRRptErgClubsPresseForm"),
    FormVariant<TRptErgClubsPresseForm, NachZeit, AlleEtappen>("TZRRptErgClubsPresseMTForm"),
};

void TRptErgClubsPresseForm::InitReport()
{
  TRptErgBaseForm::InitReport();
  UseErgListen({{5500026, "Presse-Ergebnis nach Vereinen", "Ergebnis", elPresse}});
  UseGruppierung(NachVereinen, Wertung->Eigenheiten().Clubs());
  ReportWriter.TeilnReportTyp = rtKat; // its headers are classes
}
