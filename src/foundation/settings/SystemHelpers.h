#pragma once
// Folders and files beyond platform/files. Functions without a result throw EFileError when something fails.

#include "platform/files/Paths.h"

#include <QString>
#include <QStringList>

class TIniFile;

// The mark of the running program in its data folders: "ZR" in the family, "Tolva" in this product, "AM" in archives.
extern QString AktWKApp;

bool IsAppAlreadyRunning();            // asked once, at the start
QString GetHelpFileName(int language); // of the program's language number
QString GetSamplesFolder();            // the demo events as backups, which the build makes

bool FolderExists(const QString &folder); // follows links
inline bool IsRemoteDrive(const QString &path)
{
  return IsNetworkFolder(path);
}
QString GetExistingFolder(const QString &path); // itself or its nearest existing parent; the home folder for none

// All of these look at the files directly in the folder and leave its subfolders alone.
void CopyFolderFiles(const QString &source, const QString &destination); // overwrites; stops at the first failure
void DeleteFiles(const QString &folder, const QString &mask);
// With the folder itself, which stays when it has subfolders. True when it is gone or was never there.
bool DeleteFolder(const QString &folder);

// Can it be written? Tables are left alone and always count as free.
bool IsFileFree(const QString &fileName);
bool IsFolderFree(const QString &folder); // with all subfolders

// A section with "Count" and "Item0", "Item1" ...
QStringList ReadIniList(const TIniFile &ini, const QString &section);
void WriteIniList(TIniFile &ini, const QString &section, const QStringList &list);

// Was the text encoded as UTF-8 twice ("MÃ¼ller")? Then each line goes through DecodeUTF8Again after ordinary reading.
bool IsUTF8File(const QString &fileName);
QString DecodeUTF8Again(const QString &line);
