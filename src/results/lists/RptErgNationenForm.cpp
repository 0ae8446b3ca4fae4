/*
 * Writes results by nation or region in one of two ways. The normal lists go group by group
 * through LoadRecord, while a press list is written by a single LoadPresse for the whole
 * selection.
 */
#include "results/lists/RptErgNationenForm.h"

static const TFormVariant Registration[] = {
    FormVariant<TRptErgNationenForm, NachPunkten>("TTolvaRptErgNationenForm"),
    FormVariant<TRptErgNationenForm, NachZeit>("TZRRptErgNationenForm"),
    FormVariant<TRptErgNationenForm, NachZeit, AlleEtappen>("TZRRptErgNationenMTForm"),
};

static const TListen NationenListen = {
    {5500024, "Ergebnis nach Nationen", "Ergebnis", elErweitert},
    {5500025, "Ergebnis nach Regionen", "Ergebnis", elErweitert | elRegionen},
    {5500027, "Presse-Ergebnis nach Nationen", "Ergebnis", elPresse},
    {5500028, "Presse-Ergebnis nach Regionen", "Ergebnis", elPresse | elRegionen},
};

void TRptErgNationenForm::InitReport()
{
  TRptErgBaseForm::InitReport();
  UseErgListen(NationenListen);
  // Ist asks for the options of the list in use, so UseErgListen has to come first.
  UseGruppierung(Ist(elRegionen) ? NachRegionen : NachNationen);
  if (Ist(elPresse))
    ReportWriter.TeilnReportTyp = rtKat; // its headers are classes
}

void TRptErgNationenForm::LoadSelectedRecords()
{
  if (Ist(elPresse))
    LoadPresse();
  else
    TRptErgBaseForm::LoadSelectedRecords();
}
