// A large archive, 25,000 runners in 1,500 clubs, beside an event of 5,000, through its real windows.

#include "RunBenchmarks.h"
#include "ScoreEvent.h"
#include "archive/ArchivAbgleich.h"
#include "foundation/exchange/ImportHandler.h"
#include "foundation/settings/FormIni.h"
#include "platform/files/IniFile.h"
#include "platform/windows/MessageScript.h"
#include "reports/list/BaseReportForm.h"
#include "shell/forms/BaseWorkForm.h"

namespace {

// Measures work with a large archive: opening its windows, comparing its runners with those of an
// event, and importing a CSV file into it. Each benchmark builds one TLargeArchive before its
// loop, which puts the archive beside the event of a TScoreEvent. Where a window asks a question,
// the round puts the answer into a TMessageScript before the window comes to it. The archive is
// not rebuilt between rounds, so a later import meets what the earlier ones left.
constexpr int Runners = 25000, ArClubs = 1500, Ja = 6;

class TLargeArchive
{
public:
  TLargeArchive()
      : FEvent(5000)
  {
    // FEvent is complete before this body runs, so WKDaten is open and tells where the archive
    // goes.
    AppCfg->LAstArchivVerz = WKDaten->aktWKVerz + "/../Archiv/";
    TArchivDaten().CreateNeuesArchiv(AppCfg->LAstArchivVerz);
    Archiv = OpenWKDaten<TArchivDaten>(AppCfg->LAstArchivVerz);
    TBatch batch(AppCfg->LAstArchivVerz);
    TTable club = Archiv->CreateWKTable("Club"), teiln = Archiv->CreateWKTable("Teiln");
    const TOpenDBTables open(club, teiln);
    for (int nr = 1; nr <= ArClubs; ++nr)
      Append(club, {{"ClubNr", nr}, {"Ort", "Verein " + QString::number(nr)}});
    // Names, birth years and card numbers are those that TScoreEvent gives its runners 1 to 5,000,
    // but the clubs are spread over 1,500 instead of 200. Runner 250 is in club 251 here and in
    // club 51 there, which gives the comparison something to find.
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
  // Like TScoreEvent::Append, but here the archive and not the event must prepare the record.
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
  // Saved before the loop, so that the setting is in the file when the first window opens.
  TIniFile ini(GetFormIniName(8010));
  ini.WriteBool("Settings", "ArchiveQuickLoad", schnell);
  ini.Save();
  for (auto _ : state) {
    TMessageScript script;
    // An answer is prepared just for the editor without quick load; the list by club has a report
    // number and needs none.
    if (!reportId && !schnell)
      script.Expect("", 7);
    // Destroyed at the end of the round with the clock still running, so closing is part of the
    // time. The script was declared earlier and outlives the window.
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

void Import(benchmark::State &state, int aktion)
{
  const TLargeArchive archive;
  QString text = "AM0009a;\n";
  // Runner 7 gets the line with 500007, P7, 1957 and club 8. The P numbers are the DBIdNr values
  // of the archive, and that is the field by which the import identifies people.
  for (int nr = 1; nr <= Runners; ++nr)
    text += QString(";%1;;P%2;Läufer %2;Anna;%3;F;%4;;Verein %4;;;;1;K1;Klasse;;;;;;;;;;;;;;;;;;;;\n")
                .arg(500000 + nr)
                .arg(nr)
                .arg(1950 + nr % 60)
                .arg(nr % ArClubs + 1);
  const QString datei = AppCfg->LAstArchivVerz + "../a.csv", iniName = GetReportIniName("008100001");
  WriteFileAtomic(datei, text.toUtf8());
  // The handler is never passed to the window; its settings go through the ini file. The name must
  // therefore be the report number 8100001, filled up to nine digits.
  TImportHandler handler(iniName);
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

BENCHMARK_CAPTURE(Open, editor, "TOLArchivBearbeitenForm", 0, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Open, editor_fast, "TOLArchivBearbeitenForm", 0, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Open, by_club, "TOLRptArchivTeilnClubsForm", 8010003, false)->Unit(benchmark::kMillisecond);
BENCHMARK(Unterschiede)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Import, csv_new, 0)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Import, csv_changes, 3)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char **argv)
{
  return RunBenchmarks(argc, argv);
}
