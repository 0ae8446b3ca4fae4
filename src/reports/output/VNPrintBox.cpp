/*
 * Shows what is being printed and where, and turns a click on "Abbruch" into the end of the
 * output. The printing code has to call CheckAborted between its steps, as nothing else stops it.
 */
#include "reports/output/VNPrintBox.h"
#include "platform/windows/Feedback.h"

TVNPrintBox::TVNPrintBox(QWidget *owner, const QString &title, const QString &printerName)
    : TBaseDlgForm(owner),
      FTitle(title),
      FPrinterName(printerName)
{
  setWindowModality(Qt::WindowModal); // the list must not change or close while it is drawn
}

void TVNPrintBox::BuildControls(TBuild &page)
{
  setWindowTitle("Ausdruck laeuft ...");
  page.Add<TVNLabel>("lbl_Text1", "Drucke");
  page.Add(VN(fld_Titel));
  page.Add(VN(fld_DruckerName));
}

void TVNPrintBox::DoInit()
{
  btn_OK->hide();
  btn_Cancel->setText(MLTranslate("Abbruch"));
  fld_Titel->setText(FTitle);
  fld_DruckerName->setText(MLTranslate("auf") + ' ' + FPrinterName);
}

void TVNPrintBox::Show()
{
  show();
  ProcessMessages();
}

void TVNPrintBox::ShowKopie(int kopieNr, int anzKopien)
{
  fld_Titel->setText(QString("%1 (%2/%3)").arg(FTitle).arg(kopieNr).arg(anzKopien));
}

void TVNPrintBox::CheckAborted()
{
  // The click is handled in here: reject runs inside this call and sets IsAborted, which is read
  // right afterwards.
  ProcessMessages();
  if (IsAborted)
    Abort();
}

void TVNPrintBox::reject()
{
  IsAborted = true;
  TBaseDlgForm::reject();
  MeldungDlg(parentWidget(), FTitle, "Ausdruck abgebrochen");
}
