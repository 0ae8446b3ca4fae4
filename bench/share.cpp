// An event of 5,000 runners with their read-outs on an SMB share, where each call takes 3 or 10 ms: opening it, and
// then its entries window with painting. The calls are counted.

#include "RunBenchmarks.h"
#include "ScoreEvent.h"
#include "ShownForms.h"
#include "kit/ServerFolder.h"

namespace {

// Times the opening of an event, or of the entries window in an event that is already open, on a
// folder that Server passes off as a slow share. Each turn starts afresh: with the clock stopped,
// the event and its folder are closed and the share is mounted again. WKDaten and Server are
// global, so the steps must keep their order, and calls and mounts are cleared at the end for the
// next run.
void Share(benchmark::State &state, bool withWindow)
{
  const TScoreEvent event(5000);
  WKDaten->EtappeChipOptions[1].ChipOptionsOK = true;
  WKDaten->WriteWKCfg();
  // A copy, because the loop destroys the WKDaten from which the path comes.
  const QString folder = WKDaten->aktWKVerz;
  for (auto _ : state) {
    state.PauseTiming();
    WKDaten.reset();
    CloseDataFolder({});
    Server.Mount(folder, "cifs", folder + "-mounts");
    if (withWindow)
      WKDaten = OpenWKDaten<TTolvaWKDaten>(folder);
    // Switched on after the preparation and off again before the window is closed, so that just
    // the measured part has to wait.
    Server.CallTime = std::chrono::milliseconds(state.range());
    state.ResumeTiming();
    if (!withWindow)
      WKDaten = OpenWKDaten<TTolvaWKDaten>(folder);
    TWindowForm *form = withWindow ? Open("TTolvaMldTeilnehmerForm") : nullptr;
    state.PauseTiming();
    Server.CallTime = {};
    if (form)
      Close(form);
    state.ResumeTiming();
  }
  // kAvgIterations divides the total by the turns: 300 calls in 3 turns are shown as 100.
  state.counters["calls"] = benchmark::Counter(Server.Calls, benchmark::Counter::kAvgIterations);
  Server.Calls = 0;
  Server.Mounts.clear();
}
// Waiting for the share uses hardly any processor time, so real time has to be measured. Each turn
// is slow, hence the fixed three.
#define SHARE(name, withWindow)                                                                                        \
  BENCHMARK_CAPTURE(Share, name, withWindow)                                                                           \
      ->Arg(3)                                                                                                         \
      ->Arg(10)                                                                                                        \
      ->Iterations(3)                                                                                                  \
      ->UseRealTime()                                                                                                  \
      ->Unit(benchmark::kMillisecond)
SHARE(OpenEvent, false);
SHARE(OpenEntries, true);

} // namespace

int main(int argc, char **argv)
{
  return RunBenchmarks(argc, argv);
}
