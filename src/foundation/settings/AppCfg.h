#pragma once
// The program's one settings object: where the program and its data live, and the user's choices in the main ini file.
//
//     if (AppCfg->UseReportStdFormat)
//       format = AppCfg->ReportStdZeitFormat;
//     AppCfg->LastExportVerz = folder;
//     AppCfg->WriteAppCfg();
//
// The main window creates it (TTolvaAppCfg) before anything else reads settings. Folders end with a slash and are empty
// when unknown. A change holds in memory at once and reaches the file through the Write functions; these write only
// what was changed here, so that two program instances both keep theirs. They throw EFileError when the file cannot be
// written; the next one tries again. Passwords are in the secrets of the settings folder (platform/files/Secrets.h).

#include "foundation/text/WKZeit.h"

#include <QHash>
#include <QPointer>
#include <QString>
#include <QStringList>
#include <array>
#include <functional>
#include <memory>

class TIniFile;
class TTolvaAppCfg;

extern TTolvaAppCfg *AppCfg; // null until the settings object exists

struct TAppCfgFields {
  QString AppInstallVerz;
  bool VerzRegKeyFound = false; // false at the first start of this user
  QString aktDatenVerz;         // root of the event folders
  QString aktArchivDatenVerz;   // root of the archive folders
  QString AppSettingsVerz;
  QString LAstWKVerz, LAstWKVerzLokal, LAstWKVerzRemote; // event folders: the last one, the last local, the last remote
  QString LAstArchivVerz, LAstArchivVerzLokal, LAstArchivVerzRemote;
  QString LAstDatenVerzLokal, LAstDatenVerzRemote;
  QString LAstArchivDatenVerzLokal, LAstArchivDatenVerzRemote;
  bool LastCfgChangeOK = false; // a settings dialog stored its changes
  int Sprache = 3;              // of the translation: 2 Deutsch, 3 English
  bool HideMainLeftDockPanel = true;
  bool UseWindowsFont = false;

  // One format for all lists, and one for all data-editing windows.
  bool UseReportStdFormat = false;
  TWKZeitFormat ReportStdZeitFormat = SSMMSS;
  bool ReportStdZeitAbs = true;
  int ReportStdNameLayout = 0;
  bool UseWorkStdFormat = false;
  TWKZeitFormat WorkStdZeitFormat = SSMMSS;
  bool WorkStdZeitAbs = true;
  int WorkStdNameLayout = 0;

  quint8 AppId = 0; // this product: 3
  quint8 AppVersion = 120;

  quint8 CSVDelimiter = 1; // 0 tab, 1 ";", 2 ",", 3 blank, above CSVDelimiterChar
  QChar CSVDelimiterChar = '\\';
  quint8 CSVStringDelimiter = 0; // 0 ", 1 ', 2 none
  bool ExcelFormat = false;
  QString ExportDLL; // runs on this computer, so no layout can name it

  QString LastWKBackupFile, LastArchivBackupFile;
  QString LastWKRestoreFile, LastArchivRestoreFile;
  bool CreateNewRestoreEvent = false;
  QString LastImportVerz, LastExportVerz, LastPublishVerz, LastRPFVerz;

  QString LAstWebservername, LastWebHostDirname, LAstWebUsername, LastWebPassword;
  bool LAstWebUseSSL = false;
  QString LastSMTPServername;
  int LastSMTPPort = 25;
  bool LastSMTPUseSSL = false;
  QString LAstSMTPAbsender, LAstSMTPUsername, LastSMTPPassword;

  quint8 emitLeseGeraet = 0;
  int ErgAnzTyp = 0, ErgAnz = 0;
};

class TAppCfg : public TAppCfgFields
{
public:
  virtual ~TAppCfg();
  Q_DISABLE_COPY(TAppCfg)

  void ReadAppCfg();
  void WriteAppCfg();
  void WriteAppCfgStdFormat(); // the two standard formats only
  void WriteAppCfgWKVerz();    // the folder entries only
  void WriteAppCfgEmit();
  void UpdateWKVerz(const QString &neuWKVerz); // the last event folder, stored at once
  void WriteAppSettingsVerz();                 // for the next start

  virtual bool AssignHelpFile(); // false: there is none in the user's language
  QString HelpFile;

  static const QStringList SettingsSubFolders;
  void CheckAppSettingsSubFolders();      // creates the missing ones
  QString CHeckAppSettingsRights() const; // the first path that cannot be written, else empty; backups do not count
  static QString FindLockedFolder(const QString &aSettingsVerz, const QStringList &subFolders = SettingsSubFolders);
  bool CopyAppSettings(const QString &aNewFolder); // with the passwords and the logs of all events
  bool CopySampleBackups();

  QString GetAppDefaultVerz() const; // shipped layouts
  QString GetAppMiscVerz() const;
  QString GetAppUserDatenRootVerz() const;
  QString GetAppRootIniDateiname() const; // names the settings folder
  QString GetAppSettingsDefaultVerz() const;
  QString GetWKDefaultVerz() const;
  QString GetArchivDefaultVerz() const;
  QString GetAppSettingsSubVerz(const QString &aSubVerz) const; // "Cfg", "Logs", "Report", "Backup"
  QString GetIniDateiName() const;                              // the main ini file
  QString GetAutoBackupVerz() const;
  QString GetAutoBackupFile(const QString &aVerz, bool isArchiv) const;
  QString GetAutoTempVerz() const;

