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
  const QString etappe = MLTranslate("E_Stage");
  const std::pair<int, QString> spalten[] = {
      {fidEtappeStartzeit, etappe + "1 - " + etappe + QString::number(FormEtappe - 1)},
      {fidEtappeZeit, etappe + QString::number(FormEtappe)}};
  for (const auto &[feldId, text] : spalten)
    if (ReportWriter.IsDefaultHeader(azTeiln, feldId))
      ReportWriter.UpdateRptColumnHeader(azTeiln, text, feldId);
}

void TZRRptErgKatJagdstartForm::LoadKat(int katNr)
{
  if (KatInfo(katNr).DoResult)
    TRptErgKategorienForm::LoadKat(katNr);
}
