// The places of a whole event.

#include "ScoreEvent.h"

#include <benchmark/benchmark.h>

namespace {

void Plaetze(benchmark::State &state)
{
  const TScoreEvent event(int(state.range(0)), int(state.range(1)));
  TTable kat = WKDaten->CreateWKTable("Kat"), teiln = WKDaten->CreateWKTable("Teiln"), plaetze;
  plaetze.BindList({"Platz", {{"IdNr"}, {"Pl1"}}, {{"", "IdNr", true}}});
  const TOpenDBTables open(kat, teiln);
  for (auto _ : state) {
    plaetze.Close();
    plaetze.Open();
    WKDaten->RechneTagesErgebnisse(kat, teiln, 1, plaetze);
  }
  state.counters["entries"] = plaetze.RecordCount();
}
BENCHMARK(Plaetze)
    ->ArgNames({"runners", "team"})
    ->Args({5000, 1})
    ->Args({10000, 1})
    ->Args({5000, 2})
    ->Args({10000, 2})
    ->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
