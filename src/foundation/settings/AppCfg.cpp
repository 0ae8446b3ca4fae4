/*
 * Finds the folder of the settings through Path.ini, loads the main ini file below it into the
 * fields of TAppCfg and writes them back in parts. Create has to run first, since the other paths
 * are built from the settings folder it determines. Tables of section, key and member drive both
 * reading and writing, while passwords go into a separate store of secrets and folder paths may be
 * enciphered. The writing methods share the ini object from MainIni, which is replaced when the
 * settings folder changes. The rest moves the settings to another folder, tests whether they can
 * be written, and supplies sample backups and the help file.
 */
#include "foundation/settings/AppCfg.h"

#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/CfgCipher.h"
#include "foundation/settings/CfgFields.h"
#include "foundation/settings/SystemHelpers.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FileErrorText.h"
#include "platform/files/FileError.h"
#include "platform/files/Paths.h"
#include "platform/files/Secrets.h"
#include "platform/tables/Folder.h"
#include "platform/windows/Abort.h"

#include <QCoreApplication>
#include <QDir>
#include <QDirIterator>
#include <QFileInfo>
#include <QLocale>

namespace {
using F = TAppCfgFields;

// ResultType, ResultNum, Import, RPFSave and HideMainLeftDockPanel are there for the ini file's sake alone.
constexpr TCfgField<F> GeneralFields[] = {{"General", "Language", &F::Sprache},
                                          {"General", "ResultType", &F::ErgAnzTyp},
                                          {"General", "ResultNum", &F::ErgAnz},
                                          {"General", "UseWindowsFont", &F::UseWindowsFont},
                                          {"Files", "Excelformat", &F::ExcelFormat},
                                          {"Files", "CSVDelim", &F::CSVDelimiter},
                                          {"Files", "CSVDelimChar", &F::CSVDelimiterChar},
                                          {"Files", "CSVStringDelim", &F::CSVStringDelimiter},
                                          {"Files", "ExportLibrary", &F::ExportDLL}};

// Saved by WriteAppCfg together with the general fields; WriteAppCfgWKVerz leaves them out.
constexpr TCfgField<F> LastFields[] = {
    {"Files", "Import", &F::LastImportVerz},     {"Files", "Export", &F::LastExportVerz},
    {"Files", "Publish", &F::LastPublishVerz},   {"Files", "RPFSave", &F::LastRPFVerz},
    {"Web", "LastURL", &F::LAstWebservername},   {"Web", "LastHostDir", &F::LastWebHostDirname},
    {"Web", "LastUser", &F::LAstWebUsername},    {"Web", "LastUseSSL", &F::LAstWebUseSSL},
    {"Web", "SMTPHost", &F::LastSMTPServername}, {"Web", "SMTPPort", &F::LastSMTPPort},
    {"Web", "SMTPUseSSL", &F::LastSMTPUseSSL},   {"Web", "SMTPFrom", &F::LAstSMTPAbsender},
    {"Web", "SMTPUser", &F::LAstSMTPUsername}};

// Written by WriteIni and also by WriteIniWKVerz, so that saving just the folders takes the backup
// files along.
constexpr TCfgField<F> BackupFields[] = {{"Files", "ArchiveBackup", &F::LastArchivBackupFile},
                                         {"Files", "EventBackup", &F::LastWKBackupFile},
                                         {"Files", "ArchiveRestore", &F::LastArchivRestoreFile},
                                         {"Files", "EventRestore", &F::LastWKRestoreFile},
                                         {"Files", "CreateNewRestoreEvent", &F::CreateNewRestoreEvent}};

// WriteAppCfg does not save these; a change needs WriteAppCfgStdFormat.
constexpr TCfgField<F> FormatFields[] = {{"GeneralReport", "UseReportStdFormat", &F::UseReportStdFormat},
                                         {"GeneralReport", "TimeFormat", &F::ReportStdZeitFormat},
                                         {"GeneralReport", "TimeAbs", &F::ReportStdZeitAbs},
                                         {"GeneralReport", "NameLayout", &F::ReportStdNameLayout},
                                         {"GeneralWork", "UseWorkStdFormat", &F::UseWorkStdFormat},
                                         {"GeneralWork", "TimeFormat", &F::WorkStdZeitFormat},
                                         {"GeneralWork", "TimeAbs", &F::WorkStdZeitAbs},
                                         {"GeneralWork", "NameLayout", &F::WorkStdNameLayout}};

constexpr TCfgField<F> EmitFields[] = {{"General", "EmitReadDevice", &F::emitLeseGeraet}};

// ReadIni loads this table and no writing method uses it, so a changed value would not reach the
// file.
constexpr TCfgField<F> ReadOnlyFields[] = {{"General", "HideMainLeftDockPanel", &F::HideMainLeftDockPanel}};

// Key is the entry under "Files", Name the German caption for the message about unreadable
// entries. Several keys may share a caption.
struct TFolderEntry {
  const char *Key;
  MLText Name;
  QString F::*Folder;
};
const TFolderEntry FolderEntries[] = {{"DataFolder", "Wettkampfdaten", &F::aktDatenVerz},
                                      {"Event", "Wettkampf", &F::LAstWKVerz},
                                      {"ArchiveDataFolder", "Archivdaten", &F::aktArchivDatenVerz},
                                      {"Archive", "Archiv", &F::LAstArchivVerz},
                                      {"LastLocalDataFolder", "Wettkampfdaten", &F::LAstDatenVerzLokal},
                                      {"LastLocalEvent", "Wettkampf", &F::LAstWKVerzLokal},
                                      {"LastLocalArchiveDataFolder", "Archivdaten", &F::LAstArchivDatenVerzLokal},
                                      {"LastLocalArchive", "Archiv", &F::LAstArchivVerzLokal},
                                      {"LastRemoteDataFolder", "Wettkampfdaten", &F::LAstDatenVerzRemote},
                                      {"LastRemoteEvent", "Wettkampf", &F::LAstWKVerzRemote},
                                      {"LastRemoteArchiveDataFolder", "Archivdaten", &F::LAstArchivDatenVerzRemote},
                                      {"LastRemoteArchive", "Archiv", &F::LAstArchivVerzRemote}};

// Key belongs to the section "Web". Both together give the name of the secret, for instance
// "Web/SMTPPassword".
struct TPasswordEntry {
  const char *Key;
  QString F::*Password;
};
constexpr TPasswordEntry WebPasswords[] = {{"LastPassword", &F::LastWebPassword},
                                           {"SMTPPassword", &F::LastSMTPPassword}};

// Where "Path.ini" keeps the settings folder.
QString SettingsPathKey(const TIniFile &ini)
{
  // Create reads and WriteAppSettingsVerz writes through this key, so that the next start looks
  // for the folder where it was noted.
  return ini.ReadBool("VN", "VNCfgExtra", false) ? "SettingsPathVNV121_D12" : "SettingsPath";
}

bool CanWriteInto(const QString &folder)
{
  // Creating a file is the real test, because the attributes of a folder do not tell reliably
  // whether writing will work. Only file errors count as "no"; other exceptions go on to the
  // caller.
  try {
    const TNewFile probe(JoinPath(folder, "probe"));
    return true;
  } catch (const EFileError &) {
    return false;
  }
}

// Later, when the program can show messages in the user's language.
void ShowUnreadableEntries(const QStringList &entries)
{
  if (entries.isEmpty() || !qApp)
    return;
  // Queued, the message waits for the event loop. The list is captured by value, because the
  // caller's list is gone by then.
  QMetaObject::invokeMethod(
      qApp, Guarded([entries] {
        FehlerDlg(nullptr,
                  MLTranslate("Diese Ordner konnten nicht entschluesselt werden. Bitte waehlen Sie sie neu aus") +
                      ":\r\n" + entries.join("\r\n"));
      }),
      Qt::QueuedConnection);
}

// All of them are known before the first one is copied: the target may lie inside.
QStringList SubfoldersOf(const QString &folder)
{
  QStringList found;
  QDirIterator folders(folder, QDir::Dirs | QDir::Hidden | QDir::NoDotAndDotDot, QDirIterator::Subdirectories);
  // The paths are relative to the folder, so that the caller can append them to the source as well
  // as to the target.
  while (folders.hasNext())
    found += QDir(folder).relativeFilePath(folders.next());
  return found;
}

// It may hold cards that the one of the same name lacks, or belong to another event.
void KeepOldLog(const QString &folder)
{
  // Looks for the first free number from 2 on: if "Sprint" and "Sprint_2" exist, the old "Sprint"
  // becomes "Sprint_3". Without an old folder nothing is renamed.
  int number = 2;
  while (QFileInfo::exists(folder + '_' + QString::number(number)))
    ++number;
  if (FolderExists(folder) && !QDir().rename(folder, folder + '_' + QString::number(number)))
    throw EFileError(folder, errno);
}

// Turns an exception into false. What the steps did before it stays done, so they must be fit to
// stop halfway.
bool Succeeds(const std::function<void()> &steps)
{
  try {
    steps();
    return true;
  } catch (const std::exception &) {
    return false;
  }
}
} // namespace

