#pragma once

#include <QString>

// Lets one program at a time change the small files of a folder. The lock ends with the scope, and with the process.
// Where the file system knows no locks, the work goes on without.
class TFolderLock
{
public:
  explicit TFolderLock(const QString &folder); // throws EFileError when another program does not let go of it
  ~TFolderLock();
  Q_DISABLE_COPY(TFolderLock)

private:
  const int FFile;
};

// Tries it out: does a lock in this folder keep a second one away? True also where nothing can be written.
bool AreLocksKept(const QString &folder);
