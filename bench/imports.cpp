// Imports through their real windows: from the answer to the question to the painted protocol.

#include "RunBenchmarks.h"
#include "ScoreEvent.h"
#include "foundation/exchange/ImportHandler.h"
#include "foundation/settings/FormIni.h"
#include "platform/files/IniFile.h"
#include "platform/windows/MessageScript.h"
#include "reports/list/BaseReportForm.h"

namespace {

// Measures imports of entries, ranking lists and courses through the windows that a user would
// work with. A benchmark builds a TScoreEvent, makes the text of an import file, stores it with
// Datei and hands its path to Run. Run passes the settings to the window through an ini file, does
// one import that is not timed, and then times the same click again and again. The timed imports
// therefore meet an event that already holds the data of the first.
constexpr int Clubs = 300, Ja = 6;

// Puts the file beside the event's folder, so it goes away with the temporary directory of the
// TScoreEvent, which must be alive. A file of the same name is replaced.
QString Datei(const QString &name, const QString &text)
{
  const QString datei = JoinPath(WKDaten->aktWKVerz, "../" + name);
  WriteFileAtomic(datei, text.toUtf8());
  return datei;
}

QString XMLListe(int runners)
{
  QString text = "<EntryList xmlns=\"http://www.orienteering.org/datastandard/3.0\" iofVersion=\"3.0\">";
  // Runner 7 becomes P7 with card 100007, club 1007 and class 8. The club numbers from 1000 on are
  // not among the 1 to 200 of the event.
  for (int nr = 1; nr <= runners; ++nr)
    text +=
        QString("<PersonEntry><Person sex=\"F\"><Id>P%1</Id><Name><Family>Läufer %1</Family><Given>Anna</Given></Name>"
                "<BirthDate>1990-05-03</BirthDate></Person><Organisation><Id>%2</Id><Name>Verein %2 X</Name>"
                "</Organisation><ControlCard punchingSystem=\"SI\">%3</ControlCard><Class><Id>%4</Id><Name>K%4</Name>"
                "</Class></PersonEntry>\n")
            .arg(nr)
            .arg(1000 + nr % Clubs)
            .arg(100000 + nr)
            .arg(1 + nr % TScoreEvent::Klassen);
  return text + "</EntryList>";
}

QString CSVListe(int runners, const QString &startgeld = {})
{
  // The fee comes 22 semicolons after the end of the normal line; without a fee the line just
  // ends.
  const QString ende = (startgeld.isEmpty() ? "" : QString(22, ';') + startgeld) + '\n';
  QString text = WKDaten->App + "0001_V12;\n";
  for (int nr = 1; nr <= runners; ++nr)
    text += QString(";;%1;;%2;P%1;;Läufer %1;Anna;;90;F;;;;;;;;;;%3;;Verein %3 X;AUT;;;%4;;;")
                .arg(nr)
                .arg(100000 + nr)
                .arg(1000 + nr % Clubs)
                .arg(1 + nr % TScoreEvent::Klassen) +
            ende;
  return text;
}

// If vorher is given, it runs before each timed import with the clock paused, for instance to
// write the file anew.
void Run(benchmark::State &state, const char *className, int reportId, const QString &datei, bool neu,
         const std::function<void()> &vorher = {})
{
  // The window is created with the number itself, but the ini name needs nine digits: 2010015
  // becomes 002010015.
  const QString iniName = GetReportIniName(QString::number(reportId).rightJustified(9, '0'));
  TImportHandler handler(iniName);
  handler.ImportTyp = datei.endsWith(".xml") ? TExportTyp::XML : TExportTyp::CSV;
  // Both names get the same path; ImportTyp, taken from the ending, tells which kind of file it
  // is.
  handler.CSVFilename = handler.XMLFilename = datei;
  handler.ImportAction = neu ? 0 : 3;
  handler.ImportIdentField = "DBIdNr";
  handler.WriteToIni();
  TMessageScript script;
  const std::unique_ptr<TBaseReportForm> list(
      qobject_cast<TBaseReportForm *>(CreateFormByName(className, nullptr, reportId)));
  list->show();
  const auto click = [&] {
    // Each import asks its question again, so one answer is added before every click.
    script.Expect("", Ja);
    list->miRefresh->click();
    list->repaint();
  };
  // Not timed: this import finds an event without the data, while all later ones find it there.
  click();
  for (auto _ : state) {
    if (vorher) {
      state.PauseTiming();
      vorher();
      state.ResumeTiming();
    }
    click();
  }
  state.counters["lines"] = list->ReportWriter.ZeilenListe.size();
}

void Meldungen(benchmark::State &state, bool xml, bool neu)
{
  const TScoreEvent event(0); // classes, and nobody in them
  Run(state, "TZRRptMldImportForm", 2010015, xml ? Datei("m.xml", XMLListe(5000)) : Datei("m.csv", CSVListe(5000)),
      neu);
}

// Each value that is replaced is told.
void AndereStartgelder(benchmark::State &state)
{
  const TScoreEvent event(0);
  int geld = 10;
  // Writes the file with a fee one higher than before. Run gets the file with 11 for the import
  // that is not timed, and the first timed round then reads 12, so all 5,000 fees differ each
  // time. As vorher its returned path is dropped, which does no harm because the path stays the
  // same.
  const auto liste = [&] { return Datei("m.csv", CSVListe(5000, QString::number(++geld))); };
  Run(state, "TZRRptMldImportForm", 2010015, liste(), false, liste);
}

void Rangliste(benchmark::State &state)
{
  const TScoreEvent event(0); // classes, and nobody in them
  {
    // The block ends before the window opens, so the batch and this table are gone by then.
    TBatch batch(WKDaten->aktWKVerz);
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    teiln.Open();
    for (int nr = 1; nr <= 5000; ++nr) {
      teiln.Append();
      WKDaten->InitRec(teiln);
      teiln.Set("IdNr", nr);
      teiln.Set("IOFIdNr", QString::number(nr));
      teiln.Post();
    }
    batch.Commit();
  }
  QString text = "IOF ID;First name;Last name;Country;Position;Points\n";
  for (int nr = 1; nr <= 20000; ++nr)
    text += QString("%1;Anna;Läufer %1;AUT;%1;%2.5\n").arg(nr).arg(9000 - nr % 9000);
  Run(state, "TZRRptMldImportRanglisteForm", 2060001, Datei("r.csv", text), false);
}

// 300 courses of 100 controls with points.
void Bahnen(benchmark::State &state, bool xml, bool neu)
{
  const TScoreEvent event(0);
  // A CSV line has 192 columns for codes and as many for points. Of each, 100 are filled and 92
  // padded, so that the points always start in the same column. With the nine semicolons in front
  // this makes 393, the number in the header line.
  constexpr int courses = 300, controls = 100, width = 192;
  const QString kopf = xml ? "<CourseData xmlns=\"http://www.orienteering.org/datastandard/3.0\" iofVersion=\"3.0\">"
                             "<RaceCourseData>"
                           : WKDaten->App + "0015_V12" + QString(2 * width + 9, ';') + '\n';
  const QString posten = "<CourseControl randomOrder=\"true\"><Control>%1</Control><Score>%2</Score></CourseControl>";
  QString text = kopf;
  for (int nr = 1; nr <= courses; ++nr) {
    QString codes, punkte;
    for (int i = 0; i < controls; ++i) {
      // Course 150 has at i = 60 the code 31 + 210 % 200 = 41, worth 10 * (41 % 9) = 50 points.
      // The points depend on the code alone, so a control is worth the same on all courses.
      const int code = 31 + (i + nr) % (2 * controls);
      codes += xml ? posten.arg(code).arg(10 * (code % 9)) : QString::number(code) + ';';
      punkte += QString::number(10 * (code % 9)) + ';';
    }
    const QString rest(width - controls, ';');
    text += xml ? QString("<Course><Id>%1</Id><Name>Bahn %1</Name><Length>5300</Length>%2</Course>").arg(nr).arg(codes)
                : QString(";%1;Bahn %1;5.3;120;1;150;0;;").arg(nr) + codes + rest + punkte + rest + '\n';
  }
  Run(state, "TTolvaRptBahnImportForm", 3100001,
      xml ? Datei("b.xml", text + "</RaceCourseData></CourseData>\n") : Datei("b.csv", text), neu);
  // Counted in the table and not in the report, to show what is really stored.
  TTable bahnen = WKDaten->CreateWKTable("Bahnen1");
  bahnen.Open();
  state.counters["records"] = bahnen.RecordCount();
}

BENCHMARK_CAPTURE(Bahnen, csv_new, false, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Bahnen, csv_changes, false, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Bahnen, xml_new, true, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Bahnen, xml_changes, true, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Meldungen, csv_new, false, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Meldungen, csv_changes, false, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Meldungen, xml_new, true, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Meldungen, xml_changes, true, false)->Unit(benchmark::kMillisecond);
BENCHMARK(AndereStartgelder)->Unit(benchmark::kMillisecond);
BENCHMARK(Rangliste)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char **argv)
{
  return RunBenchmarks(argc, argv);
}
