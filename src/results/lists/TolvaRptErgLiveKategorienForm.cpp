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

TZeile TTolvaRptErgLiveKategorienForm::TeilnZeile(int aznr, int idNr, int platz)
{
  TZeile zeile = TTolvaRptErgKategorienForm::TeilnZeile(aznr, idNr, platz);
  MannschaftZuerst(zeile);
  return zeile;
}
