// The outputs of a list window. Each runs its dialog, saves its settings, writes, and uploads what it wrote; a step
// that fails or is cancelled aborts those behind it.

#include "reports/list/BaseReportForm.h"

#include "eventdb/event/UrWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/messages/Wartebox.h"
#include "platform/windows/QuietMessages.h"
#include "reports/labels/VNLabelPrintDlgForm.h"
#include "reports/labels/VNLabelPrintPDF.h"
#include "reports/labels/VNLabelPrintPdfForm.h"
#include "reports/labels/VNLabelPrintout.h"
#include "reports/output/VNPrintDlgForm.h"
#include "reports/output/VNPrintPdfForm.h"
#include "reports/output/VNPublishForm.h"
#include "reports/output/VNReportHTML.h"
#include "reports/output/VNReportPrint.h"
#include "reports/output/VNReportPrintPDF.h"
#include "reports/output/VNReportTxt.h"
#include "shell/transfer/VNWebServerDefForm.h"
#include "shell/transfer/VNWebUploadBox.h"

#include <QScopedValueRollback>

static void Require(bool isDone)
{
  if (!isDone)
    Abort();
}

TVNMenuItem *TBaseReportForm::MenuItemOf(TAusgabeArt art) const
{
  return std::array{miDrucker, miPdf, miLabel, miLabelPdf, miPublish, miExport}[art];
}

bool TBaseReportForm::RunOutput(TAusgabeArt art, bool byHand)
{
  constexpr std::array outputs{&TBaseReportForm::PrintReport,   &TBaseReportForm::PrintReportPdf,
                               &TBaseReportForm::PrintLabels,   &TBaseReportForm::PrintLabelsPdf,
                               &TBaseReportForm::PublishReport, &TBaseReportForm::ExportReport};
  TAusgabe &ausgabe = Ausgabe[art];
  if (FLinesInUse)
    return ausgabe.LastOK = false;
  const QScopedValueRollback<bool> inUse(FLinesInUse, true), isTurn(FIsTurn, IsAutoReport && !byHand);
  const auto write = [&] {
    FollowChoice(art);
    (this->*outputs[art])();
  };
  ausgabe.LastOK = RunBusy(write, IsAutoReport && !ausgabe.ShowDialog && !byHand);
  if (IsAutoReport && ausgabe.LastOK)
    ausgabe.ShowDialog = false;
  return ausgabe.LastOK;
}

void TBaseReportForm::RunWithNewLines(const std::function<void()> &steps)
{
  if (IsWorkReport || IsAppendingReport)
    return RunDBStep([&] { RunWithTables(steps); });
  RefreshAuswahl();
  BuildReport(steps);
}

// The dialog is already that of the list which will be written: the user may have switched since the last build.
void TBaseReportForm::FollowChoice(TAusgabeArt art)
{
  const TReportIds ids = ReportIds();
  const bool isOther = FNextListe != FListe.ReportId || ids.ReportId != ReportWriter.ReportId;
  if (isOther && (art == agLabel || art == agLabelPdf || art == agExport))
    RunWithNewLines([] {});
}

void TBaseReportForm::AskUser(TAusgabeArt art, TBaseDlgForm &dialog)
{
  CopyFormIcon(MenuItemOf(art), &dialog);
  Require(dialog.ShowModal() == mrOk);
}

std::unique_ptr<TWartebox> TBaseReportForm::ShowBar(const MLText &label, int steps)
{
  auto box = std::make_unique<TWartebox>(this, label, FormCaption);
  box->InitBar(1, steps);
  if (!TQuietMessages::Current)
    box->Show();
  return box;
}

void TBaseReportForm::Upload(TAusgabeArt art, const TLayoutFile &layout, TWebServer &host,
                             const std::function<void()> &save)
{
  QStringList files;
  for (const TUploadFile &file : layout.UploadFiles)
    files += file.FileName;
  if (Ausgabe[art].ShowDialog) {
    AskUser(art, *CreateDlg<TVNWebServerDefForm>(this, files, host));
    save();
  }
  UploadFiles(this, files, host);
}

// --- the report

template <class TOutput> void TBaseReportForm::WriteReport()
{
  const TUrWKDaten *daten = Daten();
  TOutput output = daten ? TOutput(ReportWriter, daten->Bez, daten->RptZus1, daten->RptZus2, daten->RptPrintExtraLine)
                         : TOutput(ReportWriter, {}, {}, {}, false);
  if constexpr (std::derived_from<TOutput, TVNReportPrintBase>) {
    output.DoPrintHeader = PrintDoPrintHeader;
    output.ShowBox = !TQuietMessages::Current;
  }
  Require(output.Print());
}

void TBaseReportForm::PrintReport()
{
  if (Ausgabe[agDrucker].ShowDialog) {
    AskUser(agDrucker, *CreateDlg<TVNPrintDlgForm>(this, ReportWriter));
    ReportWriter.SavePrinterSettings();
  }
  if (!IsIdleTurn())
    WriteReport<TVNReportPrint>();
}

void TBaseReportForm::PrintReportPdf()
{
  if (Ausgabe[agPdf].ShowDialog) {
    AskUser(agPdf, *CreateDlg<TVNPrintPdfForm>(this, ReportWriter));
    ReportWriter.SavePdfSettings();
  }
  WriteReport<TVNReportPrintPDF>();
  if (ReportWriter.PdfToWeb)
    Upload(agPdf, ReportWriter, ReportWriter.PdfHost, [this] { ReportWriter.SavePdfSettings(); });
}