int LanguageOfUser()
{
  constexpr int Deutsch = 2, English = 3;
  // Only the language counts, not the country: Austrian and Swiss German give 2 as well, every
  // other language gives 3.
  return QLocale::system().language() == QLocale::German ? Deutsch : English;
}

// CheckAppSettingsSubFolders creates these folders and CopyAppSettings takes them along; a new one
// has to be entered here for both.
const QStringList TAppCfg::SettingsSubFolders = {"Cfg", "Logs", "Report", "Backup"};

TAppCfg::TAppCfg() = default;

TAppCfg::~TAppCfg() = default;

void TAppCfg::Create(bool doReadAppCfg)
{
  // Set before the first access to a file, so that even an error with Path.ini gets its proper
  // text.
  SetFileErrorTexts(&FileErrorText);
  AppInstallVerz = WithSlash(QCoreApplication::applicationDirPath());
  const TIniFile pathIni(GetAppRootIniDateiname());
  AppSettingsVerz = WithSlash(pathIni.ReadString("Paths", SettingsPathKey(pathIni)));
  // A folder that is gone, with the stick it was on, counts as none: the program starts and asks for the folders.
  VerzRegKeyFound = !AppSettingsVerz.isEmpty() && Succeeds([&] { CheckAppSettingsSubFolders(); });
  // This time the check is not wrapped in Succeeds: if even the default folder cannot be made, the
  // exception reaches the caller. VerzRegKeyFound stays false and shows that no usable folder was
  // noted.
  if (!VerzRegKeyFound) {
    AppSettingsVerz = GetAppSettingsDefaultVerz();
    CheckAppSettingsSubFolders();
  }
  if (!doReadAppCfg)
    return;
  ReadAppCfg();
  for (const auto &[folder, standard] :
       {std::pair(&aktDatenVerz, GetWKDefaultVerz()), std::pair(&aktArchivDatenVerz, GetArchivDefaultVerz())})
    if (folder->isEmpty()) {
      *folder = standard;
      Succeeds([&] { MakeFolder(standard); }); // else the folders dialog shows it as missing
    }
  // ReadAppCfg has done this already, but the standard folders were filled in only afterwards.
  KeepAsRead();
}

