// Places and exports of an event of 5,000 runners in 60 classes, every fifth of them in a team. The result of all
// classes must be there within 0.5 s, and an export is one part of it.

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/export/TeilnExport.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/settings/AppCfg.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"

#include <QTemporaryDir>
#include <benchmark/benchmark.h>

namespace {

// Measures the steps behind a result list: the result times of each runner, the places of all
// classes, and the CSV and XML export runner by runner. All benchmarks share the one event that
// Event() builds on its first call and keeps until the program ends. It also opens WKDaten, so
// Event() has to be called before WKDaten is used. One round goes through the whole event, so the
// times are for all 5,000 runners and not for one.
constexpr int Runners = 5000, Classes = 60, Clubs = 200;

class TEvent
{
public:
  TEvent()
  {
    SetUserFoldersRoot(FRoot.path());
    TTolvaWKDaten().CreateNeuenWK(FRoot.filePath("Event"), 1);
    WKDaten = OpenWKDaten<TTolvaWKDaten>(FRoot.filePath("Event"));
    WKDaten->EtappeNzDatum[1] = QDate(2026, 5, 2);
    // These tables stay open as long as the event lives. RefTeiln is a second table object on the
    // same data as Teiln, with a position of its own, so another runner can be looked up while
    // Teiln stays where it is.
    for (TTable *table : {&Teiln, &RefTeiln, &Team, &Kat, &Club, &Adress, &Bahnen}) {
      WKDaten->LinkDB(*table);
      OpenDBTable(*table);
    }
    TBatch batch(WKDaten->aktWKVerz);
    for (int nr = 1; nr <= Classes; ++nr)
      Append(Kat, {{"KatNr", nr}, {"KatKurz", "H" + QString::number(nr)}, {"KatLang", "Herren"}});
    for (int nr = 1; nr <= Clubs; ++nr)
      Append(Club, {{"ClubNr", nr}, {"Ort", "Verein " + QString::number(nr)}, {"Nat", "AUT"}});
    for (int nr = 1; nr <= Runners; ++nr) {
      // The factor spreads the times so that they do not follow the numbers: runner 12 gets 30
      // minutes plus 95,028, runner 13 gets 30 minutes plus 102,947.
      const int teamNr = nr / 10, start = nr % 200 * ZeitMinute, zeit = 30 * ZeitMinute + nr * 7919 % 200000;
      // Two runners in ten: 10 and 11 are team 1, 20 and 21 are team 2. Runner 1 would fit as
      // well, but his team number would be 0. The class comes from teamNr, so both members are in
      // the same one.
      const bool isTeam = nr % 10 < 2 && teamNr > 0;
      Append(Teiln, {{"IdNr", nr},
                     {"Name", "Läufer " + QString::number(nr)},
                     {"Vorname", "Anna"},
                     {"KatNr", 1 + teamNr % Classes},
                     {"ClubNr", 1 + nr % Clubs},
                     {"ChipNr1", 1000 + nr},
                     {"Start1", start},
                     {"Ziel1", start + zeit},
                     {"Zeit1", zeit},
                     {"TeamIdNr", isTeam ? QVariant(teamNr) : QVariant()}});
      // The first of the two writes the team's record and is its leader, so there is one record
      // for each team.
      if (isTeam && nr % 10 == 0)
        Append(Team, {{"IdNr", teamNr}, {"Name", "Team " + QString::number(teamNr)}, {"LeaderIdNr", nr}});
    }
    batch.Commit();
  }
  ~TEvent() { WKDaten.reset(); }

  TTable Teiln{"", "Teiln"}, RefTeiln{"", "Teiln"}, Team{"", "Team"}, Kat{"", "Kat"}, Club{"", "Club"},
      Adress{"", "Adress"}, Bahnen{"", "Bahnen1"};
  // Made from the tables above, so it must stay declared after them: members are built in the
  // order of their declaration.
  const TTeilnQuelle Quelle{Teiln, RefTeiln, Team, Kat, Club, Adress, SSMMSS, true, 0, "ResultList"};

private:
  static void Append(TTable &table, const TDefaults &werte)
  {
    table.Append();
    WKDaten->InitRec(table);
    for (const auto &[field, value] : werte)
      table.Set(field, value);
    table.Post();
  }

  const QTemporaryDir FRoot;
  const TTolvaAppCfg FAppCfg;
};

// Built on the first call and not at program start. A benchmark that calls it before its loop
// keeps the building out of its time.
TEvent &Event()
{
  static TEvent event;
  return event;
}

void ResultTimes(benchmark::State &state)
{
  TEvent &e = Event();
  for (auto _ : state)
    for (e.Teiln.First(); !e.Teiln.Eof(); e.Teiln.Next())
      benchmark::DoNotOptimize(WKDaten->CalcErgZeiten(true, e.Teiln, e.RefTeiln, e.Team, 1, TErgRegeln::NachZeit));
}
BENCHMARK(ResultTimes)->Unit(benchmark::kMillisecond);

void Places(benchmark::State &state)
{
  TEvent &e = Event();
  TTable platzMem;
  platzMem.BindList(TZRWKDaten::PlatzMemDef());
  for (auto _ : state) {
    // Reopening platzMem is within the time of a round.
    CloseDBTable(platzMem);
    OpenDBTable(platzMem);
    WKDaten->RechneTagesErgebnisse(e.Kat, e.Teiln, 1, platzMem);
  }
}
BENCHMARK(Places)->Unit(benchmark::kMillisecond);

// TLoad is the lambda's own type, so no std::function call is added to the 5,000 exports of a
// round.
template <class TLoad> void Export(benchmark::State &state, const TLoad &load)
{
  for (auto _ : state)
    for (int idNr = 1; idNr <= Runners; ++idNr)
      benchmark::DoNotOptimize(load(idNr));
}

void CSVExport(benchmark::State &state)
{
  Export(state, [&](int idNr) { return LoadExportCSVTeilnTag(idNr, 1, Event().Quelle); });
}
BENCHMARK(CSVExport)->Unit(benchmark::kMillisecond);

void XMLExport(benchmark::State &state)
{
  // Should this be the first benchmark to run, the event is built here, before the clock starts.
  Event();
  Export(state, [&](int idNr) { return LoadExportXMLV3TeilnTag(idNr, 1, Event().Quelle, Event().Bahnen); });
}
BENCHMARK(XMLExport)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
