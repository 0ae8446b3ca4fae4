// The speaker's windows in an event of 5,000 runners with 50,000 punches by radio, two thirds of the first class on
// their way: 1,000 passes of each live window with a new punch in every tenth, and the interim results of all classes.

#include "ScoreEvent.h"
#include "foundation/controls/VNCombobox.h"
#include "platform/windows/Application.h"
#include "reports/list/BaseReportForm.h"
#include "speaker/Anzeigetafel.h"
#include "speaker/StempelAblage.h"
#include "speaker/windows/ZRSpPrewarnForm.h"
#include "speaker/windows/ZRSpSpeakerForm.h"

namespace {

// Measures what one pass of each speaker display costs during a running event. MakeRace moves the
// event's zero time so that the present moment is minute 183, and gives times to those who have
// passed a control or finished by then. Measure then calls each display many times, with punch
// storing a new radio punch before every tenth pass, outside the measured time. The windows are
// paused, so they move on when Pass is called. The sections run one after the other on the same
// event.
constexpr int Runners = 5000, RadioControls = 10, Passes = 1000, ShownControls = 5;
constexpr int Jetzt = 183 * ZeitMinute; // the last ones started three minutes ago

// Two minutes for each control plus 0 to 58 seconds that depend on the runner. Runner 7 is at
// control 3 after 6 minutes and 7 * 3 % 59 = 21 seconds. As the extra is less than two minutes,
// the times of a runner still rise from control to control.
int PunchTime(int start, int idNr, int pNr)
{
  return start + pNr * 2 * ZeitMinute + idNr * pNr % 59 * 100;
}

// One class of 500, the others as they are. Who started less than 24 minutes ago is still out.
void MakeRace()
{
  // Jetzt is in hundredths of a second, hence the factor 10 for milliseconds. Date and time both
  // come from null, so shortly after midnight the event rightly began the day before.
  const QDateTime null = QDateTime::currentDateTime().addMSecs(-10LL * Jetzt);
  WKDaten->EtappeNzDatum[1] = null.date();
  WKDaten->EtappeNullZeit[1] = null.time().msecsSinceStartOfDay() / 10;
  WKDaten->WriteWKCfg();
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  const TOpenDBTables open(teiln);
  TBatch batch(WKDaten->aktWKVerz);
  for (; !teiln.Eof(); teiln.Next()) {
    // Classes above 55 join class 1, which gives it the 500 runners.
    const int idNr = teiln.Int("IdNr"), katNr = teiln.Int("KatNr") > 55 ? 1 : teiln.Int("KatNr");
    // Class 1 starts in the minutes 150 to 179, the others before 150. The finish counts as
    // control 11, 22 to 23 minutes after the start: who started in minute 160 is back before 183,
    // who started in 161 is not. So 19 of 30 start minutes are still out, about two thirds.
    const int start = (katNr == 1 ? 150 + idNr % 30 : idNr % 150) * ZeitMinute, ziel = PunchTime(start, idNr, 11);
    const QVariant zeit = ziel < Jetzt ? QVariant(ziel) : QVariant();
    teiln.Edit();
    teiln.Set("KatNr", katNr);
    teiln.Set("Start1", start);
    teiln.Set("Ziel1", zeit);
    teiln.Set("Zeit1", ziel < Jetzt ? QVariant(ziel - start) : QVariant());
    teiln.Post();
  }
  batch.Commit();
  // Comes after the commit, because it works from the start times just written. Punches that would
  // lie in the future get KeineZeit.
  AddRadioControls(RadioControls, ShownControls, [](const TTable &runner, int pNr) {
    const int um = PunchTime(runner.Int("Start1"), runner.Int("IdNr"), pNr);
    return um < Jetzt ? um : KeineZeit;
  });
}

double Megabytes()
{
  QFile file("/proc/self/statm");
  if (!file.open(QIODevice::ReadOnly))
    return 0;
  // The second field of statm is the resident memory in pages, taken here as 4096 bytes each:
  // 25,600 pages are 104.9 MB.
  return file.readAll().split(' ').value(1).toDouble() * 4096 / 1e6;
}

void Measure(const char *what, int passes, const std::function<void(int)> &before, const std::function<void()> &pass)
{
  QList<double> times;
  double settled = 0;
  for (int i = 0; i < passes; ++i) {
    before(i);
    QElapsedTimer since;
    since.start();
    pass();
    times += double(since.nsecsElapsed()) / 1e6;
    // The first tenth of the passes may fill caches. What memory grows after that is shown as the
    // difference, so a steady growth stands out.
    if (i == passes / 10)
      settled = Megabytes();
  }
  std::ranges::sort(times);
  printf("%-18s %7.2f ms, 95%% %7.2f ms, all %7.2f ms; memory %.1f MB, %+.1f MB\n", what, times[times.size() / 2],
         times[times.size() * 95 / 100], times.last(), settled, Megabytes() - settled);
}

template <class TForm> struct TOffen : TForm { // a pass whenever it is called
  using TForm::Pause;
  TOffen()
      : TForm(nullptr)
  {
    // Paused last, after the window is shown, so that it does not refresh itself between the
    // measured passes.
    this->Init();
    this->ShowWindow();
    Pause();
  }
  void Pass()
  {
    // Needs this-> because the base class depends on the template parameter.
    this->Schritt(QDateTime::currentDateTime());
    this->repaint();
  }
};

} // namespace

