/*
 * Adapts the main window's menus and commands to the open event, its stages and the online
 * services. MetRules turns the state of WKDaten, AppCfg and the live windows into rule bits, by
 * which the inherited UpdateMenu shows and enables the parts. FormClass picks the form for a
 * command, with variants for events of several stages. Commands that need more than opening a form
 * get a handler in InitCommands, and CheckCommand can stop a command before it starts. WKDaten is
 * empty while no event is open, so code that can run then asks IsWKOpen first.
 */
#include "shell/main/ZRMainForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/CfgCipher.h"
#include "foundation/settings/SystemHelpers.h"
#include "shell/events/ZRSelectWKTypForm.h"
#include "shell/forms/WindowForm.h"
#include "shell/main/WebDienst.h"

#include <QLayout>

using namespace Cmd;

namespace {
// Do the lists of a menu cover all stages?
const struct {
  // Group decides where BuildGroup puts the two radio buttons, Menu decides which commands
  // FormClass applies the setting to.
  const char *Menu, *Group, *Alle, *Diese;
  // As a pointer to a member it is applied to AppCfg at the time of use, for reading and for
  // writing.
  bool TZRAppCfgFields::*Setting;
} EtappenSchalter[] = {
    {"miMld", "smbMldRptEtappen", "fld_MldRptAlleEtappen", "fld_MldRptDieseEtappe", &TZRAppCfg::RptMldAlleEtappen},
    {"miStl", "smbStlRptEtappen", "fld_StlRptAlleEtappen", "fld_StlRptDieseEtappe", &TZRAppCfg::RptStlAlleEtappen},
    {"miErg", "smpErgEtappen", "fld_ErgRptAlleEtappen", "fld_ErgRptDieseEtappe", &TZRAppCfg::RptErgAlleEtappen}};

struct TPortal {
  // Group is also the name under which the service registers its reader, so the menu tables, this
  // table and the registration must agree.
  const char *Group, *CheckBox;
  MLText Name;
};
const TPortal Portale[] = {{"mpEventor", "fld_UseEventor", "Eventor"},
                           {"mpOris", "fld_UseOris", "ORIS"},
                           {"mpOResults", "fld_UseOResults", "OResults"},
                           {"mpolEvents", "fld_UseolEvents", "ol-events"},
                           {"mpSICenter", "fld_UseSICenter", "SportIdent Center"}};

TWebDienstStatus WebStatus(const QString &group)
{
  // Nothing is kept between calls: the reader of the service runs each time, also at menu updates
  // through MetRules. Without a reader or an event folder all values are false.
  return TWebDienstRegistration::Read(group, AppCfg->LAstWKVerz);
}

QString ForAllStages(const QString &className)
{
  // The last four characters must be "Form": "TZRSpMonOnlineClientForm" would give
  // "TZRSpMonOnlineClientMTForm". A name that has the MT already would get it twice.
  return className.chopped(4) + "MTForm";
}
} // namespace

void TZRMainForm::InitApp()
{
  BackgroundColor = QColor(242, 255, 242);
  AktWKApp = "ZR";
  CipherCfgFolders = true;
  FAppCfg = std::make_unique<TTolvaAppCfg>();
  if (!IsProduct())
    AppCfg->AppId = 0;
}

void TZRMainForm::CreateWKDaten()
{
  WKDaten = OpenWKDaten<TTolvaWKDaten>(AppCfg->LAstWKVerz);
  AppCfg->FollowWK(WKDaten->aktWKVerz);
  // WebStatus takes the folder from AppCfg and not from WKDaten, so the boxes are read after
  // AppCfg has followed the event.
  ReadPortale();
}

// --- menus

void TZRMainForm::InitCommands()
{
  // The inherited handlers come first, so that those below replace them where the names are equal.
  TWKMainForm::InitCommands();
  const auto askFirst = [this](const QString &name, const MLText &question) {
    OnCommand(name, [this, question](const TMenuEntry &entry) {
      if (FrageDlg(this, entry.Command.Caption, question))
        OpenCommand(entry);
    });
  };
  askFirst("miArchivKatKopieren", MLText("Die Kategorien im aktuellen Wettkampf werden jetzt ueberschrieben."));
  askFirst("miArchivClubKopieren", MLText("Die Vereine im aktuellen Wettkampf werden jetzt ueberschrieben."));
  // AppId is looked at once, when the commands are set up, and not at each click.
  if (AppCfg->AppId == 2) // the program for events of one or several days
    OnCommand("miWKNeu", [this](const TMenuEntry &entry) {
      const int typ = SelectWKTyp(entry.Item);
      // A negative type opens nothing, and type 2 takes the form for several stages. FormClass
      // must give the plain class here, since ForAllStages appends its MT without looking.
      if (typ >= 0 && OpenDlg(typ == 2 ? ForAllStages(FormClass(entry)) : FormClass(entry), entry.Item) == mrOk)
        WKDaten.reset(); // the new one is opened after the command
    });
  OnCommand("miErgLiveShow", [this](const TMenuEntry &) { ShowLive(); });
  OnCommand("miErgLiveClose", [this](const TMenuEntry &) { CloseLive(); });
  OnCommand("miErgAnullieren",
            [this](const TMenuEntry &entry) { OpenDlg(FormClass(entry), entry.Item, WKDaten->aktEtappe); });
  OnCommand("miEventorUploadErg", [this](const TMenuEntry &entry) { UploadEventorErg(entry); });
}

