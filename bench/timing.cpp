// Times at the line, with 5,000 runners and as many records in the log: the window opens within 0.3 s, and a time is
// stored and painted within 20 ms.

#include "RunBenchmarks.h"
#include "ScoreEvent.h"
#include "ShownForms.h"
#include "finish/Zeitnahme.h"
#include "finish/windows/ZRZielZeitnahmeForms.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "platform/windows/MessageScript.h"

#include <QApplication>
#include <QKeyEvent>

namespace {
// Fills one event and its log on the first call of Event(), then times the finish window on it:
// once for opening it, once for a key press in the window that stays open. Both benchmarks share
// the event and call Event() before their loops, so that filling it is not timed.
constexpr int Runners = 5000;

TScoreEvent &Event()
{
  static TScoreEvent event(Runners);
  // A static of its own, so the log is filled once, however often Event() is called. It comes
  // after the event because it works on WKDaten.
  static const bool isFilled = [] {
    WKDaten->EtappeChipOptions[1].ChipOptionsOK = true;
    WKDaten->WriteWKCfg();
    TBatch batch(WKDaten->aktWKVerz);
    TTable log = WKDaten->CreateWKTable("FinishLog1"), teiln = WKDaten->CreateWKTable("Teiln");
    const TOpenDBTables open(log, teiln);
    for (teiln.First(); !teiln.Eof(); teiln.Next()) {
      teiln.Edit();
      // The start number is the IdNr, in the runner's record as in the log, so the two belong
      // together.
      teiln.Set("StartNr", teiln.Int("IdNr"));
      teiln.Post();
      log.Append();
      WKDaten->InitFinishLogRec(log);
      log.Set("Zeit", teiln.Value("Ziel1"));
      log.Set("StartNr", teiln.Value("IdNr"));
      log.Set("ChipNr", teiln.Value("ChipNr1"));
      log.Set("FCode", 0);
      log.Post();
    }
    batch.Commit();
    return true;
  }();
  benchmark::DoNotOptimize(isFilled);
  return event;
}

std::unique_ptr<TZRZielZeitnahmePCUhrForm> Open()
{
  // Without a parent the window belongs to the pointer; resetting that closes and deletes it.
  std::unique_ptr<TZRZielZeitnahmePCUhrForm> form(CreateForm<TZRZielZeitnahmePCUhrForm>(nullptr));
  Show(form.get());
  return form;
}

void OpenWindow(benchmark::State &state)
{
  Event();
  TMessageScript script; // says that there is no station
  for (auto _ : state) {
    auto form = Open();
    state.PauseTiming();
    form.reset();
    state.ResumeTiming();
  }
}
BENCHMARK(OpenWindow)->Unit(benchmark::kMillisecond)->Iterations(10)->UseRealTime();

void StoreATime(benchmark::State &state)
{
  Event();
  TMessageScript script;
  const auto form = Open();
  for (auto _ : state) {
    QKeyEvent key(QEvent::KeyPress, Qt::Key_Space, Qt::NoModifier, " ");
    QApplication::sendEvent(form->fld_Manuellzeit, &key);
    // Lets what the key has posted run first, so that the repaint includes it.
    QCoreApplication::processEvents();
    form->repaint();
  }
}
BENCHMARK(StoreATime)->Unit(benchmark::kMillisecond)->Iterations(200)->UseRealTime();
} // namespace

int main(int argc, char **argv)
{
  return RunBenchmarks(argc, argv);
}
