/*
 * Shows the title of a report and the file being written while an output runs. TFileStatus owns
 * the box for that time and creates none when it is unwanted or messages are quiet; its ShowFile
 * then does nothing.
 */
#include "reports/output/VNFilePrintBox.h"
#include "platform/windows/Feedback.h"
#include "platform/windows/QuietMessages.h"

TVNFilePrintBox::TVNFilePrintBox(QWidget *owner, const QString &title)
    : TBaseDlgForm(owner),
      FTitle(title)
{
  setWindowModality(Qt::WindowModal); // the list must not change or close while it is written
}

void TVNFilePrintBox::BuildControls(TBuild &page)
{
  setWindowTitle("Ausgabe laeuft ...");
  page.Add<TVNLabel>("lbl_Text1", "Schreibe");
  page.Add(VN(fld_Titel));
  page.Add<TVNLabel>("lbl_Text2", "in Datei");
  page.Add(VN(fld_ListDatei));
}

void TVNFilePrintBox::DoInit()
{
  BottomPanel->hide();
  fld_Titel->setText(FTitle);
}

void TVNFilePrintBox::ShowFile(const QString &fileName)
{
  fld_ListDatei->setText(fileName);
  show();
  // Lets the new file name be painted before the writing keeps the event loop busy again.
  ProcessMessages();
}

TFileStatus::TFileStatus(QWidget *owner, const QString &title, bool showBox)
{
  if (showBox && !TQuietMessages::Current)
    FBox.emplace(CreateDlg<TVNFilePrintBox>(owner, title));
}

void TFileStatus::ShowFile(const QString &fileName)
{
  if (FBox)
    (*FBox)->ShowFile(fileName);
}
