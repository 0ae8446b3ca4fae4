#pragma once
// The clock of a list that nobody attends: it tells when the next turn is due, and rolls the preview slowly from top to
// bottom. It stands still while the window is busy.

#include <QTimer>
#include <functional>

class TBaseReportForm;

class TAutoTakt
{
public:
  explicit TAutoTakt(TBaseReportForm &form);

  std::function<void()> OnDue;    // the interval has passed
  std::function<void()> OnBottom; // the end of the list has been shown

  void StartInterval(int hundredths); // once
  void StartRolling();                // from the top, after a moment; a list that fits its window stays as it is
  void SetRollTick(int ms) { ErgAutoScrollTimer.setInterval(ms); } // for each line
  bool IsRunning() const { return ErgAutoTimer.isActive(); }
  bool IsRolling() const;
  void Stop();

private:
  bool IsFormFree() const;
  void ErgAutoTimerTimer();
  void ErgAutoScrollTimerTimer();

  TBaseReportForm &Form;
  QTimer ErgAutoTimer, ErgAutoScrollTimer;
  int AutoScrollWait = 0, AutoScrollEndWait = 0; // ticks still to wait at the top and at the bottom
};
