#pragma once
// Several computers can use an event or archive folder only when they see each other's locks and changes at once. Where
// they do not, a message says what to change and where; the program goes on, since one computer alone is safe.

#include "platform/files/MountTable.h"
#include "platform/files/SambaShares.h"

// So that the start does not wait for Samba: a folder that is opened before its answer is checked when that comes.
void AskSambaAhead();

void CheckNetworkSettings();              // at the start: the folders of the settings
void CheckSharing(const QString &folder); // whenever one is opened, before anything is written

// What to do about it, translated; empty when all is well.
QString AdviceForMount(const TMount &mount);
QString AdviceForShares(const QString &folder, const QList<TSambaShare> &shares);
