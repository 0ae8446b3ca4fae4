// What online services get and send, through the real windows: the results of the day, and the runners of a federation.

#include "RunBenchmarks.h"
#include "ScoreEvent.h"
#include "eventdb/archive/ArchivDaten.h"
#include "foundation/exchange/ImportHandler.h"
#include "foundation/settings/FormIni.h"
#include "online/WebWK.h"
#include "platform/files/IniFile.h"
#include "platform/windows/MessageScript.h"
#include "reports/list/BaseReportForm.h"

#include <sys/resource.h>

namespace {

// Times two exchanges with online services through the program's own report windows. Assign enters
// a key for the service and ShowList opens a window by its class name; both benchmarks call them
// once the event is set up. Upload keeps one window open and fires its running timer by hand in
// each turn, while Archiv writes one large XML file beforehand and imports it through a fresh
// window in each turn. After its loop each benchmark looks at what was left behind and reports an
// error if the work was not done.
void Assign(TDienst dienst)
{
  CreateWebWK(GetWebDienst(dienst));
  TWebWK wk;
  wk.IdNr = 1;
  wk.Key = "key";
  WriteWebWK(GetWebDienst(dienst), wk);
}

std::unique_ptr<TBaseReportForm> ShowList(const char *className, int reportId)
{
  // The form has no parent, so the unique_ptr is its owner. className must name a TBaseReportForm:
  // for another class the cast gives null, and there would be nothing to show.
  std::unique_ptr<TBaseReportForm> list(
      qobject_cast<TBaseReportForm *>(CreateFormByName(className, nullptr, reportId)));
  list->show();
  return list;
}

// An automatic turn until the first byte leaves. Nobody answers there, so it ends at once.
void Upload(benchmark::State &state)
{
  const TScoreEvent event(int(state.range(0)));
  MakeRace(1);
  TIniFile ini(AppCfg->GetIniDateiName());
  // Saved before the window exists, so the window finds this host whenever it reads the ini file.
  ini.WriteString("Web", "OResultsHost", "127.0.0.1:1");
  ini.Save();
  Assign(TDienst::OResults);
  const auto list = ShowList("TZRRptOResultsUploadErgForm", 5500004);
  list->findChild<QAbstractButton *>("btn_AutoStart")->click();
  const auto timers = list->findChildren<QTimer *>("ErgAutoTimer");
  // Several timers can have this name. The click has started the automatic mode, and the active
  // timer is the one that drives it.
  const auto timer = std::ranges::find_if(timers, &QTimer::isActive);
  for (auto _ : state)
    QMetaObject::invokeMethod(*timer, "timeout");
  if (!list->stf_Hint->text().contains("OResults"))
    state.SkipWithError("nothing was sent");
}

// Each turn replaces all runners of the archive. The clubs of the first one stay.
void Archiv(benchmark::State &state)
{
  constexpr int clubs = 1500, ja = 6, reportId = 83050001;
  const int runners = int(state.range(0));
  const TScoreEvent event(1);
  AppCfg->LAstArchivVerz = WKDaten->aktWKVerz + "/../Archiv/";
  TArchivDaten().CreateNeuesArchiv(AppCfg->LAstArchivVerz);
  Assign(TDienst::Eventor);
  QString text = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<CompetitorList "
                 "xmlns=\"http://www.orienteering.org/datastandard/3.0\" iofVersion=\"3.0\">\n";
  // Runner 1501 gets the birth year 1950 + 1 = 1951, the club 1501 % 1500 + 1 = 2 and the card
  // 501501. The club numbers thus run from 1 to 1500 and repeat, so later runners meet clubs that
  // are already there.
  for (int nr = 1; nr <= runners; ++nr)
    text += QString("<Competitor><Person sex=\"F\"><Id>%1</Id><Name><Family>Lauf %1</Family><Given>Anna</Given></Name>"
                    "<BirthDate>%2-01-01</BirthDate></Person><Organisation><Id>%3</Id><Name>Verein %3</Name>"
                    "</Organisation><ControlCard punchingSystem=\"SI\">%4</ControlCard></Competitor>\n")
                .arg(nr)
                .arg(1950 + nr % 60)
                .arg(nr % clubs + 1)
                .arg(500000 + nr);
  // The number is filled up to nine digits for the name of the ini file: 83050001 becomes
  // 083050001.
  TImportHandler handler(GetReportIniName(QString::number(reportId).rightJustified(9, '0')));
  handler.ImportTyp = TExportTyp::XML;
  handler.XMLFilename = WKDaten->aktWKVerz + "/../Competitors.xml";
  handler.ImportAction = 0;
  handler.ImportIdentField = "DBIdNr";
  handler.WriteToIni();
  {
    TIniFile wahl(handler.IniFilename);
    for (const char *key : {"ClubNew", "ClassNew"})
      wahl.WriteBool("Import", key, false);
  }
  WriteFileAtomic(handler.XMLFilename, (text + "</CompetitorList>\n").toUtf8());
  // Frees the text before the loop; otherwise its memory would be held during each import and add
  // to the peak.
  text.clear();
  for (auto _ : state) {
    TMessageScript script;
    // The answer has to be laid ready before the click, because the click does not return while a
    // message waits for one.
    script.Expect("", ja);
    const auto list = ShowList("TOLRptEventorDownloadArchivTeilnForm", reportId);
    list->miRefresh->click();
    list->repaint();
  }
  TTable teiln(AppCfg->LAstArchivVerz, "ArTeiln");
  teiln.Open();
  // The count also shows that the turns replace the runners: if they added them, two turns would
  // leave 100,000.
  if (teiln.RecordCount() != runners)
    state.SkipWithError("not all runners are in the archive");
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  // Linux gives ru_maxrss in KiB, so 204800 becomes 200. It is the highest value of the whole
  // process, preparation included.
  state.counters["peak_MB"] = double(usage.ru_maxrss) / 1024;
}

BENCHMARK(Archiv)->Arg(50000)->Unit(benchmark::kMillisecond);
BENCHMARK(Upload)->Arg(5000)->Arg(10000)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char **argv)
{
  return RunBenchmarks(argc, argv);
}