// --- the main ini file

TIniFile &TAppCfg::MainIni()
{
  // The name contains the settings folder, so a change of AppSettingsVerz leads to a new object,
  // and a reference from an earlier call is then no longer valid. The passwords are forgotten
  // along with it, so that WritePassword stores them again in the new folder.
  const QString fileName = GetIniDateiName();
  if (!FMainIni || FMainIni->FileName() != fileName) {
    FMainIni = std::make_unique<TIniFile>(fileName);
    FPasswords.clear();
  }
  return *FMainIni;
}

void TAppCfg::ReadAppCfg()
{
  // Dropping the object forces a fresh read from disk, even if the file name is the same.
  FMainIni.reset();
  TIniFile &ini = MainIni();
  ReadIni(ini);
  LastCfgChangeOK = false;
  Succeeds([&] { ini.Save(); }); // what was found in an old form; else the next start does it
  KeepAsRead();
}

void TAppCfg::KeepAsRead()
{
  // Brings all fields that can be written into the ini object, defaults included, and then
  // declares this state to be the one read. Nothing is saved to the ini file here.
  TIniFile &ini = MainIni();
  WriteIni(ini);
  WriteIniWKVerz(ini);
  WriteOwnGroups(ini);
  ini.KeepAsRead();
}

// Changes the shared ini object and saves it at once. An error while saving is passed on to the
// caller.
void TAppCfg::WritePart(const std::function<void(TIniFile &)> &write)
{
  TIniFile &ini = MainIni();
  write(ini);
  ini.Save();
}

