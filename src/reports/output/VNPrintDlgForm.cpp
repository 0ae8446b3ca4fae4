#include "reports/output/VNPrintDlgForm.h"
#include "foundation/report/VNReportWriter.h"
#include "reports/output/PrinterOptionsForm.h"

TVNPrintDlgForm::TVNPrintDlgForm(QWidget *owner, TVNReportWriter &writer)
    : TBaseDlgForm(owner),
      FWriter(writer)
{
}

void TVNPrintDlgForm::BuildControls(TBuild &page)
{
  setWindowTitle("Bericht drucken");
  HelpContext = 10120;
  TBuild printer = page.Panel("gb_Drucker", "Drucker");
  printer.Add(VN(fld_DruckerName), "Drucker", "", &TVNPrintDlgForm::ShowPrinter);
  printer.Beside(VN(btn_DruckerEinstellen), "", "Weitere Eigenschaften des Druckers",
                 &TVNPrintDlgForm::btn_DruckerEinstellenClick);
  printer.Add(VN(fld_Info));
  printer.Add(VN(fld_DmPaper), "Papierformat", "", &TVNPrintDlgForm::ShowSize);
  printer.Beside(VN(fld_Size), "", "Blattgroesse");
  printer.Add(VN(fld_Orientation), "Papierausrichtung", "", &TVNPrintDlgForm::ShowSize);
  printer.Add(VN(fld_DmBin), "Papierzufuhr");

  TBuild sheet = page.Panel("gb_Seite", "Seiteneinstellungen");
  sheet.Add(VN(fld_DrSeitenTrennen), "Seiten trennen");
  sheet.Add(VN(fld_DrKopien), "Kopien:");
  sheet.Add<TVNLabel>("lbl_Raender", "Raender in mm");
  sheet.Add(VN(fld_DrORand), "Oben");
  sheet.Beside(VN(fld_DrURand), "Unten");
  sheet.Beside(VN(fld_DrLRand), "Links");
  sheet.Beside(VN(fld_DrRRand), "Rechts");
  fld_DrKopien->SetRange(1, 99);
  for (TVNSpinEdit *margin : {fld_DrORand, fld_DrURand, fld_DrLRand, fld_DrRRand})
    margin->SetRange(0, 99);
}

void TVNPrintDlgForm::DoInit()
{
  btn_OK->setText(MLTranslate("Drucken"));
  const QSignalBlocker noPrinter(fld_DruckerName), noOrientation(fld_Orientation);
  fld_Orientation->addItems({MLTranslate("Hoch"), MLTranslate("Quer")});
  fld_Orientation->setCurrentIndex(FWriter.Orientation);
  fld_DruckerName->addItems(PrinterNames());
  fld_DruckerName->setCurrentText(FWriter.SelectPrinter().Name);
  fld_DruckerName->setEnabled(fld_DruckerName->count() > 0);
  ShowPrinter();
  fld_DrSeitenTrennen->setChecked(FWriter.SeitenTrennen);
  fld_DrKopien->SetValue(FWriter.Kopien);
  fld_DrORand->SetValue(FWriter.ORand / 10);
  fld_DrURand->SetValue(FWriter.URand / 10);
  fld_DrLRand->SetValue(FWriter.LRand / 10);
  fld_DrRRand->SetValue(FWriter.RRand / 10);
}

void TVNPrintDlgForm::SetSettingsOnly()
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

void TVNPrintDlgForm::ShowPrinter()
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
  FillNumberList(fld_DmPaper, papers, paperNumbers, FWriter.DmPaper);
  FillNumberList(fld_DmBin, bins, binNumbers, FWriter.DmBin);
  fld_Info->setText(GetPrinterPort(name));
  btn_DruckerEinstellen->setEnabled(!GetPrinterOptions(name).isEmpty());
  ShowSize();
}

TPrinterInfo TVNPrintDlgForm::SelectedPrinter() const
{
  const int paper = fld_DmPaper->currentIndex(), bin = fld_DmBin->currentIndex();
  return SelectPrinter(fld_DruckerName->currentText(), fld_Orientation->currentIndex() == 1 ? poLandscape : poPortrait,
                       paper < 0 ? -1 : DmPapers[paper].FDMPaper, bin < 0 ? -1 : DmBins[bin].Number);
}

void TVNPrintDlgForm::ShowSize()
{
  const TPrinterInfo printer = SelectedPrinter();
  fld_Size->setText(QString("%1 x %2 %3")
                        .arg(printer.PrintableWidthMM())
                        .arg(printer.PrintableHeightMM())
                        .arg(MLTranslate("mm_Millimeter")));
}

void TVNPrintDlgForm::btn_DruckerEinstellenClick()
{
  RunDlg<TPrinterOptionsForm>(this, fld_DruckerName->currentText());
}

void TVNPrintDlgForm::EingabePruefen()
{
  for (TVNSpinEdit *field : {fld_DrKopien, fld_DrORand, fld_DrURand, fld_DrLRand, fld_DrRRand})
    CheckFeldEingabe(field);
}

void TVNPrintDlgForm::DoOK()
{
  const int paper = fld_DmPaper->currentIndex(), bin = fld_DmBin->currentIndex();
  if (fld_DruckerName->count() > 0) { // a laptop away from its printer keeps the choice
    FWriter.Drucker = fld_DruckerName->currentText();
    FWriter.DmPaper = paper < 0 ? -1 : DmPapers[paper].FDMPaper;
    FWriter.DmBin = bin < 0 ? -1 : DmBins[bin].Number;
  }
  FWriter.Orientation = fld_Orientation->currentIndex() == 1 ? poLandscape : poPortrait;
  FWriter.SeitenTrennen = fld_DrSeitenTrennen->isChecked();
  FWriter.Kopien = fld_DrKopien->Value();
  FWriter.ORand = fld_DrORand->Value() * 10;
  FWriter.URand = fld_DrURand->Value() * 10;
  FWriter.LRand = fld_DrLRand->Value() * 10;
  FWriter.RRand = fld_DrRRand->Value() * 10;
}
