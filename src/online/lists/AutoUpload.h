#pragma once
// A result list that can go to its service again and again while the event runs. A turn builds the list and uploads it;
// no box appears, and the bar in the status line tells the last outcome.

#include "foundation/controls/Panels.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/messages/MessageDlg.h"
#include "online/lists/Upload.h"
#include "platform/windows/Feedback.h"

template <class TForm> class TAutoUpload : public TUpload<TForm>
{
public:
  using TUpload<TForm>::TUpload;

protected:
  void BuildSettings(TBuild &panel) override
  {
    this->Automatik.UseNurExport();
    TForm::BuildSettings(panel);
    TBuild(this->template findChild<QWidget *>("gb_Automatik"))
        .Panel("gb_MaxLogDateien", "Maximale Anzahl Log-Dateien")
        .Add(VN(fld_MaxLogDateien), "", "0=keine Beschraenkung");
    this->Optionen.AddNumber(
        "Automatic", "MaxLogFiles", 0, [this](int wert) { fld_MaxLogDateien->SetValue(qMax(0, wert)); },
        [this] { return fld_MaxLogDateien->Value().toInt(); });
    this->Automatik.OnTurn = [this](bool isStart) { CheckLogFiles(isStart, fld_MaxLogDateien->Value().toInt()); };
    this->Automatik.StopsAfterFailure = this->Dienst.Dienst == TDienst::SICenter;
    TBuild(this->ReportStatusLine).Add(VN(Progressbar))->setMinimumWidth(320);
  }

  void Sende(TWebAbfrage &abfrage) override
  {
    const auto merken = qScopeGuard([&] { FWillSchliessen = this->IsAutoReport && abfrage.IstAbgebrochen(); });
    abfrage.Post(this->Aufruf, this->LastExportDateiName, this->IsAutoReport ? Progressbar : nullptr);
  }

  // Closing during an upload ends it, and comes again. Between two of them the user must stop the uploads first.
  void DoCloseQuery(bool &canClose) override
  {
    TForm::DoCloseQuery(canClose);
    if (!canClose || !(this->IsAutoReport || FWillSchliessen)) // a failure may have stopped them
      return;
    Beep(TBeep::Warning);
    this->Closing = canClose = std::exchange(FWillSchliessen, false);
    if (!canClose)
      return;
    this->Automatik.Stop();
    this->Closing = canClose =
        FrageNeinDlg(this, this->FormCaption, "Wollen Sie wirklich die automatischen Uploads beenden?");
  }

private:
  TVNIntegerEdit *fld_MaxLogDateien;
  TVNProgressbar *Progressbar;
  bool FWillSchliessen = false;
};