void TAppCfg::WriteAppCfg()
{
  WritePart([this](TIniFile &ini) {
    WriteIni(ini);
    WriteIniWKVerz(ini);
    WriteCfgFields<F>(ini, *this, EmitFields);
  });
}

void TAppCfg::WriteAppCfgStdFormat()
{
  WritePart([this](TIniFile &ini) { WriteCfgFields<F>(ini, *this, FormatFields); });
}

void TAppCfg::WriteAppCfgWKVerz()
{
  WritePart([this](TIniFile &ini) { WriteIniWKVerz(ini); });
}

void TAppCfg::WriteAppCfgEmit()
{
  WritePart([this](TIniFile &ini) { WriteCfgFields<F>(ini, *this, EmitFields); });
}

void TAppCfg::UpdateWKVerz(const QString &neuWKVerz)
{
  LAstWKVerz = neuWKVerz;
  WriteAppCfgWKVerz();
}

void TAppCfg::ReadIni(TIniFile &ini)
{
  const auto read = [&](const auto &fields) { ReadCfgFields<F>(ini, *this, fields); };
  read(GeneralFields);
  read(LastFields);
  read(BackupFields);
  read(FormatFields);
  read(EmitFields);
  read(ReadOnlyFields);
  // Asks for the key and not for its value, so a language once stored wins over that of the
  // system.
  if (!ini.HasKey("General", "Language"))
    Sprache = LanguageOfUser();
  for (const TPasswordEntry &entry : WebPasswords)
    this->*entry.Password = ReadPassword(ini, "Web", entry.Key);
  // The key must be in place before the loop below deciphers the folders. Without one of its own,
  // the installation uses the built-in key.
  const QString key = ReadSecret(AppSettingsVerz, "FoldersKey");
  CfgFoldersKey = key.isEmpty() ? BuiltInFoldersKey : key.toUtf8();
  QStringList unreadable;
  for (const TFolderEntry &entry : FolderEntries) {
    const QString stored = ini.ReadString("Files", entry.Key);
    QString &folder = this->*entry.Folder = ReadCipheredIniString(ini, "Files", entry.Key);
    // A stored text that yields an empty folder could not be deciphered and is reported. If the
    // result equals the stored text, it was still in plain form; with enciphering switched on it
    // is rewritten here, and ReadAppCfg saves it.
    if (folder.isEmpty() && !stored.isEmpty())
      unreadable += MLTranslate(entry.Name);
    else if (CipherCfgFolders && !stored.isEmpty() && folder == stored)
      WriteCipheredIniString(ini, "Files", entry.Key, folder);
  }
  // The data folder and its last local and remote variants share a caption, so three failures
  // would otherwise name "Wettkampfdaten" three times.
  unreadable.removeDuplicates();
  ShowUnreadableEntries(unreadable);
  // Both are set anew after reading: the version comes from the defaults of a fresh TAppCfgFields
  // and not from the file.
  AppVersion = F().AppVersion;
  AppId = 0;
}

void TAppCfg::WriteIni(TIniFile &ini)
{
  WriteCfgFields<F>(ini, *this, GeneralFields);
  WriteCfgFields<F>(ini, *this, BackupFields);
  WriteCfgFields<F>(ini, *this, LastFields);
  // Passwords do not go into the ini object; WritePassword stores them as secrets, and only if
  // they have changed.
  for (const TPasswordEntry &entry : WebPasswords)
    WritePassword("Web", entry.Key, this->*entry.Password);
}

void TAppCfg::WriteIniWKVerz(TIniFile &ini)
{
  for (const TFolderEntry &entry : FolderEntries)
    if (CipherCfgFolders)
      WriteCipheredIniString(ini, "Files", entry.Key, this->*entry.Folder);
    else
      ini.WriteString("Files", entry.Key, this->*entry.Folder);
  WriteCfgFields<F>(ini, *this, BackupFields);
}

