/*
 * Sets up the start list for upload, with extra steps for Eventor: a row for the time difference,
 * fixed time settings and the list's own report ids. The other services keep what TUpload gives
 * them.
 */
#include "online/lists/StlUploadForm.h"

static const TFormVariant StlUploads[] = {
    FormVariant<TStlUploadForm, TDienst::Eventor>("TZRRptEventorUploadStlForm"),
    FormVariant<TStlUploadForm, TDienst::OlEvents>("TZRRptolEventsUploadStlForm"),
    FormVariant<TStlUploadForm, TDienst::OResults>("TZRRptOResultsUploadStlForm"),
};

static constexpr int EventorId = 83060001;

void TStlUploadForm::InitReport()
{
  TUpload::InitReport();
  UseListe(IstEventor() ? EventorId : 4090001, "Startliste hochladen");
  UseUpload(IstEventor() ? EventorId / 1000 : Dienst.Dienst == TDienst::OlEvents ? 83350 : 83520);
  if (!IstEventor())
    return;
  TBuild row = TBuild(TopPanel).Row();
  FDifferenz.Build(row);
  row.Stretch();
}

void TStlUploadForm::ReadSettings()
{
  TUpload::ReadSettings();
  if (!IstEventor())
    return;
  // Set after the base has read the stored settings, which would otherwise replace these two
  // values.
  fld_ZeitFormat->SetWKZeitFormat(SSMMSS);
  fld_ZeitAbs->SetWKZeitAbs(true);
}

// Teams have no layout of their own there.
TBaseReportForm::TReportIds TStlUploadForm::ReportIds() const
{
  return IstEventor() ? TBaseReportForm::ReportIds() : TUpload::ReportIds();
}

void TStlUploadForm::ExportReport()
{
  // The difference is checked before it is stored, and stored before the export that uses it.
  // Hours and minutes become one count: 1 and 30 give 90.
  if (IstEventor()) {
    ClearFehler();
    if (const MLText fehler = FDifferenz.Fehler(); !fehler.isEmpty())
      AddFeldFehler(FDifferenz.fld_TimeShift, fehler);
    AbortOnFehler();
    FDifferenz.Store();
    XMLWahl.StartMinuten = AppCfg->TimeShiftIso8601Hour * 60 + AppCfg->TimeShiftIso8601Min;
  }
  TUpload::ExportReport();
}
