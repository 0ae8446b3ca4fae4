/*
 * Declares the course import dialog, which offers OCAD and Condes text files beside XML and CSV.
 * The layout id is compared only when the CSV button is checked.
 */
#pragma once

#include "imports/BahnText.h"
#include "imports/windows/OLImportBaseForm.h"

class TZRBahnImportForm : public TOLImportBaseForm
{
  Q_OBJECT
public:
  using TOLImportBaseForm::TOLImportBaseForm;

protected:
  void BuildWahl(TBuild &page) override;
  void BuildWeitereFormate(TBuild &format) override;
  void DoInit() override;
  void EingabePruefen() override;
  QString CSVId() const override { return "0015_V12"; }
  QString &Dateiname() override;

private:
  TBahnFormat Format() const;

  TVNRadioButton *rb_Condes, *rb_OCAD;
  QString CondesTxtFilename, OCADTxtFilename;
};
