#pragma once
// The lists that tell who is back: of all runners, or of those of some start places.

#include "finish/lists/ZielReportForm.h"
#include "reports/list/StartplatzWahl.h"

#include <QSet>

class TZRRptZielReportsBaseForm : public TZielReportForm
{
  Q_OBJECT
public:
  using TZielReportForm::TZielReportForm;

protected:
  void InitReport() override;
  void DoAfterCreate() override;
  void DoEtappeChange() override;
  void DoBeforeLoad() override;
  void DoAfterLoad() override;

  TZeile TeilnZeile();      // of the entry on which TeilnDB stands
  bool NurGemeldete = true; // the grid offers who is entered for the stage; set before InitReport
  bool ZielFehler = false;  // the list has found somebody
  QSet<int> Angeboten;      // the entries that the grid had at the last build

  TStartplatzWahl Startplaetze;

private:
  void SelectNeue();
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
