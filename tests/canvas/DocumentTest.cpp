#include "kit/PdfKit.h"
#include "kit/TestKit.h"
#include "platform/canvas/PageDocument.h"
#include "platform/canvas/Printers.h"
#include "platform/files/Paths.h"

class DocumentTest : public TAppTest
{
protected:
  const QString File = Folder() + "/document.pdf";
};

TEST_F(DocumentTest, TextsStandWhereTheyShould)
{
  TPageDocument document({{210, 297}, "Läufer"});
  for (int page = 0; page < 2; ++page) {
    document.NewPage();
    TPageCanvas &canvas = document.Canvas();
    canvas.SetFont({"ARIAL", 11});
    canvas.DrawText(100, 1000, 500, "Pfiffner&Co Żółw Дмитрий");
    canvas.DrawText(100, 1000, 600, "rechts", tfRight);
    canvas.DrawText(600, 700, 700, "ZuLangFuerDieSpalte", tfRight);
    canvas.SetFont({"Tahoma", 9, fsBold, 1, Qt::red});
    canvas.DrawText(100, 1000, 800, "Mitte", tfCenter);
    canvas.DrawPicture("/nowhere.png", 0, 0, 10);
  }
  WriteFileAtomic(File, document.Finish());

  EXPECT_EQ(PdfPages(File).size(), 2);
  for (const char *word : {"Pfiffner&Co", "Żółw", "Дмитрий"})
    EXPECT_FALSE(PdfWord(File, word).isEmpty()) << word;
  EXPECT_NEAR(PdfWord(File, "Pfiffner&Co").left(), 100, 2);
  EXPECT_NEAR(PdfWord(File, "rechts", 2).right(), 1000, 2);
  EXPECT_NEAR(PdfWord(File, "ZuLangFuerDieSpalte").right(), 700, 2);
  EXPECT_NEAR(PdfWord(File, "Mitte").center().x(), 550, 2);
  const QStringList fonts = RunTool("pdffonts", {File}).split('\n', Qt::SkipEmptyParts).mid(2);
  EXPECT_EQ(fonts.size(), 2);
  for (const QString &font : fonts)
    EXPECT_TRUE(font.contains(" yes ")) << "not embedded: " << font.toStdString();
}

// What does not fit is cut at the edge of its column, on the left for a text aligned to the right.
TEST_F(DocumentTest, TextIsCutAtItsColumn)
{
  QImage image(200, 40, QImage::Format_RGB32);
  image.fill(Qt::white);
  QPainter painter(&image);
  TPageCanvas canvas(&painter, 96);
  canvas.DrawText(50, 100, 30, "HHHHHHHHHHHHHHHHHHHH", tfRight);
  painter.end();
  int left = image.width(), right = 0;
  for (int x = 0; x < image.width(); ++x)
    for (int y = 0; y < image.height(); ++y)
      if (image.pixelColor(x, y) != Qt::white) {
        left = std::min(left, x);
        right = std::max(right, x);
      }
  EXPECT_GE(left, 50);
  EXPECT_LE(left, 54);
  EXPECT_LE(right, 100);
  EXPECT_GE(right, 96);
}

TEST_F(DocumentTest, PrintersAndTheStandInWithoutAny)
{
  UseFilePrinters(Folder("Printed"));
  const TPrinterInfo none = SelectPrinter("Laser", poLandscape);
  EXPECT_EQ(none.Name, "");
  EXPECT_EQ(none.SheetMM, QSizeF(297, 210));
  EXPECT_EQ(none.OffsetX(), 94);
  EXPECT_EQ(none.PrintableWidthMM(), 289);
  EXPECT_THROW(SendToPrinter(none, "Liste", "pdf"), EPrinterError);

  UseFilePrinters(Folder("Printed"), {"Laser", "Etiketten"});
  EXPECT_EQ(SelectPrinter("Etiketten", poPortrait).Name, "Etiketten");
  EXPECT_EQ(SelectPrinter("gone", poPortrait, 11).Name, "Laser");
  EXPECT_EQ(SelectPrinter("gone", poPortrait, 11).SheetMM, QSizeF(148, 210));
  EXPECT_EQ(GetPaperList("Laser").first(), (TscPaperInfo{PaperA4, "A4", {2100, 2970}}));
  SendToPrinter(SelectPrinter("Etiketten", poPortrait), "Liste", "pdf");
  EXPECT_EQ(ReadFileBytes(Folder("Printed") + "/Etiketten_1.pdf"), "pdf");
  UseFilePrinters({});
}
