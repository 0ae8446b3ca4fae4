/*
 * Draws pages through TPageCanvas and TPageDocument and judges the result from outside, by the
 * words, fonts, pictures and pixels found in the written PDF. The usual path is to create a
 * document, call NewPage, draw on Canvas, write the bytes of Finish to File and then let pdffonts,
 * pdfimages, pdftoppm or the PDF helpers read that file. The same canvas class also paints on a
 * QImage, which gives a screen picture to compare with the paper. The last test leaves PDFs aside
 * and covers the choice of printers.
 */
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
  // The sheet is given in millimetres, but the canvas counts in tenths of them, so 1000 is 100 mm
  // from the left.
  TPageDocument document({{210, 297}, "Läufer"});
  for (int page = 0; page < 2; ++page) {
    document.NewPage();
    TPageCanvas &canvas = document.Canvas();
    canvas.SetFont({"ARIAL", 11});
    canvas.DrawText(100, 1000, 500, "Pfiffner&Co Żółw Дмитрий");
    canvas.DrawText(100, 1000, 600, "rechts", tfRight);
    // The column from 600 to 700 is too narrow for this word. Its right edge must still be at 700,
    // and the whole word must still be found in the PDF.
    canvas.DrawText(600, 700, 700, "ZuLangFuerDieSpalte", tfRight);
    canvas.SetFont({"Tahoma", 9, fsBold, 1, Qt::red});
    canvas.DrawText(100, 1000, 800, "Mitte", tfCenter);
    // There is no such picture; the page must be finished all the same.
    canvas.DrawPicture("/nowhere.png", 0, 0, 10);
  }
  WriteFileAtomic(File, document.Finish());

  EXPECT_EQ(PdfPages(File).size(), 2);
  for (const char *word : {"Pfiffner&Co", "Żółw", "Дмитрий"})
    EXPECT_FALSE(PdfWord(File, word).isEmpty()) << word;
  EXPECT_NEAR(PdfWord(File, "Pfiffner&Co").left(), 100, 2);
  EXPECT_NEAR(PdfWord(File, "rechts", 2).right(), 1000, 2);
  EXPECT_NEAR(PdfWord(File, "ZuLangFuerDieSpalte").right(), 700, 2);
  // The middle of the column from 100 to 1000 is 550.
  EXPECT_NEAR(PdfWord(File, "Mitte").center().x(), 550, 2);
  // The first two lines that pdffonts prints are headings. Both pages use the same two fonts, so
  // two entries must remain, not four.
  const QStringList fonts = RunTool("pdffonts", {File}).split('\n', Qt::SkipEmptyParts).mid(2);
  EXPECT_EQ(fonts.size(), 2);
  for (const QString &font : fonts)
    EXPECT_TRUE(font.contains(" yes ")) << "not embedded: " << font.toStdString();
}

namespace {

// In tenths of a millimetre on 80 by 60 mm.
void DrawEverything(TPageCanvas &canvas, const QString &logo, const QString &photo)
{
  // The samples mix what two renderers may set differently: kerning pairs, Cyrillic, slanted and
  // decorated letters, stacked combining dots, a symbol and Hebrew.
  const std::pair<TFont, const char *> texts[] = {
      {{"ARIAL", 14}, "AVATAR Tövä Żółw Дмитрий"},
      {{"Tahoma", 14, fsBold | fsItalic | fsUnderline, 1, Qt::red}, "slanted by Qt (1:23)"},
      {{"Times New Roman", 14, fsStrikeOut}, "Pfiffner q\u0323\u0307 \u2714 \u05D0\u05D1"},
  };
  double y = 0;
  // The step is added before the text is drawn, so the three lines stand at 65, 130 and 195.
  for (const auto &[font, text] : texts) {
    canvas.SetFont(font);
    canvas.DrawText(0, 760, y += 65, text);
  }
  canvas.SetFont({"ARIAL", 14});
  canvas.DrawText(200, 400, 260, "cut on both of its sides", tfCenter);
  canvas.DrawText(400, 760, 260, "blank ", tfRight);
  // The blue line runs to 760 but may only be seen up to 300.
  canvas.SetClip({0, 0, 300, 600});
  canvas.DrawLine({0, 300}, {760, 300}, 10, Qt::blue);
  // An empty rectangle lifts the clip; the dotted line that follows has to get past 300.
  canvas.SetClip({});
  canvas.DrawLine({0, 330}, {760, 330}, 10, Qt::black, Qt::DotLine);
  canvas.DrawFrame({10, 370, 300, 100}, 10);
  canvas.DrawPicture(logo, 200, 560, 200);
  canvas.DrawPicture(photo, 500, 560, 200);
}

// The upper half has the colour.
QString WritePicture(const QString &fileName, int size, const QColor &color, const std::function<QRgb()> &lowerHalf)
{
  // The format has an alpha channel, so the lower half can be transparent. lowerHalf is called
  // anew for each of its pixels, which lets a random generator fill it. With an odd size the lower
  // half is one row taller: of 51 rows, 25 have the colour.
  QImage image(size, size, QImage::Format_ARGB32);
  for (int y = 0; y < size; ++y)
    for (int x = 0; x < size; ++x)
      image.setPixel(x, y, y < size / 2 ? color.rgb() : lowerHalf());
  image.save(fileName);
  return fileName;
}

// A pixel is a tenth of a millimetre.
QImage Rendered(const QString &pdf)
{
  // 254 pixels per inch are 10 per millimetre. With -singlefile the tool adds no page number, so
  // the name read below is the PDF's own with .ppm behind it.
  RunTool("pdftoppm", {"-r", "254", "-singlefile", pdf, pdf});
  return QImage(pdf + ".ppm");
}

} // namespace

