#pragma once

#include "platform/canvas/Printers.h"
#include "shell/forms/BaseDlgForm.h"

class TVNReportWriter;

// "Bericht drucken": printer, paper and page. OK stores them in the writer; the caller writes the layout file.
class TVNPrintDlgForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  TVNPrintDlgForm(QWidget *owner, TVNReportWriter &writer);
  void SetSettingsOnly(); // "OK" in place of "Drucken"

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;

private:
  TVNReportWriter &FWriter;
  QList<TscPaperInfo> DmPapers;
  QList<TPrinterBin> DmBins;
  TVNCombobox *fld_DruckerName, *fld_DmPaper, *fld_Orientation, *fld_DmBin;
  TVNButton *btn_DruckerEinstellen;
  TVNLabel *fld_Info, *fld_Size;
  TVNCheckbox *fld_DrSeitenTrennen;
  TVNSpinEdit *fld_DrKopien, *fld_DrORand, *fld_DrURand, *fld_DrLRand, *fld_DrRRand;

  TPrinterInfo SelectedPrinter() const;
  void ShowPrinter(); // after another one was chosen
  void ShowSize();
  void btn_DruckerEinstellenClick();
};

// Fills a list and chooses the number, else 9, else the first entry. An empty list is disabled.
void FillNumberList(TVNCombobox *list, const QStringList &names, const QList<int> &numbers, int number);
