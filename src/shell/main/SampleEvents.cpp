/*
 * Finds the sample backups, decides which demo folders need filling, and unpacks them behind a
 * progress box. The list is complete before the box appears, so nothing is shown when there is no
 * work.
 */
#include "shell/main/SampleEvents.h"

#include "foundation/messages/Wartebox.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "platform/files/Zip.h"
#include "platform/tables/Folder.h"
#include "platform/tables/FolderUse.h"

#include <QDir>

namespace {
bool Unpack(const QString &backup, const QString &folder)
{
  try {
    if (IsFolderInUse(folder))
      return false;
    // The folder must be closed here before its files are replaced, and only after the check that
    // nobody uses it.
    CloseDataFolder(folder);
    TZipFile(backup, TZipFile::Read).ExtractAll(folder);
    return true;
  } catch (const std::exception &) {
    return false;
  }
}
} // namespace

bool InstallSampleEvents(QWidget *owner, TSamples mode)
{
  if (!AppCfg->CopySampleBackups())
    return false;
  QList<std::pair<QFileInfo, QString>> samples; // backup and folder
  int number = 0;
  const QDir backups(JoinPath(AppCfg->GetAutoBackupVerz(), "Samples"));
  for (const QFileInfo &backup : backups.entryInfoList({"*.vnb"}, QDir::Files, QDir::Name)) {
    if (!TZipFile::IsZip(backup.filePath()))
      continue;
    // The number rises for each valid archive, even one that is then skipped. With three archives
    // and an existing Demo2, AddMissing fills Demo1 and Demo3.
    const QString folder = JoinPath(AppCfg->aktDatenVerz, "Demo" + QString::number(++number));
    if (mode == TSamples::Overwrite || !FolderExists(folder))
      samples += {backup, folder};
  }
  if (samples.isEmpty())
    return true;

  TWartebox box(owner, "Kopiere Demo-Wettkaempfe und Demo-Archive", GetAppNameVersion());
  box.Show();
  box.InitBar(1, int(samples.size()) + 1);
  bool isComplete = true;
  for (const auto &[backup, folder] : samples) {
    box.StepStatus(false);
    box.WriteStatus(backup.fileName());
    // One failure makes the result false but does not stop the remaining samples.
    isComplete &= Unpack(backup.filePath(), folder);
  }
  return isComplete;
}
