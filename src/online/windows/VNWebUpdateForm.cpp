/*
 * Lists the available updates, downloads the ticked ones and starts the installer if a program is
 * among them. DoInit reads FUpdates, and the grid rows refer to it by index. EingabePruefen checks
 * selection and folder and only then takes the folder over into SetupVerz, where Download puts the
 * files, so it must run before DoOK. Install writes an ini file for the installer and either runs
 * it or gives the user a command to do so.
 */
#include "online/windows/VNWebUpdateForm.h"

#include "foundation/controls/Panels.h"
#include "foundation/controls/Pictures.h"
#include "foundation/messages/Wartebox.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "platform/files/IniFile.h"
#include "platform/grid/GridPick.h"
#include "shell/forms/VNVerzForm.h"
#include "shell/transfer/UpdateServer.h"

#include <QClipboard>
#include <QDir>
#include <QGuiApplication>
#include <QScopeGuard>

static const TFormRegistration<TVNWebUpdateForm> Registration;

namespace {
constexpr char FolderKey[] = "SetupDir", SignatureExtension[] = ".sig";
const MLText InstallTitle = "Updates herunterladen";
const MLText NoRights = "Kein Schreibzugriff auf den Installationsordner moeglich.\\\\n"
                        "Versuchen Sie es nochmal mit Administratorrechten.";

TGridEditorFactory StatusCell()
{
  return GridList({{true, "OK", GetPicture("btn_OK")}, {false, "Old", GetPicture("msg_Warnung")}});
}

// The file must exist and be opened before Qt can set its time. Without a valid date, or if
// opening fails, the file just keeps the time it has.
void SetFileDate(const QString &fileName, const QDate &date)
{
  QFile file(fileName);
  if (date.isValid() && file.open(QFile::ReadWrite | QFile::ExistingOnly))
    file.setFileTime(date.startOfDay(), QFile::FileModificationTime);
}
} // namespace

void TVNWebUpdateForm::BuildControls(TBuild &page)
{
  setWindowTitle("Verfuegbare Updates");
  HelpContext = 10330;
  AllowResize = true;
  GridLayouts.NewGridRelDate = "20210601";

  page.Add(VN(fld_WU));
  fld_WU->setMinimumSize(930, 200);
  tvWU = fld_WU->AddView("tvWU");
  // IdNr holds the index in FUpdates. Selected and ShowInstalled go through it and not through the
  // row number, so they do not depend on the order of the rows.
  tvWU->AddColumns({{"IdNr", "", 0, {}, coHidden | coNotOffered}, // in FUpdates
                    {"Sel", "Laden?", 70, GridCheck()},
                    {"Name", "Bezeichnung", 210, {}, coReadOnly},
                    {"Version", "", 80, {}, coReadOnly},
                    {"Status", "", 80, StatusCell(), coReadOnly},
                    {"DatumLokal", "wu_Local", 95, GridDate(), coReadOnly},
                    {"DatumWeb", "wu_Web", 95, GridDate(), coReadOnly},
                    {"Dateiname", "Datei", 200, {}, coReadOnly},
                    {"Size", "Groesse", 80, {}, coReadOnly}});
  tvWU->Column("DatumLokal")->OnGetText = [](const TGridRecord &update) {
    // An update without a valid local date shows dashes instead of an empty cell.
    const QVariant date = update.Value("DatumLokal");
    return date.toDate().isValid() ? TGridDateEditor().DisplayText(date) : QString("--------");
  };
  tvWU->SetNoDataText("Keine Updates gefunden");

  TBuild bottom = page.Row();
  bottom.Add(VN(fld_SetupVerz), "Updates speichern in", "", &TVNWebUpdateForm::ShowInstalled);
  fld_SetupVerz->SetRightButton("Ordner", "Datei auswaehlen");
  Connect(fld_SetupVerz, &TVNTextEdit::RightButtonClick, this, &TVNWebUpdateForm::SelectFolder);
  bottom.Add<TVNButton>("miRestoreGrid", "", "Tabellen-Layout zuruecksetzen",
                        [this] { GridLayouts.RestoreOrg(*tvWU, GetIniDateiName()); });
}

