// The evening with the stations: 5,000 runners on their way, 50,000 punches from the memories. Each time of a window
// includes painting it.

#include "RunBenchmarks.h"
#include "ScoreEvent.h"
#include "ShownForms.h"
#include "entries/WKCursor.h"
#include "finish/StartVerschiebung.h"
#include "platform/windows/MessageScript.h"
#include "reports/list/BaseReportForm.h"

namespace {

// Times three jobs on the same evening: opening the stations' window, asking for those who did not
// start, and moving the start times. Each benchmark makes its own TAbend before its loop, so
// neither the 50,000 posts nor what another benchmark stored count in its time. The constants
// leave 50 of the 5,000 chips without a punch.
constexpr int Laeufer = 5000, Stempel = 50'000, NieGestartet = 50;

struct TAbend : TScoreEvent {
  TAbend()
      : TScoreEvent(Laeufer)
  {
    TBatch batch(WKDaten->aktWKVerz);
    TWKCursor("Teiln").ChangeAll({{"Ziel1", KeineZeit}, {"Zeit1", KeineZeit}});
    EmptyTable(WKDaten->aktWKVerz, "Chip1");
    TTable punches = WKDaten->CreateWKTable("SIPunch1");
    OpenDBTable(punches);
    for (int i = 0; i < Stempel; ++i) {
      // The punches go station by station. With 4,950 chips in use, i = 4,949 is the last of code
      // 1, i = 4,950 is code 2 with the first chip again, and the last 500 punches have code 11.
      const int code = 1 + i / (Laeufer - NieGestartet);
      punches.Append();
      punches.Set("IdNr", i + 1);
      punches.Set("ChipNr", ErsteChipNr + 1 + i % (Laeufer - NieGestartet));
      punches.Set("Boardnumber", code);
      punches.Set("ChipStempelP", code);
      punches.Set("ModeId", code == 1 ? 10 : code == 2 ? 3 : 2);
      punches.Set("ChipStempelTag", 6);
      punches.Set("ChipStempel", 10 * ZeitStunde + code * ZeitMinute);
      punches.Set("WKZeit", code * ZeitMinute);
      punches.Post();
    }
    batch.Commit();
  }
};

void OpenStations(benchmark::State &state)
{
  const TAbend event;
  for (auto _ : state) {
    TWindowForm *form = Open("TZRZielSIStationenAuswertenForm");
    // Closing is kept out of the time, but must be done, or the windows would pile up from turn to
    // turn.
    state.PauseTiming();
    Close(form);
    state.ResumeTiming();
  }
}

// From the click to the question.
void ListNonStarters(benchmark::State &state)
{
  const TAbend event;
  auto *form = qobject_cast<TBaseReportForm *>(Open("TZRRptZielSIStationenNotStartedForm"));
  for (auto _ : state) {
    TMessageScript script;
    script.Expect("nicht gestartet", 7);
    form->btn_Start->click();
    if (!script.Failures().isEmpty())
      state.SkipWithError("nobody was found");
  }
  Close(form);
}

void MoveStarts(benchmark::State &state)
{
  const TAbend event;
  // The condition lets every runner through, so the result must have 5,000 entries; another size
  // marks the run as failed.
  for (auto _ : state)
    if (VerschiebeStarts({1, 0, ZeitMinute, false, [](const TTable &, TTable &) { return true; }}).size() != Laeufer)
      state.SkipWithError("not everybody was moved");
}

BENCHMARK(OpenStations)->Unit(benchmark::kMillisecond)->Iterations(10)->UseRealTime();
BENCHMARK(ListNonStarters)->Unit(benchmark::kMillisecond)->Iterations(10)->UseRealTime();
BENCHMARK(MoveStarts)->Unit(benchmark::kMillisecond)->Iterations(10)->UseRealTime();

} // namespace

int main(int argc, char **argv)
{
  return RunBenchmarks(argc, argv);
}
