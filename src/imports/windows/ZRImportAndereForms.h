/*
 * Declares three dialogs that switch off what their formats lack. Without XML the base class
 * checks the CSV button.
 */
#pragma once

#include "imports/windows/OLImportBaseForm.h"

class TZRMldImportRanglisteForm : public TOLImportBaseForm
{
  Q_OBJECT
public:
  using TOLImportBaseForm::TOLImportBaseForm;

protected:
  void BuildWahl(TBuild &page) override;
  void DoInit() override;
  /* This also ends the base CheckFormat at once, so a CSV ranking list is not tested for a layout
     name. */
  bool MitTrennzeichen() const override { return false; }
  MLText CSVCaption() const override { return "IOF-Rangliste (CSV)"; }
};

class TZRMldImportChipnrForm : public TOLImportBaseForm
{
  Q_OBJECT
public:
  using TOLImportBaseForm::TOLImportBaseForm;

protected:
  void BuildWahl(TBuild &page) override;
  void BuildFormat(TBuild &csv) override;
  bool MitXML() const override { return false; }
  QString CSVId() const override { return "0031_V12"; }
};

class TZRMldImportFinForm : public TOLImportBaseForm
{
  Q_OBJECT
public:
  using TOLImportBaseForm::TOLImportBaseForm;

protected:
  void BuildWahl(TBuild &page) override;
  bool MitXML() const override { return false; }
  /* Hides and disables the delimiter fields, so that they are neither checked nor stored. */
  bool MitTrennzeichen() const override { return false; }
  MLText CSVCaption() const override { return "Spezial-Format fuer Finnland (Pirilae-Format)"; }
  void CheckFormat() override;
  void DoOK() override;
};
