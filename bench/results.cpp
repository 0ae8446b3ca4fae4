// Result lists through their real windows: from "Aktualisieren" to the painted preview.

#include "ScoreEvent.h"
#include "online/WebWK.h"
#include "platform/files/IniFile.h"
#include "reports/list/BaseReportForm.h"

#include <QApplication>
#include <QElapsedTimer>
#include <benchmark/benchmark.h>

namespace {

// Makes of the event a race of so many stages: everybody was at all 30 controls of his class, each in his own time.
void MakeRace(int stages)
{
  const QString folder = WKDaten->aktWKVerz;
  for (int stage = 2; stage <= stages; ++stage)
    WKDaten->CheckMultiMtDB(stage);
  WKDaten->IstEtappenAnz = stages;
  WKDaten->WriteWKCfg();
  TBatch batch(folder);
  TTable teiln(folder, "Teiln"), kat(folder, "Kat"), chip(folder, "Chip1"), bahnen(folder, "Bahnen1");
  const TOpenDBTables open(teiln, kat, chip, bahnen);
  for (bahnen.First(); !bahnen.Eof(); bahnen.Next()) {
    bahnen.Edit();
    for (int i = 1; i <= 64; ++i)
      bahnen.Set("CodeNr" + QString::number(i), i <= TScoreEvent::JeLaeufer ? QVariant(30 + i) : QVariant());
    bahnen.Post();
  }
  for (teiln.First(); !teiln.Eof(); teiln.Next()) {
    const int idNr = teiln.Int("IdNr");
    teiln.Edit();
    for (int stage = 1; stage <= stages; ++stage) {
      const int zeit = 50 * ZeitMinute + idNr * (stage + 6) % 1200 * 100;
      teiln.Set(Feld::Start[stage], 0);
      teiln.Set(Feld::Ziel[stage], zeit);
      teiln.Set(Feld::Zeit[stage], zeit);
    }
    teiln.Post();
    TChipSatz satz(TChipSatzCfg(1), idNr);
    satz.ReadFromDB(chip);
    satz.Stempel.clear();
    for (int i = 1; i <= TScoreEvent::JeLaeufer; ++i)
      satz.Stempel.Add(0, 30 + i, i * ZeitMinute + idNr * i % 59 * 100);
    satz.WriteToDB(chip, false);
  }
  batch.Commit();
}

// stages: 0 for a score event
void Ergebnis(benchmark::State &state, const char *className, int reportId, int stages = 0, bool byPoints = false)
{
  const TScoreEvent event(int(state.range(0)));
  if (stages > 0)
    MakeRace(stages);
  const std::unique_ptr<TBaseReportForm> list(
      qobject_cast<TBaseReportForm *>(CreateFormByName(className, nullptr, reportId)));
  if (auto *punkte = list->findChild<QAbstractButton *>("fld_ShowMtP"))
    punkte->setChecked(byPoints);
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

void StartXML(benchmark::State &state)
{
  const TScoreEvent event(int(state.range(0)));
  const std::unique_ptr<TBaseReportForm> list(
      qobject_cast<TBaseReportForm *>(CreateFormByName("TTolvaRptStlKategorienForm", nullptr, 4090001)));
  list->show();
  list->DoRefresh();
  list->ReportWriter.ExportTyp = TExportTyp::XML3;
  list->ReportWriter.XMLFilename = JoinPath(WKDaten->aktWKVerz, "starts.xml");
  list->Ausgabe[agExport].ShowDialog = false;
  for (auto _ : state)
    if (!list->RunOutput(agExport))
      state.SkipWithError("no file was written");
}

// An automatic turn until it calls the service. Nobody answers there, so it ends at once.
void Upload(benchmark::State &state)
{
  const TScoreEvent event(int(state.range(0)));
  MakeRace(1);
  TIniFile ini(AppCfg->GetIniDateiName());
  ini.WriteString("Web", "OResultsHost", "127.0.0.1:1");
  ini.Save();
  const TWebDienst &dienst = GetWebDienst(TDienst::OResults);
  CreateWebWK(dienst);
  TWebWK wk;
  wk.IdNr = 1;
  wk.Key = "key";
  WriteWebWK(dienst, wk);
  const std::unique_ptr<TBaseReportForm> list(
      qobject_cast<TBaseReportForm *>(CreateFormByName("TZRRptOResultsUploadErgForm", nullptr, 5500004)));
  list->show();
  list->findChild<QAbstractButton *>("btn_AutoStart")->click();
  const auto timers = list->findChildren<QTimer *>("ErgAutoTimer");
  const auto timer = std::ranges::find_if(timers, &QTimer::isActive);
  for (auto _ : state)
    QMetaObject::invokeMethod(*timer, "timeout");
  if (!list->stf_Hint->text().contains("OResults"))
    state.SkipWithError("nothing was sent");
}

void Sizes(benchmark::internal::Benchmark *bench)
{
  bench->Arg(5000)->Arg(10000)->Unit(benchmark::kMillisecond);
}

BENCHMARK_CAPTURE(Ergebnis, classes, "TTolvaRptErgKategorienForm", 5500003)->Apply(Sizes);
BENCHMARK_CAPTURE(Ergebnis, splits, "TTolvaRptErgKategorienForm", 5500004)->Apply(Sizes);
BENCHMARK_CAPTURE(Ergebnis, clubs, "TTolvaRptErgClubsForm", 5500021)->Apply(Sizes);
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
BENCHMARK(Upload)->Apply(Sizes);

} // namespace

int main(int argc, char **argv)
{
  qputenv("QT_QPA_PLATFORM", "offscreen");
  QApplication application(argc, argv);
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
