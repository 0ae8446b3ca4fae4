// Opening an event of 5,000 runners with their read-outs: goal 300 ms. One of the oldest version that can be: goal 3 s.

#include "RunBenchmarks.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventfolders/OlderEvent.h"
#include "foundation/settings/AppCfg.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"
#include "platform/windows/MessageScript.h"

#include <QTemporaryDir>

namespace {

// Fills a new event folder with runners and a card record of 30 punches for each, then measures
// how long OpenWKDaten needs to open it. OpenEvent writes the data once, before the loop. In a
// round the clock stands while the folder is turned back to an older version, where one is asked
// for, and closed, so that only the open is timed. Without that step an old event would be old in
// the first round alone.
void Fill(const TTolvaWKDaten &wk, int runners)
{
  TBatch batch(wk.aktWKVerz);
  TTable teiln = wk.CreateWKTable("Teiln"), chip = wk.CreateWKTable("Chip1");
  const TOpenDBTables open(teiln, chip);
  for (int idNr = 1; idNr <= runners; ++idNr) {
    teiln.Append();
    wk.InitTeilnRec(teiln);
    teiln.Set("IdNr", idNr);
    teiln.Set("Name", "Name " + QString::number(idNr));
    teiln.Post();
    chip.Append();
    chip.Set("IdNr", idNr);
    chip.Set("TbNr", 1);
    // Punches lie three fields apart: for i = 2 the code 33 goes to first + 6 and the time, two
    // minutes, to first + 8. The field between the two is not set here.
    const int first = chip.FieldIndex("ChipStempelP1");
    for (int i = 0; i < 30; ++i) {
      chip.Set(first + 3 * i, 31 + i);
      chip.Set(first + 3 * i + 2, i * ZeitMinute);
    }
    chip.Post();
  }
  batch.Commit();
}

void OpenEvent(benchmark::State &state, const QString &version)
{
  const QTemporaryDir root;
  SetUserFoldersRoot(root.path());
  const TTolvaAppCfg appCfg;
  TMessageScript script;
  const QString folder = root.filePath("Event");
  TTolvaWKDaten().CreateNeuenWK(folder, 1);
  // The pointer from OpenWKDaten is a temporary, so this event object is gone before the first
  // round.
  Fill(*OpenWKDaten<TTolvaWKDaten>(folder), 5000);
  for (auto _ : state) {
    state.PauseTiming();
    if (version != AktWKDBVersion)
      OlderEvent::MakeOlder(folder, version);
    script.Expect("konvertiert").Expect("Zeitmessung");
    CloseDataFolder({});
    state.ResumeTiming();
    OpenWKDaten<TTolvaWKDaten>(folder);
  }
}
BENCHMARK_CAPTURE(OpenEvent, Current, AktWKDBVersion)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenEvent, Oldest, QStringLiteral("V110BC"))->Unit(benchmark::kMillisecond)->Iterations(3);

} // namespace

int main(int argc, char **argv)
{
  return RunBenchmarks(argc, argv);
}
