#include "reports/output/PrinterOptionsForm.h"

TPrinterOptionsForm::TPrinterOptionsForm(QWidget *owner, const QString &printerName)
    : TBaseDlgForm(owner),
      FPrinterName(printerName),
      FOptions(GetPrinterOptions(printerName))
{
}

void TPrinterOptionsForm::BuildControls(TBuild &page)
{
  for (const TPrinterOption &option : FOptions) {
    FLists.append(page.Add<TVNCombobox>(("fld_" + option.Key).constData(), option.Name));
    for (const TPrinterOption::TChoice &choice : option.Choices) {
      FLists.last()->addItem(choice.Name, choice.Key);
      if (choice.Key == option.Value)
        FLists.last()->setCurrentIndex(FLists.last()->count() - 1);
    }
  }
}

void TPrinterOptionsForm::TranslateTexts()
{
  setWindowTitle(FPrinterName);
}

void TPrinterOptionsForm::DoOK()
{
  for (int i = 0; i < FOptions.size(); ++i)
    FOptions[i].Value = FLists[i]->currentData().toByteArray();
  SetPrinterOptions(FPrinterName, FOptions);
}
