#include "results/lists/ZRRptErgKatJagdstartForm.h"

#include "eventdb/event/TolvaWKDaten.h"

static const TFormRegistration<TZRRptErgKatJagdstartForm> Jagdergebnis;

void TZRRptErgKatJagdstartForm::InitReport()
{
  TRptErgBaseForm::InitReport();
  UseErgListen({{5500007, "Ergebnis Jagdstart"}});
  UseGruppierung(NachKategorien);
  SetFormEtappe(WKDaten->IstEtappenAnz);
  CheckEtappeFeld();
  fld_MT->hide();
}

void TZRRptErgKatJagdstartForm::UpdateColumnHeaders()
{
  TRptErgKategorienForm::UpdateColumnHeaders();
  const QString etappe = MLTranslate("E_Stage"), letzte = etappe + QString::number(FormEtappe),
                platz = MLTranslate("Pl_Place") + ' ';
  const std::tuple<int, int, QString> spalten[] = {
      {fidEtappeStartzeit, 0, etappe + "1 - " + etappe + QString::number(FormEtappe - 1)},
      {fidEtappePlatz, 1, platz + MLTranslate("Start")},
      {fidEtappePlatz, 2, platz + letzte},
      {fidEtappeZeit, 0, letzte}};
  for (const auto &[feldId, index, text] : spalten)
    if (ReportWriter.IsDefaultHeader(azTeiln, feldId, index))
      ReportWriter.UpdateRptColumnHeader(azTeiln, text, feldId, index);
}

void TZRRptErgKatJagdstartForm::LoadKat(int katNr)
{
  if (KatInfo(katNr).DoResult)
    TRptErgKategorienForm::LoadKat(katNr);
}
