// The entries window of an event with 5,000 runners. Each time includes painting the window.

#include "ScoreEvent.h"
#include "entries/windows/TolvaMldForms.h"

#include <QApplication>
#include <benchmark/benchmark.h>

namespace {

constexpr int Runners = 5000;

TZRMldTeilnehmerForm *Open()
{
  auto *form = CreateForm<TTolvaMldTeilnehmerForm>(nullptr);
  form->ShowWindow();
  QCoreApplication::processEvents();
  form->repaint();
  return form;
}

void Close(QWidget *form)
{
  form->close();
  QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

// The first time: no table is in memory yet.
void OpenWindow(benchmark::State &state)
{
  const TScoreEvent event(Runners);
  const QString folder = WKDaten->aktWKVerz;
  for (auto _ : state) {
    state.PauseTiming();
    WKDaten.reset();
    CloseDataFolder(folder);
    WKDaten = OpenWKDaten<TTolvaWKDaten>(folder);
    WKDaten->EtappeChipOptions[1].ChipOptionsOK = true;
    WKDaten->WriteWKCfg();
    state.ResumeTiming();
    QWidget *form = Open();
    state.PauseTiming();
    Close(form);
    state.ResumeTiming();
  }
}
BENCHMARK(OpenWindow)->Unit(benchmark::kMillisecond)->Iterations(10)->UseRealTime();

// From Enter until the next new entry is there (argument 1), or the changed one is stored (0).
void StoreEntry(benchmark::State &state)
{
  const TScoreEvent event(Runners);
  WKDaten->EtappeChipOptions[1].ChipOptionsOK = true;
  WKDaten->WriteWKCfg();
  TZRMldTeilnehmerForm *form = Open();
  TTable &teiln = *form->WorkGrid->ActiveView()->Table();
  if (state.range())
    form->miInsert->click();
  for (int nr = 1; auto _ : state) {
    state.PauseTiming();
    teiln.Edit();
    teiln.Set("Name", "Neu" + QString::number(++nr));
    teiln.Set("StartNr", Runners + nr);
    teiln.Set("Start1", 0);
    teiln.Set("IstStartgeld", 10);
    if (state.range())
      teiln.Set("ChipNr1", nr);
    QCoreApplication::processEvents();
    state.ResumeTiming();
    form->miPost->click();
    QCoreApplication::processEvents();
    if (teiln.Modified() && teiln.IsEditing())
      state.SkipWithError("the entry was refused");
  }
  teiln.Cancel();
  Close(form);
}
BENCHMARK(StoreEntry)->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond)->Iterations(50)->UseRealTime();

} // namespace

int main(int argc, char **argv)
{
  qputenv("QT_QPA_PLATFORM", "offscreen");
  const QApplication application(argc, argv);
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