void TZRMainForm::BuildGroup(const QString &name, TBuild &group)
{
  if (name == "mpPortale")
    BuildPortale(group);
  for (const auto &schalter : EtappenSchalter)
    if (name == schalter.Group) {
      // The choice counts from the next command on, because FormClass reads the setting when the
      // command runs. The member pointer is captured by value, as the lambda outlives the loop.
      const auto set = [setting = schalter.Setting](bool alle) { AppCfg->*setting = alle; };
      auto *alle = group.Add<TVNRadioButton>(schalter.Alle, "Alle Etappen", "", [set] { set(true); });
      auto *diese = group.Add<TVNRadioButton>(schalter.Diese, "Nur diese Etappe", "", [set] { set(false); });
      (AppCfg->*schalter.Setting ? alle : diese)->setChecked(true);
    }
}

int TZRMainForm::MetRules() const
{
  const bool wk = IsWKOpen(), live = !LiveForms().isEmpty();
  // Without an event both sides of a pair are unmet, for example OnlySI and OnlyEmit. With
  // ChipSystem 0 only OnlyEmit holds, with any other value only OnlySI. Each test of WKDaten
  // stands behind wk, which keeps it from being used while empty.
  const std::pair<TRule, bool> rules[] = {{NeedsEvent, wk},
                                          {NeedsArchiv, !AppCfg->LAstArchivVerz.isEmpty()},
                                          {OnlyMT, wk && WKDaten->IsMTWK()},
                                          {NeedsJagdstart, wk && WKDaten->MitJagdstart},
                                          {OnlySI, wk && WKDaten->ChipSystem != 0},
                                          {OnlyEmit, wk && WKDaten->ChipSystem == 0},
                                          {OnlyTeams, wk && WKDaten->IsTeamWK()},
                                          {NeedsNoTeams, wk && !WKDaten->IsTeamWK()},
                                          {OnlyRogaine, wk && WKDaten->IsRogaineWK()},
                                          {OnlyWithLive, live},
                                          {OnlyWithoutLive, !live},
                                          {NeedsStoredLive, AppCfg->ErgLiveAnzFenster > 0},
                                          {NeedsEventor, !IsProduct() && WebStatus("mpEventor").HasInstallation}};
  int met = 0;
  // A rule that is not in the list is never met, so a new rule that shows or enables parts needs a
  // row above.
  for (const auto &[rule, holds] : rules)
    met |= holds ? rule : 0;
  return met;
}

QString TZRMainForm::FormClass(const TMenuEntry &entry) const
{
  const TCommand &command = entry.Command;
  const QString className = TWKMainForm::FormClass(entry);
  // Variants exist for the family's class only. If the inherited method chose another class, or no
  // event is open, its choice stands.
  if (!IsWKOpen() || className != command.Family)
    return className;
  // This returns before the question of stages, so the Emit client has no variant for all stages.
  if (className == "TZRSpMonOnlineClientForm" && WKDaten->ChipSystem == 0)
    return "TZRSpMonOnlineClientEmitForm";
  bool allStages = command.Rules & WithMT && WKDaten->IsMTWK();
  // In the menus of the table the user's choice must agree as well. With RptErgAlleEtappen off, a
  // command in "miErg" keeps its plain class even in an event of several stages. In other menus
  // WithMT and the event decide alone.
  for (const auto &schalter : EtappenSchalter)
    if (entry.Menu == schalter.Menu)
      allStages &= AppCfg->*schalter.Setting;
  return allStages ? ForAllStages(className) : className;
}

void TZRMainForm::UpdateMenu()
{
  TWKMainForm::UpdateMenu();
  fld_MT->setVisible(IsWKOpen() && WKDaten->IsMTWK());
  if (IsWKOpen()) {
    // Without the blocker, filling the field could call fld_EtappeChange, which writes the stage
    // back to the settings.
    const QSignalBlocker filling(fld_Etappe);
    WKDaten->CheckEtappeFeld(*fld_Etappe, WKDaten->aktEtappe);
  }
  // The parent is hidden and not just the box, so groups placed below it in the same column go
  // with it. The result of findChild is not tested: the menu tables must hold every group in
  // Portale.
  for (auto box = FPortale.cbegin(); box != FPortale.cend(); ++box)
    findChild<QWidget *>(box.key())->parentWidget()->setVisible(box.value()->isChecked()); // its column
}

