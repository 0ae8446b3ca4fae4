#pragma once

#include "foundation/report/LayoutFile.h"
#include "reports/output/OutputFileForm.h"

// What the PDF dialogs of reports and labels share: the file, the paper and its margins. OK stores them in the layout;
// the caller writes the layout file.
class TPdfSettingsForm : public TOutputFileForm
{
  Q_OBJECT
public:
  TPdfSettingsForm(QWidget *owner, TLayoutFile &layout);
  void SetSendEMail() override;

protected:
  void BuildFile(TBuild &page);
  void BuildPaper(TBuild &group);
  void BuildMargins(TBuild &group, const MLText &caption);
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;

  TVNCheckbox *fld_DateienTrennen;
  TVNCombobox *fld_Size, *fld_Orientation;
  TVNSpinEdit *fld_PdfORand, *fld_PdfURand, *fld_PdfLRand, *fld_PdfRRand;

  bool AreMarginsGiven = false; // by a sheet of labels: small ones are no mistake

private:
  TLayoutFile &FLayout;
  struct TMargin {
    TVNSpinEdit *Field;
    int &Tenths;
    bool IsChanged() const { return Field->Value() != Tenths / 10; }
  };
  QList<TMargin> GetMargins() const;
  void CheckMargins();
};
