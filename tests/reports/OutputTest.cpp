#include "foundation/report/VNReportGrid.h"
#include "kit/TestKit.h"
#include "reports/SampleReport.h"
#include "reports/VNReportPrintPDF.h"

class OutputTest : public TAppTest
{
};

TEST_F(OutputTest, Pdf)
{
  TVNReportGrid grid;
  TVNReportWriter writer(nullptr, &grid);
  DefineSampleLayout(writer);
  FillSampleReport(writer, 5, 80);
  grid.resize(800, 500);
  writer.ZoomFaktor = 100;
  writer.CalcSizes();
  grid.show();
  QTest::qWait(50);
  grid.grab().save("/tmp/reports/preview.png");
  BannerText = "Tolvaro 2026";
  writer.PdfFileNAme = "/tmp/reports/list.pdf";
  EXPECT_TRUE(TVNReportPrintPDF(writer, "Stadt-OL Bern 2026", {}, {}, false).Print());
}
