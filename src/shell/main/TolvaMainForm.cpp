/*
 * Adapts the shared main window to this product: its application key, its banner and two menu
 * commands. Both overrides call the base class first and then add their own part.
 */
#include "shell/main/TolvaMainForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/report/VNReportWriter.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "shell/settings/ProgramInfo.h"

void TTolvaMainForm::InitApp()
{
  TZRMainForm::InitApp();
  AktWKApp = "Tolva";
  BannerText = GetAppNameVersion() + " " + NoticeText;
}

void TTolvaMainForm::InitCommands()
{
  TZRMainForm::InitCommands();
  OnCommand("miSpeakerTolva", [this](const TMenuEntry &) {
    MeldungDlg(this, "Speaker-Funktionen nicht verfuegbar",
               "Fuer Tolvaro scheinen die Speaker-Funktionen nicht sinnvoll zu sein.\\\\n"
               "Falls Sie eine gute Idee haben wie das realisiert werden koennte, dann melden Sie sich beim Autor!");
  });
  OnCommand("miRptZielTeamStempelDiff", [this](const TMenuEntry &entry) {
    // Without a defined maximum there is nothing to compare with. The handler relies on
    // FehlerDlgAbort not returning, since OpenCommand follows unconditionally.
    if (WKDaten->MAxTeamStempelDiff == KeineZeit)
      FehlerDlgAbort(this, "Keine maximale Stempel-Differenz definiert");
    OpenCommand(entry);
  });
}
