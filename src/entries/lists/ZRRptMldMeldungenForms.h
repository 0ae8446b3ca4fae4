/*
 * Declares three sibling forms on one base, and for each a variant that differs just in setting
 * IsSpecialFormat.
 */
#pragma once
// The entries by class, by club, and one by one.

#include "entries/lists/ZRRptMldMeldungenBaseForm.h"

class TZRRptMldMeldungenKategorienForm : public TZRRptMldMeldungenBaseForm
{
  Q_OBJECT
public:
  using TZRRptMldMeldungenBaseForm::TZRRptMldMeldungenBaseForm;

protected:
  void InitReport() override;
};

class TZRRptMldMeldungenClubsForm : public TZRRptMldMeldungenBaseForm
{
  Q_OBJECT
public:
  using TZRRptMldMeldungenBaseForm::TZRRptMldMeldungenBaseForm;

protected:
  void InitReport() override;
  void DoBeforeExportXML() override;
  QString LoadExportXMLGroup(int clubNr) override;
  // Hands over MaxEtappen where the base form passes its own stage.
  QString LoadExportXMLLine(int idNr) override { return LoadExportXMLTeiln(idNr, MaxEtappen); }
};

class TZRRptMldMeldungenTeilnehmerForm : public TZRRptMldMeldungenBaseForm
{
  Q_OBJECT
public:
  using TZRRptMldMeldungenBaseForm::TZRRptMldMeldungenBaseForm;

protected:
  void InitReport() override;
  // Protected, because the fee list for single runners calls it from its own InitReport.
  void UseEinzelAuswahl();
  void DoAfterCreate() override;
  // The selection holds runners here, not groups, so its key is already the IdNr.
  void LoadRecord(int idNr) override { LoadEinzeln(idNr); }
  TZeile TeilnZeile(int lfdNr) override;
  void BuildCommands(TBuild &menu) override;
  QString LoadExportCSVLabel() override;
  QString LoadExportCSVLine(int idNr) override;

private:
  void ExportChips();

  // True while ExportChips runs; both CSV methods choose their columns by it.
  bool FIsChipExport = false;
};

// --- for all stages

class TZRRptMldMeldungenKategorienMTForm : public TZRRptMldMeldungenKategorienForm
{
  Q_OBJECT
public:
  // The flag is set once the base constructors are done. Code in those constructors would still
  // see the old value, so nothing there may depend on it.
  explicit TZRRptMldMeldungenKategorienMTForm(QWidget *owner)
      : TZRRptMldMeldungenKategorienForm(owner)
  {
    IsSpecialFormat = true;
  }
};

class TZRRptMldMeldungenClubsMTForm : public TZRRptMldMeldungenClubsForm
{
  Q_OBJECT
public:
  explicit TZRRptMldMeldungenClubsMTForm(QWidget *owner)
      : TZRRptMldMeldungenClubsForm(owner)
  {
    IsSpecialFormat = true;
  }
};

class TZRRptMldMeldungenTeilnehmerMTForm : public TZRRptMldMeldungenTeilnehmerForm
{
  Q_OBJECT
public:
  explicit TZRRptMldMeldungenTeilnehmerMTForm(QWidget *owner)
      : TZRRptMldMeldungenTeilnehmerForm(owner)
  {
    IsSpecialFormat = true;
  }
};
