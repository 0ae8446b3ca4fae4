#pragma once

#include <QStringList>

// Several computers can use a shared event or archive folder only when they see each other's locks. Called at the
// start, before the last event is opened; warns and goes on.
void CheckNetworkSettings();
void WarnOfMissingLocks(const QStringList &folders);
