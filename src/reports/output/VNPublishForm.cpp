/*
 * Lets the user publish a report as HTML or text. BuildControls links the options to the writer,
 * and UpdateControls follows the chosen format with the enabled options and the file name. DoOK
 * stores the format and its file name; the name of the other format stays as it was.
 */
#include "reports/output/VNPublishForm.h"
#include "foundation/report/VNReportWriter.h"
#include "foundation/settings/AppCfg.h"

TVNPublishForm::TVNPublishForm(QWidget *owner, TVNReportWriter &writer)
    : TOutputFileForm(owner, writer.PublishUniqueFileNames, writer.PublishToWeb),
      ReportWriter(writer)
{
}

void TVNPublishForm::BuildControls(TBuild &page)
{
  setWindowTitle("Bericht publizieren");
  HelpContext = 10110;
  BuildFile(page, "fld_PublishUniqueFileNames", "fld_PublishToWeb");
  TBuild format = page.Panel("gb_Format", "Dateiformat");
  format.Add(VN(rb_HTML), "HTML-Datei (WWW)", "", &TVNPublishForm::UpdateControls);
  TBuild html = format.Indented();
  Link(html.Add(VN(fld_SeitenTrennen), "Seiten trennen"), ReportWriter.HTMLSeitentrennen);
  Link(html.Add(VN(fld_ColorEven), "Zeilen einfaerben"), ReportWriter.HTMLColorEven);
  Link(html.Add(VN(fld_HTMLExportUTF8), "UTF8"), ReportWriter.HTMLExportUTF8);
  format.Add(VN(rb_Txt), "TXT-Datei (unversell)", "", &TVNPublishForm::UpdateControls);
  Link(format.Indented().Add(VN(fld_InsertTabs), "Tabs einfuegen"), ReportWriter.TxtInsertTabs);

  // Chosen last because UpdateControls, the handler of both buttons, touches the options of both
  // formats. Without AllowHTML the choice is text, even if HTML was stored.
  rb_HTML->setEnabled(ReportWriter.AllowHTML);
  (ReportWriter.AllowHTML && ReportWriter.PublishTyp == TPublishTyp::HTML ? rb_HTML : rb_Txt)->setChecked(true);
}

void TVNPublishForm::UpdateControls()
{
  const bool isHTML = rb_HTML->isChecked();
  fld_SeitenTrennen->setEnabled(isHTML && !IsSendEMail);
  fld_ColorEven->setEnabled(isHTML);
  fld_HTMLExportUTF8->setEnabled(isHTML);
  fld_InsertTabs->setEnabled(!isHTML);
  ShowFile(isHTML ? ReportWriter.HTMLFileNAme : ReportWriter.TXTFilename, isHTML ? ".html" : ".txt");
}

void TVNPublishForm::SetSendEMail()
{
  TOutputFileForm::SetSendEMail();
  // An e-mail goes out as HTML with split pages. UpdateControls is called outright below, as
  // checking a button that is already checked signals nothing.
  rb_HTML->setChecked(true);
  fld_SeitenTrennen->setChecked(true);
  rb_Txt->hide();
  fld_InsertTabs->hide();
  UpdateControls();
}

void TVNPublishForm::DoOK()
{
  const bool isHTML = rb_HTML->isChecked();
  ReportWriter.PublishTyp = isHTML ? TPublishTyp::HTML : TPublishTyp::TXT;
  (isHTML ? ReportWriter.HTMLFileNAme : ReportWriter.TXTFilename) = fld_Dateiname->text();
  AppCfg->LastPublishVerz = Ordner();
  RunSaving([] { AppCfg->WriteAppCfg(); });
}
