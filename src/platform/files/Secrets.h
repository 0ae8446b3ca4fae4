#pragma once

#include <QString>

// Passwords and keys. They lie in one file of their own in the settings folder, readable by its owner only, and are in
// no ini file, no layout file and no log.
QString ReadSecret(const QString &settingsFolder, const QString &name);
void WriteSecret(const QString &settingsFolder, const QString &name, const QString &value); // empty = forget it

QString SecretsFile(const QString &settingsFolder);
