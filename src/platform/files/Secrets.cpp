/*
 * Keeps each secret as a key in one section of an ini file, which is opened for its owner only and
 * anew for each call.
 */
#include "platform/files/Secrets.h"

#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"

namespace {
constexpr char Section[] = "Secrets";
} // namespace

QString SecretsFile(const QString &settingsFolder)
{
  return JoinPath(settingsFolder, "Secrets");
}

QString ReadSecret(const QString &settingsFolder, const QString &name)
{
  return TIniFile(SecretsFile(settingsFolder), true).ReadString(Section, name);
}

void WriteSecret(const QString &settingsFolder, const QString &name, const QString &value)
{
  TIniFile ini(SecretsFile(settingsFolder), true);
  if (value.isEmpty())
    ini.DeleteKey(Section, name);
  else
    ini.WriteString(Section, name, value);
  // Saved here so that a failure reaches the caller as an exception; the destructor would only
  // show it.
  ini.Save();
}
