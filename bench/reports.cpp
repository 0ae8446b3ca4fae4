// Lists from lines to pages: the time grows in proportion to the lines.

#include "RunBenchmarks.h"
#include "foundation/report/VNReportGrid.h"
#include "kit/ReportKit.h"
#include "reports/output/VNReportPrintPDF.h"

#include <QTemporaryDir>

// Times the two halves of making a list: filling a writer that feeds a grid, and printing a filled
// writer as PDF. Fill makes the same lines for both; BuildReport calls it in each turn, WritePdf
// once before its loop, so that there the printing alone is measured.
static void Fill(TVNReportWriter &writer, int lines)
{
  writer.DefaultFont.Size = 9;
  AddColumn(writer.HeaderLabelListe, "Kategorie", 3, 0, 900, tfLeft, true, TFont{"ARIAL", 12, fsBold});
  // Nine columns of 210 side by side end at 8 x 210 + 210 = 1890; the alignment changes from
  // column to column in threes.
  for (int i = 0; i < 9; ++i)
    AddColumn(writer.RptLabelListe[1], "Feld", i + 1, i * 210, 210, i % 3);
  writer.BeginUpdate();
  writer.ClearReport();
  for (int i = 0; i < lines; ++i) {
    if (i % 80 == 0)
      writer.WriteHeader({"Herren " + QString::number(i / 80)}, i / 80);
    TRptZeile line = writer.InitRptZeile(1);
    for (int feldId = 1; feldId <= 9; ++feldId)
      writer.WriteRptColumn(1, line, "Text " + QString::number(i * feldId), feldId);
    writer.WriteList(1, line, i);
  }
  writer.EndUpdate();
}

static void BuildReport(benchmark::State &state)
{
  for (auto _ : state) {
    // Declared before the writer, which holds a pointer to it, so the grid is destroyed last.
    TVNReportGrid grid;
    TVNReportWriter writer(nullptr, &grid);
    Fill(writer, int(state.range(0)));
  }
}
BENCHMARK(BuildReport)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);

static void WritePdf(benchmark::State &state)
{
  QTemporaryDir folder;
  TVNReportWriter writer;
  Fill(writer, int(state.range(0)));
  writer.PdfFileNAme = folder.filePath("list.pdf");
  for (auto _ : state)
    TVNReportPrintPDF(writer, "Stadt-OL", {}, {}, false).Print();
}
BENCHMARK(WritePdf)->Arg(1000)->Arg(10000)->Arg(20000)->Unit(benchmark::kMillisecond);

int main(int argc, char **argv)
{
  return RunBenchmarks(argc, argv);
}
