#pragma once

#include "platform/canvas/Printers.h"
#include "shell/forms/BaseDlgForm.h"

// The further properties of a printer, as the printer itself names them. They hold until the program ends.
class TPrinterOptionsForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  TPrinterOptionsForm(QWidget *owner, const QString &printerName);

protected:
  void BuildControls(TBuild &page) override;
  void TranslateTexts() override;
  void DoOK() override;

private:
  const QString FPrinterName;
  QList<TPrinterOption> FOptions;
  QList<TVNCombobox *> FLists; // one for each option
};
