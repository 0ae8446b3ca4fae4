#pragma once
// Paths use "/" only. Folder names may be given with or without the slash at the end.

#include "platform/files/FileBytes.h"

#include <QString>
#include <QStringList>

QString JoinPath(const QString &folder, const QString &name); // one slash in between
QString JoinPath(const QString &folder, const QString &sub, const QString &name);
QString WithSlash(const QString &folder);    // "" stays ""
QString WithoutSlash(const QString &folder); // "/" stays "/"
QString FolderNameOf(const QString &folder); // the last name of the path

QString ProgramDataFolder();  // what ships with the program: language file, default layouts, pictures
QString UserSettingsFolder(); // below the user's configuration folder, not yet created
QString UserDocumentsFolder();
// Tests put all of the user's folders below one of their own; empty = back to the real ones.
void SetUserFoldersRoot(const QString &root);

bool IsNetworkFolder(const QString &folder); // by its mount type; an unreachable path is judged by its nearest folder
// Without its server, the system holds up whoever uses a network folder for minutes. False when it does not answer for
// two seconds, and from then on at once until it does. Asking for a local path, or again and again, costs nothing.
bool IsReachable(const QString &path);
// Do the locks of this computer hold for all computers that share the folder? Tables are not safe without.
bool HasSharedLocks(const QString &folder);
bool IsSamePath(const QString &a, const QString &b);
