#pragma once
// The classes with their courses.

#include "courses/lists/BahnReportForm.h"

class TZRRptBahnKategorienForm : public TBahnReportForm
{
  Q_OBJECT
public:
  using TBahnReportForm::TBahnReportForm;

protected:
  void InitReport() override;
  void LoadRecord(int katNr) override;
  virtual TAuswahl Auswahl() const;
  virtual TFelder LoadRptKatLine(); // of the class on which KatDB stands

private:
  TTable KatTypDB;
};

// With their time limits and rules too.
class TTolvaRptBahnKategorienForm : public TZRRptBahnKategorienForm
{
  Q_OBJECT
public:
  using TZRRptBahnKategorienForm::TZRRptBahnKategorienForm;

protected:
  bool MitPunkten() const override { return true; }
  void InitReport() override;
  void ReadSettings() override;
  TAuswahl Auswahl() const override;
  TFelder LoadRptKatLine() override;

private:
  TTable RegelDB;
};
