#include "online/lists/SpErgUploadForm.h"

static const TFormVariant SpErgUploads[] = {
    FormVariant<TSpErgUploadForm, TDienst::OlEvents>("TZRRptolEventsUploadSpErgForm"),
    FormVariant<TSpErgUploadForm, TDienst::OResults>("TZRRptOResultsUploadSpErgForm"),
};

void TSpErgUploadForm::InitReport()
{
  TAutoUpload::InitReport();
  UseListen({{6120001, "Live-Ergebnisse hochladen", "", elMitTeams}});
  HatEigeneAuswahl = true; // who shows one class at the finish must not take the others from the service
  UseUpload(Dienst.Dienst == TDienst::OlEvents ? 83370 : 83540);
  miExport->setToolTip(Dienst.FuerDienst("Funkstempel zu Eventor hochladen"));
}
