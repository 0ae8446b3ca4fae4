// make_demos FOLDER: writes the demo events there as backups.

#include "DemoEvents.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/MLTranslator.h"
#include "platform/files/Paths.h"
#include "platform/files/Zip.h"
#include "platform/tables/Folder.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Application.h"
#include "platform/windows/MessageScript.h"

#include <QTemporaryDir>

namespace {
// Fills a fresh event in a temporary folder and packs its tables. fill works on the global
// WKDaten, which therefore has to be open throughout.
void WriteDemo(void (*fill)(), const QString &backup)
{
  const QTemporaryDir folder;
  TTolvaWKDaten().CreateNeuenWK(folder.path(), 1);
  WKDaten = OpenWKDaten<TTolvaWKDaten>(folder.path());
  TBatch batch(folder.path());
  fill();
  batch.Commit();
  // The event is let go before its folder is copied, so the copy is taken from a closed event.
  WKDaten.reset();

  const QString copy = folder.filePath("Copy");
  CopyDataFolder(folder.path(), copy);
  TZipFile zip(backup, TZipFile::Create);
  // Only the .Dat files go into the backup.
  zip.AddFolder(copy, "", [](const QString &name) { return name.endsWith(".Dat"); });
  zip.Finish();
}
} // namespace

int main(int argc, char **argv)
{
  constexpr int Deutsch = 2;
  // Qt reads this when the application object is made, so it must be set before.
  qputenv("QT_QPA_PLATFORM", "offscreen");
  const QTemporaryDir user;
  qputenv("XDG_RUNTIME_DIR", QFile::encodeName(user.path()));
  const TApplication application(argc, argv);
  // Settings then land in the temporary folder, not in the user's own; it must come before
  // TTolvaAppCfg is made.
  SetUserFoldersRoot(user.path());
  const TMessageScript messages; // nobody is there to answer one
  const bool isDone = RunGuarded([target = application.arguments().value(1, ".")] {
    const TTolvaAppCfg settings;
    TMLTranslator translator(nullptr);
    translator.SetLanguage(Deutsch);
    MakeFolder(target);
    WriteDemo(&FillScoreDemo, JoinPath(target, "Demo1.vnb"));
    WriteDemo(&FillRogaineDemo, JoinPath(target, "Demo2.vnb"));
  });
  for (const QString &message : messages.Failures())
    qCritical("%s", qPrintable(message));
  // A message that came up counts as a failure, even if the work ran to its end.
  return isDone && messages.Failures().isEmpty() ? 0 : 1;
}
