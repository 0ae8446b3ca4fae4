// Result lists through their real windows: from "Aktualisieren" to the painted preview.

#include "RunBenchmarks.h"
#include "ScoreEvent.h"
#include "reports/list/BaseReportForm.h"

#include <QElapsedTimer>

namespace {

// stages: 0 for a score event
void Ergebnis(benchmark::State &state, const char *className, int reportId, int stages = 0, bool byPoints = false)
{
  const TScoreEvent event(int(state.range(0)));
  // The race has to be made before the window is created, so that the window finds the event in
  // its final form.
  if (stages > 0)
    MakeRace(stages);
  const std::unique_ptr<TBaseReportForm> list(
      qobject_cast<TBaseReportForm *>(CreateFormByName(className, nullptr, reportId)));
  // Not each window has this box, and without it byPoints has no effect. Where it exists it is set
  // either way, so a state it had before does not matter.
  if (auto *punkte = list->findChild<QAbstractButton *>("fld_ShowMtP"))
    punkte->setChecked(byPoints);
  list->show();
  // One whole turn as the user sees it. repaint() paints at once, whereas update() would leave the
  // painting to the event loop, outside the measured time.
  const auto build = [&] {
    if (!list->DoRefresh())
      state.SkipWithError("the list was not built");
    list->repaint();
  };
  // The first build is reported on its own, because it also pays for what later ones find ready.
  // With the five warm-up builds after it, the loop starts at the seventh.
  QElapsedTimer first;
  first.start();
  build();
  state.counters["first_ms"] = double(first.nsecsElapsed()) / 1e6;
  constexpr int WarmUp = 5; // until memory and processor have settled
  for (int i = 0; i < WarmUp; ++i)
    build();
  for (auto _ : state)
    build();
  // Shows beside the time how many lines the list really had.
  state.counters["runners"] = list->ReportWriter.CountzTypRecords(ztList + 1);
}

// The list is built once before the loop, so each turn measures the export alone: from the
// finished list to the XML file, which is written over each time.
void StartXML(benchmark::State &state)
{
  const TScoreEvent event(int(state.range(0)));
  const std::unique_ptr<TBaseReportForm> list(
      qobject_cast<TBaseReportForm *>(CreateFormByName("TTolvaRptStlKategorienForm", nullptr, 4090001)));
  list->show();
  list->DoRefresh();
  list->ReportWriter.ExportTyp = TExportTyp::XML3;
  list->ReportWriter.XMLFilename = JoinPath(WKDaten->aktWKVerz, "starts.xml");
  // With the dialog, each turn would stop and wait for a person.
  list->Ausgabe[agExport].ShowDialog = false;
  for (auto _ : state)
    if (!list->RunOutput(agExport))
      state.SkipWithError("no file was written");
}

// Twice the runners in the second size: a list whose time more than doubles grows faster than its
// event.
void Sizes(benchmark::internal::Benchmark *bench)
{
  bench->Arg(5000)->Arg(10000)->Unit(benchmark::kMillisecond);
}

BENCHMARK_CAPTURE(Ergebnis, classes, "TTolvaRptErgKategorienForm", 5500003)->Apply(Sizes);
BENCHMARK_CAPTURE(Ergebnis, splits, "TTolvaRptErgKategorienForm", 5500004)->Apply(Sizes);
BENCHMARK_CAPTURE(Ergebnis, clubs, "TTolvaRptErgClubsForm", 5500021)->Apply(Sizes);
// The number after the report id is stages. The captures that leave it out keep the default 0 and
// with it the score event.
BENCHMARK_CAPTURE(Ergebnis, race_classes, "TZRRptErgKategorienForm", 5500003, 1)->Apply(Sizes);
BENCHMARK_CAPTURE(Ergebnis, race_places_at_controls, "TZRRptErgKategorienForm", 5500005, 1)->Apply(Sizes);
BENCHMARK_CAPTURE(Ergebnis, race_six_stages, "TZRRptErgKategorienMTForm", 5500003, 6)->Apply(Sizes);
BENCHMARK_CAPTURE(Ergebnis, race_six_stages_by_points, "TZRRptErgKategorienMTForm", 5500003, 6, true)->Apply(Sizes);
BENCHMARK_CAPTURE(Ergebnis, starts_of_classes, "TTolvaRptStlKategorienForm", 4090001)->Apply(Sizes);
BENCHMARK_CAPTURE(Ergebnis, starts_of_clubs, "TTolvaRptStlClubsForm", 4090002)->Apply(Sizes);
BENCHMARK_CAPTURE(Ergebnis, starts_of_courses, "TTolvaRptStlBahnenForm", 4090003)->Apply(Sizes);
BENCHMARK_CAPTURE(Ergebnis, starts_of_runners, "TTolvaRptStlTeilnehmerForm", 4090004)->Apply(Sizes);
BENCHMARK_CAPTURE(Ergebnis, starts_by_minute, "TTolvaRptStlStartzeitenForm", 4090005)->Apply(Sizes);
BENCHMARK(StartXML)->Apply(Sizes);

} // namespace

int main(int argc, char **argv)
{
  return RunBenchmarks(argc, argv);
}
