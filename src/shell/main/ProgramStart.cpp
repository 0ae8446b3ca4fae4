/*
 * Takes the program from the first line of main to its exit code. RunProgram creates the
 * application object, sets up the error and wait displays, and turns a second start away with code
 * 0. Otherwise the splash appears, the main window is built under RunGuarded, and RunUntilClosed
 * runs the event loop until that window reports Closed. If the window cannot be built the result
 * is 1.
 */
#include "shell/main/ProgramStart.h"

#include "foundation/messages/ErrorDisplay.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/messages/Wartebox.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/NetworkCheck.h"
#include "foundation/settings/SystemHelpers.h"
#include "foundation/text/MLTranslator.h"
#include "platform/files/IniFile.h"
#include "platform/windows/Application.h"
#include "platform/windows/Feedback.h"
#include "platform/windows/Forms.h"
#include "shell/main/TolvaMainForm.h"
#include "shell/main/TolvaSplashForm.h"
#include "shell/settings/VNNetzwerkFehlerForm.h"

namespace {
void RefuseSecondStart()
{
  const TIniFile settings(TTolvaAppCfg(false).GetIniDateiName());
  TMLTranslator translator(nullptr);
  translator.SetLanguage(settings.ReadInteger("General", "Language", LanguageOfUser()));
  Beep(TBeep::Error);
  MeldungDlg(nullptr, GetAppNameVersion(), "This Brenvold application is already running.");
}

int MonitorOfLastRun()
{
  try {
    return TIniFile(TTolvaAppCfg(false).GetIniDateiName()).ReadInteger("Splash", "MainMonitor", -1);
  } catch (const std::exception &) { // the main window will say what is wrong
    // Same value as for a missing entry, so an unreadable ini file never stops the start here.
    return -1;
  }
}
} // namespace

int RunProgram(int argc, char **argv)
{
  TApplication application(argc, argv);
  application.setApplicationName("Tolvaro");
  ShowErrorsInDialogs(&CheckNetzwerkFehler);
  ShowWaitsForOtherComputers();
  if (IsAppAlreadyRunning()) {
    RunGuarded(&RefuseSecondStart);
    return 0;
  }
  AskSambaAhead();
  // A named local, so it outlives the construction of the main window; it is destroyed after
  // mainForm and before application.
  const TTolvaSplashForm splash(MonitorOfLastRun());
  std::unique_ptr<TWKMainForm> mainForm;
  if (!RunGuarded([&] { mainForm.reset(CreateForm<TTolvaMainForm>()); }))
    return 1;
  return RunUntilClosed(*mainForm);
}

int RunUntilClosed(const TWKMainForm &mainForm)
{
  QObject::connect(&mainForm, &TWKMainForm::Closed, qApp, [] { QCoreApplication::exit(); });
  return QCoreApplication::exec();
}
