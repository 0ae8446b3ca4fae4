// Opening an event of 5,000 runners with their read-outs: goal 300 ms.

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/settings/AppCfg.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"

#include <QTemporaryDir>
#include <benchmark/benchmark.h>

namespace {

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
    const int first = chip.FieldIndex("ChipStempelP1");
    for (int i = 0; i < 30; ++i) {
      chip.Set(first + 3 * i, 31 + i);
      chip.Set(first + 3 * i + 2, i * ZeitMinute);
    }
    chip.Post();
  }
  batch.Commit();
}

void OpenEvent(benchmark::State &state)
{
  const QTemporaryDir root;
  SetUserFoldersRoot(root.path());
  const TTolvaAppCfg appCfg;
  const QString folder = root.filePath("Event");
  TTolvaWKDaten().CreateNeuenWK(folder, 1);
  Fill(*OpenWKDaten<TTolvaWKDaten>(folder), 5000);
  for (auto _ : state) {
    CloseDataFolder({});
    OpenWKDaten<TTolvaWKDaten>(folder);
  }
}
BENCHMARK(OpenEvent)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
