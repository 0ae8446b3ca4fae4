#pragma once
// SQLite expects of a file what a local disk gives. These replacements of its system calls make that true on a network
// share too. They hold for every file: the laptop that shares a folder must play by the same rules as the others.

#include <QFile>
#include <memory>

void InstallSystemCalls(); // before the first file is opened

// Grows when a lock could be neither taken nor refused, or not be given back. Nobody knows then what a connection
// holds.
int LockFailures();

// Another computer may be killed in the middle of a commit at any time; its journal must then be seen here as it is.
// The answer is to be kept as long as the file is open.
[[nodiscard]] std::unique_ptr<QFile> PrepareJournalOnNetwork(const QString &fileName);

// A journal that belongs to changes of several files names one more, which is emptied or deleted after them. This
// program writes none.
bool NamesOtherFile(const QString &journal);
void ForgetOtherFile(const QString &journal); // the change itself can then be taken back

inline const QString JournalEnding = QStringLiteral("-journal");
