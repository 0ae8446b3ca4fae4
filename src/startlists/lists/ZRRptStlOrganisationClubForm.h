#pragma once

#include "reports/list/BaseReportForm.h"

// The clubs with their entries and time blocks, and how many start in each block.
class TZRRptStlOrganisationClubForm : public TBaseReportForm
{
  Q_OBJECT
public:
  using TBaseReportForm::TBaseReportForm;

protected:
  void InitReport() override;
  void DoBeforeLoad() override;
  void LoadRecord(int clubNr) override;
  void DoAfterLoad() override;

private:
  TTable ClubDB;
  QHash<int, int> FAnz;                   // entries by club
  QHash<std::pair<int, int>, int> FBlock; // by stage and block
};
