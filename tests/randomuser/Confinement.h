#pragma once
// Shuts this process in, for good, so that no key and no click can do harm. The kernel sees to it (Landlock and
// seccomp), whatever the program tries: it changes files only in the folder, apart from the simulated station's
// terminal and its lock; it lists no folder of a user or another test; it gets no socket. Links open no browser.

#include <QString>

bool CanConfine();
void ConfineTo(const QString &folder); // throws std::system_error; holds for threads that start later