void TZRMainForm::HandleFormMessage(TFormMessage &message)
{
  if (message.Msg == TFormMsg::ReadoutsChanged) {
    for (const QPointer<TWindowForm> &form : OpenForms())
      if (form && form != message.Sender)
        SendFormMessage(form, message.Msg, message.WParam, this);
  } else if (message.Msg == TFormMsg::OpenRadioControls)
    RunCommand("miSpFunkposten");
  else if (message.Msg == TFormMsg::LiveWindowGone)
    UpdateMenu();
  else
    TWKMainForm::HandleFormMessage(message);
}

// --- the stage

void TZRMainForm::BuildMenuBar(TBuild &bar)
{
  bar.Panel(VN(fld_MT)).Add(VN(fld_Etappe), "", "Aktuelle Etappe", &TZRMainForm::fld_EtappeChange);
  fld_MT->layout()->setContentsMargins(4, 0, 4, 0);
  fld_Etappe->SetRange(1, MaxEtappen);
  fld_Etappe->SetTyping(false);
}

void TZRMainForm::TranslateTexts()
{
  fld_Etappe->SetPrefix(MLTranslate("E_Stage"));
}

// The computers of a network each work on a stage of their own.
void TZRMainForm::fld_EtappeChange()
{
  if (Creating || !IsWKOpen())
    return;
  // In a remote folder the stage goes through AppCfg and not into the event's own settings, which
  // the other computers would share. An event in a local folder keeps it in its own settings.
  WKDaten->aktEtappe = fld_Etappe->Value();
  if (IsRemote(WKDaten->aktWKVerz))
    AppCfg->WriteAktEtappe(WKDaten->aktEtappe, WKDaten->aktWKVerz);
  else
    WKDaten->WriteWKCfg();
}

// --- live results

QList<QPointer<TWindowForm>> TZRMainForm::LiveForms() const
{
  // FindCommand must succeed here, so "miErgLiveAdd" has to be in the menu before MetRules first
  // runs.
  return OpenForms(FormClass(*FindCommand("miErgLiveAdd")));
}

void TZRMainForm::ShowLive()
{
  // The number is read once at the start, so a change of the setting while windows open does not
  // alter the loop.
  for (int left = AppCfg->ErgLiveAnzFenster; left > 0; --left)
    OpenCommand(*FindCommand("miErgLiveAdd"));
}

void TZRMainForm::CloseLive()
{
  // The list is taken before anything closes and gives the number to store. Its size still counts
  // windows whose pointers have become null: three live windows store 3, and ShowLive opens three
  // again.
  const QList<QPointer<TWindowForm>> forms = LiveForms();
  for (const QPointer<TWindowForm> &form : forms)
    if (form)
      form->close();
  AppCfg->ErgLiveAnzFenster = int(forms.size());
  AppCfg->WriteErgLiveAnzFenster();
}

// --- online services

void TZRMainForm::BuildPortale(TBuild &group)
{
  for (const TPortal &portal : Portale)
    FPortale[portal.Group] =
        group.Add<TVNCheckbox>(portal.CheckBox, portal.Name, "Nach der Auswahl wird das passende Untermenue angezeigt.",
                               &TZRMainForm::UpdateMenu);
}

void TZRMainForm::ReadPortale()
{
  // A box is checked if the event has settings for its service, so opening an event replaces what
  // the user had checked.
  for (auto box = FPortale.cbegin(); box != FPortale.cend(); ++box)
    box.value()->setChecked(WebStatus(box.key()).HasSettings);
}

void TZRMainForm::CheckCommand(const TMenuEntry &entry)
{
  const int rules = entry.Command.Rules;
  // The archive comes first, as the IntoArchiv commands store there. A remembered folder that no
  // longer exists counts as none.
  if (rules & IntoArchiv && (AppCfg->LAstArchivVerz.isEmpty() || !FolderExists(AppCfg->LAstArchivVerz))) {
    MeldungDlg(this, "Archiv nicht gefunden",
               "Waehlen Sie zuerst ein lokales Archiv und wiederholen Sie dann den Download!");
    Abort();
  }
  if (rules & IntoArchiv && WebStatus(entry.Group).IsTestSystem)
    FehlerDlgAbort(this, "Dieser Import kann nicht von TestEventor geladen werden.");
  if (rules & Assigned && !WebStatus(entry.Group).IsAssigned)
    FehlerDlgAbort(this, MLTranslate("Bitte ordnen Sie den richtigen Wettkampf aus Eventor zu!")
                             .replace("Eventor", findChild<TVNGroupbox *>(entry.Group)->Caption()));
}

void TZRMainForm::UploadEventorErg(const TMenuEntry &entry)
{
  constexpr int AlleEtappenId = 5500003;
  // Only this case goes past OpenCommand, to pass a class and a report number other than those of
  // the entry. FormClass must give the plain class, or the name would get its MT twice.
  if (WKDaten->IsMTWK() && WebStatus(entry.Group).HasInstallation)
    OpenFenster(ForAllStages(FormClass(entry)), entry.Item, List, AlleEtappenId);
  else
    OpenCommand(entry);
}
