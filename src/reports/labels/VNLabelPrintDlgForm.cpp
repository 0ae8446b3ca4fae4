/*
 * Edits the printer, counts and margins of a label sheet and shows the size of one label as they
 * change. ShowLabelSize calculates on a layout of its own, and the caller's layout gets the sheet
 * values only in DoOK.
 */
#include "reports/labels/VNLabelPrintDlgForm.h"
#include "foundation/report/VNLabelLayout.h"

#include <cmath>

TVNLabelPrintDlgForm::TVNLabelPrintDlgForm(QWidget *owner, TVNLabelLayout &labelLayout)
    : TPrinterSettingsForm(owner, labelLayout),
      LabelLayout(labelLayout)
{
}

void TVNLabelPrintDlgForm::BuildControls(TBuild &page)
{
  setWindowTitle("Etiketten drucken");
  HelpContext = 10200;
  BuildPrinter(page, "Ganzes Blatt");
  TBuild sheet = page.Panel("gb_Seite", "Etiketten-Einstellungen");
  sheet.Add(VN(fld_LabelName), "", "Name des Etiketts");
  sheet.Add(VN(fld_AnzSpalten), "Spalten");
  sheet.Beside(VN(fld_AnzReihen), "Reihen");
  BuildMargins(sheet, "Raender in mm (Seite)");
  sheet.Add<TVNLabel>("lbl_LabelSize", "Ein Etikett");
  sheet.Beside(VN(fld_LabelSize));
  fld_AnzSpalten->SetRange(1, 99);
  fld_AnzReihen->SetRange(1, 99);
}

void TVNLabelPrintDlgForm::DoInit()
{
  fld_LabelName->setText(LabelLayout.aktLayoutName);
  const std::pair<TVNSpinEdit *, int> values[] = {
      {fld_AnzSpalten, LabelLayout.AnzSpalten}, {fld_AnzReihen, LabelLayout.AnzReihen},
      {fld_DrORand, LabelLayout.ORandMM},       {fld_DrURand, LabelLayout.URandMM},
      {fld_DrLRand, LabelLayout.LRandMM},       {fld_DrRRand, LabelLayout.RRandMM},
  };
  for (const auto &[field, value] : values) {
    // The value is set before the signal is connected, so filling the fields does not calculate a
    // size from a half-filled sheet.
    field->SetValue(value);
    Connect(field, &TVNSpinEdit::Changed, this, &TVNLabelPrintDlgForm::ShowLabelSize);
  }
  // The base runs after the fields are filled, because ShowSize also reads them through
  // ShowLabelSize.
  TPrinterSettingsForm::DoInit();
}

void TVNLabelPrintDlgForm::ShowSize()
{
  TPrinterSettingsForm::ShowSize();
  ShowLabelSize();
}

void TVNLabelPrintDlgForm::ShowLabelSize()
{
  // A temporary layout keeps the preview out of LabelLayout, which must stay unchanged if the user
  // cancels.
  TVNLabelLayout sheet;
  StoreSheet(sheet);
  sheet.CalcLabelSize(SelectedPrinter(), sheet.ORandMM, sheet.URandMM, sheet.LRandMM, sheet.RRandMM);
  // The factors are units per millimetre: 704 units at 10 per millimetre are 70.4 and show as 70.
  LabelWidthMM = int(std::lrint(sheet.LabelBreite / sheet.HorzFaktor));
  LabelHeightMM = int(std::lrint(sheet.LabelHoehe / sheet.VertFaktor));
  fld_LabelSize->setText(QString("%1 x %2 %3").arg(LabelWidthMM).arg(LabelHeightMM).arg(MLTranslate("mm_Millimeter")));
}

void TVNLabelPrintDlgForm::StoreSheet(TVNLabelLayout &layout) const
{
  layout.AnzSpalten = fld_AnzSpalten->Value();
  layout.AnzReihen = fld_AnzReihen->Value();
  layout.ORandMM = fld_DrORand->Value();
  layout.URandMM = fld_DrURand->Value();
  layout.LRandMM = fld_DrLRand->Value();
  layout.RRandMM = fld_DrRRand->Value();
}

void TVNLabelPrintDlgForm::EingabePruefen()
{
  CheckFeldEingabe(fld_AnzSpalten);
  CheckFeldEingabe(fld_AnzReihen);
  TPrinterSettingsForm::EingabePruefen();
}

void TVNLabelPrintDlgForm::DoOK()
{
  TPrinterSettingsForm::DoOK();
  // Written after the base has stored its part, so the counts and margins of this form are the
  // ones that remain.
  StoreSheet(LabelLayout);
}
