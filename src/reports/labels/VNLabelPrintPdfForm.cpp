/*
 * Adds the name and the label counts of a sheet to the PDF settings. Values go from the layout
 * into the fields in DoInit and back in DoOK, while file, paper and margins are left to the base
 * class.
 */
#include "reports/labels/VNLabelPrintPdfForm.h"
#include "foundation/report/VNLabelLayout.h"
#include "reports/output/PdfPage.h"

TVNLabelPrintPdfForm::TVNLabelPrintPdfForm(QWidget *owner, TVNLabelLayout &labelLayout)
    : TPdfSettingsForm(owner, labelLayout),
      FLabelLayout(labelLayout)
{
}

void TVNLabelPrintPdfForm::BuildControls(TBuild &page)
{
  setWindowTitle("Etiketten als PDF ausgeben");
  HelpContext = 10340;
  BuildFile(page);
  TBuild sheet = page.Panel("gb_Seite", "Etiketten-Einstellungen");
  sheet.Add(VN(fld_LabelName), "", "Name des Etiketts");
  BuildPaper(sheet);
  sheet.Add(VN(fld_AnzSpalten), "Spalten");
  sheet.Beside(VN(fld_AnzReihen), "Reihen");
  BuildMargins(sheet, "Raender in mm (Seite)");
  fld_AnzSpalten->SetRange(1, 99);
  fld_AnzReihen->SetRange(1, 99);
}

void TVNLabelPrintPdfForm::DoInit()
{
  TPdfSettingsForm::DoInit();
  // True only if size, orientation and margins all equal those of the printer page. If the
  // printer's paper is not offered for PDFs, GetPrinterPage is empty and this is false.
  AreMarginsGiven = GetPdfPage(FLabelLayout) == GetPrinterPage(FLabelLayout);
  fld_LabelName->setText(FLabelLayout.aktLayoutName);
  fld_AnzSpalten->SetValue(FLabelLayout.AnzSpalten);
  fld_AnzReihen->SetValue(FLabelLayout.AnzReihen);
}

void TVNLabelPrintPdfForm::EingabePruefen()
{
  CheckFeldEingabe(fld_AnzSpalten);
  CheckFeldEingabe(fld_AnzReihen);
  TPdfSettingsForm::EingabePruefen();
}

void TVNLabelPrintPdfForm::DoOK()
{
  TPdfSettingsForm::DoOK();
  FLabelLayout.AnzSpalten = fld_AnzSpalten->Value();
  FLabelLayout.AnzReihen = fld_AnzReihen->Value();
}