void TAppCfg::WriteOwnGroups(TIniFile &ini)
{
  WriteCfgFields<F>(ini, *this, FormatFields);
  WriteCfgFields<F>(ini, *this, EmitFields);
}

QString TAppCfg::ReadPassword(TIniFile &ini, const QString &section, const QString &key)
{
  const QString name = section + '/' + key;
  QString password = ReadSecret(AppSettingsVerz, name);
  // An older version wrote passwords into the ini file.
  const QString old = ini.ReadString(section, key);
  // True if the ini file has nothing to move, if a secret exists already, which then wins, or if
  // the old password could be stored as a secret.
  const bool moved = old.isEmpty() || !password.isEmpty() || Succeeds([&] { WriteSecret(AppSettingsVerz, name, old); });
  if (password.isEmpty())
    password = old;
  // Deleted only after a successful move. If storing failed, the old entry remains the only copy,
  // and the next read tries again.
  if (moved && ini.HasKey(section, key))
    ini.DeleteKey(section, key);
  // Remembers what is stored, so that WritePassword can recognise an unchanged password.
  FPasswords.insert(name, password);
  return password;
}

void TAppCfg::WritePassword(const QString &section, const QString &key, const QString &password)
{
  const QString name = section + '/' + key;
  // A name that is not remembered counts as empty, so an empty password is not written for it.
  if (FPasswords.value(name) == password)
    return;
  // Stored first and remembered afterwards: if storing throws, the old value stays remembered and
  // the next call tries again.
  WriteSecret(AppSettingsVerz, name, password);
  FPasswords.insert(name, password);
}

// --- folders and files

QString TAppCfg::GetAppDefaultVerz() const
{
  return WithSlash(JoinPath(QFileInfo(ProgramDataFolder()).path(), "Default")); // made by the build
}

QString TAppCfg::GetAppMiscVerz() const
{
  return WithSlash(JoinPath(ProgramDataFolder(), "Misc"));
}

QString TAppCfg::GetAppUserDatenRootVerz() const
{
  // The folder is created on asking, because Path.ini is looked up in it before any other setting
  // is known.
  MakeFolder(UserSettingsFolder());
  return WithSlash(UserSettingsFolder());
}

QString TAppCfg::GetAppRootIniDateiname() const
{
  return GetAppUserDatenRootVerz() + "Path.ini";
}

QString TAppCfg::GetAppSettingsDefaultVerz() const
{
  return WithSlash(UserSettingsFolder());
}

QString TAppCfg::GetWKDefaultVerz() const
{
  return WithSlash(JoinPath(UserDocumentsFolder(), QCoreApplication::applicationName(), "EventData"));
}

QString TAppCfg::GetArchivDefaultVerz() const
{
  return WithSlash(JoinPath(UserDocumentsFolder(), QCoreApplication::applicationName(), "ArchiveData"));
}

QString TAppCfg::GetAppSettingsSubVerz(const QString &aSubVerz) const
{
  return WithSlash(JoinPath(AppSettingsVerz, aSubVerz));
}

QString TAppCfg::GetIniDateiName() const
{
  // Named after the executable without its last extension, so a renamed program works with an ini
  // file of its own.
  return GetAppSettingsSubVerz("Cfg") + QFileInfo(QCoreApplication::applicationFilePath()).completeBaseName() + ".ini";
}

QString TAppCfg::GetAutoBackupVerz() const
{
  return GetAppSettingsSubVerz("Backup");
}

QString TAppCfg::GetAutoBackupFile(const QString &aVerz, bool isArchiv) const
{
  // Takes the name of the last event or archive folder; for an event "Sprint" the file begins with
  // "Sprint_", followed by the time stamp.
  return WithSlash(aVerz) + FolderNameOf(isArchiv ? LAstArchivVerz : LAstWKVerz) + '_' + GetTimeStamp() + ".vnb";
}

QString TAppCfg::GetAutoTempVerz() const
{
  // Built from the clock at each call, so a caller has to keep the result instead of asking twice
  // for the same folder.
  return WithSlash(GetAutoBackupVerz() + QDateTime::currentDateTime().toString("yyyyMMdd_HHmmss"));
}

