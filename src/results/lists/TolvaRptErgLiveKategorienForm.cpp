#include "results/lists/TolvaRptErgLiveKategorienForm.h"

static const TFormRegistration<TTolvaRptErgLiveKategorienForm> Registration;

void TTolvaRptErgLiveKategorienForm::InitReport()
{
  TTolvaRptErgKategorienForm::InitReport();
  UseErgListen({{5530001, "Live-Ergebnisse", "", elVorlaeufig}});
  HelpContext = 5530;
}

void TTolvaRptErgLiveKategorienForm::BuildSettings(TBuild &panel)
{
  AddWieviele(panel, "pro Kategorie");
  Live.Build(panel);
}