void TVNWebUpdateForm::DoInit()
{
  btn_OK->setText(MLTranslate("Herunterladen"));
  btn_OK->setToolTip(MLTranslate("Ausgewaehlte Updates herunterladen"));
  // The original layout is saved before the user's own is restored; the other way round, the reset
  // button would bring back the user's layout.
  SaveOrgGridLayout(*fld_WU);
  RestoreGridLayout(*fld_WU);
  SetupVerz = TIniFile(GetIniDateiName()).ReadString(objectName(), FolderKey, AppCfg->GetAppSettingsSubVerz("Backup"));
  FUpdates = ReadUpdates(FormArgument.toString());
  // The field must be filled before FillList, which calls ShowInstalled, and that reads the folder
  // from the field.
  fld_SetupVerz->setText(SetupVerz);
  FillList();
}

void TVNWebUpdateForm::DoAfterShow()
{
  fld_SetupVerz->ShowTextRight();
  if (btn_OK->isEnabled())
    tvWU->setFocus();
  else
    btn_Cancel->setFocus();
}

void TVNWebUpdateForm::DoDestroy()
{
  SaveGridLayout(*fld_WU);
  // Saves SetupVerz and not the text of the field: a folder that was typed in but never passed
  // EingabePruefen is not remembered.
  RunSaving([this] {
    TIniFile ini(GetIniDateiName());
    ini.WriteString(objectName(), FolderKey, SetupVerz);
    ini.Save();
  });
}

void TVNWebUpdateForm::FillList()
{
  const TGridUpdate filling(tvWU);
  for (int i = 0; i < FUpdates.size(); ++i) {
    const TUpdate &update = FUpdates[i];
    // A program is offered to everybody, other updates are ticked only in the language of the
    // user. What is already in the folder is not ticked, but can still be chosen by hand.
    const bool isWanted = update.IsProgram() || update.Language == AppCfg->Sprache;
    tvWU->AppendRow({i,
                     isWanted && !update.IsInstalled(SetupVerz),
                     update.Name,
                     update.Version,
                     {},
                     {},
                     update.Date,
                     update.FileName(),
                     update.Size});
  }
  // Fills the two cells left empty above, the local date and the status, as both depend on the
  // folder.
  ShowInstalled();
  btn_OK->setEnabled(!FUpdates.isEmpty());
}

// Also the handler of the folder field, so it works with the text as it stands there, which may
// not be checked yet. The ticks stay as they are.
void TVNWebUpdateForm::ShowInstalled()
{
  const QString folder = fld_SetupVerz->text();
  for (int row = 0; row < tvWU->RowCount(); ++row) {
    const TUpdate &update = FUpdates[tvWU->Value(row, "IdNr").toInt()];
    tvWU->SetValue(row, "DatumLokal", update.InstalledDate(folder));
    tvWU->SetValue(row, "Status", update.IsInstalled(folder));
  }
}

void TVNWebUpdateForm::SelectFolder()
{
  QString folder = fld_SetupVerz->text();
  const auto chooser = CreateDlg<TVNVerzForm>(this);
  chooser->AlignWindow(); // the list stays in sight
  // If no folder is chosen, the old text stays.
  if (chooser->SelectVerz(folder))
    fld_SetupVerz->setText(folder);
  fld_SetupVerz->ShowTextRight();
}

QList<TUpdate> TVNWebUpdateForm::Selected() const
{
  QList<TUpdate> selected;
  for (int row = 0; row < tvWU->RowCount(); ++row)
    if (tvWU->Value(row, "Sel").toBool())
      selected += FUpdates[tvWU->Value(row, "IdNr").toInt()];
  return selected;
}

void TVNWebUpdateForm::EingabePruefen()
{
  const QList<TUpdate> selected = Selected();
  if (selected.isEmpty())
    FehlerDlgAbort(this, "Keine Updates ausgewaehlt");
  const QString folder = WithSlash(fld_SetupVerz->text().trimmed());
  // A relative path is refused even if it exists, since its meaning would depend on the current
  // directory.
  if (!QDir::isAbsolutePath(folder) || !FolderExists(folder))
    AddFeldFehler(fld_SetupVerz, "Ordner nicht gefunden");
  else if (!QFileInfo(folder).isWritable())
    AddFeldFehler(fld_SetupVerz, NoRights);
  AbortOnFehler();
  // Reached only without errors, so SetupVerz keeps its former value after a wrong entry.
  SetupVerz = folder;
  // Installer and key are needed for a program only. Testing them now spares the user a download
  // that could not be installed.
  if (std::ranges::any_of(selected, &TUpdate::IsProgram))
    CheckInstaller();
}

