#pragma once
// Who works with a data folder. A computer that has an event open counts also while it has no table of it open: its
// user would not know that the event was replaced or deleted under him.

#include <QString>
#include <memory>

class TFileLocks;

std::shared_ptr<TFileLocks> UseFolder(const QString &folder); // for as long as the result lives
bool IsFolderUsedElsewhere(const QString &folder);            // by another program
bool IsFolderInUse(const QString &folder); // the same, or anybody has a table open, also this program; reads no data
