#pragma once

#include "reports/output/OutputFileForm.h"

class TVNReportWriter;

// "Bericht publizieren": as HTML or text. OK stores the choices in the writer; the caller writes the layout file.
class TVNPublishForm : public TOutputFileForm
{
  Q_OBJECT
public:
  TVNPublishForm(QWidget *owner, TVNReportWriter &writer);
  void SetSendEMail() override;

protected:
  void BuildControls(TBuild &page) override;
  void EingabePruefen() override { CheckDateiname(); }
  void DoOK() override;

private:
  void UpdateControls();

  TVNReportWriter &ReportWriter;
  TVNRadioButton *rb_HTML, *rb_Txt;
  TVNCheckbox *fld_SeitenTrennen, *fld_ColorEven, *fld_HTMLExportUTF8, *fld_InsertTabs;
};
