/*
 * Declares the dialogs that import entries and competitors as two classes over one base. The base
 * overrides the layout of the format section, the CSV id and the change of import type once for
 * both, and each derived dialog lays out its own choices in BuildWahl.
 */
#pragma once

#include "imports/windows/OLImportBaseForm.h"

// What the dialogs of entries and of competitors share: actions, ways of identifying a runner, and the layout of one or
// of all stages.
class TZRImportTeilnBaseForm : public TOLImportBaseForm
{
  Q_OBJECT
public:
  using TOLImportBaseForm::TOLImportBaseForm;

protected:
  void BuildFormat(TBuild &csv) override;
  // Not virtual: protected, so that a derived dialog can call it from its own BuildWahl.
  void BuildTeilnWahl(TBuild &page);
  QString CSVId() const override;
  void UpdateImportTyp() override;

private:
  TVNCheckbox *fld_ZRFormat;
};

class TZRMldImportForm : public TZRImportTeilnBaseForm
{
  Q_OBJECT
public:
  using TZRImportTeilnBaseForm::TZRImportTeilnBaseForm;

protected:
  void BuildWahl(TBuild &page) override;
  // Hides the version of the shared base, which runs for this dialog only if it is called from
  // here.
  void UpdateImportTyp() override;
  void EingabePruefen() override;
  void DoOK() override;

private:
  void BuildNachmeldungen(TBuild group);
  QString NachmeldungenZeile() const;
  void CheckArchiv();

  TVNDateEdit *fld_MldLateDatum;
  TVNCheckbox *fld_MldCalcStart, *fld_MldUseStgAdd, *fld_MldMitArchiv, *fld_UseArchivClubNr;
  TVNRadioButton *rb_MldCalcStartVorn, *rb_MldCalcStartHinten;
  TVNCurrencyEdit *fld_StgAdd;
  TVNCombobox *fld_StgAddUnit;
};

class TZRImportTeilnehmerForm : public TZRImportTeilnBaseForm
{
  Q_OBJECT
public:
  using TZRImportTeilnBaseForm::TZRImportTeilnBaseForm;

protected:
  void BuildWahl(TBuild &page) override;
  bool MitXML() const override { return false; }

private:
  TVNWKZeitFormatCombo *fld_ZeitFormat;
};
