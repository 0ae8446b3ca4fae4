#include "results/lists/MtPunkteOptionen.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/Build.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "reports/list/ReportOptionen.h"

void TMtPunkteOptionen::Build(TBuild &panel, TReportOptionen &optionen)
{
  constexpr int MaxDezimalstellen = 3;
  const auto store = [this] { StoreCfg(); };
  TBuild group = panel.Panel(VN(gb_MtP), "Punktewertung");
  gb_MtP->SetShowOpenButton(true);
  group.Add(VN(fld_ShowMtP), "Punktewertung anwenden");
  optionen.Add(fld_ShowMtP, "MtPoints", "Show", false);

  TBuild methode = group.Panel("gb_MtpMethode", "Berechnungsmethode");
  methode.Add(VN(fld_MtpCalcMethod), "", "", store);
  for (const MLText &text :
       QList<MLText>{"Standard", "1000 Punkte", "Prozentpunkte", "Daenisch", "Brasilianisch", "Walisisch"})
    fld_MtpCalcMethod->addItem(MLTranslate(text));
  methode.Add(VN(fld_MtpCalcetAnz), "Gewertete Etappen", "", store);
  methode.Beside(VN(fld_MtpCalcEtGes));
  methode.Add(VN(fld_MtpProzentMax), "Maximalpunktzahl", "(Prozent, Daenisch)", store)->SetMaxLength(4);
  methode.Add(VN(fld_MtpWelshBahnen), "Bahnen-Methode (Walisisch)", "", store);

  TBuild genauigkeit = group.Panel("gb_MtpGenau", "Rechen-Genauigkeit");
  genauigkeit.Add(VN(fld_MtpCalcDez), "Dezimalstellen", "", store);
  genauigkeit.Add(VN(fld_MtpCalcRounded), "Gerundet", "", store);
  genauigkeit.Add(VN(fld_MtpCalcTruncated), "Abgeschnitten", "", store);
  fld_MtpCalcDez->SetRange(0, MaxDezimalstellen);
  TMtpCfg &cfg = WKDaten->MtpCfg;
  FLinks.Add(fld_MtpCalcMethod, cfg.CalcMethod);
  FLinks.Add(fld_MtpCalcetAnz, cfg.CalcEtAnz);
  FLinks.Add(fld_MtpProzentMax, cfg.ProzentMax);
  FLinks.Add(fld_MtpWelshBahnen, cfg.CAlcWelshBahnen);
  FLinks.Add(fld_MtpCalcDez, cfg.CAlcDez);
  FLinks.Add(fld_MtpCalcRounded, cfg.CAlcRounded);
}

void TMtPunkteOptionen::BuildFuerJagdstart(TBuild &panel, TReportOptionen &optionen)
{
  const auto store = [this] { StoreCfg(); };
  Build(panel, optionen);
  fld_MtpCalcMethod->setMaxCount(mtpDaenisch + 1);
  fld_MtpWelshBahnen->hide();
  TBuild bestzeit = TBuild(gb_MtP).Panel("gb_MtpBestzeit", "Bestzeit");
  bestzeit.Add(VN(fld_MtpJsBestzeitFix), "Fest", "", store);
  bestzeit.Indented().Add(VN(fld_MtpJsBestzeit), "", "", store);
  bestzeit.Add(VN(fld_MtpJsBestzeitCalc), "Berechnet (Durchschnitt)", "", store);
  FLinks.Add(fld_MtpJsBestzeitFix, WKDaten->MtpCfg.JsBestZeitFix);
  FLinks.Add(fld_MtpJsBestzeit, WKDaten->MtpCfg.JsBestZeit);
}

bool TMtPunkteOptionen::IsAngewendet() const
{
  return fld_ShowMtP && fld_ShowMtP->isChecked();
}

void TMtPunkteOptionen::ShowCfg(int etappe)
{
  if (!fld_ShowMtP)
    return;
  if (FIsFilling) // for the first time
    gb_MtP->SetIsOpen(IsAngewendet());
  FIsFilling = true;
  const TMtpCfg &cfg = WKDaten->MtpCfg;
  fld_MtpCalcetAnz->SetRange(1, fld_MtpJsBestzeit ? etappe : WKDaten->IstEtappenAnz); // the chasing start has none yet
  fld_MtpCalcEtGes->setText(MLTranslate("von insgesamt") + ' ' + QString::number(etappe));
  (cfg.CAlcRounded ? fld_MtpCalcRounded : fld_MtpCalcTruncated)->setChecked(true);
  if (fld_MtpJsBestzeit)
    (cfg.JsBestZeitFix ? fld_MtpJsBestzeitFix : fld_MtpJsBestzeitCalc)->setChecked(true);
  FLinks.Show();
  if (fld_MtpJsBestzeit)
    UpdateBestzeit();
  FIsFilling = false;
}

void TMtPunkteOptionen::UpdateBestzeit()
{
  const bool brauchtBestzeit = fld_MtpCalcMethod->currentIndex() != mtpStandard;
  for (QWidget *field : {fld_MtpJsBestzeitFix, fld_MtpJsBestzeitCalc})
    field->setEnabled(brauchtBestzeit);
  fld_MtpJsBestzeit->setEnabled(brauchtBestzeit && fld_MtpJsBestzeitFix->isChecked());
}

void TMtPunkteOptionen::StoreCfg()
{
  constexpr int DefaultMax = 100;
  if (FIsFilling)
    return;
  FLinks.Store();
  if (int &max = WKDaten->MtpCfg.ProzentMax; max < 1)
    max = DefaultMax;
  if (fld_MtpJsBestzeit)
    UpdateBestzeit();
  WKDaten->WriteWKCfg();
  FLinks.SetStored();
}
