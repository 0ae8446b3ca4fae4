#pragma once
// Who works with a data folder. A computer that has an event open counts also while it has no table of it open: its
// user would not know that the event was replaced or deleted under him.

#include <QString>
#include <memory>

class TFileLocks;

std::shared_ptr<TFileLocks> UseFolder(const QString &folder); // for as long as the result lives
bool IsFolderInUse(const QString &folder); // by another program, or this one has a table open; reads no data