TEST_F(DocumentTest, ThePdfLooksLikeTheScreen)
{
  // A fixed seed gives the same photo in each run.
  QRandomGenerator noise(1);
  const QString logo = WritePicture(Folder() + "/logo.png", 51, Qt::green, [] { return qRgba(0, 0, 0, 0); });
  const QString photo = WritePicture(Folder() + "/photo.png", 600, Qt::cyan, [&] { return noise() | 0xFF000000; });
  QImage screen(800, 600, QImage::Format_RGB32);
  screen.fill(Qt::white);
  QPainter painter(&screen);
  // At 254 dpi one pixel of the 800 by 600 image is a tenth of a millimetre, so DrawEverything can
  // use the same numbers here and on the 80 by 60 mm page.
  TPageCanvas canvas(&painter, 254);
  DrawEverything(canvas, logo, photo);
  painter.end();

  TPageDocument document({{80, 60}});
  document.NewPage();
  DrawEverything(document.Canvas(), logo, photo);
  WriteFileAtomic(File, document.Finish());
  KeepFile(File);
  // Each pixel of the small image stands for a square millimetre, that is 10 by 10 pixels. This
  // evens out small differences in how the two renderers smooth their edges.
  const auto blurred = [](const QImage &image) {
    return image.scaled(80, 60, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
  };
  // The copy gives the rendered page exactly the size of the screen, even if the tool rounded it
  // to a pixel more or less.
  const QImage paper = blurred(Rendered(File).copy(screen.rect())), expected = blurred(screen);
  ASSERT_EQ(paper.size(), expected.size());
  // Blue, green and red are compared one by one and may differ by 64 of 255. The first pixel
  // beyond that ends the test, which spares a flood of messages.
  for (int y = 0; y < paper.height(); ++y)
    for (int x = 0; x < paper.width(); ++x)
      for (const int shift : {0, 8, 16})
        ASSERT_NEAR(paper.pixel(x, y) >> shift & 0xFF, expected.pixel(x, y) >> shift & 0xFF, 64)
            << "at " << x << ", " << y << " mm";
  // Random pixels hardly shrink without loss, so the photo is expected as a JPEG.
  EXPECT_TRUE(RunTool("pdfimages", {"-list", File}).contains("jpeg"));
  EXPECT_FALSE(PdfWord(File, "Pfiffner").isEmpty()) << "the letters of a ligature can be searched";
}

// For a PostScript printer a page with a soft mask becomes one coarse picture.
TEST_F(DocumentTest, OnlyWhatIsHalfTransparentHasASoftMask)
{
  // Fully opaque needs the picture alone, fully transparent pixels a hard mask, and only values in
  // between a soft one.
  for (const auto &[alpha, kinds] : {std::pair(255, "image"), {0, "image mask"}, {128, "image smask"}}) {
    const auto black = [alpha] { return qRgba(0, 0, 0, alpha); };
    TPageDocument document({{20, 20}});
    document.NewPage();
    document.Canvas().DrawPicture(WritePicture(Folder() + QString("/%1.png").arg(alpha), 51, Qt::red, black), 0, 200,
                                  200);
    WriteFileAtomic(File, document.Finish());
    QStringList found;
    // After two heading lines the third column of pdfimages tells the kind of each entry.
    for (const QString &line : RunTool("pdfimages", {"-list", File}).split('\n', Qt::SkipEmptyParts).mid(2))
      found += line.simplified().section(' ', 2, 2);
    EXPECT_EQ(found.join(' '), kinds);
    const QImage paper = Rendered(File);
    // The picture covers the page of 200 by 200 pixels, as its y of 200 is the lower edge. Row 50
    // is therefore in the red half and row 150 in the black one.
    EXPECT_EQ(paper.pixelColor(195, 50), Qt::red) << alpha;
    // Black over white paper leaves 255 - alpha: 0 when opaque, 127 for 128, and 255 when nothing
    // is drawn.
    EXPECT_NEAR(qGray(paper.pixel(195, 150)), 255 - alpha, 2);
  }
}

TEST_F(DocumentTest, OddTextsCanBeSearched)
{
  const std::pair<QString, QString> cases[] = {
      {"Ober\u00ADdorf-Ost", "Oberdorf-Ost"}, // the soft hyphen has the glyph of the other one
      {"one\u2028two\tthree\nfour", "one two three four"},
      {"\1zero\u200Bwidth", "zerowidth"},
      {"Mu\u0308ller", "Müller"},
      {"محمد", "محمد"}, // each letter in a joined form
  };
  TPageDocument document({});
  for (const auto &[text, found] : cases) {
    // One page for each text lets the pages be matched with the cases by their order.
    document.NewPage();
    document.Canvas().SetFont({"Courier New", 11}); // one that no other test has used
    document.Canvas().DrawText(100, 2000, 500, text);
  }
  WriteFileAtomic(File, document.Finish());
  QStringList pages = PdfPages(File);
  // The loop takes one page for each case, so a missing page must stop the test here.
  ASSERT_EQ(pages.size(), std::ssize(cases));
  for (const auto &[text, found] : cases)
    EXPECT_EQ(pages.takeFirst().remove(QRegularExpression("[\u202A-\u202C]")).simplified(), found);
}

// The free Tahoma is a family without bold letters.
TEST_F(DocumentTest, BoldIsBolderInEveryFamily)
{
  // Gives the average darkness of a page: it is shrunk to a single pixel, and white paper counts
  // as 0. If the grey is 235 the ink is 20, and the bold text must then come above 25.
  const auto ink = [this](const TFont &font) {
    TPageDocument document({{20, 10}});
    document.NewPage();
    document.Canvas().SetFont(font);
    document.Canvas().DrawText(10, 200, 70, "Meier");
    WriteFileAtomic(File, document.Finish());
    return 255 - qGray(Rendered(File).scaled(1, 1, Qt::IgnoreAspectRatio, Qt::SmoothTransformation).pixel(0, 0));
  };
  for (const char *family : {"ARIAL", "Tahoma"})
    for (const TFontStyles style : {TFontStyles(), TFontStyles(fsItalic)})
      EXPECT_GT(ink({family, 16, style | fsBold}), 1.25 * ink({family, 16, style})) << family;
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
  // The start values are the wrong way round on purpose: if nothing was drawn, left stays 200 and
  // right 0, and the checks below fail.
  int left = image.width(), right = 0;
  for (int x = 0; x < image.width(); ++x)
    for (int y = 0; y < image.height(); ++y)
      if (image.pixelColor(x, y) != Qt::white) {
        left = std::min(left, x);
        right = std::max(right, x);
      }
  // Ink has to reach within four pixels of both edges without crossing them, so the text is
  // neither shortened too much nor allowed to spill over.
  EXPECT_GE(left, 50);
  EXPECT_LE(left, 54);
  EXPECT_LE(right, 100);
  EXPECT_GE(right, 96);
}

TEST_F(DocumentTest, PrintersAndTheStandInWithoutAny)
{
  UseFilePrinters(Folder("Printed"));
  // Without any printer the result has no name but still a usable A4 sheet, here turned to 297 by
  // 210 mm, so that layouts can be computed. Only sending to it fails.
  const TPrinterInfo none = SelectPrinter("Laser", poLandscape);
  EXPECT_EQ(none.Name, "");
  EXPECT_EQ(none.SheetMM, QSizeF(297, 210));
  EXPECT_EQ(none.OffsetX(), 94);
  EXPECT_EQ(none.PrintableWidthMM(), 289);
  EXPECT_THROW(SendToPrinter(none, "Liste", "pdf"), EPrinterError);

  UseFilePrinters(Folder("Printed"), {"Laser", "Etiketten"});
  EXPECT_EQ(SelectPrinter("Etiketten", poPortrait).Name, "Etiketten");
  // An unknown name falls back to the first printer in the list, and the wanted paper is kept.
  EXPECT_EQ(SelectPrinter("gone", poPortrait, 11).Name, "Laser");
  EXPECT_EQ(SelectPrinter("gone", poPortrait, 11).SheetMM, QSizeF(148, 210));
  // Paper sizes are in tenths of a millimetre here, while SheetMM has whole ones.
  EXPECT_EQ(GetPaperList("Laser").first(), (TscPaperInfo{PaperA4, "A4", {2100, 2970}}));
  SendToPrinter(SelectPrinter("Etiketten", poPortrait), "Liste", "pdf");
  // The file is named after the printer with a number, not after the title of the job.
  EXPECT_EQ(ReadFileBytes(Folder("Printed") + "/Etiketten_1.pdf"), "pdf");
  // The setting is not part of the test object, so it is taken back for the tests that follow.
  UseFilePrinters({});
}
