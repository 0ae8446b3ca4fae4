#pragma once

#include <QString>

// One running program per path of its executable. True for the first one, which keeps the claim until it ends or
// crashes.
bool ClaimSingleInstance(const QString &executablePath);
