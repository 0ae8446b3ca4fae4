#include "results/lists/RptErgKatSiegerForm.h"

static const TFormVariant Registration[] = {
    FormVariant<TRptErgKatSiegerForm, NachPunkten>("TTolvaRptErgKatSiegerForm"),
};

void TRptErgKatSiegerForm::InitReport()
{
  TRptErgBaseForm::InitReport();
  UseErgListen({{5500006, "Liste der Sieger", "", elMitTeams}});
  UseAuswahl(KatTypAuswahl());
}

void TRptErgKatSiegerForm::LoadRecord(int katNr)
{
  if (KatDB.Locate("KatNr", katNr) && KatInfo(katNr).HatPlaetze())
    LoadSieger(KatTeiln(katNr), {fidKatLang, fidKatKurz, fidAnzahl});
}
