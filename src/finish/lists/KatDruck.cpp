/*
 * Prints the result list of a single class without asking, for the runner named in the call.
 * Prepare strips the window and empties the selection, SetPrinter settles the printer once, and
 * PrintReport then selects, loads and prints. WriteKopf runs during the load and takes the
 * runner's text from FTeiln.
 */
#include "finish/lists/KatDruck.h"

#include "reports/list/BaseReportForm.h"
#include "reports/output/VNPrintDlgForm.h"

void TKatDruck::Prepare()
{
  for (QWidget *part :
       std::initializer_list<QWidget *>{Form.spAuswahl, Form.fld_ShowBottomSlider, Form.miAuswahlGridLayout, Form.miPdf,
                                        Form.miPublish, Form.miExport})
    part->hide();
  Form.fld_Etappe->setEnabled(false);
  // Nothing is selected until PrintReport names a class, and WriteKopf stays silent for an empty
  // selection.
  Form.tvReportAuswahl->SelectWhere([](const TGridRecord &) { return false; });
  Connect(Form.findChild<TVNCombobox *>("fld_LayoutNamen"), &TVNCombobox::Changed, this, [this] {
    if (!SetPrinter()) // each layout has one of its own
      Form.close();
  });
}

void TKatDruck::WriteKopf()
{
  if (Form.spAuswahl->SelectedKeys().isEmpty())
    return;
  TVNReportWriter &writer = Form.ReportWriter;
  writer.WriteLog('\1' + MLTranslate("Automatischer Ergebnis Druck-Service"));
  writer.WriteLog('\1' + FTeiln);
  writer.WriteLeer();
  writer.WriteLeer();
}

bool TKatDruck::SetPrinter()
{
  const auto dialog = CreateDlg<TVNPrintDlgForm>(&Form, Form.ReportWriter);
  dialog->SetSettingsOnly();
  auto *trennen = dialog->findChild<TVNCheckbox *>("fld_DrSeitenTrennen"); // would part the runner from his list
  trennen->setChecked(false);
  trennen->setEnabled(false);
  if (dialog->ShowModal() != mrOk)
    return false;
  Form.ReportWriter.SavePrinterSettings();
  // The printer has been chosen, so RunOutput can print later without a dialog.
  Form.Ausgabe[agDrucker].ShowDialog = false;
  return true;
}

void TKatDruck::PrintReport(const QString &teiln, int katNr)
{
  // Must be set before DoRefresh, whose load reads it in WriteKopf.
  FTeiln = teiln;
  Form.spAuswahl->Refresh(); // the class may be new
  Form.tvReportAuswahl->SelectWhere([katNr](const TGridRecord &kat) { return kat.Int("KatNr") == katNr; });
  if (Form.spAuswahl->SelectedKeys().isEmpty())
    return;
  // A failed load skips the output, so an incomplete list is not printed.
  if (!Form.DoRefresh() || !Form.RunOutput(agDrucker))
    Abort();
}
