/*
 * Edits two sets of display formats, one for reports and one for work windows, each with a switch,
 * a name layout, a time format and the choice of clock times. Link ties each control to its
 * setting in AppCfg, and DoOK has the settings written. CheckFormats keeps the time format in step
 * with the choice of clock times.
 */
#include "shell/settings/OLCfgFormatForm.h"

#include "foundation/settings/AppCfg.h"

static const TFormRegistration<TOLCfgFormatForm> Registration;

void TOLCfgFormatForm::BuildControls(TBuild &page)
{
  setWindowTitle("Anzeige-Formate");
  HelpContext = 9030;

  TBuild report = page.Panel("gb_Report", "Berichte");
  report.Add(VN(fld_UseReportStdFormat), "Diese Format-Einstellungen in allen Berichten verwenden");
  report.Add(VN(fld_ReportStdNameLayout), "Namen");
  report.Add(VN(fld_ReportStdZeitFormat), "Zeitformat", "", &TOLCfgFormatForm::CheckFormats);
  report.Beside(VN(fld_ReportStdZeitAbs), "", "", &TOLCfgFormatForm::CheckFormats);

  TBuild work = page.Panel("gb_Work", "Arbeitsfensters");
  work.Add(VN(fld_UseWorkStdFormat), "Diese Format-Einstellungen in allen Arbeitsfenstern verwenden");
  work.Add(VN(fld_WorkStdNameLayout), "Namen");
  work.Add(VN(fld_WorkStdZeitFormat), "Zeitformat", "", &TOLCfgFormatForm::CheckFormats);
  work.Beside(VN(fld_WorkStdZeitAbs), "", "", &TOLCfgFormatForm::CheckFormats);

  Link(fld_UseReportStdFormat, AppCfg->UseReportStdFormat);
  Link(fld_ReportStdNameLayout, AppCfg->ReportStdNameLayout);
  Link(fld_ReportStdZeitFormat, AppCfg->ReportStdZeitFormat);
  Link(fld_ReportStdZeitAbs, AppCfg->ReportStdZeitAbs);
  Link(fld_UseWorkStdFormat, AppCfg->UseWorkStdFormat);
  Link(fld_WorkStdNameLayout, AppCfg->WorkStdNameLayout);
  Link(fld_WorkStdZeitFormat, AppCfg->WorkStdZeitFormat);
  Link(fld_WorkStdZeitAbs, AppCfg->WorkStdZeitAbs);
}

void TOLCfgFormatForm::CheckFormats()
{
  // The report fields are connected before the work fields exist, so a change during building must
  // not get to the pointers below.
  if (Creating)
    return;
  // Both sets are checked whichever field changed, which lets one handler serve all four fields
  // and DoInit.
  if (fld_ReportStdZeitAbs->WKZeitAbs())
    fld_ReportStdZeitFormat->CheckAbsolutFormat();
  if (fld_WorkStdZeitAbs->WKZeitAbs())
    fld_WorkStdZeitFormat->CheckAbsolutFormat();
}

void TOLCfgFormatForm::DoOK()
{
  // Nothing is collected from the fields here, the links carry the values to AppCfg.
  AppCfg->WriteAppCfgStdFormat();
}
