// What the organiser waits for at the finish: the road of one card to its slip, and the result of all classes.

#include "ScoreEvent.h"
#include "events/ErgebnisListe.h"
#include "foundation/report/VNReportGrid.h"
#include "foundation/text/Allgemein.h"
#include "reports/labels/VNLabelPrintPDF.h"

#include <QApplication>
#include <benchmark/benchmark.h>

namespace {

// Times the way of one card from its raw data to the printed slip, and the making and painting of
// the full result. Karte makes a card with the codes 31 to 60, a minute apart from 10:00, which is
// the zero time of the event, and a finish at 10:55. OneCard reads it into a TScoreAuswertung,
// finds the runner by card number, stores the result and, if asked, hands it to a TSlip. A step
// that fails aborts the program, so no time is reported for work that was not done.
TSIControlCard Karte(int chipNr)
{
  TSIControlCard karte;
  karte.SCVersion = 8;
  karte.SNrKarte = chipNr;
  karte.PostenZeiger = TScoreEvent::JeLaeufer;
  for (int i = 1; i <= TScoreEvent::JeLaeufer; ++i)
    karte.Posten[i] = {31 + i, 6, 10 * ZeitStunde + i * ZeitMinute};
  karte.ZielStempel = {2, 6, 10 * ZeitStunde + 55 * ZeitMinute};
  return karte;
}

// A slip with the name, the points and all punches.
class TSlip
{
public:
  TSlip()
  {
    QByteArray file = "[LayoutNames]\nL0=Slip\n[L0_Printer]\nRows=1\nCols=1\n[L0_FieldList]\n";
    // Field 1 is the name, 127 the points, and 23 comes once for each of the 30 punches. Each
    // field is placed 5 further on than the one before: the first punch is Field2, at 20.
    const QList<int> felder = QList<int>{1, 127} + QList<int>(TScoreEvent::JeLaeufer, 23);
    for (int i = 0; i < felder.size(); ++i)
      file += QString("Field%1=Feld,\"\",%2,4,%3,150,0,\n").arg(i).arg(felder[i]).arg(10 + 5 * i).toUtf8();
    // The layout is written to the file that FLayout names and read back from there, once for all
    // slips.
    FLayout.SetReportId(5520001);
    WriteFileAtomic(FLayout.GetLayoutFileName(), file);
    FLayout.ReadFromFile();
    FLayout.PdfFileNAme = JoinPath(AppCfg->AppSettingsVerz, "slip.pdf");
    FLayout.SavePdfSettings();
  }
  void Print(const TTable &teiln, const TScoreChipSatz &satz)
  {
    TVNLabelPrintPDF output("Slip", FLayout);
    output.ShowBox = false;
    output.WriteNewLabel();
    output.WriteFeld(GetLayoutName(teiln, 0), 1);
    output.WriteFeld(QString::number(satz.ScoreErgebnis), 127);
    // All punches share the field number 23, so the last argument tells them apart, counted from
    // 1.
    for (int i = 0; i < satz.Stempel.size(); ++i)
      output.WriteFeld(satz.CodeNrStrScore(i) + " " + satz.CodeZeitStr(i), 23, i + 1);
    if (!output.Print())
      abort();
  }

private:
  TVNLabelLayout FLayout;
};

// Matched, evaluated, stored, and with a slip when the argument says so.
void OneCard(benchmark::State &state)
{
  const TScoreEvent event(int(state.range(0)));
  const bool withSlip = state.range(1);
  TSlip slip;
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  int runner = 0;
  for (auto _ : state) {
    TScoreAuswertung auswertung(1);
    // Takes the runners in turn and stays within their card numbers. With 1,000 runners the first
    // round uses 2000002, round 999 uses 2001000 and round 1,000 starts again at 2000001.
    auswertung.Satz.ReadFromSIKarte(Karte(TScoreEvent::ErsteChipNr + 1 + ++runner % int(state.range(0))));
    teiln.Refresh();
    // Locate must come first, as it moves teiln to the runner whose record StoreSatz then gets. If
    // nobody has the card, StoreSatz is not called.
    if (!teiln.Locate("ChipNr1", auswertung.Satz.ChipNr) || !auswertung.StoreSatz(teiln))
      abort();
    auswertung.Satz.CalcErgStempel();
    if (withSlip)
      slip.Print(teiln, auswertung.Satz);
  }
}
BENCHMARK(OneCard)->ArgNames({"runners", "slip"})->ArgsProduct({{1000, 5000}, {0, 1}})->Unit(benchmark::kMillisecond);

// From the open event to the painted preview.
void ResultOfAllClasses(benchmark::State &state)
{
  const TScoreEvent event(int(state.range(0)));
  for (auto _ : state) {
    TVNReportGrid grid;
    TVNReportWriter writer(nullptr, &grid);
    TErgebnisListe().WriteReport(writer);
    grid.resize(900, 700);
    // grab() draws the grid into a picture, so it is painted without being shown.
    benchmark::DoNotOptimize(grid.grab());
    // Every runner needs at least one line; fewer would mean that the report is incomplete.
    if (writer.ZeilenListe.size() < state.range(0))
      abort();
  }
}
BENCHMARK(ResultOfAllClasses)->ArgName("runners")->Arg(1000)->Arg(5000)->Arg(10000)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char **argv)
{
  qputenv("QT_QPA_PLATFORM", "offscreen");
  QApplication application(argc, argv);
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
