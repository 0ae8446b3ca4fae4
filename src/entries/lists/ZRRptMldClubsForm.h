#pragma once

#include "reports/list/BaseReportForm.h"

QList<TLabelFeldDef> ClubDetailLabelFelder(); // the club's own numbers and texts

// "Vereine": each club with the chosen ones of its addresses.
class TZRRptMldClubsForm : public TBaseReportForm
{
  Q_OBJECT
public:
  using TBaseReportForm::TBaseReportForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  void SetListTitel() override;
  void LoadRecord(int clubNr) override;
  void DefineLabelFields() override;
  void LoadLabelPrint(int clubNr) override;
  QString LoadExportCSVLabel() override;
  QString LoadExportCSVLine(int clubNr) override;

  TTable ClubDB, AdressDB;
  QString CSVId = "0004";

private:
  QList<int> ChosenSlots() const;

  QList<TVNCheckbox *> fld_ShowAdresse;
};
