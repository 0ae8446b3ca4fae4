#include "online/lists/SpErgUploadForm.h"

static const TFormVariant SpErgUploads[] = {
    FormVariant<TSpErgUploadForm, TDienst::OlEvents>("TZRRptolEventsUploadSpErgForm"),
    FormVariant<TSpErgUploadForm, TDienst::OResults>("TZRRptOResultsUploadSpErgForm"),
};

void TSpErgUploadForm::InitReport()
{
  TAutoUpload::InitReport();
  UseListen({{6120001, "Live-Ergebnisse hochladen", "", elMitTeams}});
  UseUpload(Dienst.Dienst == TDienst::OlEvents ? 83370 : 83540);
  miExport->setToolTip(Dienst.FuerDienst("Funkstempel zu Eventor hochladen"));
}
