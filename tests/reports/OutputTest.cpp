#include "foundation/report/VNReportGrid.h"
#include "kit/PdfKit.h"
#include "kit/TestKit.h"
#include "reports/SampleReport.h"
#include "reports/VNReportPrintPDF.h"

class OutputTest : public TAppTest
{
protected:
  OutputTest()
  {
    BannerText = "Tolvaro 2026";
    DefineSampleLayout(Writer);
    FillSampleReport(Writer, 5, 80);
    Writer.PdfFileNAme = Folder() + "/list.pdf";
  }
  TVNReportGrid Grid;
  TVNReportWriter Writer{nullptr, &Grid};
};

TEST_F(OutputTest, ColumnsEndWhereThePreviewEndsThem)
{
  Writer.ZoomFaktor = 100;
  Writer.CalcSizes();
  Grid.resize(800, 500);
  TakePicture(Grid, "Preview");
  ASSERT_TRUE(TVNReportPrintPDF(Writer, "Stadt-OL", {}, {}, false).Print());
  const TRptLabelListe &columns = Writer.RptLabelListe[1];
  const TRptLabel &time = columns[columns.GetRptColumnIndex(fidZeit)];
  const double previewEnd = (time.rgXPos + time.rgBreite - Writer.ColW) * 254 / 96.0;
  EXPECT_NEAR(PdfWord(Writer.PdfFileNAme, "1:01:07").right() - Writer.PdfLRand, previewEnd, 5);
}

TEST_F(OutputTest, OneFileOrOneForEachGroup)
{
  ASSERT_TRUE(TVNReportPrintPDF(Writer, "Stadt-OL", {}, {}, false).Print());
  ASSERT_EQ(Writer.UploadFiles.size(), 1);
  TakePdfPictures(Writer.PdfFileNAme, "List");
  const QStringList pages = PdfPages(Writer.PdfFileNAme);
  ASSERT_EQ(pages.size(), 6);
  EXPECT_TRUE(pages[1].contains("Seite 2"));
  EXPECT_TRUE(pages[1].contains(QRegularExpression(R"(Herren 10 \(80\) +\(Forts\.\))")));

  for (int i = 1; i < 9; ++i)
    QFile(Folder() + QString("/list_000%1.pdf").arg(i)).open(QIODevice::WriteOnly);
  QFile::remove(Folder() + "/list_0007.pdf");
  Writer.PdfSeitenTrennen = Writer.PdfDateienTrennen = true;
  ASSERT_TRUE(TVNReportPrintPDF(Writer, "Stadt-OL", {}, {}, false).Print());
  EXPECT_EQ(QDir(Folder()).entryList({"list_*"}),
            QStringList({"list_0001.pdf", "list_0002.pdf", "list_0003.pdf", "list_0004.pdf", "list_0005.pdf",
                         "list_0008.pdf"})); // the last one lies behind a gap and belongs to somebody else
  ASSERT_EQ(Writer.UploadFiles.size(), 5);
  EXPECT_EQ(Writer.UploadFiles[2].IdNr, 3);
  EXPECT_TRUE(PdfPages(Writer.UploadFiles[2].FileName).value(0).contains("Herren 30 (80)"));
}

TEST_F(OutputTest, AFileThatCannotBeWrittenIsToldAndNotUploaded)
{
  Script.Expect("Datei konnte nicht gespeichert werden:");
  Writer.PdfFileNAme = Folder() + "/missing/list.pdf";
  EXPECT_FALSE(TVNReportPrintPDF(Writer, "Stadt-OL", {}, {}, false).Print());
  EXPECT_TRUE(Writer.UploadFiles.isEmpty());
}
