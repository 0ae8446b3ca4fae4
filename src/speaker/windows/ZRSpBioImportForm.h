/*
 * Declares two classes that work as a pair: one supplies the choices and the CSV id, the other
 * creates the import object.
 */
#pragma once
// "Biografien importieren": the dialog, and the list that runs it.

#include "imports/lists/OLRptImportBaseForm.h"
#include "imports/windows/OLImportBaseForm.h"

class TZRSpBioImportForm : public TOLImportBaseForm
{
  Q_OBJECT
public:
  using TOLImportBaseForm::TOLImportBaseForm;

protected:
  void BuildWahl(TBuild &page) override;
  // With no XML offered, CSVId is what names the format.
  bool MitXML() const override { return false; }
  QString CSVId() const override;
};

class TZRRptSpBioImportForm : public TOLRptImportBaseForm
{
  Q_OBJECT
public:
  using TOLRptImportBaseForm::TOLRptImportBaseForm;

protected:
  void InitReport() override { UseImport(6090001, "Biografien importieren", 6090); }
  std::unique_ptr<TImport> CreateImport(TImportProtokoll &protokoll) override;
};
