#pragma once
// "Automatischer Bericht": turn after turn a list builds itself and goes to the outputs that the user has ticked. Each
// asks for its settings while the user is there, at the start or when he ticks it; one that he cancels or that fails
// then is unticked. Later nothing waits for a click: a failure stands in the status line and is tried again.
//
//     TAutoBericht Automatik{*this}; // a member of the list, whose miRefreshClick is a turn while IsAutoReport
//     Automatik.Build(panel);        // in BuildSettings

#include "reports/list/AutoTakt.h"
#include "reports/list/BaseReportForm.h"

class TAutoBericht
{
public:
  explicit TAutoBericht(TBaseReportForm &form);
  TBuild Build(TBuild &panel);               // answers its group, for options of the list's own
  void UseNurExport() { FNurExport = true; } // before Build: that is all that a turn does, and no box ever appears
  void RunAutoReport();
  void Restart(); // if it runs: the outputs ask for their settings again
  void Stop() { SetRunning(false); }

  TAutoTakt Takt;
  std::function<void()> OnDelivered = [] {};              // after a turn of which nothing got lost at a printer
  std::function<void(bool isStart)> OnTurn = [](bool) {}; // before the first one, and before each
  bool StopsAfterFailure = false;

private:
  void btn_AutoStartClick();
  void SetRunning(bool running);
  void RunUnattended();
  void RunSteps();
  bool RunAktion(TAusgabeArt art);
  bool IsTicked(TAusgabeArt art) const;
  void AktionChange(TAusgabeArt art);
  void NoteMessage(const MLText &step, bool isDone);
  void ShowStatus();

  TBaseReportForm &Form;
  QTimer ClockTimer;
  QTime ErgAutoZeit;     // of the next turn
  QStringList FMessages; // of the last turn
  bool FNurExport = false;
  TVNWKZeitEdit *fld_AutoIntervall = nullptr;
  TVNButton *btn_AutoStart = nullptr, *btn_AutoStop = nullptr;
  TVNCheckbox *fld_AutoScroll = nullptr;
  std::array<TVNCheckbox *, AusgabeArten> FAktionen{};
};
