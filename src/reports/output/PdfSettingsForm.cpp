#include "reports/output/PdfSettingsForm.h"
#include "reports/output/MissingPictures.h"
#include "reports/output/PdfPage.h"

static const char PdfExtension[] = ".pdf";
static const int MinMarginMM = 7; // printers of other people leave that much free

TPdfSettingsForm::TPdfSettingsForm(QWidget *owner, TLayoutFile &layout)
    : TOutputFileForm(owner, layout.PdfUniqueFileNames, layout.PdfToWeb),
      FLayout(layout)
{
}

void TPdfSettingsForm::BuildFile(TBuild &page)
{
  BuildMissingPictures(page, FLayout);
  TOutputFileForm::BuildFile(page, "fld_PdfUniqueFileNames", "fld_PdfToWeb")
      .Add(VN(fld_DateienTrennen), "Getrennte Dateien");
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
  ShowFile(FLayout.PdfFileNAme, PdfExtension);
  fld_DateienTrennen->setChecked(FLayout.PdfDateienTrennen);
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
  TOutputFileForm::SetSendEMail();
  fld_DateienTrennen->setChecked(true);
  fld_DateienTrennen->setEnabled(false);
}

void TPdfSettingsForm::EingabePruefen()
{
  for (const TMargin &margin : GetMargins())
    CheckFeldEingabe(margin.Field);
  CheckDateiname();
  CheckMargins();
}

void TPdfSettingsForm::CheckMargins()
{
  QList<TVNSpinEdit *> small;
  for (const TMargin &margin : GetMargins())
    if (margin.Field->Value() < MinMarginMM && (margin.IsChanged() || !AreMarginsGiven))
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
  FLayout.PdfDateienTrennen = fld_DateienTrennen->isChecked();
  FLayout.PdfSize = PdfSizes[std::max(0, fld_Size->currentIndex())];
  FLayout.PdfOrientation = fld_Orientation->currentIndex() == 1 ? poLandscape : poPortrait;
  for (const TMargin &margin : GetMargins())
    if (margin.IsChanged())
      margin.Tenths = margin.Field->Value() * 10;
}
