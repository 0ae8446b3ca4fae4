#include "results/lists/RptErgLiveKategorienForm.h"

static const TFormVariant Registration[] = {
    FormVariant<TRptErgLiveKategorienForm, NachPunkten>("TTolvaRptErgLiveKategorienForm"),
    FormVariant<TRptErgLiveKategorienForm, NachZeit>("TZRRptErgLiveKategorienForm"),
};

void TRptErgLiveKategorienForm::InitReport()
{
  TRptErgKategorienForm::InitReport();
  UseErgListen({{5530001, "Live-Ergebnisse", "", elVorlaeufig}});
  HelpContext = 5530;
}

void TRptErgLiveKategorienForm::BuildSettings(TBuild &panel)
{
  AddWieviele(panel, "pro Kategorie");
  Live.Build(panel);
}

TZeile TRptErgLiveKategorienForm::TeilnZeile(int aznr, int idNr, const TPlatz &platz)
{
  TZeile zeile = TRptErgKategorienForm::TeilnZeile(aznr, idNr, platz);
  MannschaftZuerst(zeile);
  return zeile;
}
