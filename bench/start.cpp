// From the call of the program until its main window takes clicks, with an event of 5,000 runners as the last one. The
// program is this one, called again: it has all libraries and runs the same start. Needs a display.

#include "ScoreEvent.h"
#include "foundation/messages/FormHelpers.h"
#include "shell/main/ProgramStart.h"

#include <QApplication>
#include <QProcess>
#include <QTimer>
#include <QWidget>
#include <QWindow>
#include <benchmark/benchmark.h>

namespace {

// Tells when the window is on the screen with the entries menu enabled, and ends the program.
void WatchMainForm()
{
  auto *timer = new QTimer(qApp);
  QObject::connect(timer, &QTimer::timeout, [] {
    const QWidget *form = MainForm();
    if (!form || !form->isVisible() || !form->windowHandle()->isExposed() ||
        !form->findChild<QWidget *>("miMld")->isEnabled())
      return;
    puts("ready");
    fflush(stdout);
    std::_Exit(0);
  });
  QMetaObject::invokeMethod(
      qApp, [timer] { timer->start(1); }, Qt::QueuedConnection);
}

void Start(benchmark::State &state)
{
  const TScoreEvent event(5000);
  AppCfg->WriteAppSettingsVerz();
  AppCfg->UpdateWKVerz(WKDaten->aktWKVerz);
  const QString root = QFileInfo(WKDaten->aktWKVerz).path();
  WKDaten.reset();
  CloseDataFolder({});
  const auto call = [&] {
    auto program = std::make_unique<QProcess>();
    program->start(QCoreApplication::applicationFilePath(), {"--program", root});
    if (!program->waitForReadyRead())
      state.SkipWithError("the program did not start");
    return program;
  };
  call()->waitForFinished(); // installs the demo events
  for (auto _ : state) {
    const auto program = call();
    state.PauseTiming();
    program->waitForFinished();
    state.ResumeTiming();
  }
}
BENCHMARK(Start)->Iterations(10)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char **argv)
{
  if (argc == 3 && QByteArray(argv[1]) == "--program") {
    SetUserFoldersRoot(argv[2]);
    qAddPreRoutine(&WatchMainForm);
    return RunProgram(argc, argv);
  }
  QCoreApplication application(argc, argv);
  application.setApplicationName("Tolvaro");
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