void TAppCfg::WriteAppSettingsVerz()
{
  TIniFile ini(GetAppRootIniDateiname());
  // Changing AppSettingsVerz alone lasts only until the program ends; this entry makes the next
  // start find the folder. The flag below is set only if saving did not throw.
  ini.WriteString("Paths", SettingsPathKey(ini), WithSlash(AppSettingsVerz));
  ini.Save();
  VerzRegKeyFound = true;
}

void TAppCfg::CheckAppSettingsSubFolders()
{
  for (const QString &sub : SettingsSubFolders)
    MakeFolder(GetAppSettingsSubVerz(sub));
}

// Returns the first file or folder that stands in the way, or an empty text if all can be written.
// The two ini files may lie in different places, so each is tested together with its own folder.
QString TAppCfg::CHeckAppSettingsRights() const
{
  for (const QString &file : {GetAppRootIniDateiname(), GetIniDateiName()})
    if (!IsFileFree(file) || !CanWriteInto(QFileInfo(file).path()))
      return file;
  return FindLockedFolder(AppSettingsVerz, {"Cfg", "Logs", "Report"}); // a write-protected backup does no harm
}

QString TAppCfg::FindLockedFolder(const QString &aSettingsVerz, const QStringList &subFolders)
{
  if (!CanWriteInto(aSettingsVerz))
    return aSettingsVerz;
  // A subfolder that does not exist yet is no obstacle and is passed over. One that exists must
  // accept a new file and must not be in use.
  for (const QString &sub : subFolders)
    if (const QString folder = WithSlash(JoinPath(aSettingsVerz, sub));
        FolderExists(folder) && !(CanWriteInto(folder) && IsFolderFree(folder)))
      return folder;
  return {};
}

// Copies only: AppSettingsVerz still names the old folder afterwards. After a failure the result
// is false, and what has been copied so far remains in the new folder.
bool TAppCfg::CopyAppSettings(const QString &aNewFolder)
{
  return Succeeds([&] {
    QStringList folders = SettingsSubFolders;
    for (const char *sub : {"Logs", "Report"}) // the logs of each event, the pictures of layouts
      for (const QString &inside : SubfoldersOf(GetAppSettingsSubVerz(sub)))
        folders += JoinPath(sub, inside);
    for (const QString &sub : std::as_const(folders)) {
      const QString source = GetAppSettingsSubVerz(sub), target = JoinPath(aNewFolder, sub);
      // Tables that are still open in the source folder are closed before their files are copied.
      CloseDataFolder(source);
      // Applies to the folders inside Logs, not to Logs itself. A log of the same name in the
      // target is renamed first, so the copy does not mix with it or overwrite it.
      if (sub.startsWith("Logs/"))
        KeepOldLog(target);
      MakeFolder(target);
      CopyFolderFiles(source, target);
    }
    // The secrets are not part of the folder list and need a step of their own; without it the
    // passwords and the key of the folder paths would be left behind.
    if (const QString secrets = SecretsFile(AppSettingsVerz); QFile::exists(secrets))
      WriteFileAtomic(SecretsFile(aNewFolder), ReadFileBytes(secrets), true);
  });
}

bool TAppCfg::CopySampleBackups()
{
  return Succeeds([&] {
    // Old samples are removed first, so that one which is no longer supplied disappears; files of
    // other types stay. If no samples are supplied, the folder is left without any and the result
    // is still true.
    const QString samples = JoinPath(GetAutoBackupVerz(), "Samples"), shipped = GetSamplesFolder();
    if (FolderExists(samples))
      DeleteFiles(samples, "*.vnb");
    MakeFolder(samples);
    if (FolderExists(shipped))
      CopyFolderFiles(shipped, samples);
  });
}

bool TAppCfg::AssignHelpFile()
{
  HelpFile = GetHelpFileName(Sprache);
  if (QFile::exists(HelpFile))
    return true;
  // Falls back to the help of the default language. False tells the caller that the user's
  // language has no help file; whether the substitute exists is not checked here.
  HelpFile = GetHelpFileName(F().Sprache);
  return false;
}
