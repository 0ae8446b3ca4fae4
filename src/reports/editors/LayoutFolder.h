#pragma once
// Layout files as they lie in any folder, to be compared and passed on.

#include <QDateTime>
#include <QStringList>

struct TLayoutFileInfo {
  QString FileName, Title;
  QDateTime Changed;
  QString Layouts; // their names, each followed by a blank
  bool IsVersionOK = true, IsAppIdOK = true;
};

TLayoutFileInfo ReadLayoutFileInfo(const QString &fileName); // empty when there is no such file

// Replaces the file of that name in the folder. The copy has the date of the file, and no password that an older
// version left in it. Its pictures go with it into the sub-folder "Pictures"; returns those that were not found. Throws
// EFileError.
QStringList CopyLayoutFile(const QString &fileName, const QString &folder);