  virtual QString GetSpecialIniText() const = 0; // part of the names of special settings files

protected:
  TAppCfg();
  void Create(bool doReadAppCfg); // for the constructor of the last class, which alone knows all overrides

  virtual void ReadIni(TIniFile &ini);
  virtual void WriteIni(TIniFile &ini);
  virtual void WriteIniWKVerz(TIniFile &ini);
  virtual void WriteOwnGroups(TIniFile &ini); // what WriteIni leaves to functions of its own

  TIniFile &MainIni(); // as this program knows it
  // Writes what was changed here of a part of the settings.
  void WritePart(const std::function<void(TIniFile &)> &write);

  QString ReadPassword(TIniFile &ini, const QString &section, const QString &key);
  void WritePassword(const QString &section, const QString &key, const QString &password);

private:
  void KeepAsRead();

  std::unique_ptr<TIniFile> FMainIni;
  QHash<QString, QString> FPasswords; // as stored
};

enum TEventorInstall : quint8 { eviIOF, eviSWE, eviAUS };

struct TOLAppCfgFields {
  // entries window
  bool MldQuickEnter = true, MldAutoArchiv = false, MldEOD = false;
  bool MldCalcStartVorn = true; // a computed start time is at the front of the class
  bool MldAutoLabels = false, MldNAmeVomChip = false, MldArchivChipNr = false;
  bool MldCalcStart = false, MldSetBezahlt = false, MldUseStgAdd = false;      // in the open event, see FollowWK
  bool UseArchivKat = true, UseArchivClubNr = true, SetArchivGemietet = false; // taken over from the archive

  quint8 PosBesTyp = 0;
  quint8 SchnellwModus = 1;
  quint8 ZielSIEingabeModus = 0;

  // imports
  bool WKImportClubNeu = true, WKImportKatNeu = true, WKImportSITeilnNeu = true;
  int WKImportTeilnAction = 0;
  QString WKImportTeilnIdentField = "StartNr";
  int ImportBahnAction = 0;
  bool ImportPostenNeu = true;
  int ImportBahnFormat = 0;

  int ErgLiveAnzFenster = 0; // live windows that were open when all were closed

  std::array<QString, 3> EvUsername, EvPassword; // by TEventorInstall
  int LAstEvOrganisationId = -1;
  QString LastEvClub;
  TEventorInstall LAstEvInstallId = eviSWE;
  int TimeShiftIso8601Hour = 0, TimeShiftIso8601Min = 0;     // of uploaded start lists
  int TimeShiftIso8601HourNZ = 0, TimeShiftIso8601MinNZ = 0; // when an event is assigned

  int LAstOrisOrganisationId = -1;
  QString LastOrisClubShort, LastOrisClub;
};

class TOLAppCfg : public TAppCfg, public TOLAppCfgFields
{
public:
  void FollowWK(const QString &aWKVerz); // this event was opened: it has its own ticks for new entries
  void ForgetWK(const QString &aWKVerz); // it was deleted, and the next one in its folder begins without them
  void WriteErgLiveAnzFenster();
  void WriteAppCfgEventor();
  void WriteAppCfgOris();

protected:
  void ReadIni(TIniFile &ini) override;
  void WriteIni(TIniFile &ini) override;
  void WriteOwnGroups(TIniFile &ini) override;

private:
  void WriteEventor(TIniFile &ini);

  QString FWKVerz;
};

struct TZRAppCfgFields {
  bool MldSIKarteKopieren = false;
  QPointer<QObject> HLAstZRZielPreiseForm; // asked for the prize check list last and hears when it is done
  bool RptMldAlleEtappen = false, RptStlAlleEtappen = false, RptErgAlleEtappen = false; // lists of all stages
  qint32 maxPruefzeit = KeineZeit;
};

class TZRAppCfg : public TOLAppCfg, public TZRAppCfgFields
{
public:
  int ReadaktEtappe(int aEtappe, const QString &aWKVerz) const; // the stage last worked on, else the given one
  void WriteAktEtappe(int aEtappe, const QString &aWKVerz);

  QString GetSpecialIniText() const override { return "M"; }

protected:
  void ReadIni(TIniFile &ini) override;
  void WriteIni(TIniFile &ini) override;
};

class TTolvaAppCfg final : public TZRAppCfg
{
public:
  // Is AppCfg as long as it lives. One that reads no settings only knows the folders, for the splash window.
  explicit TTolvaAppCfg(bool doReadAppCfg = true);
  ~TTolvaAppCfg() override;

protected:
  void ReadIni(TIniFile &ini) override;

private:
  static constexpr quint8 ProductId = 3;
};

int LanguageOfUser();                                     // that of the desktop: 2 Deutsch, else 3 English
QString GetAppNameVersion();                              // "Tolvaro V.12.1"
QChar GetCSVDelimiter(int aIndex = -1, QChar aChar = {}); // below 0: that of the settings
QString GetCSVStringDelimiter();                          // empty for none
