#include "reports/output/OutputFileForm.h"
#include "foundation/settings/AppCfg.h"
#include "platform/files/Paths.h"
#include "reports/output/OutputFiles.h"
#include "shell/forms/VNFileForm.h"

#include <QFileInfo>

TOutputFileForm::TOutputFileForm(QWidget *owner, bool &uniqueFileNames, bool &toWeb)
    : TBaseDlgForm(owner),
      FUniqueFileNames(uniqueFileNames),
      FToWeb(toWeb)
{
}

TBuild TOutputFileForm::BuildFile(TBuild &page, const char *uniqueName, const char *toWebName)
{
  TBuild file = page.Panel("gb_Datei", "Datei");
  file.Add(VN(fld_Dateiname));
  fld_Dateiname->SetRightButton("DateiAuswaehlen", "Datei auswaehlen");
  fld_Dateiname->setMinimumWidth(420);
  Connect(fld_Dateiname, &TVNCustomEdit::RightButtonClick, this, [this] {
    if (QString name = fld_Dateiname->text(); SelectFile(this, name, {aktExt}, false))
      fld_Dateiname->setText(name);
  });
  Link(file.Add(FUniqueBox, uniqueName, "Eindeutige Dateinamen mit Zeitstempel"), FUniqueFileNames);
  Link(file.Add(FToWebBox, toWebName, "Dateien ins Internet hochladen"), FToWeb);
  return file;
}

void TOutputFileForm::ShowFile(const QString &fileName, const QString &extension)
{
  const QString vorher = std::exchange(aktExt, extension);
  if (vorher == extension)
    return;
  if (const QString name = fld_Dateiname->text(); !name.isEmpty() && name != FShownDatei) { // what the user typed stays
    if (name.endsWith(vorher, Qt::CaseInsensitive))
      fld_Dateiname->setText(name.chopped(vorher.size()) + extension);
    return;
  }
  fld_Dateiname->setText(fileName.isEmpty() && AppCfg ? AppCfg->aktDatenVerz : fileName);
  FShownDatei = fld_Dateiname->text();
}

void TOutputFileForm::SetSendEMail()
{
  IsSendEMail = true;
  FToWebBox->setChecked(false);
  FToWebBox->hide();
}

// Attachments need room for more in their names.
void TOutputFileForm::CheckDateiname()
{
  CheckFeldEingabe(fld_Dateiname);
  AbortOnFehler();
  QString name = TypedFile(fld_Dateiname->text(), FShownDatei);
  const int maxLength = FUniqueBox->isChecked() ? 76 : 94;
  if (const MLText fault = CheckOutputName(name, aktExt); !fault.isEmpty())
    AddFeldFehler(fld_Dateiname, fault);
  else if (IsSendEMail && name.size() > maxLength)
    AddFeldFehler(fld_Dateiname, "Ordner-/Dateiname zu lang");
  else
    fld_Dateiname->setText(name);
  AbortOnFehler();
}

QString TOutputFileForm::Ordner() const
{
  return WithSlash(QFileInfo(fld_Dateiname->text()).path());
}

void TOutputFileForm::reject()
{
  FToWeb = false;
  TBaseDlgForm::reject();
}
