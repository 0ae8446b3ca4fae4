// The program with an event of 5,000 runners who have all been read: its peak memory with entries, reading and result
// open, then the time from the click on each command until its window is filled and painted. The program is this one,
// called again, so that making the event does not count.

#include "ScoreEvent.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/canvas/Printers.h"
#include "reports/list/BaseReportForm.h"
#include "shell/main/MenuCommands.h"
#include "shell/main/ProgramStart.h"
#include "simulator/SimStation.h"

#include <QApplication>
#include <QDialog>
#include <QProcess>
#include <QWindow>
#include <fstream>

namespace {

constexpr int Runners = 5000;

int PeakMegabytes()
{
  std::ifstream status("/proc/self/status");
  std::string word;
  while (status >> word && word != "VmHWM:") {
  }
  int kilobytes = 0;
  status >> kilobytes;
  return kilobytes / 1024;
}

QList<TWindowForm *> OpenForms()
{
  QList<TWindowForm *> forms = MainForm()->findChildren<TWindowForm *>();
  forms.removeIf([](const TWindowForm *form) { return form->isHidden(); });
  return forms;
}

void Paint(QWidget *window)
{
  RunUntil([window] { return window->windowHandle()->isExposed(); });
  for (int turn = 0; turn < 3; ++turn) // a window fills itself once it is visible
    QCoreApplication::processEvents();
  window->repaint();
}

// Milliseconds; none when the command opens nothing here. A question on the way gets "No": a list is never shortened.
std::optional<qint64> Open(const TCommand &command)
{
  auto *item = MainForm()->findChild<QAbstractButton *>(command.Name);
  if (!item || item->isHidden() || !item->isEnabled())
    return {};
  std::optional<qint64> milliseconds;
  QElapsedTimer sinceClick;
  QTimer watch;
  QObject::connect(&watch, &QTimer::timeout, [&] {
    auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
    if (!dialog || dialog->inherits("TWartebox"))
      return;
    Paint(dialog);
    if (command.How == Cmd::Dialog)
      milliseconds = sinceClick.elapsed();
    dialog->done(dialog->inherits("TBaseDlgForm") ? mrCancel : mrNo);
  });
  watch.start(1);
  const qsizetype before = OpenForms().size();
  sinceClick.start();
  item->click();
  if (OpenForms().size() > before) {
    Paint(OpenForms().last());
    milliseconds = sinceClick.elapsed();
  }
  return milliseconds;
}

void CloseAll()
{
  for (TWindowForm *form : OpenForms())
    form->close();
  QCoreApplication::processEvents();
  QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

void Measure()
{
  const TSimStation station;
  const QStringList atTheFinish = {"miMldTeilnehmer", "miZielChipsLesen", "miRptErgKatVorl"};
  for (const TCommand &command : AllCommands())
    if (atTheFinish.contains(command.Name) && !Open(command))
      qFatal("%s opens nothing", command.Name);
  printf("peak memory with entries, reading and result open: %d MB\n\n", PeakMegabytes());
  CloseAll();

  printf("%-40s %5s %6s\n", "command", "ms", "lines");
  const QRegularExpression only(qEnvironmentVariable("COMMANDS"));
  for (const TCommand &command : AllCommands()) {
    if (command.How > Cmd::SingleList || !QString(command.Name).contains(only))
      continue;
    if (const auto milliseconds = Open(command)) {
      const auto *list = qobject_cast<TBaseReportForm *>(OpenForms().value(0));
      printf("%-40s %5lld %6s\n", command.Name, *milliseconds,
             list ? qPrintable(QString::number(list->ReportWriter.ZeilenListe.size())) : "");
    }
    CloseAll();
  }
  printf("\npeak memory after all of them: %d MB\n", PeakMegabytes());
}

void MeasureWhenStarted()
{
  auto *timer = new QTimer(qApp);
  QObject::connect(timer, &QTimer::timeout, [timer] {
    if (!MainForm() || !MainForm()->isVisible() || !MainForm()->findChild<QWidget *>("miMld")->isEnabled())
      return;
    timer->stop();
    Measure();
    fflush(stdout);
    std::_Exit(0);
  });
  QMetaObject::invokeMethod(
      qApp, [timer] { timer->start(100); }, Qt::QueuedConnection);
}

} // namespace

int main(int argc, char **argv)
{
  if (argc == 3 && QByteArray(argv[1]) == "--program") {
    SetUserFoldersRoot(argv[2]);
    UseFilePrinters(argv[2], {"Bench"});
    qputenv("XDG_RUNTIME_DIR", argv[2]);   // it sees the simulated station,
    qputenv("TOLVARO_NO_REAL_PORTS", "1"); // and no real one
    qAddPreRoutine(&MeasureWhenStarted);
    return RunProgram(argc, argv);
  }
  if (qEnvironmentVariableIsEmpty("DISPLAY"))
    qputenv("QT_QPA_PLATFORM", "offscreen");
  QCoreApplication application(argc, argv);
  application.setApplicationName("Tolvaro");
  const TScoreEvent event(Runners);
  WKDaten->ChipSystem = 1;
  WKDaten->EtappeChipOptions[1].ChipOptionsOK = true;
  WKDaten->WriteWKCfg();
  AppCfg->WriteAppSettingsVerz();
  AppCfg->UpdateWKVerz(WKDaten->aktWKVerz);
  const QString root = QFileInfo(WKDaten->aktWKVerz).path();
  WKDaten.reset();
  CloseDataFolder({});
  return QProcess::execute(QCoreApplication::applicationFilePath(), {"--program", root});
}
