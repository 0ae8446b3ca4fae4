#pragma once

#include "reports/output/OutputFileForm.h"
#include "shell/forms/CSVFormatFelder.h"

class TVNReportWriter;

// "Bericht exportieren": as CSV or IOF XML. OK stores the choices in the writer and the separators in the settings; the
// caller writes the layout file.
class TVNExportForm : public TOutputFileForm
{
  Q_OBJECT
public:
  TVNExportForm(QWidget *owner, TVNReportWriter &writer);

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;

private:
  void UpdateControls();
  void CheckLibrary();
  bool IsPresse() const; // the list has chosen the press text, and the user has no choice
  QString &Dateiname();  // of the chosen format

  TVNReportWriter &ReportWriter;
  TVNCheckbox *fld_ExportToDLL, *fld_ExcelFormat, *fld_XMLExportUTF8;
  TVNTextEdit *fld_ExportDLLFilename;
  TVNRadioButton *rb_XML3Neu, *rb_CSV;
  TCSVFormatFelder CSVFormat;
};
