#include "FolderTest.h"

#include "shell/events/DatenArt.h"

#include <poll.h>

namespace {
// A card is an entry and its read-out, stored together.
void ReadCard(const QString &folder, int idNr)
{
  TBatch batch(folder);
  for (const char *name : {"Teiln", "Chip1"}) {
    TTable table(folder, name);
    table.Open();
    table.Append();
    table.Set("IdNr", idNr);
    table.Post();
  }
  batch.Commit();
}

const TProcessStep Step("other-computer", [](const QStringList &arguments) {
  SetUserFoldersRoot(arguments[0] + "/OtherUser");
  const TTolvaAppCfg cfg;
  const bool isArchiv = TUrWKDaten::CHeckWKApp(arguments[1], "AM", true);
  const auto wk = TDatenArt(isArchiv ? TDatenArt::Archiv : TDatenArt::Score).NewDaten();
  wk->Open(arguments[1]);
  const bool readsCards = arguments[2] == "1";
  TTable teiln = wk->CreateWKTable("Teiln");
  if (readsCards)
    teiln.Open();
  pollfd input{0, POLLIN};
  for (int idNr = 1000; idNr < 50000 && poll(&input, 1, idNr == 1000 ? 0 : 2) == 0; ++idNr) {
    if (readsCards)
      ReadCard(arguments[1], idNr);
    if (idNr == 1000 && write(1, "!", 1) != 1)
      return 1;
  }
  return 0;
});
} // namespace

TOtherComputer::TOtherComputer(const QString &folder, bool readsCards)
    : FProcess(TProcessStep::Start("other-computer", {AppCfg->aktDatenVerz, folder, QString::number(readsCards)}))
{
  EXPECT_TRUE(FProcess->waitForReadyRead(60000));
}

TOtherComputer::~TOtherComputer()
{
  FProcess->closeWriteChannel();
  EXPECT_TRUE(FProcess->waitForFinished(-1) && FProcess->exitCode() == 0);
}
