// Result lists through their real windows: from "Aktualisieren" to the painted preview.

#include "ScoreEvent.h"
#include "reports/list/BaseReportForm.h"

#include <QApplication>
#include <QElapsedTimer>
#include <benchmark/benchmark.h>

namespace {

void Ergebnis(benchmark::State &state, const char *className, int reportId)
{
  const TScoreEvent event(int(state.range(0)));
  const std::unique_ptr<TBaseReportForm> list(
      qobject_cast<TBaseReportForm *>(CreateFormByName(className, nullptr, reportId)));
  list->show();
  const auto build = [&] {
    if (!list->DoRefresh())
      state.SkipWithError("the list was not built");
    list->repaint();
  };
  QElapsedTimer first;
  first.start();
  build();
  state.counters["first_ms"] = double(first.nsecsElapsed()) / 1e6;
  constexpr int WarmUp = 5; // until memory and processor have settled
  for (int i = 0; i < WarmUp; ++i)
    build();
  for (auto _ : state)
    build();
  state.counters["runners"] = list->ReportWriter.CountzTypRecords(ztList + 1);
}

void Sizes(benchmark::internal::Benchmark *bench)
{
  bench->Arg(5000)->Arg(10000)->Unit(benchmark::kMillisecond);
}

BENCHMARK_CAPTURE(Ergebnis, classes, "TTolvaRptErgKategorienForm", 5500003)->Apply(Sizes);
BENCHMARK_CAPTURE(Ergebnis, splits, "TTolvaRptErgKategorienForm", 5500004)->Apply(Sizes);
BENCHMARK_CAPTURE(Ergebnis, clubs, "TTolvaRptErgClubsForm", 5500021)->Apply(Sizes);

} // namespace

int main(int argc, char **argv)
{
  qputenv("QT_QPA_PLATFORM", "offscreen");
  QApplication application(argc, argv);
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
