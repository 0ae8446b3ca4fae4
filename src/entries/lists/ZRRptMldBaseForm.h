#pragma once
// A list of the entries for one stage. Its twin, whose name ends in "MTForm", sets IsSpecialFormat and is for all
// stages.

#include "reports/list/TeilnReportForm.h"

class TZRRptMldBaseForm : public TTeilnReportForm
{
  Q_OBJECT
public:
  using TTeilnReportForm::TTeilnReportForm;

protected:
  void InitReport() override;
  void WriteCaption() override;
  void UpdateColumnHeaders() override;
  void DoAfterReport() override;
  bool NimmtTeil() override; // every runner who entered, also the members of teams

  virtual QString Titel() const { return FormCaption; } // without the stage
  int ListenEtappe() const { return IsSpecialFormat ? 0 : FormEtappe; }

  // The fields of line 1 that have a column for each stage in the twin.
  struct TEtappenSpalte {
    int FeldId;
    MLText Caption;
    bool IsRequired = false;
  };
  QList<TEtappenSpalte> EtappenSpalten;

private:
  QList<int> FCheckedLayout; // its number, and how many of each of these columns it shows
};
