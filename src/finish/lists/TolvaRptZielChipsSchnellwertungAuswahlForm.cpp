#include "finish/lists/TolvaRptZielChipsSchnellwertungAuswahlForm.h"

#include <QScopedValueRollback>

static const TFormVariant Registration[] = {
    FormVariant<TTolvaRptZielChipsSchnellwertungAuswahlForm, MitPunkten>("TTolvaRptZielChipsSchnellwertungAuswahlForm"),
    FormVariant<TTolvaRptZielChipsSchnellwertungAuswahlForm, OhnePunkte>("TZRRptZielChipsSchnellwertungAuswahlForm"),
};

void TTolvaRptZielChipsSchnellwertungAuswahlForm::InitReport()
{
  TZielChipsForm::InitReport();
  HelpContext = 5050;
  UseListen({{5070004, "Schnellwertung - Auswahl"}});
  UseAuswahl(ZielAuswahl());
  gb_Settings->SetCaption(MLText("Schnellwertung"));
}

void TTolvaRptZielChipsSchnellwertungAuswahlForm::BuildSettings(TBuild &panel)
{
  panel.Panel("gb_Split", "Zwischenzeiten")
      .Add(VN(fld_SplitExt), "Erweitertes Format", "Mit den Besten der Kategorie", [this] {
        if (!Creating)
          ApplyReportIds();
      });
  Optionen.Add(fld_SplitExt, "Split", "Extended", false);
}

TBaseReportForm::TReportIds TTolvaRptZielChipsSchnellwertungAuswahlForm::ReportIds() const
{
  return {Liste().ReportId, AbschnittLabel(fld_SplitExt->isChecked())};
}

void TTolvaRptZielChipsSchnellwertungAuswahlForm::LoadRecord(int idNr)
{
  if (LocateGelesen(idNr))
    TeilnZeile().Write(idNr);
}

void TTolvaRptZielChipsSchnellwertungAuswahlForm::DefineLabelFields()
{
  TTolvaRptErgExtLib::DefineErgLabelFields(LabelLayout, fld_SplitExt->isChecked());
}

void TTolvaRptZielChipsSchnellwertungAuswahlForm::LoadLabels()
{
  TTolvaRptErgExtLib slips(FormEtappe, {ZeitFormat(), fld_ZeitAbs->WKZeitAbs(), NameLayout()});
  const QScopedValueRollback<TTolvaRptErgExtLib *> job(ErgExtLabel, &slips);
  TZielChipsForm::LoadLabels();
}
