#include "shell/main/SampleEvents.h"

#include "foundation/messages/Wartebox.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "platform/files/Zip.h"
#include "platform/tables/Folder.h"

#include <QDir>

namespace {
bool IsInUse(const QString &folder)
{
  if (!IsDataFolder(folder))
    return false;
  try {
    const QStringList tables = TableNames(folder);
    return std::any_of(tables.begin(), tables.end(),
                       [&](const QString &table) { return !CanOpenExclusive(folder, table); });
  } catch (const std::exception &) { // damaged, so nobody works in it
    return false;
  }
}

bool Unpack(const QString &backup, const QString &folder)
{
  if (IsInUse(folder))
    return false;
  try {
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
    isComplete &= Unpack(backup.filePath(), folder);
  }
  return isComplete;
}
