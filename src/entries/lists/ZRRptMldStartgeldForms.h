#pragma once
// The fee lists: a line for each club, a bill for each club, and one bill for some runners.

#include "entries/Rechnung.h"
#include "entries/lists/LeereQuittungen.h"
#include "entries/lists/ZRRptMldMeldungenForms.h"

// Counts the runners of all stages.
class TZRRptMldStartgeldForm : public TZRRptMldBaseForm
{
  Q_OBJECT
public:
  using TZRRptMldBaseForm::TZRRptMldBaseForm;

protected:
  void InitReport() override;
  void UpdateColumnHeaders() override;
  void DoBeforeLoad() override { FGesamt = {}; }
  void LoadRecord(int clubNr) override;
  void DoAfterLoad() override;

private:
  void LoadOhneVerein();

  TRechnung FGesamt;
};

// Its labels and its export have one receipt and one line for each club.
class TZRRptMldStartgeldClubsForm : public TZRRptMldMeldungenBaseForm
{
  Q_OBJECT
public:
  using TZRRptMldMeldungenBaseForm::TZRRptMldMeldungenBaseForm;

protected:
  void InitReport() override;
  void BuildCommands(TBuild &menu) override { FLeere.AddMenuItem(menu, *this); }
  void BuildSettings(TBuild &) override {} // a bill is never for the rented chips alone
  void DoBeforeLoad() override;
  void LoadRecord(int clubNr) override;
  void DoAfterLoad() override;
  void DefineLabelFields() override;
  void LoadLabels() override;
  void LoadLabelPrint(int clubNr) override;
  QString LoadExportCSVLabel() override;
  QString LoadExportCSVLine(int clubNr) override;

private:
  TRechnung Rechnung() { return ClubRechnung(ClubDB, RefTeilnDB, ListenEtappe()); }

  TRechnung FGesamt;
  TLeereQuittungen FLeere;
};

class TZRRptMldStartgeldTeilnehmerForm : public TZRRptMldMeldungenTeilnehmerForm
{
  Q_OBJECT
public:
  using TZRRptMldMeldungenTeilnehmerForm::TZRRptMldMeldungenTeilnehmerForm;

protected:
  void InitReport() override;
  void BuildCommands(TBuild &menu) override { FLeere.AddMenuItem(menu, *this); }
  void DoBeforeLoad() override;
  void LoadRecord(int idNr) override;
  void DoAfterLoad() override;
  void LoadLabels() override;
  void LoadLabelPrint(int idNr) override;
  QString LoadExportCSVLabel() override;
  QString LoadExportCSVLine(int idNr) override;

private:
  TRechnung FGesamt;
  TLeereQuittungen FLeere;
};

// --- for all stages

class TZRRptMldStartgeldClubsMTForm : public TZRRptMldStartgeldClubsForm
{
  Q_OBJECT
public:
  explicit TZRRptMldStartgeldClubsMTForm(QWidget *owner)
      : TZRRptMldStartgeldClubsForm(owner)
  {
    IsSpecialFormat = true;
  }
};

class TZRRptMldStartgeldTeilnehmerMTForm : public TZRRptMldStartgeldTeilnehmerForm
{
  Q_OBJECT
public:
  explicit TZRRptMldStartgeldTeilnehmerMTForm(QWidget *owner)
      : TZRRptMldStartgeldTeilnehmerForm(owner)
  {
    IsSpecialFormat = true;
  }
};
