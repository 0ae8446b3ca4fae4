/*
 * Uploads the results of an event to one of four services, using the result list as the source and
 * the automatic uploads of its base class. Each override lets the base class work first and then
 * adapts it, except ExportReport, which must set the stage before the export. Eventor differs: it
 * gets no automatic uploads and a fixed time format.
 */
#include "online/lists/ErgUploadForm.h"

static const TFormVariant ErgUploads[] = {
    FormVariant<TErgUploadForm, TDienst::Eventor>("TZRRptEventorUploadErgForm"),
    FormVariant<TErgUploadForm, TDienst::Eventor, AlleEtappen>("TZRRptEventorUploadErgMTForm"),
    FormVariant<TErgUploadForm, TDienst::OlEvents>("TZRRptolEventsUploadErgForm"),
    FormVariant<TErgUploadForm, TDienst::SICenter>("TZRRptSICenterUploadErgForm"),
    FormVariant<TErgUploadForm, TDienst::OResults>("TZRRptOResultsUploadErgForm"),
};

void TErgUploadForm::InitReport()
{
  TAutoUpload::InitReport();
  UseErgListen({IsSpecialFormat ? TListe{5500003, "Ergebnis hochladen", "", elMitTeams}
                                : TListe{5500004, "Ergebnis hochladen", "", elMitTeams | elSplits}});
  constexpr std::pair<TDienst, int> hilfe[] = {
      {TDienst::Eventor, 83070}, {TDienst::OlEvents, 83360}, {TDienst::SICenter, 83420}, {TDienst::OResults, 83530}};
  // The help number is found by service without a check for the end, so each service in ErgUploads
  // needs a pair.
  UseUpload(std::ranges::find(hilfe, Dienst.Dienst, &std::pair<TDienst, int>::first)->second);
}

// What concerns files, and other ways to show the splits, has no place here.
void TErgUploadForm::BuildCommands(TBuild &menu)
{
  TAutoUpload::BuildCommands(menu);
  findChild<QWidget *>("miExportSpecial")->hide();
}

void TErgUploadForm::BuildSettings(TBuild &panel)
{
  TAutoUpload::BuildSettings(panel);
  // These two boxes need not exist in each variant, hence the test.
  for (const char *group : {"gb_SplitExt", "gb_ErgLayout"})
    if (auto *box = findChild<QWidget *>(group))
      box->hide();
  // Both come from the base class call above, so they can be found only after it.
  for (const char *teil : {"gb_Automatik", "Progressbar"})
    findChild<QWidget *>(teil)->setVisible(!IstEventor());
}

void TErgUploadForm::ReadSettings()
{
  TAutoUpload::ReadSettings();
  if (!IstEventor())
    return;
  // Set after the stored settings have been read, which would otherwise replace these values.
  fld_ZeitFormat->SetWKZeitFormat(SSMMSS);
  fld_ZeitAbs->SetWKZeitAbs(true);
}

void TErgUploadForm::ExportReport()
{
  if (IsSpecialFormat)
    XMLWahl.NurEtappe = FormEtappe;
  TAutoUpload::ExportReport();
}
