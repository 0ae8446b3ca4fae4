#include "archive/lists/ArchivStammForms.h"

#include "eventdb/export/ArchivExport.h"

static const TFormRegistration<TOLRptArchivKategorienForm, TOLRptArchivClubsForm, TOLRptArchivClubAdressenForm>
    Registration;

void TOLRptArchivKategorienForm::InitReport()
{
  TZRRptMldKategorienForm::InitReport();
  HelpContext = 8200;
  UseListen({{8010001, "Archiv - Kategorien", "", 0, 8010001}});
  miFormate->hide();
}

void TOLRptArchivKategorienForm::DefineLabelFields()
{
  OfferLabelFelder({fidStartgeld, fidKatTyp, fidStartgeld2, fidGeschlecht, fidWertung, fidAlterVon, fidAlterBis});
  DefineKatLabelFields(LabelLayout, true);
}

QString TOLRptArchivKategorienForm::LoadExportCSVLabel()
{
  return Archiv->InitCSVLabel("0011_V12") + LoadExportCSVLabelArKat();
}

void TOLRptArchivClubsForm::InitReport()
{
  TZRRptMldClubsForm::InitReport();
  HelpContext = 8200;
  UseListen({{8010002, "Archiv - Vereine", "", 0, 8010002}});
  CSVId = "0010";
  miFormate->hide();
}

void TOLRptArchivClubAdressenForm::InitReport()
{
  TZRRptMldClubAdressenForm::InitReport();
  HelpContext = 8200;
  UseListen({{8010006, "Archiv - Adressen Vereine", "", 0, 8010006}});
  miFormate->hide();
}
