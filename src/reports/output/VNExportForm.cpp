/*
 * Lets the user choose how a report is exported: as CSV, as XML or, when the list has already
 * fixed it, as press text, on request with a DLL to process the files. DoInit takes the format
 * from the writer; after that UpdateControls enables the options of the chosen format and shows
 * its file name. EingabePruefen checks the input and DoOK stores it. Dateiname ties these steps
 * together: it returns a reference to the writer's name for the current format, read for display
 * and assigned on OK.
 */
#include "reports/output/VNExportForm.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/report/VNReportWriter.h"
#include "foundation/settings/AppCfg.h"
#include "reports/output/ExportDLL.h"
#include "reports/output/OutputFiles.h"
#include "shell/forms/VNFileForm.h"

#include <QFileInfo>

namespace {
const QStringList LibraryExtensions = {".so", ".dll"};
} // namespace

TVNExportForm::TVNExportForm(QWidget *owner, TVNReportWriter &writer)
    : TOutputFileForm(owner, writer.ExportUniqueFileNames, writer.ExportToWeb),
      ReportWriter(writer)
{
}

void TVNExportForm::BuildControls(TBuild &page)
{
  setWindowTitle("Bericht exportieren");
  HelpContext = 10130;
  TBuild file = BuildFile(page, "fld_ExportUniqueFileNames", "fld_ExportToWeb");
  Link(file.Add(VN(fld_ExportToDLL), "Dateien mit DLL verarbeiten"), ReportWriter.ExportToDLL);
  Link(file.Indented().Add(VN(fld_ExportDLLFilename)), AppCfg->ExportDLL);
  fld_ExportDLLFilename->SetRightButton("DateiAuswaehlen", "DLL-Datei auswaehlen");
  Connect(fld_ExportDLLFilename, &TVNCustomEdit::RightButtonClick, this, [this] {
    QString name = fld_ExportDLLFilename->text();
    if (name.isEmpty())
      name = AppCfg->aktDatenVerz;
    if (SelectFile(this, name, LibraryExtensions, true))
      fld_ExportDLLFilename->setText(name);
  });

  TBuild format = page.Panel("gb_Format", "Dateiformat");
  // Press text leaves no choice of format, so the panel is hidden. Its buttons still exist, and
  // DoInit leaves rb_CSV checked.
  findChild<QWidget *>("gb_Format")->setVisible(!IsPresse());
  format.Add(VN(rb_XML3Neu), "XML IOF-Standard");
  Link(format.Indented().Add(VN(fld_XMLExportUTF8), "UTF8"), ReportWriter.XMLExportUtf8);
  format.Add(VN(rb_CSV), "Spalten mit Trennzeichen (CSV)");
  TBuild csv = format.Indented();
  Link(csv.Add(VN(fld_ExcelFormat), "Zeiten fuer Excel formatieren"), AppCfg->ExcelFormat);
  CSVFormat.Build(csv);
}

void TVNExportForm::DoInit()
{
  rb_XML3Neu->setEnabled(ReportWriter.AllowXML3 || ReportWriter.AllowXML);
  // Both XML types lead to the one XML button. If XML is not allowed, a stored XML type falls back
  // to CSV.
  const bool isXML = ReportWriter.ExportTyp == TExportTyp::XML || ReportWriter.ExportTyp == TExportTyp::XML3;
  (isXML && rb_XML3Neu->isEnabled() ? rb_XML3Neu : rb_CSV)->setChecked(true);
  // Connected after the first choice is set, so UpdateControls runs once, with everything in
  // place.
  Connect(rb_CSV, &QAbstractButton::toggled, this, &TVNExportForm::UpdateControls);
  Connect(fld_ExportToDLL, &TVNCheckbox::Changed, this, &TVNExportForm::UpdateControls);
  UpdateControls();
}

void TVNExportForm::UpdateControls()
{
  const bool isCSV = rb_CSV->isChecked();
  fld_ExcelFormat->setEnabled(isCSV);
  CSVFormat.SetEnabled(isCSV);
  fld_XMLExportUTF8->setEnabled(!isCSV);
  fld_ExportDLLFilename->setEnabled(fld_ExportToDLL->isChecked());
  ShowFile(Dateiname(), IsPresse() ? ".txt" : isCSV ? ".csv" : ".xml");
}

bool TVNExportForm::IsPresse() const
{
  return ReportWriter.ExportTyp == TExportTyp::prtxt;
}

QString &TVNExportForm::Dateiname()
{
  if (IsPresse())
    return ReportWriter.PresseExportFilename;
  return rb_CSV->isChecked() ? ReportWriter.CSVFilename : ReportWriter.XMLFilename;
}

void TVNExportForm::EingabePruefen()
{
  if (CSVFormat.fld_CSVDelimiterChar->isEnabled())
    CheckFeldEingabe(CSVFormat.fld_CSVDelimiterChar);
  CheckDateiname();
  if (fld_ExportToDLL->isChecked())
    CheckLibrary();
  AbortOnFehler();
  // Asked last, when AbortOnFehler has let the input pass, so nobody confirms overwriting and then
  // gets an error.
  const QString name = GetOutputName(fld_Dateiname->text(), FUniqueBox->isChecked());
  if (rb_CSV->isChecked() && ReportWriter.WirdAusgefuellt && IsFremdeDatei(name) &&
      !FrageNeinDlg(this, QFileInfo(name).fileName(), "Die Datei gibt es schon.\\\\nUeberschreiben?"))
    Abort();
}

void TVNExportForm::CheckLibrary()
{
  // A file that is not found is tried again with the first extension: "lib/export" becomes
  // "lib/export.so". Each step runs only while there is no fault, so loading is tried only for an
  // existing file, and the completed name goes back into the field.
  QString name = fld_ExportDLLFilename->text();
  MLText fault = CheckOutputName(name, {});
  if (fault.isEmpty() && !QFile::exists(name))
    name += LibraryExtensions.first();
  if (fault.isEmpty() && !QFile::exists(name))
    fault = "Datei nicht gefunden";
  if (fault.isEmpty() && !LoadExportDLL(this, name))
    fault = "DLL konnte nicht geladen werden";
  if (fault.isEmpty())
    fld_ExportDLLFilename->setText(name);
  else
    AddFeldFehler(fld_ExportDLLFilename, fault);
}

void TVNExportForm::DoOK()
{
  const bool isCSV = rb_CSV->isChecked();
  // Press text keeps its type; XML is stored as XML3, whichever XML type was set before.
  if (!IsPresse())
    ReportWriter.ExportTyp = isCSV ? TExportTyp::CSV : TExportTyp::XML3;
  Dateiname() = fld_Dateiname->text();
  if (isCSV)
    CSVFormat.Store();
  AppCfg->LastExportVerz = Ordner();
  RunSaving([] { AppCfg->WriteAppCfg(); });
}
