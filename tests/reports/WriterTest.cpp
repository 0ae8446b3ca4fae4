#include "foundation/report/VNReportGrid.h"
#include "foundation/report/VNReportWriter.h"
#include "kit/ReportKit.h"
#include "kit/TestKit.h"

#include <QScrollBar>

class WriterTest : public TAppTest
{
protected:
  WriterTest()
  {
    AddColumn(Writer.HeaderLabelListe, "Kategorie", 3, 0, 900, tfLeft, true, TFont{"ARIAL", 16});
    AddColumn(Writer.RptLabelListe[1], "Name", 1, 0, 800);
    AddColumn(Writer.RptLabelListe[1], "Zeit", 16, 800, 200, tfRight);
    Grid.resize(300, 200);
  }
  // Pixels of texts in that colour, with their soft edges.
  static int CountHue(const QImage &image, int hue)
  {
    int count = 0;
    for (int y = 0; y < image.height(); ++y)
      for (int x = 0; x < image.width(); ++x)
        if (const QColor color = image.pixelColor(x, y); color.hsvHue() == hue && color.hsvSaturation() > 100)
          ++count;
    return count;
  }

  TVNReportGrid Grid;
  TVNReportWriter Writer{nullptr, &Grid};
};

TEST_F(WriterTest, EveryReportBeginsAndEndsWithABlankLine)
{
  Writer.BeginUpdate();
  Writer.ClearReport();
  Writer.EndUpdate();
  EXPECT_EQ(Writer.ZeilenListe.size(), 2);
  EXPECT_EQ(Grid.RowCount(), 2);
}

TEST_F(WriterTest, FieldsWithoutAColumnAreDroppedAndNoted)
{
  TRptZeile line = Writer.InitRptZeile(1);
  EXPECT_TRUE(Writer.WriteRptColumn(1, line, "Meier", 1));
  EXPECT_TRUE(Writer.WriteRptColumn(1, line, "x", 99));
  EXPECT_EQ(line, TRptZeile({"Meier", ""}));
  EXPECT_EQ(Writer.RptLabelListe[1].FehlendeFelder(), QSet<int>{99});
}

TEST_F(WriterTest, ACellIsOneLine)
{
  Writer.WriteList(1, {"\1Ort:\r\nBern", "a  b"}, 1);
  Writer.WriteLog("Fehler:\n\tvoll");
  EXPECT_EQ(Writer.ZeilenListe[0].Zeilentext, TRptZeile({"\1Ort: Bern", "a  b"}));
  EXPECT_EQ(Writer.ZeilenListe[1].Text(), "Fehler: voll");
}

TEST_F(WriterTest, CountsAndExamplesOfRecords)
{
  Writer.WriteList(1, {"a"}, IdNrNone);
  Writer.WriteList(1, {"b"}, 0);
  Writer.WriteList(1, {"c"}, IdNrSample);
  Writer.WriteList(1, {"d"}, 7);
  Writer.WriteLog("e", false, 8);
  EXPECT_EQ(Writer.CountzTypRecords(ztList + 1), 2);
  EXPECT_EQ(Writer.CountzTypRecords(ztLog), 0);
  EXPECT_EQ(Writer.FindFirstzTypLine(ztList + 1), TRptZeile{"c"});
  EXPECT_TRUE(Writer.FindFirstzTypLine(ztList + 2).isEmpty());
}

TEST_F(WriterTest, ALogFollowsItsEndAndForgetsItsBeginning)
{
  Grid.show();
  Writer.IsLogWindow = true;
  Writer.BeginUpdate();
  for (int i = 1; i <= 1000; ++i)
    Writer.WriteLog("Zeile " + QString::number(i));
  Writer.WriteLog("");
  EXPECT_EQ(Writer.ZeilenListe.size(), 1000);
  Writer.WriteLog("Zeile 1001", true);
  EXPECT_EQ(Writer.ZeilenListe.size(), 801);
  EXPECT_EQ(Writer.ZeilenListe[0].Text(), "Zeile 201");
  EXPECT_EQ(Grid.RowCount(), 801);
  const QScrollBar *bar = nullptr;
  for (const QScrollBar *each : Grid.findChildren<QScrollBar *>())
    if (each->orientation() == Qt::Vertical)
      bar = each;
  EXPECT_EQ(bar->value(), bar->maximum());
  EXPECT_GT(bar->maximum(), 0);
}

TEST_F(WriterTest, ALogLineIsShownWhole)
{
  Writer.BeginUpdate();
  Writer.ClearReport();
  Writer.WriteLog("Gruppe Jagdhorn: " + QString(200, 'x'));
  Writer.EndUpdate();
  EXPECT_GT(Grid.LineWidth(), GetTextWidth(TFont(), QString(200, 'x')) * 0.75);
  const QImage withColumns = Grid.grab().toImage();
  Writer.RptLabelListe[1].Clear();
  Writer.CalcSizes();
  EXPECT_EQ(Grid.grab().toImage(), withColumns); // down to the last pixel of "J" and "g"
}

TEST_F(WriterTest, RowsHaveTheHeightOfTheirLine)
{
  Writer.ZoomFaktor = 100;
  Writer.WriteHeader({"H21"}, 1);
  Writer.WriteLeer();
  Writer.WriteStrich();
  Writer.WriteFF();
  Writer.WriteList(1, {"Meier", "1:00"}, 1);
  Writer.WriteLog("Text");
  Writer.CalcSizes();
  const int line = GetTextMetricsInfo(TFont()).Height, header = GetTextMetricsInfo({"ARIAL", 16}).Height;
  const QList<int> heights = {header, line / 2, line / 2, 0, line, line, 0};
  for (int i = 0; i < heights.size(); ++i)
    EXPECT_EQ(Writer.CalcRowHeight(i), heights[i]) << i;
  Writer.ZoomFaktor = 150;
  Writer.CalcSizes();
  EXPECT_NEAR(Writer.CalcRowHeight(0), header * 1.5, 1);
  EXPECT_EQ(Writer.RptLabelListe[1][1].rgXPos, 453); // 302 at 100 %
}

// The captions stay above their columns when the lines are scrolled to the side.
TEST_F(WriterTest, CaptionsScrollWithTheColumns)
{
  Grid.resize(150, 100);
  Writer.RptLabelListe[1].Edit(1).Font = TFont{"ARIAL", 11, fsBold, 1, Qt::red};
  Writer.RptLabelListe[1].HeaderAusgeben = true;
  Writer.BeginUpdate();
  Writer.ClearReport();
  Writer.WriteList(1, {"Meier", "1:00:00"}, 1);
  Writer.EndUpdate();
  TakePicture(Grid, "PreviewLeft");
  EXPECT_EQ(CountHue(Grid.grab().toImage(), 0), 0);
  for (QScrollBar *bar : Grid.findChildren<QScrollBar *>())
    if (bar->orientation() == Qt::Horizontal)
      bar->setValue(bar->maximum());
  TakePicture(Grid, "PreviewRight");
  const QImage image = Grid.grab().toImage();
  EXPECT_GT(CountHue(image, 0), 10);
  EXPECT_GT(CountHue(image, 240), 10);
}
