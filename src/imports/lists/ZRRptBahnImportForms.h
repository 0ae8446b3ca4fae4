/*
 * Two lists for the same import: both use report id 3100001 with one caption and help context, and
 * the derived list changes only the flag that CreateImport passes on.
 */
#pragma once

#include "imports/lists/OLRptImportBaseForm.h"

class TZRRptBahnImportForm : public TOLRptImportBaseForm
{
  Q_OBJECT
public:
  using TOLRptImportBaseForm::TOLRptImportBaseForm;

protected:
  void InitReport() override { UseImport(3100001, "Bahnen importieren", 3100); }
  std::unique_ptr<TImport> CreateImport(TImportProtokoll &protokoll) override;
  virtual bool MitPunkten() const { return false; }
};

class TTolvaRptBahnImportForm : public TZRRptBahnImportForm
{
  Q_OBJECT
public:
  using TZRRptBahnImportForm::TZRRptBahnImportForm;

protected:
  bool MitPunkten() const override { return true; }
};
