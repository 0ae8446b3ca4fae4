#pragma once

#include <QByteArray>
#include <QHash>
#include <QString>

// An 8-bit code page whose lower half is ASCII.
class TCodePage
{
public:
  explicit TCodePage(QStringView upperHalf); // the characters 128 to 255
  QString Decode(const QByteArray &bytes) const;
  QByteArray Encode(const QString &text, char replacement) const;

private:
  bool Append(QByteArray &bytes, QStringView text) const; // false when a character has no code
  const QString FUpper;
  QHash<QChar, char> FCodes;
};

const TCodePage &Windows1252();
const TCodePage &CodePage850();
