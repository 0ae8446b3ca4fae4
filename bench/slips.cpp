// A slip in an event with 5,000 runners in 60 classes, as the finish prints it: A4, A5 or receipt, extended.

#include "RunBenchmarks.h"
#include "ScoreEvent.h"
#include "chipreading/slips/TolvaRptErgExtLib.h"
#include "reports/labels/VNLabelPrintout.h"
#include "reports/list/LayoutLeiste.h"

namespace {

constexpr int Runners = 5000;

// The second argument: with the PDF for the printer, or only ranked and filled.
void Slip(benchmark::State &state)
{
  const TScoreEvent event(Runners);
  const QTemporaryDir jobs;
  UseFilePrinters(jobs.path(), {"Printer"});
  TVNLabelLayout layout;
  layout.SetReportId(AbschnittExtLabelId);
  TLayoutLeiste(layout).ReadFile();
  layout.ReadFromFile({}, int(state.range(0)));
  auto slips = std::make_unique<TTolvaRptErgExtLib>(1, TAbschnittFormat());
  int idNr = 0;
  for (auto _ : state) {
    TVNLabelPrintout output("Schnellwertung", layout);
    output.ShowBox = false;
    slips = std::make_unique<TTolvaRptErgExtLib>(1, TAbschnittFormat());
    slips->WriteAbschnitt(output, idNr++ % Runners + 1);
    if (state.range(1) && !output.Print())
      state.SkipWithError("not printed");
  }
}
BENCHMARK(Slip)->ArgsProduct({{0, 1, 2}, {0, 1}})->Unit(benchmark::kMillisecond)->Iterations(200)->UseRealTime();

} // namespace

int main(int argc, char **argv)
{
  return RunBenchmarks(argc, argv);
}
