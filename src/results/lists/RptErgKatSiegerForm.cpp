#include "results/lists/RptErgKatSiegerForm.h"

static const TFormVariant Registration[] = {
    FormVariant<TRptErgKatSiegerForm, NachPunkten>("TTolvaRptErgKatSiegerForm"),
    FormVariant<TRptErgKatSiegerForm, NachZeit>("TZRRptErgKatSiegerForm"),
    FormVariant<TRptErgKatSiegerForm, NachZeit, AlleEtappen>("TZRRptErgKatSiegerMTForm"),
};

void TRptErgKatSiegerForm::InitReport()
{
  TRptErgBaseForm::InitReport();
  UseErgListen({{5500006, "Liste der Sieger", "", elMitTeams | elSieger}});
  UseAuswahl(KatTypAuswahl());
}

void TRptErgKatSiegerForm::LoadRecord(int katNr)
{
  if (KatDB.Locate("KatNr", katNr) && KatInfo(katNr).HatPlaetze())
    LoadSieger(KatTeiln(katNr), {fidKatLang, fidKatKurz, fidAnzahl});
}
