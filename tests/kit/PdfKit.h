#pragma once
// Reads what a PDF file shows, with the tools of poppler.

#include <QFileInfo>
#include <QProcess>
#include <QRectF>
#include <QStringList>

inline QString RunTool(const QString &program, const QStringList &arguments)
{
  QProcess process;
  process.start(program, arguments);
  process.waitForFinished(-1);
  return QString::fromUtf8(process.readAllStandardOutput());
}

// The text of each page, in the arrangement of the page.
inline QStringList PdfPages(const QString &fileName)
{
  QStringList pages = RunTool("pdftotext", {"-layout", fileName, "-"}).split('\f');
  if (!pages.isEmpty())
    pages.removeLast();
  return pages;
}

// Where the first occurrence of a word stands, in tenths of a millimetre from the corner of the paper.
inline QRectF PdfWord(const QString &fileName, const QString &word, int page = 1)
{
  const QString number = QString::number(page);
  const QString text = RunTool("pdftotext", {"-bbox", "-f", number, "-l", number, fileName, "-"});
  const QRegularExpression pattern(
      QString(R"re(xMin="([-\d.]+)" yMin="([-\d.]+)" xMax="([-\d.]+)" yMax="([-\d.]+)">%1<)re")
          .arg(QRegularExpression::escape(word.toHtmlEscaped())));
  const QRegularExpressionMatch match = pattern.match(text);
  if (!match.hasMatch())
    return {};
  const auto value = [&](int i) { return match.captured(i).toDouble() * 254 / 72; };
  return QRectF(QPointF(value(1), value(2)), QPointF(value(3), value(4)));
}

// When TEST_PICTURES names a folder, a file that the test wrote can be looked at there.
inline void KeepFile(const QString &fileName)
{
  if (const QString folder = qEnvironmentVariable("TEST_PICTURES"); !folder.isEmpty())
    QFile::copy(fileName, folder + '/' + QFileInfo(fileName).fileName());
}

// The same with pictures of all pages.
inline void TakePdfPictures(const QString &fileName, const QString &name)
{
  if (const QString folder = qEnvironmentVariable("TEST_PICTURES"); !folder.isEmpty())
    RunTool("pdftoppm", {"-r", "80", "-png", fileName, folder + '/' + name});
}
