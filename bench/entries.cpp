// The entries window and lists of an event with 5,000 runners. Each time includes painting the window.

#include "RunBenchmarks.h"
#include "ScoreEvent.h"
#include "ShownForms.h"
#include "entries/windows/TolvaMldForms.h"
#include "reports/list/BaseReportForm.h"

namespace {

// Measures the entries window and the entry lists: opening them with no table in memory, and
// storing single entries. Each benchmark builds its event once. Before a round that opens
// something, ForgetTables closes the event and opens it again, with the clock paused, and closing
// the window is left out of the time as well. StoreEntry instead keeps one window open and changes
// records through that window's own table.
constexpr int Runners = 5000;

TZRMldTeilnehmerForm *Open()
{
  auto *form = CreateForm<TTolvaMldTeilnehmerForm>(nullptr);
  Show(form);
  return form;
}

// The path is copied first because the reset destroys the object that holds it. Afterwards WKDaten
// is a new object, so nothing taken from the old one may be used any more.
void ForgetTables()
{
  const QString folder = WKDaten->aktWKVerz;
  WKDaten.reset();
  CloseDataFolder(folder);
  WKDaten = OpenWKDaten<TTolvaWKDaten>(folder);
}

// The first time: no table is in memory yet.
void OpenWindow(benchmark::State &state)
{
  const TScoreEvent event(Runners);
  for (auto _ : state) {
    state.PauseTiming();
    ForgetTables();
    // Set after ForgetTables, which has just replaced the object that holds this flag.
    WKDaten->EtappeChipOptions[1].ChipOptionsOK = true;
    WKDaten->WriteWKCfg();
    state.ResumeTiming();
    QWidget *form = Open();
    state.PauseTiming();
    Close(form);
    state.ResumeTiming();
  }
}
// Wall-clock time counts here, so that waiting is measured and not just computing.
BENCHMARK(OpenWindow)->Unit(benchmark::kMillisecond)->Iterations(10)->UseRealTime();

// From Enter until the next new entry is there (argument 1), or the changed one is stored (0).
void StoreEntry(benchmark::State &state)
{
  const TScoreEvent event(Runners);
  WKDaten->EtappeChipOptions[1].ChipOptionsOK = true;
  WKDaten->WriteWKCfg();
  TZRMldTeilnehmerForm *form = Open();
  TTable &teiln = *form->WorkGrid->ActiveView()->Table();
  // One click is enough: in this mode storing an entry already begins the next.
  if (state.range())
    form->miInsert->click();
  for (int nr = 1; auto _ : state) {
    state.PauseTiming();
    teiln.Edit();
    // The first round uses 2. Start numbers from 5,002 on are above those of the 5,000 runners,
    // and card numbers from 2 on are far below ErsteChipNr, so a new entry repeats neither.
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
    // Both tests are needed. After a successful store the next new entry is in editing too, but
    // nothing in it has been changed yet.
    if (teiln.Modified() && teiln.IsEditing())
      state.SkipWithError("the entry was refused");
  }
  // Drops the entry that was begun last, before the window is closed.
  teiln.Cancel();
  Close(form);
}
BENCHMARK(StoreEntry)->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond)->Iterations(50)->UseRealTime();

// From the menu item until all entries are in the preview, with no table in memory yet.
void OpenList(benchmark::State &state, const char *className)
{
  const TScoreEvent event(Runners);
  for (auto _ : state) {
    state.PauseTiming();
    ForgetTables();
    state.ResumeTiming();
    auto *list = qobject_cast<TBaseReportForm *>(CreateFormByName(className, nullptr));
    Show(list);
    state.PauseTiming();
    state.counters["lines"] = list->ReportWriter.CountzTypRecords(ztList + 1);
    Close(list);
    state.ResumeTiming();
  }
}
// The name serves twice: LIST(MeldungenClubs) registers a benchmark called MeldungenClubs that
// opens the class TZRRptMldMeldungenClubsForm.
#define LIST(name)                                                                                                     \
  BENCHMARK_CAPTURE(OpenList, name, "TZRRptMld" #name "Form")                                                          \
      ->Unit(benchmark::kMillisecond)                                                                                  \
      ->Iterations(10)                                                                                                 \
      ->UseRealTime()
LIST(MeldungenKategorien);
LIST(MeldungenClubs);
LIST(MeldungenTeilnehmer);
LIST(StartgeldClubs);

} // namespace

int main(int argc, char **argv)
{
  return RunBenchmarks(argc, argv);
}
