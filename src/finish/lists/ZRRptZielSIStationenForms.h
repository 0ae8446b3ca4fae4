#pragma once
// The lists of "SI-Stationen auswerten"; each stays at the stage of the window that opened it.

#include "finish/lists/ZielReportForm.h"

// The stations that were read, and how many punches each has.
class TZRRptZielSIStationenForm : public TBaseReportForm
{
  Q_OBJECT
public:
  using TBaseReportForm::TBaseReportForm;

protected:
  void InitReport() override;
  void DoBeforeLoad() override;
  void LoadRecord(int idNr) override;
  void DoAfterLoad() override;

private:
  TTable SIStationDB, SIPunchDB;
  QHash<int, int> AnzStempel; // by serial number
};

// The punches of known runners.
class TZRRptZielSIStationenStempelForm : public TZielReportForm
{
  Q_OBJECT
public:
  using TZielReportForm::TZielReportForm;

protected:
  void InitReport() override;
  void SetSelections(const QString &) override { spAuswahl->SetSelections({}); }
  void DoBeforeLoad() override;
  void LoadRecord(int idNr) override;
  void DoAfterLoad() override;

private:
  TTable SIPunchDB;
  QHash<int, int> Inhaber; // the entry of each card
};
