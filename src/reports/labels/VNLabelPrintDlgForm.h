#pragma once

#include "reports/output/PrinterSettingsForm.h"

class TVNLabelLayout;

// "Etiketten drucken": printer, paper and the labels on a sheet. OK stores them in the layout; the caller writes the
// layout file.
class TVNLabelPrintDlgForm : public TPrinterSettingsForm
{
  Q_OBJECT
public:
  TVNLabelPrintDlgForm(QWidget *owner, TVNLabelLayout &labelLayout);

  int LabelWidthMM = -1, LabelHeightMM = -1;

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;
  void ShowSize() override;

private:
  void StoreSheet(TVNLabelLayout &layout) const;
  void ShowLabelSize();

  TVNLabelLayout &LabelLayout;
  TVNLabel *fld_LabelName, *fld_LabelSize;
  TVNSpinEdit *fld_AnzSpalten, *fld_AnzReihen;
};
