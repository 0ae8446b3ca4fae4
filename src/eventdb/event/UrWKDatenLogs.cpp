// The log folders of events. Two events may have folders of the same name, so each log folder holds a note with the
// path of its event. Copying logs from one event to another may bring a second note along: the name of a note is made
// of its path, so that none replaces another.

#include "eventdb/event/UrWKDaten.h"
#include "foundation/settings/AppCfg.h"
#include "platform/files/Paths.h"

#include <QCryptographicHash>
#include <QDir>

namespace {

constexpr char NoteSuffix[] = ".owner";

QString FullPath(const QString &folder)
{
  return WithoutSlash(QDir::cleanPath(QFileInfo(folder).absoluteFilePath()));
}

QFileInfoList Notes(const QString &logFolder)
{
  return QDir(logFolder).entryInfoList({QString("*") + NoteSuffix}, QDir::Files | QDir::Hidden);
}

enum class TOwner { None, Event, Other };

TOwner OwnerOf(const QString &logFolder, const QString &eventFolder)
{
  const QFileInfoList notes = Notes(logFolder);
  const bool own = std::any_of(notes.begin(), notes.end(), [&](const QFileInfo &note) {
    return IsSamePath(QString::fromUtf8(ReadFileBytes(note.filePath())), eventFolder);
  });
  return own ? TOwner::Event : notes.isEmpty() ? TOwner::None : TOwner::Other;
}

bool IsEmptyLogFolder(const QString &logFolder)
{
  return QDir(logFolder).entryList(QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot).size() ==
         Notes(logFolder).size();
}

} // namespace

QString TUrWKDaten::GetLogsFolder()
{
  return AppCfg->GetAppSettingsSubVerz("Logs");
}

QString TUrWKDaten::GetLogVerzName(const QString &folder)
{
  const QString path = FullPath(folder), logs = GetLogsFolder();
  const QString name = FolderNameOf(path) + (IsNetworkFolder(path) ? "_R" : "");
  const auto numbered = [&](int number) {
    return JoinPath(logs, number == 1 ? name : name + "_" + QString::number(number));
  };
  const int folderCount = QDir(logs).entryList(QDir::Dirs | QDir::NoDotAndDotDot).size();
  int firstFree = 0;
  for (int number = 1; number <= folderCount + 1; ++number) {
    const TOwner owner = OwnerOf(numbered(number), path);
    if (owner == TOwner::Event)
      return WithSlash(numbered(number));
    if (owner == TOwner::None && firstFree == 0)
      firstFree = number;
  }
  return WithSlash(numbered(firstFree));
}

QString TUrWKDaten::CreateLogVerz(const QString &folder)
{
  const QString logFolder = GetLogVerzName(folder), path = FullPath(folder);
  if (OwnerOf(logFolder, path) == TOwner::None) {
    QDir().mkpath(logFolder);
    const QByteArray hash = QCryptographicHash::hash(path.toUtf8(), QCryptographicHash::Sha1).toHex().left(8);
    WriteFileAtomic(JoinPath(logFolder, QString::fromLatin1(hash) + NoteSuffix), path.toUtf8());
  }
  return logFolder;
}

void TUrWKDaten::RemoveObsoleteLogVerz(const QString &folder)
{
  const QString name = FolderNameOf(folder);
  if (name.isEmpty())
    return;
  for (const QFileInfo &logFolder : QDir(GetLogsFolder()).entryInfoList(QDir::Dirs | QDir::NoDotAndDotDot))
    if (!logFolder.fileName().contains(name) && IsEmptyLogFolder(logFolder.filePath()))
      QDir(logFolder.filePath()).removeRecursively();
}
