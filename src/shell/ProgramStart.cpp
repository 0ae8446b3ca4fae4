#include "shell/ProgramStart.h"

#include "foundation/AppCfg.h"
#include "foundation/ErrorDisplay.h"
#include "foundation/MLTranslator.h"
#include "foundation/MessageDlg.h"
#include "foundation/SystemHelpers.h"
#include "platform/files/IniFile.h"
#include "platform/windows/Application.h"
#include "platform/windows/Feedback.h"
#include "platform/windows/Forms.h"
#include "shell/TolvaMainForm.h"

namespace {
void RefuseSecondStart()
{
  const TIniFile settings(TTolvaAppCfg(false).GetIniDateiName());
  TMLTranslator translator(nullptr);
  translator.SetLanguage(settings.ReadInteger("General", "Language", LanguageOfUser()));
  Beep(TBeep::Error);
  MeldungDlg(nullptr, GetAppNameVersion(), "This Brenvold application is already running.");
}
} // namespace

int RunProgram(int argc, char **argv)
{
  TApplication application(argc, argv);
  application.setApplicationName("Tolvaro");
  ShowErrorsInDialogs();
  if (IsAppAlreadyRunning()) {
    RunGuarded(&RefuseSecondStart);
    return 0;
  }
  std::unique_ptr<QWidget> mainForm;
  if (!RunGuarded([&] { mainForm.reset(CreateForm<TTolvaMainForm>()); }))
    return 1;
  return application.exec();
}
