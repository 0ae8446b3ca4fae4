/*
 * Lets the user choose the folders for settings, events and archives, and moves the program over
 * to them. EingabePruefen checks the fields in steps and fills the Neu members and
 * DoCopyAppSettings, on which DoOK relies. DoOK copies settings if wanted, switches the settings
 * folder and then stores the other two. AppCfg->VerzRegKeyFound tells whether folders were stored
 * before; if not, the dialog has to be confirmed and offers no cancel.
 */
#include "shell/settings/OLCfgSettingsPathForm.h"

#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "platform/files/FileError.h"
#include "shell/forms/VNVerzForm.h"
#include "shell/settings/OLCfgSettingsCopyForm.h"

#include <QDir>
#include <QFileInfo>

static const TFormRegistration<TOLCfgSettingsPathForm> Registration;

namespace {
constexpr int PathWidth = 420;

bool IsExistingFolder(const QString &folder)
{
  // A relative path would depend on the current directory, so it is refused even if the folder
  // exists.
  return QDir::isAbsolutePath(folder) && FolderExists(folder);
}
} // namespace

void TOLCfgSettingsPathForm::BuildControls(TBuild &page)
{
  setWindowTitle("Programm-Ordners");
  HelpContext = 9010;

  TBuild folders = page.Panel("gb_Ordner", "Programm-Ordners");
  folders.Add(VN(fld_AppInstallVerz), "Programm",
              "Benutzen Sie das Installationsprogramm, um diesen Ordner zu aendern");
  folders.Add(VN(fld_AppSettingsVerz), "Programm-Einstellungen",
              "Aendern Sie hier den Ordner fuer die Programm-Einstellungen!");
  folders.Add(VN(fld_aktDatenVerz), "Wettkampfdaten", "Waehlen Sie den Stamm-Ordner fuer die Wettkaempfe aus!");
  folders.Add(VN(fld_aktArchivDatenVerz), "Archivdaten", "Waehlen Sie den Stamm-Ordner mit allen Archiven aus!");
  fld_AppInstallVerz->setReadOnly(true);
  fld_AppInstallVerz->setMinimumWidth(PathWidth);
  for (TVNTextEdit *field : Fields()) {
    field->SetRightButton("Ordner", "Ordner auswaehlen");
    Connect(field, &TVNTextEdit::RightButtonClick, this, [this, field] { SelectFolder(field); });
    // The colour follows each change of the text: red means that the check on OK would not find
    // the folder.
    Connect(field, &TVNTextEdit::Changed, this,
            [field] { field->SetFontColor(IsExistingFolder(field->text()) ? Qt::black : Qt::red); });
  }

  TBuild preset = page.Panel("gb_Preset", "Schnell-Anpassung");
  preset.Add(VN(rb_VN), "Brenvold Standard");
  preset.Add(VN(rb_Programm), "Untergeordnet zum Programm-Installations-Ordner");
  preset.Add<TVNButton>("btn_Preset", "Ordner erzeugen",
                        "Die Ordner der gewaehlten Schnell-Anpassung werden erzeugt und oben angezeigt",
                        &TOLCfgSettingsPathForm::btn_PresetClick);
  rb_VN->setChecked(true);
  rb_Programm->setEnabled(QFileInfo(AppCfg->AppInstallVerz).isWritable()); // the installed package's is not
}

void TOLCfgSettingsPathForm::DoInit()
{
  // Cleared at the start and set only at the end of DoOK, so it stays false if the dialog is left
  // or a step fails.
  AppCfg->LastCfgChangeOK = false;
  fld_AppInstallVerz->setText(AppCfg->AppInstallVerz);
  fld_AppSettingsVerz->setText(AppCfg->AppSettingsVerz);
  fld_aktDatenVerz->setText(AppCfg->aktDatenVerz);
  fld_aktArchivDatenVerz->setText(AppCfg->aktArchivDatenVerz);
  if (AppCfg->VerzRegKeyFound)
    return;
  setWindowTitle(MLTranslate("Bitte ueberpruefen Sie die Programm-Ordner!"));
  // The new flags leave out the close button, and Cancel goes too, so that the folders have to be
  // confirmed.
  setWindowFlags(Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint);
  btn_Cancel->setEnabled(false);
  btn_Cancel->hide();
}

void TOLCfgSettingsPathForm::DoAfterShow()
{
  for (TVNTextEdit *field : Fields())
    field->ShowTextRight();
  if (!AppCfg->VerzRegKeyFound) // most users only confirm
    btn_OK->setFocus();
}

void TOLCfgSettingsPathForm::SelectFolder(TVNTextEdit *field)
{
  if (QString folder = field->text(); SelectVerz(this, folder))
    field->setText(folder);
}

void TOLCfgSettingsPathForm::btn_PresetClick()
{
  ClearFehler();
  const QString program = AppCfg->AppInstallVerz;
  const bool isStandard = rb_VN->isChecked();
  // The subfolders are simply appended, so AppInstallVerz must end with a slash. The settings go
  // into the program folder itself.
  const std::pair<TVNTextEdit *, QString> folders[] = {
      {fld_AppSettingsVerz, isStandard ? AppCfg->GetAppSettingsDefaultVerz() : program},
      {fld_aktDatenVerz, isStandard ? AppCfg->GetWKDefaultVerz() : program + "EventData/"},
      {fld_aktArchivDatenVerz, isStandard ? AppCfg->GetArchivDefaultVerz() : program + "ArchiveData/"}};
  for (const auto &[field, folder] : folders) {
    // An error does not end the loop, so all folders that failed are marked together. The field
    // gets the folder in either case and shows which one was meant.
    if (!QDir().mkpath(folder))
      AddFeldFehler(field, "Ordner kann nicht erstellt werden");
    field->setText(folder);
  }
  AbortOnFehler();
}

