/*
 * Adds copies, page breaks per group and margins to the printer settings. DoInit copies them from
 * the writer into the fields and DoOK copies them back; both let the base class handle its own
 * settings first.
 */
#include "reports/output/VNPrintDlgForm.h"
#include "foundation/report/VNReportWriter.h"

TVNPrintDlgForm::TVNPrintDlgForm(QWidget *owner, TVNReportWriter &writer)
    : TPrinterSettingsForm(owner, writer),
      FWriter(writer)
{
}

void TVNPrintDlgForm::BuildControls(TBuild &page)
{
  setWindowTitle("Bericht drucken");
  HelpContext = 10120;
  BuildPrinter(page);

  TBuild sheet = page.Panel("gb_Seite", "Seiteneinstellungen");
  sheet.Add(VN(fld_DrSeitenTrennen), "Seiten trennen");
  sheet.Add(VN(fld_DrKopien), "Kopien:");
  BuildMargins(sheet, "Raender in mm");
  fld_DrKopien->SetRange(1, 99);
}

void TVNPrintDlgForm::DoInit()
{
  TPrinterSettingsForm::DoInit();
  fld_DrSeitenTrennen->setChecked(FWriter.SeitenTrennen);
  fld_DrKopien->SetValue(FWriter.Kopien);
  // The writer keeps margins in tenths of a millimetre, the fields show millimetres: 150 appears
  // as 15, and DoOK multiplies it back to 150. Both conversions must change together.
  fld_DrORand->SetValue(FWriter.ORand / 10);
  fld_DrURand->SetValue(FWriter.URand / 10);
  fld_DrLRand->SetValue(FWriter.LRand / 10);
  fld_DrRRand->SetValue(FWriter.RRand / 10);
}

void TVNPrintDlgForm::EingabePruefen()
{
  CheckFeldEingabe(fld_DrKopien);
  TPrinterSettingsForm::EingabePruefen();
}

void TVNPrintDlgForm::DoOK()
{
  TPrinterSettingsForm::DoOK();
  FWriter.SeitenTrennen = fld_DrSeitenTrennen->isChecked();
  FWriter.Kopien = fld_DrKopien->Value();
  FWriter.ORand = fld_DrORand->Value() * 10;
  FWriter.URand = fld_DrURand->Value() * 10;
  FWriter.LRand = fld_DrLRand->Value() * 10;
  FWriter.RRand = fld_DrRRand->Value() * 10;
}
