/*
 * Runs two timers for a list: one for the interval, which calls OnDue, and one that rolls the grid
 * a row per tick and calls OnBottom at its end. Neither calls out while the form is busy or
 * closing. TAutoBericht stops both before a turn and starts them again after it.
 */
#include "reports/list/AutoTakt.h"

#include "reports/list/BaseReportForm.h"

namespace {
constexpr int SecondMs = 1000, DayMs = 86400 * SecondMs, RollTickMs = 3000, TopWaitMs = 3000, BottomWaitMs = 5000;
}

TAutoTakt::TAutoTakt(TBaseReportForm &form)
    : Form(form),
      ErgAutoTimer(&form),
      ErgAutoScrollTimer(&form)
{
  ErgAutoTimer.setObjectName("ErgAutoTimer");
  ErgAutoTimer.setSingleShot(true);
  ErgAutoTimer.setTimerType(Qt::PreciseTimer); // the status line tells the second
  ErgAutoScrollTimer.setObjectName("ErgAutoScrollTimer");
  ErgAutoScrollTimer.setInterval(RollTickMs);
  Connect(&ErgAutoTimer, &QTimer::timeout, &form, [this] { ErgAutoTimerTimer(); });
  Connect(&ErgAutoScrollTimer, &QTimer::timeout, &form, [this] { ErgAutoScrollTimerTimer(); });
}

void TAutoTakt::StartInterval(int hundredths)
{
  // Hundredths become milliseconds, held between a second and a day: 500 gives 5000 ms, 0 gives
  // 1000. The long factor keeps the product from overflowing.
  ErgAutoTimer.start(int(std::clamp<qint64>(hundredths * 10LL, SecondMs, DayMs)));
}

void TAutoTakt::StartRolling()
{
  Form.ReportGrid->SetScrollPos(0);
  AutoScrollWait = TopWaitMs / ErgAutoScrollTimer.interval();
  AutoScrollEndWait = BottomWaitMs / ErgAutoScrollTimer.interval();
  ErgAutoScrollTimer.start();
}

bool TAutoTakt::IsRolling() const
{
  return ErgAutoScrollTimer.isActive() && Form.ReportGrid->MaxScrollPos() > 0;
}

void TAutoTakt::Stop()
{
  ErgAutoTimer.stop();
  ErgAutoScrollTimer.stop();
}

bool TAutoTakt::IsFormFree() const
{
  return !Form.IsBusy() && !Form.Closing;
}

void TAutoTakt::ErgAutoTimerTimer()
{
  // Must stand before OnDue: after it, it would replace the interval that the turn has just set.
  ErgAutoTimer.start(SecondMs); // asks again, unless the turn takes place and sets the next one
  if (IsFormFree())
    OnDue();
}

void TAutoTakt::ErgAutoScrollTimerTimer()
{
  if (!IsFormFree() || !IsRolling())
    return;
  TVNReportGrid &grid = *Form.ReportGrid;
  const bool isAtBottom = grid.ScrollPos() >= grid.MaxScrollPos();
  int &wait = isAtBottom ? AutoScrollEndWait : AutoScrollWait;
  // At 1000 ms a tick the wait at the top starts at 3, so the third tick rolls the first row; then
  // it stays 0 and each tick rolls on.
  wait = std::max(wait - 1, 0);
  if (wait > 0)
    return;
  if (isAtBottom)
    OnBottom();
  else
    grid.SetScrollPos(grid.RowTop(grid.RowAt(grid.ScrollPos()) + 1));
}