// --- OK

void TOLCfgSettingsPathForm::EingabePruefen()
{
  const auto checkEmpty = [this](TVNTextEdit *field, const MLText &text) {
    if (field->text().isEmpty())
      AddFeldFehler(field, text);
  };
  checkEmpty(fld_AppSettingsVerz, "Bitte waehlen Sie den Ordner fuer die Programm-Einstellungen aus!");
  checkEmpty(fld_aktDatenVerz, "Bitte waehlen Sie den Stamm-Ordner aus!");
  checkEmpty(fld_aktArchivDatenVerz, "Bitte waehlen Sie den Archivdaten-Ordner aus!");
  // Each step ends here if it found errors, since the next one builds on it: an empty field would
  // otherwise be reported a second time as a folder not found.
  AbortOnFehler();

  // The members get a final slash, the fields keep what was typed. DoOK works with the members
  // only.
  NeuAppSettingsVerz = WithSlash(fld_AppSettingsVerz->text());
  NeuaktDatenVerz = WithSlash(fld_aktDatenVerz->text());
  NeuaktArchivDatenVerz = WithSlash(fld_aktArchivDatenVerz->text());
  if (IsRemoteDrive(NeuAppSettingsVerz))
    AddFeldFehler(fld_AppSettingsVerz, "Die Programm-Einstellungen muessen lokal gespeichert werden.");
  AbortOnFehler();

  for (TVNTextEdit *field : Fields())
    if (!IsExistingFolder(field->text()))
      AddFeldFehler(field, "Ordner nicht gefunden");
  AbortOnFehler();

  if (const QString locked = TAppCfg::FindLockedFolder(NeuAppSettingsVerz); !locked.isEmpty())
    AddFeldFehler(fld_AppSettingsVerz,
                  MLTranslate("Unzureichende Zugriffsrechte auf Programmeinstellungen") + ":\r\n" + locked);
  AbortOnFehler();
  // This may ask the user, so it comes after all checks that can refuse the input.
  CheckNewSettings();
}

void TOLCfgSettingsPathForm::CheckNewSettings()
{
  // The same folder needs no copy, and a new one without "Cfg" gets the current settings without a
  // question. Only a new folder that has "Cfg" leaves the decision to the user.
  DoCopyAppSettings = !IsSamePath(NeuAppSettingsVerz, AppCfg->AppSettingsVerz);
  if (!DoCopyAppSettings || !FolderExists(JoinPath(NeuAppSettingsVerz, "Cfg")))
    return;
  const auto question = CreateDlg<TOLCfgSettingsCopyForm>(this, NeuAppSettingsVerz);
  // Without an answer the whole OK is given up, before anything has changed.
  if (question->ShowModal() != mrOk)
    Abort();
  DoCopyAppSettings = question->DoCopy();
}

void TOLCfgSettingsPathForm::DoOK()
{
  // CopyAppSettings is told only the target, so it has to run while AppCfg still names the old
  // folder.
  if (DoCopyAppSettings && !AppCfg->CopyAppSettings(NeuAppSettingsVerz))
    FehlerDlgAbort(this, "Programm-Einstellungen konnten nicht kopiert werden.");
  ChangeAppSettingsVerz();
  // The last event lies under the old root folder, so it is forgotten when the root changes. Both
  // comparisons must come before the assignments below, after which they would find no difference.
  if (!IsSamePath(NeuaktDatenVerz, AppCfg->aktDatenVerz))
    AppCfg->LAstWKVerz.clear();
  if (!IsSamePath(NeuaktArchivDatenVerz, AppCfg->aktArchivDatenVerz))
    AppCfg->LAstArchivVerz.clear();
  AppCfg->aktDatenVerz = NeuaktDatenVerz;
  AppCfg->aktArchivDatenVerz = NeuaktArchivDatenVerz;
  AppCfg->CopySampleBackups();
  AppCfg->WriteAppCfg();
  AppCfg->LastCfgChangeOK = true;
}

void TOLCfgSettingsPathForm::ChangeAppSettingsVerz()
{
  // The methods below take the folder from AppCfg, so it is switched first and the old one kept.
  // If a file error comes up, the old folder is put back and the error goes on, so DoOK stops
  // before it touches the other folders.
  const QString old = std::exchange(AppCfg->AppSettingsVerz, NeuAppSettingsVerz);
  try {
    AppCfg->CheckAppSettingsSubFolders();
    AppCfg->WriteAppSettingsVerz();
  } catch (const EFileError &) {
    AppCfg->AppSettingsVerz = old;
    throw;
  }
  // After a copy, or with the folder unchanged, the settings in memory match those in the folder.
  if (DoCopyAppSettings || IsSamePath(old, NeuAppSettingsVerz))
    return;
  // Reading the settings of the new folder replaces those in memory; the language in use is
  // carried over.
  const int language = AppCfg->Sprache;
  AppCfg->ReadAppCfg();
  AppCfg->Sprache = language;
}
