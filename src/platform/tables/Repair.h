#pragma once

#include <QStringList>

// Checks a closed data file. When it is damaged, all records that can still be read move to a new file in its place and
// the damaged one stays beside it as "<name>.defekt" (then "<name>.2.defekt" ...). The answer lists what was found.
// Throws ETableError Corrupt when nothing can be read, ExclusiveNeeded when another program has a table of the file
// open.
QStringList RepairFile(const QString &fileName);
void KeepDamaged(const QString &fileName); // only puts it aside like that

bool HasTablesToSave(const QString &fileName); // whatever else is damaged; false for a file of something else
bool IsTableFile(const QString &fileName);     // also a damaged one; false for that of something else

bool HasUnfinishedChange(const QString &fileName);                // in its journal
void RenameOver(const QString &fileName, const QString &newName); // throws ETableError
