#include "results/lists/TolvaRptErgKatSiegerForm.h"

static const TFormRegistration<TTolvaRptErgKatSiegerForm> Registration;

void TTolvaRptErgKatSiegerForm::InitReport()
{
  TTolvaRptErgBaseForm::InitReport();
  UseErgListen({{5500006, "Liste der Sieger", "", elMitTeams}});
  UseAuswahl(KatTypAuswahl());
}

void TTolvaRptErgKatSiegerForm::LoadRecord(int katNr)
{
  if (KatDB.Locate("KatNr", katNr) && KatInfo(katNr).HatPlaetze())
    LoadSieger(KatTeiln(katNr), {fidKatLang, fidKatKurz, fidAnzahl});
}
