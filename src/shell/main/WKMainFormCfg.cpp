// The commands of the main window for settings and help.

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/NetworkCheck.h"
#include "foundation/settings/SystemHelpers.h"
#include "shell/forms/FormHelp.h"
#include "shell/main/SampleEvents.h"
#include "shell/main/WKMainForm.h"
#include "shell/settings/MLSelectForm.h"
#include "shell/settings/ProgramInfo.h"
#include "shell/transfer/UpdateServer.h"

#include <QDir>
#include <QShortcut>

// Runs before BuildControls, so it can only register handlers by name and must not touch a
// control. Each handler gets its entry when the command is run.
void TWKMainForm::InitCommands()
{
  OnCommand("miExit", [this](const TMenuEntry &) { close(); });
  OnCommand("miCfgLanguage", [this](const TMenuEntry &entry) { ChangeLanguage(entry); });
  OnCommand("miCfgSettingsPath", [this](const TMenuEntry &entry) { ChangeSettingsPath(entry); });
  OnCommand("miCfgUI", [this](const TMenuEntry &entry) { ChangeUI(entry); });
  OnCommand("miCfgMLOverride", [this](const TMenuEntry &entry) {
    if (OpenCommand(entry))
      ApplyLanguage();
  });
  OnCommand("miHilfeInhalt", [this](const TMenuEntry &) { ShowHelpTopic(this, HelpContents); });
  // The shortcut belongs to this window and works while it is the active one.
  Connect(new QShortcut(Qt::Key_F1, this), &QShortcut::activated, this, [this] { ShowHelpTopic(this, HelpContents); });
  OnCommand("miHilfeDemos", [this](const TMenuEntry &entry) { RestoreDemos(entry); });
  OnCommand("miHilfeWWW", [this](const TMenuEntry &) { OpenMakerWebSite(this); });
  // The update information is loaded before the dialog is created, and handed to it as its
  // argument.
  OnCommand("miHilfeUpdate",
            [this](const TMenuEntry &entry) { OpenDlg("TVNWebUpdateForm", entry.Item, LoadUpdateInfo(this)); });
}

void TWKMainForm::ChangeLanguage(const TMenuEntry &entry)
{
  const auto dialog = CreateDlg<TMLSelectForm>(this);
  CopyFormIcon(entry.Item, &*dialog);
  if (dialog->ShowModal() != mrOk)
    return;
  AppCfg->Sprache = dialog->Language;
  ApplyLanguage();
  // At the first start the dialog comes from CheckProgramFolders. Init has its own check of the
  // help file.
  if (Creating) // the start writes all settings at its end
    return;
  AppCfg->WriteAppCfg();
  // ApplyLanguage has assigned the help file already; this second call is made for its result, to
  // warn when the chosen language has none.
  if (IsHelpInstalled() && !AppCfg->AssignHelpFile())
    FehlerDlg(this,
              MLTranslate("Sprachspezifische Hilfedatei nicht gefunden:") + " " + GetHelpFileName(AppCfg->Sprache));
}

// Another path can bring other settings, so what was taken from the old ones is taken again.
// ReadFavoriten only adds, and AddFavorit ignores a command that is already there, so a second
// call in FinishStart does no harm.
void TWKMainForm::ChangeSettingsPath(const TMenuEntry &entry)
{
  if (!OpenCommand(entry))
    return;
  ApplyLanguage();
  CheckNetworkSettings();
  InstallSampleEvents(this, TSamples::AddMissing);
  ReadFavoriten();
}

void TWKMainForm::ChangeUI(const TMenuEntry &entry)
{
  if (!OpenCommand(entry) || !AppCfg->LastCfgChangeOK)
    return;
  MeldungDlg(this, "Einstellungen geaendert",
             "Damit die Einstellungen wirksam werden, wird das Programm beendet.\\\\n"
             "Sie koennen es dann erneut ausfuehren.");
  // Goes through closeEvent, so a window that does not agree to close keeps the program running.
  close();
}

void TWKMainForm::RestoreDemos(const TMenuEntry &entry)
{
  if (!FrageNeinDlg(this, entry.Command.Caption, "Die Demo-Wettkaempfe werden in die Daten-Ordner entpackt."))
    return;
  const QString source = GetSamplesFolder();
  // Checked before WKDaten is released, so that a missing or empty folder leaves the open event
  // untouched. The message tells the two cases apart.
  if (QDir(source).entryList({"*.vnb"}, QDir::Files).isEmpty())
    FehlerDlgAbort(
        this,
        MLTranslate(FolderExists(source) ? "Keine Demo-Wettkaempfe gefunden im Ordner" : "Ordner nicht gefunden") +
            ":\r\n" + source + "\r\n" + MLTranslate("Bitte reparieren Sie Ihre Installation mit dem Setup-Programm."));
  WKDaten.reset(); // it may be one of them; it is opened again after the command
  if (!InstallSampleEvents(this, TSamples::Overwrite))
    FehlerDlg(this, entry.Item->text() + ":\r\n" + MLTranslate("Es konnten nicht alle Dateien kopiert werden.") +
                        "\r\n" + MLTranslate("Ist ein Demo-Wettkampf auf einem anderen Computer geoeffnet?"));
}
