#pragma once

#include "platform/canvas/Printers.h"
#include "shell/forms/BaseDlgForm.h"

class TLayoutFile;

// What the print dialogs of reports and labels share: printer, paper and the fields of the margins. OK stores printer
// and paper in the layout; the caller writes the layout file.
class TPrinterSettingsForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  TPrinterSettingsForm(QWidget *owner, TLayoutFile &layout);
  void SetSettingsOnly(); // "OK" in place of "Drucken"

protected:
  void BuildPrinter(TBuild &page, const MLText &sizeHint = "Blattgroesse");
  void BuildMargins(TBuild &sheet, const MLText &caption);
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;
  TPrinterInfo SelectedPrinter() const;
  virtual void ShowSize();

  TVNSpinEdit *fld_DrORand, *fld_DrURand, *fld_DrLRand, *fld_DrRRand;

private:
  TLayoutFile &FLayout;
  QList<TscPaperInfo> DmPapers;
  QList<TPrinterBin> DmBins;
  TVNCombobox *fld_DruckerName, *fld_DmPaper, *fld_Orientation, *fld_DmBin;
  TVNButton *btn_DruckerEinstellen;
  TVNLabel *fld_Info, *fld_Size;

  void ShowPrinter(); // after another one was chosen
  void btn_DruckerEinstellenClick();
};

// Fills a list and chooses the number, else 9, else the first entry. An empty list is disabled.
void FillNumberList(TVNCombobox *list, const QStringList &names, const QList<int> &numbers, int number);
