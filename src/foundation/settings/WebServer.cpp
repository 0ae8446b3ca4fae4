/*
 * Turns an upload server into a text of five fields and back, with the password kept among the
 * secrets under a name made of user and server. FKnownName and FKnownPassword hold what was last
 * read or stored there, and WritetoIniString compares with them to decide whether to store.
 * ReadWebServer rewrites an entry that still holds a password.
 */
#include "foundation/settings/WebServer.h"

#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/IniFile.h"
#include "platform/files/Secrets.h"

namespace {
constexpr QChar Delimiter = ';', Quote = '"';

bool HoldsPassword(const QString &text)
{
  int position = 1;
  // Each read moves the position on, so three of them skip server, folder and user; the fourth
  // field is the password's.
  for (int other = 0; other < 3; ++other)
    ReadCSVField(position, text, Delimiter, Quote);
  return !ReadCSVField(position, text, Delimiter, Quote).isEmpty();
}
} // namespace

QString TWebServer::SecretName() const
{
  return "Upload/" + Username + '@' + Servername;
}

QString TWebServer::WritetoIniString()
{
  // A password that was not changed here may have been changed elsewhere; one that was never typed deletes none.
  const bool sameName = FKnownName == SecretName();
  // Under the same name an emptied password counts as a change and is stored. After a new user or
  // server name only a typed one is.
  if (sameName ? PAssword != FKnownPassword : !PAssword.isEmpty()) {
    WriteSecret(AppCfg->AppSettingsVerz, SecretName(), PAssword);
    FKnownName = SecretName();
    FKnownPassword = PAssword;
  }
  QString text;
  // The empty fourth field keeps UseSSL in fifth place, as in "srv;www;anna;;1;".
  for (const QString &field : {Servername, HostDirname, Username, QString(), QString(UseSSL ? "1" : "0")})
    text += WriteCSVField(field, Delimiter, Quote) + Delimiter;
  return text;
}

bool TWebServer::ReadFromIniString(const QString &aString)
{
  if (aString.isEmpty())
    return true;
  int position = 1;
  const auto read = [&] { return ReadCSVField(position, aString, Delimiter, Quote); };
  Servername = read();
  HostDirname = read();
  Username = read();
  const QString old = read();
  UseSSL = read() == "1";
  FKnownName = SecretName();
  FKnownPassword = ReadSecret(AppCfg->AppSettingsVerz, FKnownName);
  // The stored password wins over one in the text. When only the text has one, FKnownPassword
  // stays empty, and the next write sees a change and stores it.
  PAssword = FKnownPassword.isEmpty() ? old : FKnownPassword;
  return true;
}

TWebServer ReadWebServer(TIniFile &ini, const QString &section, const QString &key)
{
  TWebServer server;
  const QString text = ini.ReadString(section, key);
  server.ReadFromIniString(text);
  if (HoldsPassword(text))
    WriteWebServer(ini, section, key, server);
  return server;
}

void WriteWebServer(TIniFile &ini, const QString &section, const QString &key, TWebServer &server)
{
  ini.WriteString(section, key, server.WritetoIniString());
}