void TBaseReportForm::PublishReport()
{
  if (Ausgabe[agPublish].ShowDialog) {
    AskUser(agPublish, *CreateDlg<TVNPublishForm>(this, ReportWriter));
    ReportWriter.SavePublishSettings();
  }
  if (ReportWriter.PublishTyp == TPublishTyp::TXT)
    WriteReport<TVNReportTxt>();
  else
    WriteReport<TVNReportHTML>();
  if (ReportWriter.PublishToWeb)
    Upload(agPublish, ReportWriter, ReportWriter.PublishHost, [this] { ReportWriter.SavePublishSettings(); });
}

// --- labels; their outputs read the settings from the file

void TBaseReportForm::PrintLabels()
{
  if (Ausgabe[agLabel].ShowDialog) {
    AskUser(agLabel, *CreateDlg<TVNLabelPrintDlgForm>(this, LabelLayout));
    Require(LabelLayout.SavePrinterSettings());
  }
  TVNLabelPrintout output(ReportWriter.ListTitel, LabelLayout);
  output.ShowBox = Ausgabe[agLabel].ShowDialog;
  WriteLabels(output);
}

void TBaseReportForm::PrintLabelsPdf()
{
  if (Ausgabe[agLabelPdf].ShowDialog) {
    AskUser(agLabelPdf, *CreateDlg<TVNLabelPrintPdfForm>(this, LabelLayout));
    Require(LabelLayout.SavePdfSettings());
  }
  TVNLabelPrintPDF output(ReportWriter.ListTitel, LabelLayout);
  output.ShowBox = Ausgabe[agLabelPdf].ShowDialog;
  WriteLabels(output);
  if (LabelLayout.PdfToWeb && !IsIdleTurn())
    Upload(agLabelPdf, LabelLayout, LabelLayout.PdfHost, [this] { LabelLayout.SavePdfSettings(); });
}

void TBaseReportForm::WriteLabels(TVNLabelPrintBase &output)
{
  const QScopedValueRollback<TVNLabelPrintBase *> printout(LabelPrintout, &output);
  RunWithNewLines([this] { LoadLabels(); });
  if (!IsIdleTurn())
    Require(output.Print());
}

void TBaseReportForm::LoadLabels()
{
  const QList<TReportZeile> lines = ReportWriter.ZeilenListe; // a log may grow meanwhile
  const auto box = ShowBar("Etiketten werden erstellt", lines.size());
  for (const TReportZeile &line : lines) {
    box->StepStatus(true);
    if (line.zTyp == ztHeader)
      LabelPrintout->WriteNewHeader(line.IdNr);
    if (line.zTyp != rpt_ztLabel || line.IdNr < 0)
      continue;
    LabelPrintout->WriteNewLabel();
    if (Daten())
      LabelPrintout->WriteFeld(Daten()->Bez, fidWettkampf);
    LoadLabelPrint(line.IdNr);
  }
}

void TBaseReportForm::LoadLabelPrint(int)
{
  FehlerDlgAbort(this, "Interner Fehler: Abstrakte Methode");
}

void TBaseReportForm::OfferLabelFelder(const QList<int> &feldIds)
{
  for (const int feldId : feldIds)
    LabelLayout.InsertFeldDef(FindFeldInfo(feldId)->Caption, feldId);
}

void TBaseReportForm::WriteLabelFelder(const TFelder &felder)
{
  for (const TFeldWert &feld : felder)
    LabelPrintout->WriteFeld(feld.Text, feld.FeldId, feld.Index);
}

// --- e-mail

void TBaseReportForm::UseEMails(int emailReportId)
{
  const std::pair<TVNMenuItem *, TEMailTyp> items[] = {
      {miSendEMailsHTML, emHTML}, {miSendEMailsPDF, emPdf}, {miSendEMailsLabelsPDF, emLabelPdf}};
  for (const auto &[item, typ] : items)
    Connect(item, &QAbstractButton::clicked, this, [this, emailReportId, typ = typ] {
      if (CreateEMailFiles(typ) && MainForm())
        SendFormMessage(MainForm(), TFormMsg::EMailReport, emailReportId, this);
    });
  miSendEMails->show();
}

bool TBaseReportForm::CreateEMailFiles(TEMailTyp typ)
{
  const QScopedValueRollback<bool> inUse(FLinesInUse, true);
  ReportWriter.UploadFiles.clear();
  LabelLayout.UploadFiles.clear();
  const TAusgabeArt art = typ == emHTML ? agPublish : typ == emPdf ? agPdf : agLabelPdf;
  return Ausgabe[art].LastOK = RunBusy([&] {
           FollowChoice(art);
           WriteEMailFiles(typ);
         });
}

void TBaseReportForm::WriteEMailFiles(TEMailTyp typ)
{
  const auto ask = [this](TAusgabeArt art, auto dialog) {
    dialog->SetSendEMail();
    AskUser(art, *dialog);
  };
  if (typ == emHTML) {
    ask(agPublish, CreateDlg<TVNPublishForm>(this, ReportWriter));
    ReportWriter.SavePublishSettings();
    const QScopedValueRollback<bool> ownStyles(ReportWriter.HTMLCSSinSeiten, true);
    WriteReport<TVNReportHTML>();
  } else if (typ == emPdf) {
    ask(agPdf, CreateDlg<TVNPrintPdfForm>(this, ReportWriter));
    ReportWriter.SavePdfSettings();
    WriteReport<TVNReportPrintPDF>();
  } else {
    ask(agLabelPdf, CreateDlg<TVNLabelPrintPdfForm>(this, LabelLayout));
    Require(LabelLayout.SavePdfSettings());
    TVNLabelPrintPDF output(ReportWriter.ListTitel, LabelLayout);
    output.IsSendEMail = true;
    WriteLabels(output);
  }
}
