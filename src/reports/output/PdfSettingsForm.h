#pragma once

#include "foundation/report/LayoutFile.h"
#include "shell/forms/BaseDlgForm.h"

// What the PDF dialogs of reports and labels share: the file, the paper and its margins. OK stores them in the layout;
// the caller writes the layout file.
class TPdfSettingsForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  TPdfSettingsForm(QWidget *owner, TLayoutFile &layout);
  virtual void SetSendEMail(); // every group gets a file of its own, which is not uploaded

protected:
  void BuildFile(TBuild &page);
  void BuildPaper(TBuild &group);
  void BuildMargins(TBuild &group, const MLText &caption);
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;
  void reject() override;

  TVNTextEdit *fld_Dateiname;
  TVNCheckbox *fld_PdfUniqueFileNames, *fld_DateienTrennen, *fld_PdfToWeb;
  TVNCombobox *fld_Size, *fld_Orientation;
  TVNSpinEdit *fld_PdfORand, *fld_PdfURand, *fld_PdfLRand, *fld_PdfRRand;
  bool IsSendEMail = false;

private:
  TLayoutFile &FLayout;
  struct TMargin {
    TVNSpinEdit *Field;
    int &Tenths;
  };
  QList<TMargin> GetMargins() const;
  void SelectFile();
  void CheckDateiname();
  void CheckMargins();
};
