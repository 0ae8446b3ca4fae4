/*
 * Declares the form that edits the PDF settings of a label layout; it keeps a reference, so the
 * layout must outlive the form.
 */
#pragma once

#include "reports/output/PdfSettingsForm.h"

class TVNLabelLayout;

// "Etiketten als PDF ausgeben"
class TVNLabelPrintPdfForm : public TPdfSettingsForm
{
  Q_OBJECT
public:
  TVNLabelPrintPdfForm(QWidget *owner, TVNLabelLayout &labelLayout);

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;

private:
  TVNLabelLayout &FLabelLayout;
  TVNLabel *fld_LabelName;
  TVNSpinEdit *fld_AnzSpalten, *fld_AnzReihen;
};
