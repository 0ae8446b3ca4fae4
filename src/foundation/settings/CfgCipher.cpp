/*
 * Turns text into hexadecimal digits of its enciphered UTF-8 bytes and back, so that it fits an
 * ini entry. Both ways use CfgFoldersKey, so the key must be set before entries are read or
 * written.
 */
#include "foundation/settings/CfgCipher.h"

#include "foundation/text/Allgemein.h"
#include "foundation/text/Cipher.h"
#include "platform/files/IniFile.h"

bool CipherCfgFolders = false;
QByteArray CfgFoldersKey = BuiltInFoldersKey;

QString EncipherCfgText(const QString &aText)
{
  return QString::fromLatin1(EncipherBytes(aText.toUtf8(), CfgFoldersKey).toHex().toUpper());
}

bool DecipherCfgText(const QString &aText, QString &aResult)
{
  // Two digits make a byte, so an odd last one is dropped: seven digits give three bytes.
  const QByteArray bytes = DecipherBytes(QByteArray::fromHex(aText.left(aText.size() & ~1).toLatin1()), CfgFoldersKey);
  const QString text = QString::fromUtf8(bytes);
  // Another key gives bytes too, but no text.
  const auto isText = [](QChar c) { return c.isPrint() && c != QChar::ReplacementCharacter; };
  // Empty text passes this test and gives an empty result.
  if (!std::all_of(text.begin(), text.end(), isText))
    return false;
  aResult = text;
  return true;
}

QString ReadCipheredIniString(const TIniFile &ini, const QString &section, const QString &key)
{
  const QString stored = ini.ReadString(section, key);
  if (!IsHexText(stored))
    return stored;
  QString path;
  return DecipherCfgText(stored, path) ? path : QString();
}

void WriteCipheredIniString(TIniFile &ini, const QString &section, const QString &key, const QString &value)
{
  ini.WriteString(section, key, EncipherCfgText(value));
}
