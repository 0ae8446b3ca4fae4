#pragma once
// The numbered objects of a PDF file, and the fonts and pictures among them.

#include "platform/canvas/Glyphs.h"

#include <QByteArray>

class QImage;

class TPdfFile
{
public:
  int Reserve(); // the number of an object that is written later
  void Write(int number, const QByteArray &entries);

  // Each answers with a reference to the new object. Entries are those of its dictionary.
  QByteArray Add(const QByteArray &entries);
  QByteArray AddStream(const QByteArray &entries, const QByteArray &data);
  QByteArray AddFont(const QList<const TGlyph *> &glyphs); // of one typeface; their codes count from 1
  QByteArray AddImage(const QImage &image);

  QByteArray Finish(const QByteArray &catalog, const QByteArray &info);

private:
  void WriteObject(int number, const QByteArray &object);
  QByteArray AddEncoded(const QByteArray &entries, const QByteArray &data);

  QByteArray FData = "%PDF-1.4\n%\xE2\xE3\xCF\xD3\n";
  QList<qsizetype> FPlaces; // of the objects in the data
};

QByteArray PdfReference(int number);
QByteArray PdfNumbers(std::initializer_list<double> values); // each with a blank behind it
QByteArray PdfText(const QString &text);
QByteArray PdfCode(qsizetype code); // of a glyph, in four hexadecimal digits
