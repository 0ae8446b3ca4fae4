#pragma once
// Texts in files. Inside the program every text is a QString; "ANSI" is Windows-1252 on every computer.

#include <QByteArray>
#include <QString>
#include <QStringList>

enum class TEncoding { Utf8, Utf8Bom, Ansi, Utf16LE, Utf16BE, Dos850 };

QString DecodeAnsi(const QByteArray &bytes);
QByteArray EncodeAnsi(const QString &text, char replacement = '?');
QByteArray EncodeText(const QString &text, TEncoding encoding);

// Byte order mark, else UTF-8 when the whole text is valid UTF-8, else ANSI.
TEncoding DetectEncoding(const QByteArray &bytes);
QString DecodeText(const QByteArray &bytes, TEncoding *found = nullptr);

QString ReadTextFile(const QString &fileName, TEncoding *found = nullptr); // throws EFileError
QStringList ReadLines(const QString &fileName, TEncoding *found = nullptr);
void WriteTextFile(const QString &fileName, const QString &text, TEncoding encoding); // as a whole or not at all
