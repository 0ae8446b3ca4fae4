#pragma once
// Texts in files. Inside the program every text is a QString; "ANSI" is Windows-1252 on every computer.
//
//     for (const QString &line : ReadLines(fileName))
//       ...
//     WriteTextFile(fileName, lines.join("\r\n"), TEncoding::Ansi);

#include <QByteArray>
#include <QString>
#include <QStringList>

enum class TEncoding { Utf8, Utf8Bom, Ansi, Utf16LE, Utf16BE, Dos850 };

QString DecodeAnsi(const QByteArray &bytes);
// A character without a code becomes its nearest letter ("Dvorak"), or the replacement when there is none.
QByteArray EncodeAnsi(const QString &text, char replacement = '?');
QByteArray EncodeText(const QString &text, TEncoding encoding); // UTF-16 always with its byte order mark

// Byte order mark, else UTF-8 when the whole text is valid UTF-8, else ANSI.
TEncoding DetectEncoding(const QByteArray &bytes);
QString DecodeText(const QByteArray &bytes, TEncoding *found = nullptr);

QStringList SplitLines(const QString &text); // at CR LF, LF or CR; a line break at the end begins no line
QString ReadTextFile(const QString &fileName, TEncoding *found = nullptr); // throws EFileError
QStringList ReadLines(const QString &fileName, TEncoding *found = nullptr);
void WriteTextFile(const QString &fileName, const QString &text, TEncoding encoding); // as a whole or not at all
