#pragma once
// One place to which the program uploads files. Its text form is one value of a layout file and never holds the
// password: that is a secret of the user and the server.
//
//     const TWebServer server = ReadWebServer(ini, "Publish", "Server");
//     WriteWebServer(ini, "Publish", "Server", server);

#include <QString>

class TIniFile;

struct TWebServer {
  QString Servername, HostDirname, Username, PAssword;
  bool UseSSL = false;

  QString WritetoIniString();                     // stores a changed password with the secrets
  bool ReadFromIniString(const QString &aString); // an empty text changes nothing

private:
  QString SecretName() const;
  QString FKnownName, FKnownPassword; // as stored
};

// A password that an older version left in the file moves to the secrets.
TWebServer ReadWebServer(TIniFile &ini, const QString &section, const QString &key);
void WriteWebServer(TIniFile &ini, const QString &section, const QString &key, TWebServer &server);