int main(int argc, char **argv)
{
  const QTemporaryDir runtime;
  qputenv("QT_QPA_PLATFORM", "offscreen");
  qputenv("XDG_RUNTIME_DIR", QFile::encodeName(runtime.path()));
  const TApplication application(argc, argv);
  const TScoreEvent event(Runners);
  MakeRace();

  // The runners of class 1 without a finish time. punch takes its runners from here, so the list
  // must not be empty.
  QList<int> unterwegs;
  {
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    const TOpenDBTables open(teiln);
    for (; !teiln.Eof(); teiln.Next())
      if (teiln.Int("KatNr") == 1 && teiln.IsNull("Ziel1"))
        unterwegs += teiln.Int("IdNr");
  }
  TStempelAblage ablage(1);
  // Pass 0 sends the first runner to control 1, pass 10 the second to control 2 ten seconds later,
  // and pass 50 the sixth to control 1 again. The time moves on by one second per pass.
  const auto punch = [&](int i) {
    if (i % 10 == 0)
      ablage.Eintragen(unterwegs[i / 10 % unterwegs.size()], CodeAt(1, 1 + i / 10 % ShownControls), Jetzt + i * 100,
                       {});
  };

  {
    TOffen<TZRSpSpeakerForm> board;
    Measure("board of a class", Passes, punch, [&] { board.Pass(); });
  }
  {
    TOffen<TZRSpPrewarnForm> prewarning;
    prewarning.fld_Posten->setCurrentIndex(prewarning.fld_Posten->findText(QString::number(CodeAt(1, 3))));
    // Paused once more, in case choosing a control has set the window going again.
    prewarning.Pause();
    Measure("prewarning", Passes, punch, [&] { prewarning.Pass(); });
  }
  {
    // Declared before the scoreboard, which is built on it and so must not outlive it.
    TLiveZeiten live(1);
    TAnzeigetafel tafel(live);
    tafel.KatNr = 1;
    Measure("scoreboard", Passes, punch, [&] {
      live.Refresh();
      tafel.Bild(unterwegs.first(), QDateTime::currentDateTime());
    });
  }
  const std::unique_ptr<TBaseReportForm> list(
      qobject_cast<TBaseReportForm *>(CreateFormByName("TZRRptErgSpKategorienForm", nullptr, 6120001)));
  list->show();
  // Whole lists take longer, so 50 passes have to do; five of them come with a punch.
  Measure("interim results", 50, punch, [&] {
    if (!list->DoRefresh())
      qFatal("the list was not built");
    list->repaint();
  });
}
