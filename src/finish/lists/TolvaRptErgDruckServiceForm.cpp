/*
 * Adapts the print service for results: it chooses the window that prints the class lists and
 * fills the label for the current runner. Events with points get their own list window, all others
 * the common one.
 */
#include "finish/lists/TolvaRptErgDruckServiceForm.h"

#include "eventdb/event/TolvaWKDaten.h"

// Registered under the name of the base class, not its own.
static const TFormRegistration<TTolvaRptErgDruckServiceForm> Registration({"TZRRptErgDruckServiceForm"});

void TTolvaRptErgDruckServiceForm::BuildSettings(TBuild &panel)
{
  TZRRptErgDruckServiceForm::BuildSettings(panel);
  fld_ShowLeftSlider->setEnabled(false);
}

TKatDruck &TTolvaRptErgDruckServiceForm::CreateErgForm(int reportId, TErgUmfang umfang)
{
  const auto create = [reportId](auto form) -> TKatDruck & {
    // The argument is set before Init, and the pointer is released only after it, so a form whose
    // Init throws is still deleted. The returned reference is valid only while the window exists.
    form->FormArgument = reportId;
    form->Init();
    return form.release()->Druck; // deletes itself when it is closed
  };
  if (WKDaten->IsScoreWK())
    return create(std::make_unique<TTolvaRptErgKategorienServiceForm>(parentWidget(), NachPunkten, umfang));
  return create(std::make_unique<TZRRptErgKategorienServiceForm>(parentWidget(), umfang));
}

void TTolvaRptErgDruckServiceForm::LoadLabels()
{
  const TAbschnittFormat format{ZeitFormat(), fld_ZeitAbs->WKZeitAbs(), NameLayout()};
  ScoreErgExtLabel = std::make_unique<TTolvaRptErgExtLib>(FormEtappe, format);
  ScoreErgExtLabel->WriteAbschnitt(*LabelPrintout, aktTeilnIdNr);
}
