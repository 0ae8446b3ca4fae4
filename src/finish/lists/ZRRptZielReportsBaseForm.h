#pragma once
// The lists that tell who is back: of all runners, or of those of some start places.

#include "finish/lists/ZielReportForm.h"

class TZRRptZielReportsBaseForm : public TZielReportForm
{
  Q_OBJECT
public:
  using TZielReportForm::TZielReportForm;

protected:
  void InitReport() override;
  void DoAfterCreate() override;
  void DoEtappeChange() override;
  void DoBeforeLoad() override { ZielFehler = false; }
  void DoAfterLoad() override;

  TZeile TeilnZeile();     // of the entry on which TeilnDB stands
  bool ZielFehler = false; // the list has found somebody

private:
  void FillStartplatzListe();
  void SelectStartplaetze();

  TVNCheckCombobox *fld_KatStartplatz;
  QHash<int, QString> FStartplaetze; // by class
};

// Who has a finish time or a status.
class TZRRptZielReportsProtokollForm : public TZRRptZielReportsBaseForm
{
  Q_OBJECT
public:
  using TZRRptZielReportsBaseForm::TZRRptZielReportsBaseForm;

protected:
  void InitReport() override;
  void LoadRecord(int idNr) override;
};

// Whose status is not OK.
class TZRRptZielReportsNCForm : public TZRRptZielReportsBaseForm
{
  Q_OBJECT
public:
  using TZRRptZielReportsBaseForm::TZRRptZielReportsBaseForm;

protected:
  void InitReport() override;
  void LoadRecord(int idNr) override;
  void DoAfterLoad() override;
};
