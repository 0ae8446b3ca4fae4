#pragma once
// The folder entries of the main ini file, which are stored enciphered when CipherCfgFolders is set. A plain path, as
// an older version or a person wrote it, is always read too.

#include <QString>

class TIniFile;

extern bool CipherCfgFolders; // the main window switches it on before it creates the settings object
inline constexpr char BuiltInFoldersKey[] = "Eb9c2dBe6F";
extern QByteArray CfgFoldersKey; // a setting: the secret "FoldersKey", else the built-in one

QString EncipherCfgText(const QString &aText); // two hexadecimal digits for each byte
bool DecipherCfgText(const QString &aText, QString &aResult);
// Empty for an entry that does not decipher.
QString ReadCipheredIniString(const TIniFile &ini, const QString &section, const QString &key);
void WriteCipheredIniString(TIniFile &ini, const QString &section, const QString &key, const QString &value);
