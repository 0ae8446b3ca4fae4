#include "shell/main/WKMainForm.h"

#include "eventdb/tables/DBTable.h"
#include "foundation/controls/Pictures.h"
#include "foundation/controls/Style.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/FormIni.h"
#include "foundation/settings/NetworkCheck.h"
#include "foundation/settings/SystemHelpers.h"
#include "foundation/text/MLTranslator.h"
#include "platform/files/FileError.h"
#include "platform/files/IniFile.h"
#include "platform/windows/Feedback.h"
#include "shell/settings/MLSelectForm.h"
#include "shell/settings/OLCfgFormatForm.h"
#include "shell/settings/OLCfgSettingsPathForm.h"

namespace {
constexpr int OrgWidth = 900, OrgHeight = 400, NameHeight = 32;
}

TWKMainForm::TWKMainForm() = default;

TWKMainForm::~TWKMainForm() = default;

void TWKMainForm::Init()
{
  const TWaitCursor waiting;
  SetMainForm(this);
  setObjectName(QString(metaObject()->className()).mid(1));
  resize(QSize(OrgWidth, OrgHeight).boundedTo(screen()->availableSize()));
  CenterFormOnMonitor(this, -1);
  FTranslator = std::make_unique<TMLTranslator>(this);
  FTranslator->SetLanguage(LanguageOfUser()); // until the settings are known
  if (const QString missing = FTranslator->MissingFile(); !missing.isEmpty())
    MeldungDlg(this, "Sprachdatei nicht gefunden",
               MLTranslate("Language file not found:") + " " + missing + "\r\n" +
                   MLTranslate("Please reinstall the application."));
  try {
    InitApp();
  } catch (const EFileError &error) {
    AbortStart(error.Message);
  }
  InstallHouseStyle(AppCfg->UseWindowsFont);
  BuildControls();
  FTranslator->SaveOwnerNative();
  if (const QString ini = AppCfg->GetIniDateiName(); TIniFile(ini).HasKey(objectName(), "Width"))
    ReadFormPosition(this, ini);
  ApplyLanguage();
  show();
  CheckProgramFolders();
  UpdateTitle();
  RunGuarded([] { AppCfg->WriteAppCfg(); });
  mnHauptMenue->setEnabled(true);
  Creating = false;
}

void TWKMainForm::AbortStart(const QString &error)
{
  FehlerDlg(this, error);
  MeldungDlg(this, GetAppNameVersion(), "Programm wird abgebrochen");
  Abort();
}

void TWKMainForm::BuildControls()
{
  setWindowIcon(GetPicture("Programm"));
  TBuild form(this);
  form.Tight();

  TBuild menu = form.Panel(VN(mnHauptMenue));
  BuildCfgMenu(menu.SubMenu(VN(miCfg), VN(smCfg), "Einstellungen"));
  menu.Item(VN(miExit), "Beenden", "Programm beenden", "", [this] { close(); });
  mnHauptMenue->setEnabled(false); // until the start is done

  BuildLogo(form.Panel(VN(fld_Logo)).Row());

  TBuild status = form.Panel(VN(MainStatusLine));
  status.Add(VN(stf_WKVerz));
  status.Add(VN(stf_IsRemote));
  status.Stretch();
  status.Add(VN(stf_CopyRight));
  stf_WKVerz->SetEllipsis(ekPath);
}

void TWKMainForm::BuildLogo(TBuild logo)
{
  logo.Add(VN(fld_AppId), "Tolvaro");
  QFont font = GetAppFont(true);
  font.setPixelSize(NameHeight);
  fld_AppId->setFont(font);
  QPalette colors = fld_AppId->palette();
  colors.setColor(QPalette::WindowText, VNColor::Glyph);
  fld_AppId->setPalette(colors);
  fld_AppId->setAlignment(Qt::AlignCenter);
  fld_AppId->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
  fld_Logo->SetFillColor(BackgroundColor);
}

void TWKMainForm::BuildCfgMenu(TBuild menu)
{
  TBuild group = menu.Panel("smbCfg", "Einstellungen");
  group.Item(VN(miCfgSettingsPath), "Programm-Ordners", "Ordner definieren fuer Programm-Einstellungen und Daten", "",
             &TWKMainForm::miCfgSettingsPathClick);
  group.Item(VN(miCfgLanguage), "Sprache", "Sprache der Benutzeroberflaeche einstellen", "",
             &TWKMainForm::miCfgLanguageClick);
  group.Item(VN(miCfgStdFormat), "Anzeige-Formate", "Einheitliche Formate setzen fuer Berichte und Arbeitsfenster", "",
             &TWKMainForm::miCfgStdFormatClick);
}

void TWKMainForm::ApplyLanguage()
{
  FTranslator->SetCfgFileName(GetMLTranslatorIniName());
  FTranslator->SetLanguage(AppCfg->Sprache);
  UpdateTitle();
}

// At the first start the user sees where everything will be kept, and may change it.
void TWKMainForm::CheckProgramFolders()
{
  if (!AppCfg->VerzRegKeyFound) {
    RunGuarded([this] { miCfgLanguageClick(); });
    RunGuarded([this] { miCfgSettingsPathClick(); });
    return;
  }
  if (const QString locked = AppCfg->CHeckAppSettingsRights(); !locked.isEmpty())
    AbortStart(MLTranslate("Unzureichende Zugriffsrechte auf Programmeinstellungen") + ":\r\n" + locked);
  CheckNetworkSettings();
}

void TWKMainForm::UpdateTitle()
{
  setWindowTitle(QCoreApplication::applicationName());
  stf_WKVerz->setText(MLTranslate("Wettkampfdaten") + ": " + AppCfg->aktDatenVerz);
  stf_IsRemote->setText(MLTranslate(IsRemoteDrive(AppCfg->aktDatenVerz) ? "Netzwerk" : "Lokal"));
  stf_CopyRight->setText(GetAppNameVersion());
}

void TWKMainForm::SaveMainSettings()
{
  WriteFormPosition(this, AppCfg->GetIniDateiName());
  AppCfg->WriteAppCfg();
  StopDBEngine();
}

void TWKMainForm::closeEvent(QCloseEvent *event)
{
  event->setAccepted(!Creating);
  if (Creating)
    return;
  try {
    SaveMainSettings();
  } catch (const std::exception &) { // nothing that keeps the program from ending
  }
}

// --- settings

void TWKMainForm::miCfgSettingsPathClick()
{
  if (OpenDlg<TOLCfgSettingsPathForm>(miCfgSettingsPath) != mrOk)
    return;
  ApplyLanguage();
  CheckNetworkSettings();
}

void TWKMainForm::miCfgLanguageClick()
{
  const auto dialog = CreateDlg<TMLSelectForm>(this);
  CopyFormIcon(miCfgLanguage, &*dialog);
  if (dialog->ShowModal() != mrOk)
    return;
  AppCfg->Sprache = dialog->Language;
  ApplyLanguage();
  if (!Creating) // the start writes all settings at its end
    AppCfg->WriteAppCfg();
}

void TWKMainForm::miCfgStdFormatClick()
{
  OpenDlg<TOLCfgFormatForm>(miCfgStdFormat);
}
