#include "reports/output/PdfSettingsForm.h"
#include "foundation/settings/AppCfg.h"
#include "reports/output/OutputFiles.h"

static const char PdfExtension[] = ".pdf";
static const int PdfSizes[] = {psA4, psA5, psA3, psLetter, psLegal}; // in the order of the list
static const int MinMarginMM = 7;                                    // printers of other people leave that much free

TPdfSettingsForm::TPdfSettingsForm(QWidget *owner, TLayoutFile &layout)
    : TBaseDlgForm(owner),
      FLayout(layout)
{
}

void TPdfSettingsForm::BuildFile(TBuild &page)
{
  TBuild file = page.Panel("gb_Datei", "Datei");
  file.Add(VN(fld_Dateiname));
  fld_Dateiname->SetRightButton("DateiAuswaehlen", "Datei auswaehlen");
  fld_Dateiname->setMinimumWidth(420);
  Connect(fld_Dateiname, &TVNCustomEdit::RightButtonClick, this, &TPdfSettingsForm::SelectFile);
  file.Add(VN(fld_PdfUniqueFileNames), "Eindeutige Dateinamen mit Zeitstempel");
  file.Add(VN(fld_DateienTrennen), "Getrennte Dateien");
  file.Add(VN(fld_PdfToWeb), "Dateien ins Internet hochladen");
}

void TPdfSettingsForm::BuildPaper(TBuild &group)
{
  group.Add(VN(fld_Size), "Blattgroesse");
  group.Beside(VN(fld_Orientation), "Format");
}

void TPdfSettingsForm::BuildMargins(TBuild &group, const MLText &caption)
{
  group.Add<TVNLabel>("lbl_Raender", caption);
  group.Add(VN(fld_PdfORand), "Oben");
  group.Beside(VN(fld_PdfURand), "Unten");
  group.Beside(VN(fld_PdfLRand), "Links");
  group.Beside(VN(fld_PdfRRand), "Rechts");
  for (const TMargin &margin : GetMargins())
    margin.Field->SetRange(0, 99);
}

QList<TPdfSettingsForm::TMargin> TPdfSettingsForm::GetMargins() const
{
  return {{fld_PdfORand, FLayout.PdfORand},
          {fld_PdfURand, FLayout.PdfURand},
          {fld_PdfLRand, FLayout.PdfLRand},
          {fld_PdfRRand, FLayout.PdfRRand}};
}

void TPdfSettingsForm::DoInit()
{
  fld_Dateiname->setText(FLayout.PdfFileNAme.isEmpty() && AppCfg ? AppCfg->aktDatenVerz : FLayout.PdfFileNAme);
  fld_PdfUniqueFileNames->setChecked(FLayout.PdfUniqueFileNames);
  fld_DateienTrennen->setChecked(FLayout.PdfDateienTrennen);
  fld_PdfToWeb->setChecked(FLayout.PdfToWeb);
  fld_Size->addItems({MLTranslate("pdf_A4"), MLTranslate("pdf_A5"), MLTranslate("pdf_A3"), MLTranslate("pdf_Letter"),
                      MLTranslate("pdf_Legal")});
  const int size = int(std::find(std::begin(PdfSizes), std::end(PdfSizes), FLayout.PdfSize) - std::begin(PdfSizes));
  fld_Size->setCurrentIndex(size < fld_Size->count() ? size : 0);
  fld_Orientation->addItems({MLTranslate("Hoch"), MLTranslate("Quer")});
  fld_Orientation->setCurrentIndex(FLayout.PdfOrientation);
  for (const TMargin &margin : GetMargins())
    margin.Field->SetValue(margin.Tenths / 10);
}

void TPdfSettingsForm::SetSendEMail()
{
  IsSendEMail = true;
  fld_PdfToWeb->hide();
  fld_DateienTrennen->setChecked(true);
  fld_DateienTrennen->setEnabled(false);
}

void TPdfSettingsForm::SelectFile()
{
  if (QString name = fld_Dateiname->text(); SelectOutputFile(this, name, PdfExtension))
    fld_Dateiname->setText(name);
}

void TPdfSettingsForm::EingabePruefen()
{
  CheckFeldEingabe(fld_Dateiname);
  for (const TMargin &margin : GetMargins())
    CheckFeldEingabe(margin.Field);
  AbortOnFehler();
  CheckDateiname();
  AbortOnFehler();
  CheckMargins();
}

// Attachments need room for more in their names.
void TPdfSettingsForm::CheckDateiname()
{
  QString name = fld_Dateiname->text();
  const int maxLength = fld_PdfUniqueFileNames->isChecked() ? 76 : 94;
  if (const MLText fault = CheckOutputName(name, PdfExtension); !fault.isEmpty())
    AddFeldFehler(fld_Dateiname, fault);
  else if (IsSendEMail && name.size() > maxLength)
    AddFeldFehler(fld_Dateiname, "Ordner-/Dateiname zu lang");
  else
    fld_Dateiname->setText(name);
}

void TPdfSettingsForm::CheckMargins()
{
  QList<TVNSpinEdit *> small;
  for (const TMargin &margin : GetMargins())
    if (margin.Field->Value() < MinMarginMM)
      small.append(margin.Field);
  if (small.isEmpty() ||
      FrageDlg(this, "Raender zu klein fuer PDF",
               "Um Probleme beim Ausdruck zu vermeiden, sollte die PDF-Datei Raender von mind. 7mm haben.\\\\nWeiter?"))
    return;
  for (TVNSpinEdit *field : small)
    AddFeldFehler(field, "Rand 7mm!");
}

void TPdfSettingsForm::DoOK()
{
  FLayout.PdfFileNAme = fld_Dateiname->text();
  FLayout.PdfUniqueFileNames = fld_PdfUniqueFileNames->isChecked();
  FLayout.PdfDateienTrennen = fld_DateienTrennen->isChecked();
  FLayout.PdfToWeb = fld_PdfToWeb->isChecked() && !IsSendEMail;
  FLayout.PdfSize = PdfSizes[std::max(0, fld_Size->currentIndex())];
  FLayout.PdfOrientation = fld_Orientation->currentIndex() == 1 ? poLandscape : poPortrait;
  for (const TMargin &margin : GetMargins())
    margin.Tenths = margin.Field->Value() * 10;
}

void TPdfSettingsForm::reject()
{
  FLayout.PdfToWeb = false;
  TBaseDlgForm::reject();
}
