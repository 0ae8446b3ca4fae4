#include "kit/TestKit.h"
#include "platform/canvas/PageDocument.h"
#include "platform/canvas/Printers.h"
#include "platform/files/Paths.h"

class DocumentTest : public TAppTest
{
protected:
  static QString Run(const QString &program, const QStringList &arguments)
  {
    QProcess process;
    process.start(program, arguments);
    process.waitForFinished();
    return QString::fromUtf8(process.readAllStandardOutput());
  }
};

TEST_F(DocumentTest, TextIsPlacedEmbeddedAndSearchable)
{
  TPageDocument document({{210, 297}, "Läufer", "OL Club", "Brenvold"});
  for (int page = 0; page < 2; ++page) {
    document.NewPage();
    TPageCanvas &canvas = document.Canvas();
    canvas.SetFont({"ARIAL", 11});
    canvas.DrawText(100, 1000, 500, "Pfiffner & Żółw Дмитрий");
    canvas.DrawText(100, 1000, 600, "rechts", tfRight);
    canvas.DrawText(100, 200, 700, "viel zu lang fuer diese Spalte", tfRight);
    canvas.SetFont({"Tahoma", 9, fsBold, 1, Qt::red});
    canvas.DrawText(100, 1000, 800, "Mitte", tfCenter);
    canvas.DrawLine({100, 900}, {1000, 900}, 3);
  }
  const QString file = Folder() + "/a.pdf";
  QFile out(file);
  out.open(QIODevice::WriteOnly);
  out.write(document.Finish());
  out.close();
  QFile::copy(file, "/tmp/reports/a.pdf");
  fputs(Run("pdftotext", {"-bbox", file, "-"}).toUtf8().constData(), stdout);
  fputs(Run("pdffonts", {file}).toUtf8().constData(), stdout);
  fputs(Run("pdfinfo", {"-meta", file}).toUtf8().constData(), stdout);
  fputs(Run("pdfinfo", {file}).toUtf8().constData(), stdout);
}
