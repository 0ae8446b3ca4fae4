/*
 * Adds the page break per group to the PDF settings and keeps it in step with the choice of
 * separate files.
 */
#include "reports/output/VNPrintPdfForm.h"
#include "foundation/report/VNReportWriter.h"

TVNPrintPdfForm::TVNPrintPdfForm(QWidget *owner, TVNReportWriter &writer)
    : TPdfSettingsForm(owner, writer),
      FWriter(writer)
{
}

void TVNPrintPdfForm::BuildControls(TBuild &page)
{
  setWindowTitle("Bericht als PDF ausgeben");
  HelpContext = 10320;
  BuildFile(page);
  TBuild sheet = page.Panel("gb_Seite", "Seiteneinstellungen");
  BuildPaper(sheet);
  sheet.Add(VN(fld_SeitenTrennen), "Seiten trennen");
  BuildMargins(sheet, "Raender in mm");

  // A file of its own needs a page of its own.
  Connect(fld_DateienTrennen, &TVNCheckbox::Changed, this, [this] {
    // Each handler acts in one direction only, so the two cannot call each other endlessly:
    // ticking files ticks pages, whose handler then finds nothing to clear.
    if (fld_DateienTrennen->isChecked())
      fld_SeitenTrennen->setChecked(true);
  });
  Connect(fld_SeitenTrennen, &TVNCheckbox::Changed, this, [this] {
    if (!fld_SeitenTrennen->isChecked())
      fld_DateienTrennen->setChecked(false);
  });
}

void TVNPrintPdfForm::DoInit()
{
  // Set before the base class fills its fields, since clearing it afterwards could untick
  // fld_DateienTrennen through the handler above.
  fld_SeitenTrennen->setChecked(FWriter.PdfSeitenTrennen);
  TPdfSettingsForm::DoInit();
}

void TVNPrintPdfForm::SetSendEMail()
{
  TPdfSettingsForm::SetSendEMail();
  fld_SeitenTrennen->setEnabled(false);
}

void TVNPrintPdfForm::DoOK()
{
  TPdfSettingsForm::DoOK();
  FWriter.PdfSeitenTrennen = fld_SeitenTrennen->isChecked();
}
