// A large archive, 25,000 runners in 1,500 clubs, beside an event of 5,000, through its real windows.

#include "ScoreEvent.h"
#include "archive/ArchivAbgleich.h"
#include "foundation/exchange/ImportHandler.h"
#include "foundation/settings/FormIni.h"
#include "platform/files/IniFile.h"
#include "platform/windows/MessageScript.h"
#include "reports/list/BaseReportForm.h"
#include "shell/forms/BaseWorkForm.h"

#include <QApplication>
#include <benchmark/benchmark.h>
#include <sys/resource.h>

namespace {

constexpr int Runners = 25000, ArClubs = 1500, Ja = 6;

class TLargeArchive
{
public:
  TLargeArchive()
      : FEvent(5000)
  {
    AppCfg->LAstArchivVerz = WKDaten->aktWKVerz + "/../Archiv/";
    TArchivDaten().CreateNeuesArchiv(AppCfg->LAstArchivVerz);
    Archiv = OpenWKDaten<TArchivDaten>(AppCfg->LAstArchivVerz);
    TBatch batch(AppCfg->LAstArchivVerz);
    TTable club = Archiv->CreateWKTable("Club"), teiln = Archiv->CreateWKTable("Teiln");
    const TOpenDBTables open(club, teiln);
    for (int nr = 1; nr <= ArClubs; ++nr)
      Append(club, {{"ClubNr", nr}, {"Ort", "Verein " + QString::number(nr)}});
    for (int nr = 1; nr <= Runners; ++nr)
      Append(teiln, {{"IdNr", nr},
                     {"DBIdNr", "P" + QString::number(nr)},
                     {"Name", "Läufer " + QString::number(nr)},
                     {"Vorname", "Anna"},
                     {"Jgg", 1950 + nr % 60},
                     {"Maennlich", false},
                     {"ClubNr", nr % ArClubs + 1},
                     {"ChipNr", TScoreEvent::ErsteChipNr + nr}});
    batch.Commit();
  }
  std::unique_ptr<TArchivDaten> Archiv;

private:
  void Append(TTable &table, const TDefaults &values) const
  {
    table.Append();
    Archiv->InitRec(table);
    for (const auto &[field, value] : values)
      table.Set(field, value);
    table.Post();
  }

  const TScoreEvent FEvent;
};

// From the click to the painted window.
void Open(benchmark::State &state, const char *className, int reportId, bool schnell)
{
  const TLargeArchive archive;
  TIniFile ini(GetFormIniName(8010));
  ini.WriteBool("Settings", "ArchiveQuickLoad", schnell);
  ini.Save();
  for (auto _ : state) {
    TMessageScript script;
    if (!reportId && !schnell)
      script.Expect("", 7);
    const std::unique_ptr<QWidget> form(CreateFormByName(className, nullptr, reportId));
    static_cast<TWindowForm *>(form.get())->ShowWindow();
    for (int turn = 0; turn < 3; ++turn) // a window fills itself once it is visible
      QCoreApplication::processEvents();
    form->repaint();
  }
}

void Unterschiede(benchmark::State &state)
{
  const TLargeArchive archive;
  for (auto _ : state) {
    const TClubPaare clubs = FindeArchivClubs(*archive.Archiv);
    state.counters["rows"] = VergleicheLaeufer(*archive.Archiv, clubs, {}).size();
  }
}

void ImportFile(benchmark::State &state, const QString &datei, int aktion)
{
  TImportHandler handler(GetReportIniName("008100001"));
  handler.CSVFilename = datei;
  handler.ImportAction = aktion;
  handler.ImportIdentField = "DBIdNr";
  handler.WriteToIni();
  for (auto _ : state) {
    TMessageScript script;
    script.Expect("", Ja);
    const std::unique_ptr<TBaseReportForm> list(
        qobject_cast<TBaseReportForm *>(CreateFormByName("TOLRptArchivImportTeilnehmerForm", nullptr, 8100001)));
    list->show();
    list->miRefresh->click();
    list->repaint();
    state.counters["lines"] = list->ReportWriter.ZeilenListe.size();
  }
}

void Import(benchmark::State &state, int aktion)
{
  const TLargeArchive archive;
  QString text = "AM0009a;\n";
  for (int nr = 1; nr <= Runners; ++nr)
    text += QString(";%1;;P%2;Läufer %2;Anna;%3;F;%4;;Verein %4;;;;1;K1;Klasse;;;;;;;;;;;;;;;;;;;;\n")
                .arg(500000 + nr)
                .arg(nr)
                .arg(1950 + nr % 60)
                .arg(nr % ArClubs + 1);
  const QString datei = AppCfg->LAstArchivVerz + "../a.csv";
  WriteFileAtomic(datei, text.toUtf8());
  ImportFile(state, datei, aktion);
}

// As many as a federation has, as its service sends them.
void ImportXML(benchmark::State &state)
{
  const TLargeArchive archive;
  QString text = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<CompetitorList "
                 "xmlns=\"http://www.orienteering.org/datastandard/3.0\" iofVersion=\"3.0\">\n";
  for (int nr = 1; nr <= 2 * Runners; ++nr)
    text += QString("<Competitor><Person sex=\"F\"><Id>Q%1</Id><Name><Family>Lauf %1</Family><Given>Anna</Given></Name>"
                    "<BirthDate>%2-01-01</BirthDate></Person><Organisation><Id>%3</Id><Name>Verein %3</Name>"
                    "</Organisation><ControlCard punchingSystem=\"SI\">%4</ControlCard></Competitor>\n")
                .arg(nr)
                .arg(1950 + nr % 60)
                .arg(nr % ArClubs + 1)
                .arg(500000 + nr);
  const QString datei = AppCfg->LAstArchivVerz + "../a.xml";
  WriteFileAtomic(datei, (text + "</CompetitorList>\n").toUtf8());
  ImportFile(state, datei, 0);
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  state.counters["peak_MB"] = double(usage.ru_maxrss) / 1024;
}

BENCHMARK_CAPTURE(Open, editor, "TOLArchivBearbeitenForm", 0, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Open, editor_fast, "TOLArchivBearbeitenForm", 0, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Open, by_club, "TOLRptArchivTeilnClubsForm", 8010003, false)->Unit(benchmark::kMillisecond);
BENCHMARK(Unterschiede)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Import, csv_new, 0)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Import, csv_changes, 3)->Unit(benchmark::kMillisecond);
BENCHMARK(ImportXML)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char **argv)
{
  qputenv("QT_QPA_PLATFORM", "offscreen");
  QApplication application(argc, argv);
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
