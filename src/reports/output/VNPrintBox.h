#pragma once

#include "shell/forms/BaseDlgForm.h"

// Stands on the screen while a printer output works, and lets the user cancel it. Not modal: the output goes on and
// asks.
//
//     TDlg<TVNPrintBox> box = CreateDlg<TVNPrintBox>(form, title, printerName);
//     box->Show();
//     ... draw a page ...
//     box->CheckAborted(); // ends the output once the user has cancelled
class TVNPrintBox : public TBaseDlgForm
{
  Q_OBJECT
public:
  TVNPrintBox(QWidget *owner, const QString &title, const QString &printerName);
  void Show();
  void ShowKopie(int kopieNr, int anzKopien); // "Startliste (2/3)"
  void CheckAborted();                        // lets pending events run
  bool IsAborted = false;

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void DoOK() override {}
  void reject() override;

private:
  const QString FTitle, FPrinterName;
  TVNLabel *fld_Titel, *fld_DruckerName;
};
