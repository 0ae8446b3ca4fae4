#include "finish/lists/TolvaRptErgDruckServiceForm.h"

#include "eventdb/event/TolvaWKDaten.h"

static const TFormRegistration<TTolvaRptErgDruckServiceForm> Registration({"TZRRptErgDruckServiceForm"});

void TTolvaRptErgDruckServiceForm::BuildSettings(TBuild &panel)
{
  TZRRptErgDruckServiceForm::BuildSettings(panel);
  fld_ShowLeftSlider->setEnabled(false);
}

TKatDruck &TTolvaRptErgDruckServiceForm::CreateErgForm(int reportId, TErgUmfang umfang)
{
  auto form = std::make_unique<TTolvaRptErgKategorienServiceForm>(
      parentWidget(), WKDaten->IsScoreWK() ? NachPunkten : NachZeit, umfang);
  form->FormArgument = reportId;
  form->Init();
  return form.release()->Druck; // deletes itself when it is closed
}

void TTolvaRptErgDruckServiceForm::LoadLabels()
{
  const TAbschnittFormat format{ZeitFormat(), fld_ZeitAbs->WKZeitAbs(), NameLayout()};
  ScoreErgExtLabel = std::make_unique<TTolvaRptErgExtLib>(FormEtappe, format);
  ScoreErgExtLabel->WriteAbschnitt(*LabelPrintout, aktTeilnIdNr);
}

// --- the result of a class

void TTolvaRptErgKategorienServiceForm::BuildSettings(TBuild &panel)
{
  TRptErgBaseForm::BuildSettings(panel);
  AddWieviele(panel, "pro Kategorie");
  HideLabels();
}

void TTolvaRptErgKategorienServiceForm::DoBeforeLoad()
{
  TRptErgKategorienForm::DoBeforeLoad();
  Druck.WriteKopf();
}
