// How long a window needs, and how that grows: events of 5,000 runners and of four times as many, in which everybody
// has been read. Each command of both main windows is clicked, and the time runs until its window is filled and
// painted. The peak memory is that with entries, reading and result open. The program is this one, called again, so
// that making the event does not count.

#include "ScoreEvent.h"
#include "foundation/messages/ErrorDisplay.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/messages/MessageDlg.h"
#include "kit/DemoArchiv.h"
#include "platform/canvas/Printers.h"
#include "platform/windows/Application.h"
#include "reports/list/BaseReportForm.h"
#include "shell/main/MenuCommands.h"
#include "shell/main/TolvaMainForm.h"
#include "shell/settings/VNNetzwerkFehlerForm.h"
#include "simulator/SimStation.h"
#include "speaker/Biografien.h"

#include <QDialog>
#include <QProcess>
#include <QWindow>
#include <ctime>
#include <fstream>

namespace {

// Makes an event of each size and has this program, called again as a child, measure it three
// times: with its own main window, with the family's, and with the family's after a second stage
// is added. The child clicks the commands and prints a line for each: name, elapsed time,
// processor time, lines of the list. The parent reads these from the child's output and sets both
// sizes side by side in a table. Parent and child use the same folder in turn, so the parent
// closes it before the call and opens it again afterwards.
constexpr int Runners = 5000, MoreRunners = 4 * Runners, Turns = 3;
constexpr int Goal = 300, Growth = 5; // milliseconds, and how many times as long four times the runners may take

// --- the program

int PeakMegabytes()
{
  std::ifstream status("/proc/self/status");
  std::string word;
  // Reads word by word up to the label; the number after it is in kilobytes, 204800 giving 200.
  // Where there is no such label the result is 0.
  while (status >> word && word != "VmHWM:") {
  }
  int kilobytes = 0;
  status >> kilobytes;
  return kilobytes / 1024;
}

QList<TWindowForm *> OpenForms()
{
  QList<TWindowForm *> forms = MainForm()->findChildren<TWindowForm *>();
  // A closed window may still be a child of the main form until it is deleted, and must not count
  // as open.
  forms.removeIf([](const TWindowForm *form) { return form->isHidden(); });
  return forms;
}

void Paint(QWidget *window)
{
  // Before the window is exposed a repaint would draw nothing, and the time would be too short.
  RunUntil([window] { return window->windowHandle()->isExposed(); });
  for (int turn = 0; turn < 3; ++turn) // a window fills itself once it is visible
    QCoreApplication::processEvents();
  window->repaint();
}

struct TDauer {
  double Uhr = 0, Prozessor = 0; // milliseconds; the second one is right on a busy machine, too
};

class TStoppuhr
{
public:
  TDauer Dauer() const { return {Jetzt(CLOCK_MONOTONIC) - FUhr, Jetzt(CLOCK_PROCESS_CPUTIME_ID) - FProzessor}; }

private:
  static double Jetzt(clockid_t clock)
  {
    timespec time{};
    clock_gettime(clock, &time);
    return 1e3 * double(time.tv_sec) + double(time.tv_nsec) / 1e6;
  }
  // The clock starts when the object is made, so make it right before the work. Dauer() does not
  // stop it and can be called again.
  const double FUhr = Jetzt(CLOCK_MONOTONIC), FProzessor = Jetzt(CLOCK_PROCESS_CPUTIME_ID);
};

// A question on the way gets this answer: a list is never shortened, and a window closes whatever it asks.
std::unique_ptr<QTimer> Answer(int answer, const std::function<void(QDialog &)> &step = {})
{
  auto watch = std::make_unique<QTimer>();
  // A modal dialog runs its own event loop, in which this timer goes on firing; that is how a
  // click that waits for an answer comes back. It answers for as long as the caller keeps the
  // returned pointer.
  QObject::connect(watch.get(), &QTimer::timeout, [=] {
    auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
    if (!dialog || dialog->inherits("TWartebox"))
      return;
    // Before the answer, while the dialog is still on the screen and can be painted.
    if (step)
      step(*dialog);
    dialog->done(dialog->inherits("TBaseDlgForm") ? mrCancel : answer);
  });
  watch->start(1);
  return watch;
}

// None when the command opens nothing here.
std::optional<TDauer> Open(const TCommand &command)
{
  auto *item = MainForm()->findChild<QAbstractButton *>(command.Name);
  if (!item || item->isHidden() || !item->isEnabled())
    return {};
  std::optional<TDauer> dauer;
  // Other windows may be open already, as for the memory, so a new one shows only in the count.
  const qsizetype before = OpenForms().size();
  const TStoppuhr uhr;
  const auto watch = Answer(mrNo, [&](QDialog &dialog) {
    Paint(&dialog);
    // For these kinds a dialog may itself be what the command opens, and the first one gives the
    // time. With the others it is just a question on the way. A new window, below, replaces the
    // time in either case.
    if (command.How <= Cmd::Import && !dauer)
      dauer = uhr.Dauer();
  });
  item->click();
  if (OpenForms().size() > before) {
    Paint(OpenForms().last());
    dauer = uhr.Dauer();
  }
  return dauer;
}

void CloseAll()
{
  const auto watch = Answer(mrYes);
  for (TWindowForm *form : OpenForms())
    form->close();
  QCoreApplication::processEvents();
  // processEvents() alone leaves deferred deletions undone here. Without this the closed windows
  // would stay in memory and among the children of the main form.
  QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

void Measure()
{
  const TSimStation station;
  const QStringList atTheFinish = {"miMldTeilnehmer", "miZielChipsLesen", "miRptErgKatVorl"};
  // Has to come first: the peak never falls again, and the other commands would raise it. The
  // windows stay open together until it is printed.
  for (const TCommand &command : AllCommands())
    if (atTheFinish.contains(command.Name))
      Open(command);
  // Has the four parts of a command's line, so RunOnce reads it the same way; the megabytes end up
  // in Uhr.
  printf("memory %d 0 0\n", PeakMegabytes());
  CloseAll();

  for (auto *alle : MainForm()->findChildren<QAbstractButton *>(QRegularExpression("RptAlleEtappen$")))
    alle->click();
  // COMMANDS is a regular expression that limits the run to matching names. When it is not set,
  // the empty pattern matches all of them.
  const QRegularExpression only(qEnvironmentVariable("COMMANDS"));
  for (const TCommand &command : AllCommands()) {
    if (command.How > Cmd::SingleList || !QString(command.Name).contains(only))
      continue;
    std::optional<TDauer> beste;
    qsizetype lines = 0;
    // A command that opens nothing in the first turn gets no others. Otherwise the turn with the
    // least processor time counts: of 120, 95 and 101 ms it is 95.
    for (int turn = 0; turn < Turns && (turn == 0 || beste); ++turn) {
      const auto dauer = Open(command);
      if (dauer && (!beste || dauer->Prozessor < beste->Prozessor))
        beste = dauer;
      // Must be read before CloseAll. With no window open, value(0) is null and the number stays
      // as it was.
      if (const auto *list = qobject_cast<TBaseReportForm *>(OpenForms().value(0)))
        lines = list->ReportWriter.ZeilenListe.size();
      CloseAll();
    }
    if (beste)
      printf("%s %.0f %.0f %lld\n", command.Name, beste->Uhr, beste->Prozessor, qint64(lines));
    fflush(stdout);
  }
}

int RunMainWindow(int argc, char **argv, bool isFamily)
{
  const TApplication application(argc, argv);
  QCoreApplication::setApplicationName("Tolvaro");
  ShowErrorsInDialogs(&CheckNetzwerkFehler);
  const auto watch = Answer(mrNo);
  const std::unique_ptr<QWidget> mainForm(isFamily ? static_cast<QWidget *>(CreateForm<TZRMainForm>())
                                                   : CreateForm<TTolvaMainForm>());
  RunUntil([&] { return mainForm->findChild<QWidget *>("miMld")->isEnabled(); });
  // From here on Open and CloseAll bring their own answers. This one would still say no where
  // closing needs a yes.
  watch->stop();
  Measure();
  // _Exit writes out no buffers, so without this the last lines could be lost on their way to the
  // parent.
  fflush(stdout);
  std::_Exit(0);
}

// --- the event

// As the first one was.
void AddStage()
{
  WKDaten->CheckMultiMtDB(2);
  WKDaten->EtappeNzDatum[2] = WKDaten->EtappeNzDatum[1].addDays(1);
  WKDaten->EtappeNullZeit[2] = WKDaten->EtappeNullZeit[1];
  WKDaten->EtappeChipOptions[2] = WKDaten->EtappeChipOptions[1];
  WKDaten->IstEtappenAnz = 2;
  WKDaten->WriteWKCfg();
  TBatch batch(WKDaten->aktWKVerz);
  // These have a table for each stage, so the records are copied whole, from PosBes1 to PosBes2
  // and so on.
  for (const QString name : {"PosBes", "PosReserv", "ScoRegel", "Bahnen", "Chip"}) {
    TTable from = WKDaten->CreateWKTable(name + "1"), to = WKDaten->CreateWKTable(name + "2");
    const TOpenDBTables open(from, to);
    for (; !from.Eof(); from.Next()) {
      to.Append();
      CopyFieldsByName(from, to);
      to.Post();
    }
  }
  // These have both stages in one record, as fields ending in 1 and 2. The list of names serves
  // both tables, so a field is copied only where the table has the pair.
  for (const char *name : {"Kat", "Teiln"}) {
    TTable table = WKDaten->CreateWKTable(name);
    const TOpenDBTables open(table);
    for (; !table.Eof(); table.Next()) {
      table.Edit();
      for (const char *field :
           {"BahnNr", "ScoRegel", "ZeitLimit", "ChipNr", "Start", "Ziel", "Zeit", "NCKen", "MldKen"})
        if (table.HasField(field + QString("1")) && table.HasField(field + QString("2")))
          table.Set(field + QString("2"), table.Value(field + QString("1")));
      table.Post();
    }
  }
  batch.Commit();
}

// --- the table

enum TProgramm { Eigenes, Familie, Etappen, Programme }; // the family's with one stage, and with the lists of two

struct TMesswert {
  int Uhr = 0, Prozessor = 0, Lines = 0;
};
using TMessung = QMap<QString, TMesswert>;

TMessung RunOnce(TProgramm programm)
{
  // Taken before the reset, after which WKDaten can no longer be asked.
  const QString folder = WKDaten->aktWKVerz, root = QFileInfo(folder).path();
  WKDaten.reset();
  {
    TTable wkCfg(folder, "WKCfg");
    wkCfg.Open();
    wkCfg.Edit();
    wkCfg.Set("WKApp", programm == Eigenes ? "Tolva" : "ZR");
    wkCfg.Post();
  }
  CloseDataFolder({});
  QProcess process;
  process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
  process.start(QCoreApplication::applicationFilePath(), {"--program", root, QString::number(programm)});
  // Without a limit, as the run with 20,000 runners may take longer than the default of 30
  // seconds.
  process.waitForFinished(-1);
  TMessung messung;
  for (const QString &line : QString::fromUtf8(process.readAllStandardOutput()).split('\n', Qt::SkipEmptyParts)) {
    const QStringList werte = line.split(' ');
    // A part that is missing or not a number becomes 0.
    messung[werte[0]] = {werte.value(1).toInt(), werte.value(2).toInt(), werte.value(3).toInt()};
  }
  // The caller goes on with the event, AddStage for one, and needs it open again.
  WKDaten = OpenWKDaten<TTolvaWKDaten>(folder);
  return messung;
}

void MeasureEvent(int runners, std::array<TMessung, Programme> &messungen)
{
  const TScoreEvent event(runners);
  WKDaten->ChipSystem = 1;
  WKDaten->EtappeChipOptions[1].ChipOptionsOK = true;
  WKDaten->WriteWKCfg();
  constexpr int radioControls = 3;
  AddRadioControls(radioControls, radioControls,
                   [](const TTable &teiln, int pNr) { return pNr * 10 * ZeitMinute + teiln.Int("IdNr") % 999; });
  CheckBiografien();
  ChooseDemoArchiv(QFileInfo(WKDaten->aktWKVerz).path() + "/Archiv");
  AppCfg->WriteAppSettingsVerz();
  AppCfg->UpdateWKVerz(WKDaten->aktWKVerz);
  // The order matters: AddStage changes the event for good, so the run with two stages has to be
  // the last.
  for (int programm = 0; programm < Programme; ++programm) {
    if (programm == Etappen)
      AddStage();
    messungen[programm] = RunOnce(TProgramm(programm));
  }
}

} // namespace

int main(int argc, char **argv)
{
  // Set before there is an application, and handed on to the child, which then needs no display.
  if (qEnvironmentVariableIsEmpty("DISPLAY"))
    qputenv("QT_QPA_PLATFORM", "offscreen");
  if (argc == 4 && QByteArray(argv[1]) == "--program") {
    SetUserFoldersRoot(argv[2]);
    UseFilePrinters(argv[2], {"Bench"});
    qputenv("XDG_RUNTIME_DIR", argv[2]);   // it sees the simulated station,
    qputenv("TOLVARO_NO_REAL_PORTS", "1"); // and no real one
    // Both Familie and Etappen open the family's main window; they differ in the event, not in the
    // program.
    return RunMainWindow(argc, argv, QByteArray(argv[3]).toInt() != Eigenes);
  }
  QCoreApplication application(argc, argv);
  application.setApplicationName("Tolvaro");
  std::array<TMessung, Programme> wenige, viele;
  MeasureEvent(Runners, wenige);
  MeasureEvent(MoreRunners, viele);
  const char *titel[] = {"this program", "the family's main window", "the family's, with the lists of two stages"};
  for (int programm = 0; programm < Programme; ++programm) {
    // One less than the entries, because the memory is among them and is not a command.
    printf("\n%s: %lld commands, peak memory at the finish %d and %d MB\n%-34s %8s %8s %8s %8s %7s %8s\n",
           titel[programm], qint64(wenige[programm].size() - 1), wenige[programm]["memory"].Uhr,
           viele[programm]["memory"].Uhr, "command", "ms", "of CPU", "ms x 4", "of CPU", "growth", "lines");
    for (const auto &[name, zeile] : wenige[programm].asKeyValueRange()) {
      const TMesswert mehr = viele[programm].value(name);
      const double growth = double(mehr.Prozessor) / qMax(1, zeile.Prozessor);
      // Judged by processor time. From 10 to 55 ms is a growth of 5.5, but not steep, as it stays
      // below 60 ms; from 20 to 120 ms is. The qMax above keeps a time rounded to 0 from dividing
      // by zero.
      const bool isSlow = zeile.Prozessor > Goal, isSteep = growth > Growth && mehr.Prozessor > Goal / 5;
      if (name != "memory")
        printf("%-34s %8d %8d %8d %8d %7.1f %8d%s%s\n", qPrintable(name), zeile.Uhr, zeile.Prozessor, mehr.Uhr,
               mehr.Prozessor, growth, zeile.Lines, isSlow ? " SLOW" : "", isSteep ? " STEEP" : "");
    }
  }
}
