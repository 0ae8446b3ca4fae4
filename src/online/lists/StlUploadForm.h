/*
 * Declares the start list upload, whose overrides branch on IstEventor; FDifferenz belongs to the
 * form and starts from the time shift in AppCfg.
 */
#pragma once

#include "online/lists/Upload.h"
#include "online/windows/ZeitDifferenz.h"
#include "startlists/lists/ZRRptStlForms.h"

// "Startliste hochladen". The clock of Eventor may differ from that of the event.
class TStlUploadForm : public TUpload<TZRRptStlKategorienForm>
{
  Q_OBJECT
public:
  TStlUploadForm(QWidget *owner, TDienst dienst)
      : TUpload(owner, dienst, TAufruf::Startliste, slFamilie)
  {
  }

protected:
  void InitReport() override;
  void ReadSettings() override;
  TReportIds ReportIds() const override;
  // Eventor goes by WithTeams alone, the other services by the rule of TUpload. ReportIds splits
  // the services the same way.
  bool IsTeamReport() const override { return IstEventor() ? WithTeams() : TUpload::IsTeamReport(); }
  void ExportReport() override;

private:
  bool IstEventor() const { return Dienst.Dienst == TDienst::Eventor; }

  TZeitDifferenz FDifferenz{AppCfg->TimeShiftIso8601Hour, AppCfg->TimeShiftIso8601Min};
};
