#include "reports/output/PrinterSettingsForm.h"
#include "foundation/report/LayoutFile.h"
#include "reports/output/MissingPictures.h"
#include "reports/output/PrinterOptionsForm.h"

TPrinterSettingsForm::TPrinterSettingsForm(QWidget *owner, TLayoutFile &layout)
    : TBaseDlgForm(owner),
      FLayout(layout)
{
}

void TPrinterSettingsForm::BuildPrinter(TBuild &page, const MLText &sizeHint)
{
  BuildMissingPictures(page, FLayout);
  TBuild printer = page.Panel("gb_Drucker", "Drucker");
  printer.Add(VN(fld_DruckerName), "Drucker", "", &TPrinterSettingsForm::ShowPrinter);
  printer.Beside(VN(btn_DruckerEinstellen), "", "Weitere Eigenschaften des Druckers",
                 &TPrinterSettingsForm::btn_DruckerEinstellenClick);
  printer.Add(VN(fld_Info));
  printer.Add(VN(fld_DmPaper), "Papierformat", "", &TPrinterSettingsForm::ShowSize);
  printer.Beside(VN(fld_Size), "", sizeHint);
  printer.Add(VN(fld_Orientation), "Papierausrichtung", "", &TPrinterSettingsForm::ShowSize);
  printer.Add(VN(fld_DmBin), "Papierzufuhr");
}

void TPrinterSettingsForm::BuildMargins(TBuild &sheet, const MLText &caption)
{
  sheet.Add<TVNLabel>("lbl_Raender", caption);
  sheet.Add(VN(fld_DrORand), "Oben");
  sheet.Beside(VN(fld_DrURand), "Unten");
  sheet.Beside(VN(fld_DrLRand), "Links");
  sheet.Beside(VN(fld_DrRRand), "Rechts");
  for (TVNSpinEdit *margin : {fld_DrORand, fld_DrURand, fld_DrLRand, fld_DrRRand})
    margin->SetRange(0, 99);
}

void TPrinterSettingsForm::DoInit()
{
  btn_OK->setText(MLTranslate("Drucken"));
  const QSignalBlocker noPrinter(fld_DruckerName), noOrientation(fld_Orientation);
  fld_Orientation->addItems({MLTranslate("Hoch"), MLTranslate("Quer")});
  fld_Orientation->setCurrentIndex(FLayout.Orientation);
  fld_DruckerName->addItems(PrinterNames());
  fld_DruckerName->setCurrentText(FLayout.SelectPrinter().Name);
  fld_DruckerName->setEnabled(fld_DruckerName->count() > 0);
  ShowPrinter();
}

void TPrinterSettingsForm::SetSettingsOnly()
{
  btn_OK->setText(MLTranslate("OK"));
}

void FillNumberList(TVNCombobox *list, const QStringList &names, const QList<int> &numbers, int number)
{
  const QSignalBlocker quiet(list);
  list->clear();
  list->addItems(names);
  int index = numbers.indexOf(number);
  if (index < 0)
    index = std::max(0, int(numbers.indexOf(9)));
  list->setCurrentIndex(numbers.isEmpty() ? -1 : index);
  list->setEnabled(!numbers.isEmpty());
  if (TVNLabel *label = LabelOf(list))
    label->setEnabled(!numbers.isEmpty());
}

void TPrinterSettingsForm::ShowPrinter()
{
  const QString name = fld_DruckerName->currentText();
  DmPapers = GetPaperList(name);
  DmBins = GetBinList(name);
  QStringList papers, bins;
  QList<int> paperNumbers, binNumbers;
  for (const TscPaperInfo &paper : DmPapers) {
    papers += paper.FName;
    paperNumbers += paper.FDMPaper;
  }
  for (const TPrinterBin &bin : DmBins) {
    bins += bin.Name;
    binNumbers += bin.Number;
  }
  FillNumberList(fld_DmPaper, papers, paperNumbers, FLayout.DmPaper);
  FillNumberList(fld_DmBin, bins, binNumbers, FLayout.DmBin);
  fld_Info->setText(GetPrinterPort(name));
  btn_DruckerEinstellen->setEnabled(!GetPrinterOptions(name).isEmpty());
  ShowSize();
}

TPrinterInfo TPrinterSettingsForm::SelectedPrinter() const
{
  const int paper = fld_DmPaper->currentIndex(), bin = fld_DmBin->currentIndex();
  return SelectPrinter(fld_DruckerName->currentText(), fld_Orientation->currentIndex() == 1 ? poLandscape : poPortrait,
                       paper < 0 ? -1 : DmPapers[paper].FDMPaper, bin < 0 ? -1 : DmBins[bin].Number);
}

void TPrinterSettingsForm::ShowSize()
{
  const TPrinterInfo printer = SelectedPrinter();
  fld_Size->setText(QString("%1 x %2 %3")
                        .arg(printer.PrintableWidthMM())
                        .arg(printer.PrintableHeightMM())
                        .arg(MLTranslate("mm_Millimeter")));
}

void TPrinterSettingsForm::btn_DruckerEinstellenClick()
{
  RunDlg<TPrinterOptionsForm>(this, fld_DruckerName->currentText());
}

void TPrinterSettingsForm::EingabePruefen()
{
  for (TVNSpinEdit *margin : {fld_DrORand, fld_DrURand, fld_DrLRand, fld_DrRRand})
    CheckFeldEingabe(margin);
}

void TPrinterSettingsForm::DoOK()
{
  const int paper = fld_DmPaper->currentIndex(), bin = fld_DmBin->currentIndex();
  if (fld_DruckerName->count() > 0) { // a laptop away from its printer keeps the choice
    FLayout.Drucker = fld_DruckerName->currentText();
    FLayout.DmPaper = paper < 0 ? -1 : DmPapers[paper].FDMPaper;
    FLayout.DmBin = bin < 0 ? -1 : DmBins[bin].Number;
  }
  FLayout.Orientation = fld_Orientation->currentIndex() == 1 ? poLandscape : poPortrait;
}
