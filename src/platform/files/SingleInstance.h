#pragma once

#include <QString>

// One running program per path of its executable. True for the first one, which keeps the claim until it ends or
// crashes.
bool ClaimSingleInstance(const QString &executablePath);

// Ends the program at once. Its claim ends first: closing files whose server does not answer can take the system
// minutes, in which the next start would be refused.
[[noreturn]] void EndProcess(int exitCode);
