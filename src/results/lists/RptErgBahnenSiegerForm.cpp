#include "results/lists/RptErgBahnenSiegerForm.h"

static const TFormVariant Registration[] = {
    FormVariant<TRptErgBahnenSiegerForm, NachPunkten>("TTolvaRptErgBahnenSiegerForm"),
    FormVariant<TRptErgBahnenSiegerForm, NachZeit>("TZRRptErgBahnenSiegerForm"),
    FormVariant<TRptErgBahnenSiegerForm, NachZeit, AlleEtappen>("TZRRptErgBahnenSiegerMTForm"),
};

void TRptErgBahnenSiegerForm::InitReport()
{
  TRptErgBaseForm::InitReport();
  UseErgListen({{5500016, "Liste der Sieger (Bahnen)", "", elMitTeams | elSieger}});
  UseGruppierung(*Wertung->Eigenheiten().Bahnen);
  ReportWriter.TeilnReportTyp = rtPlain; // it has no headers
}

void TRptErgBahnenSiegerForm::LoadRecord(int)
{
  const QList<int> teiln = TeilnDerGruppe();
  if (KatDerBahn(teiln).EtOK)
    LoadSieger(teiln, {fidAnzahl, fidBahnNr, fidBahn, fidBahnPosten, fidBahnLaenge},
               (IsSpecialFormat ? GruppenFelder() : TFelder()) + TFelder{{fidAnzahl, QString::number(teiln.size())}});
}
