// The plan of the start and the draw for 5,000 runners in 60 classes and 12 boxes. Each time includes painting the
// window.

#include "RunBenchmarks.h"
#include "ScoreEvent.h"
#include "ShownForms.h"
#include "reports/list/BaseReportForm.h"
#include "startlists/Planung.h"
#include "startlists/Startfeld.h"

#include <QRandomGenerator>

namespace {

// Each class has a box, a minute between its runners, and a start of its own.
class TPlanEvent : public TScoreEvent
{
public:
  explicit TPlanEvent(int runners = 5000)
      : TScoreEvent(runners)
  {
    TBatch batch(WKDaten->aktWKVerz);
    TWKCursor("Teiln").ChangeAll({{"Start1", KeineZeit}, {"Ziel1", KeineZeit}, {"Zeit1", KeineZeit}});
    for (int nr = 1; nr <= Klassen; ++nr) {
      TWKCursor("Kat", {{"KatNr", "=", nr}})
          .ChangeAll({{"KatKurz", "K" + QString::number(nr)},
                      {"Startbox1", 1 + nr % 12},
                      {"StartZ11", 0},
                      {"StartInt1", ZeitMinute},
                      {"Vakant", 5}});
      TWKCursor("Bahnen1", {{"BahnNr", "=", nr}})
          .ChangeAll({{"Startbox1", 1 + nr % 12}, {"StartZ11", 0}, {"StartInt1", ZeitMinute}});
    }
    batch.Commit();
    PackeBoxen(PlanKategorien, 1);
    PackeBoxen(PlanBahnen, 1);
  }
};

void OpenForm(benchmark::State &state, const char *className)
{
  const TPlanEvent event;
  for (auto _ : state) {
    TWindowForm *form = Open(className);
    state.PauseTiming();
    Close(form);
    state.ResumeTiming();
  }
}
#define FORM(name)                                                                                                     \
  BENCHMARK_CAPTURE(OpenForm, name, #name)->Unit(benchmark::kMillisecond)->Iterations(10)->UseRealTime()
FORM(TTolvaStlOrganisationKatForm);
FORM(TTolvaRptStlOrganisationKatForm);
FORM(TZRRptStlOrganisationKatPruefenForm);
FORM(TZRRptStlOrganisationBahnForm);
FORM(TZRRptStlOrganisationBahnPruefenForm);
FORM(TZRRptStlOrganisationClubForm);

// What letting go of a class does: it is stored, and everything is read and shown anew.
void DropClass(benchmark::State &state)
{
  const TPlanEvent event;
  TWindowForm *form = Open("TTolvaStlOrganisationKatForm");
  auto *refresh = form->findChild<QAbstractButton *>("miRefresh");
  for (int nr = 0; auto _ : state) {
    ++nr;
    SetzeInBox(PlanKategorien, 1, 1 + nr % 60, 1 + nr % 12, nr * ZeitMinute);
    refresh->click();
    QCoreApplication::processEvents();
    form->repaint();
  }
  Close(form);
}
BENCHMARK(DropClass)->Unit(benchmark::kMillisecond)->Iterations(50)->UseRealTime();

// Drawn, separated, stored and the boxes painted; and numbered. With another number of runners.
void Draw(benchmark::State &state)
{
  const TPlanEvent event(int(state.range(0)));
  QRandomGenerator zufall(1);
  TWindowForm *form = Open("TZRStlErstellenKatForm");
  auto *refresh = form->findChild<QAbstractButton *>("miRefresh");
  for (auto _ : state) {
    LoseStartzeiten({PlanKategorien, 1}, {}, {}, zufall);
    refresh->click();
    QCoreApplication::processEvents();
    form->repaint();
  }
  Close(form);
}
BENCHMARK(Draw)->Arg(5000)->Arg(10000)->Unit(benchmark::kMillisecond)->Iterations(10)->UseRealTime();

void Number(benchmark::State &state)
{
  const TPlanEvent event(int(state.range(0)));
  for (int nr = 1; auto _ : state)
    NummeriereStarter({PlanKategorien, 1}, ++nr, true);
}
BENCHMARK(Number)->Arg(5000)->Arg(10000)->Unit(benchmark::kMillisecond)->Iterations(10)->UseRealTime();

// As it is after a draw with numbers.
void CheckDraw(benchmark::State &state)
{
  const TPlanEvent event(int(state.range(0)));
  QRandomGenerator zufall(1);
  LoseStartzeiten({PlanKategorien, 1}, {}, {}, zufall);
  NummeriereStarter({PlanKategorien, 1}, 1, true);
  for (auto _ : state) {
    TWindowForm *form = Open("TZRRptStlErstellenKatPruefenForm");
    state.PauseTiming();
    Close(form);
    state.ResumeTiming();
  }
}
BENCHMARK(CheckDraw)->Arg(5000)->Arg(10000)->Unit(benchmark::kMillisecond)->Iterations(10)->UseRealTime();

// The chasing start of the last of three stages: computed and stored for all classes, with its protocol on the screen.
void ChasingStart(benchmark::State &state)
{
  const TPlanEvent event(int(state.range(0)));
  for (int stage = 2; stage <= 3; ++stage)
    WKDaten->CheckMultiMtDB(stage);
  WKDaten->IstEtappenAnz = 3;
  WKDaten->WriteWKCfg();
  {
    TBatch batch(WKDaten->aktWKVerz);
    TWKCursor("Kat").ChangeAll({{"JagdStartZ1", ZeitStunde}, {"JagdStartZL", 15 * ZeitMinute}});
    for (TWKCursor teiln("Teiln"); !teiln.Eof(); teiln.Next()) {
      TDefaults werte;
      for (const QString stage : {"1", "2"}) {
        const int zeit = 50 * ZeitMinute + teiln.Int("IdNr") * (stage.toInt() + 6) % 1200 * 100;
        werte += TDefaults{{"Start" + stage, 0}, {"Ziel" + stage, zeit}, {"Zeit" + stage, zeit}};
      }
      teiln.Change(werte);
    }
    batch.Commit();
  }
  TWindowForm *form = Open("TZRRptStlJagdstartBerechnenForm");
  auto *start = form->findChild<QAbstractButton *>("btn_Start");
  for (auto _ : state) {
    start->click();
    form->repaint();
  }
  Close(form);
}
BENCHMARK(ChasingStart)->Arg(5000)->Arg(10000)->Unit(benchmark::kMillisecond)->Iterations(10)->UseRealTime();

} // namespace

int main(int argc, char **argv)
{
  return RunBenchmarks(argc, argv);
}