void TVNWebUpdateForm::CheckInstaller()
{
  if (!QFile::exists(GetInstallerFile()))
    FehlerDlgAbort(this, MLTranslate("Datei nicht gefunden") + "\r\n" + GetInstallerFile());
  if (!QFile::exists(GetMakerKeyFile()))
    FehlerDlgAbort(this, "Dieses Programm kann keine Updates installieren, weil ihm der Schluessel des Herstellers "
                         "fehlt.");
}

void TVNWebUpdateForm::DoOK()
{
  QString package;
  // A failed download does not stop the others. It only keeps back the final "Fertig!", and a
  // program that did arrive is still installed.
  bool isComplete = true;
  for (const TUpdate &update : Selected()) {
    if (!Download(update)) {
      isComplete = false;
      FehlerDlg(this, MLTranslate("HTTP Datei konnte nicht heruntergeladen werden") + ": " + update.Address);
    } else if (update.IsProgram()) {
      package = JoinPath(SetupVerz, update.FileName());
    }
  }
  // Installing waits until the loop is through, so the other files are in place by then. If
  // several programs are ticked, the last one downloaded is installed.
  if (!package.isEmpty())
    Install(package);
  else if (isComplete)
    MeldungDlg(this, InstallTitle, "Fertig!");
}

// The program comes with its signature or not at all.
bool TVNWebUpdateForm::Download(const TUpdate &update)
{
  // RunGuarded turns a failure inside into false, which DoOK reports together with the address.
  return RunGuarded([&] {
    const QString file = DownloadUpdateFile(this, update.Name, update.Address, SetupVerz);
    // If fetching the signature fails, the guard deletes the program file again. It is dismissed
    // once everything needed has arrived; other updates have no signature and pass straight on.
    QScopeGuard removeFile([&] { QFile::remove(file); });
    if (update.IsProgram())
      DownloadUpdateFile(this, update.Name, update.Address + SignatureExtension, SetupVerz);
    removeFile.dismiss();
    SetFileDate(file, update.Date);
  });
}

void TVNWebUpdateForm::Install(const QString &package)
{
  const QString ini = WriteInstallerIni(package);
  // The ini file is not deleted on this path, because the command that the user is going to run
  // still needs it.
  if (!CanAskForPassword())
    return ShowCommand(ini);
  // The inner function sets the end of the waiting box and the ini file: both are gone before a
  // result is shown, even if RunInstaller throws.
  const TInstallResult result = [&] {
    const QScopeGuard removeIni([&] { QFile::remove(ini); });
    TWartebox box(this, "Installiere die neue Version ...", InstallTitle);
    // A range from 0 to 0 makes the bar show activity without a percentage, as the duration is
    // unknown.
    box.pb_Status->setRange(0, 0);
    box.Show();
    return RunInstaller(ini);
  }();
  switch (result.Code) {
  case TInstallResult::OK:
    return MeldungDlg(this, InstallTitle, "Die neue Version ist installiert. Sie laeuft ab dem naechsten Start.");
  case TInstallResult::NoRights:
    return FehlerDlg(this, NoRights);
  case TInstallResult::NotFromMaker:
    // Package and signature are deleted together, so a rejected pair does not stay in the folder.
    QFile::remove(package);
    QFile::remove(package + SignatureExtension);
    return FehlerDlg(this, "Die Datei ist beschaedigt oder nicht vom Hersteller. Es wurde nichts installiert.");
  // Any other code is shown as a number with the output of the installer, which may be the only
  // hint at the cause.
  default:
    FehlerDlg(this,
              MLTranslate("Allgemeiner Fehler, Code:") + " " + QString::number(result.Code) + "\r\n" + result.Output);
  }
}

// It is long, so nobody has to type it.
void TVNWebUpdateForm::ShowCommand(const QString &ini)
{
  // The command is both copied and shown, so it can still be read if the clipboard is overwritten.
  const QString command = GetInstallerCommand(ini);
  QGuiApplication::clipboard()->setText(command);
  MeldungDlg(this, InstallTitle,
             MLTranslate("Auf diesem Computer fehlt das Paket pkexec. Fuegen Sie diesen Befehl in ein Terminal ein; er "
                         "ist schon kopiert:") +
                 "\r\n" + command);
}
