#pragma once
// What windows share that work on the current stage and log what they do: cards, punches, typed times.
//
//     class TMyForm : public TEtappenLog<TTeilnReportForm>
//
//     void TMyForm::InitReport()
//     {
//       TEtappenLog::InitReport(); // for TBaseReportForm itself: UseEtappenLog()
//       UseEtappenLog();
//       UseListen(...);
//     }

#include "platform/windows/Feedback.h"
#include "reports/list/BaseReportForm.h"

// In front of a cell or log line: it is bold, and red on the screen.
inline const QString Auffaellig = "\001*** ";
void ShowAuffaellige(TVNReportGrid &grid, const TVNReportWriter &writer);

template <class TBase> class TEtappenLog : public TBase
{
public:
  using TBase::TBase;

protected:
  void UseEtappenLog()
  {
    this->UseLogWindow();
    this->IsWorkReport = this->KeepTablesOpen = true;
    this->ReportMainTable = nullptr;
    this->fld_Etappe->setEnabled(false);
    this->ReportStatusLine->show();
    ShowAuffaellige(*this->ReportGrid, this->ReportWriter);
  }
  void WriteZeile(const QString &text, bool isError = false)
  {
    this->ReportWriter.WriteLog((isError ? Auffaellig : QString()) + text);
    this->ReportGrid->ScrollToEnd();
  }
  void WriteMeldung(const QString &text, bool isError) // with the time; an error beeps
  {
    WriteZeile(QTime::currentTime().toString("HH:mm:ss") + "  " + text, isError);
    if (isError)
      Beep(TBeep::Error);
  }
};
