// The places of a whole event.

#include "ScoreEvent.h"
#include "kit/Plaetze.h"

#include <benchmark/benchmark.h>

namespace {

// Times KlassenPlaetze on an event that is built once before the loop, for single runners and for
// teams of two; the counter shows how many entries came back.
void Plaetze(benchmark::State &state)
{
  const TScoreEvent event(int(state.range(0)), int(state.range(1)));
  for (auto _ : state)
    state.counters["ranked"] = double(KlassenPlaetze().size());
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
