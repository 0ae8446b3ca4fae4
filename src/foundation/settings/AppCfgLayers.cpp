/*
 * Adds the layers of settings that stand on TAppCfg: tables tie ini keys to fields, and the
 * overrides of ReadIni and WriteIni run them after calling the layer below. Groups with a write
 * function of their own go through WritePart, which hands them the ini file to fill. The ticks for
 * new entries belong to the event folder last given to FollowWK, so that call has to come before
 * they mean anything. The constructor of the last class sets AppCfg and starts the reading.
 */
#include "foundation/settings/AppCfg.h"

#include "foundation/settings/CfgFields.h"

// Set only by an object that reads the settings, and only while no other one is registered here.
TTolvaAppCfg *AppCfg = nullptr;

namespace {
using OL = TOLAppCfgFields;
using ZR = TZRAppCfgFields;

// EntryAutoLabels, ArchiveCopyCat, CopySICardNo and those of imports are there for the ini file's sake alone.
constexpr TCfgField<OL> OLFields[] = {{"General", "QuickEnterMode", &OL::MldQuickEnter},
                                      {"General", "AutoArchive", &OL::MldAutoArchiv},
                                      {"General", "EOD", &OL::MldEOD},
                                      {"General", "EntryCalcStartBefore", &OL::MldCalcStartVorn},
                                      {"General", "EntryAutoLabels", &OL::MldAutoLabels},
                                      {"General", "EntryNAmeFromChip", &OL::MldNAmeVomChip},
                                      {"General", "ArchiveChipNo", &OL::MldArchivChipNr},
                                      {"General", "ArchiveCopyCat", &OL::UseArchivKat},
                                      {"General", "ArchiveCopyClubno", &OL::UseArchivClubNr},
                                      {"General", "ArchiveSetRented", &OL::SetArchivGemietet},
                                      {"General", "CDescType", &OL::PosBesTyp},
                                      {"General", "SheetMode", &OL::SchnellwModus},
                                      {"General", "ViewMode", &OL::ZielSIEingabeModus},
                                      {"General", "EvImportClubNew", &OL::WKImportClubNeu},
                                      {"General", "EvImportKatNew", &OL::WKImportKatNeu},
                                      {"General", "EvImportSITeilnNew", &OL::WKImportSITeilnNeu},
                                      {"General", "EvImportTeilnAction", &OL::WKImportTeilnAction},
                                      {"General", "EvImportTeilnIdentField", &OL::WKImportTeilnIdentField},
                                      {"General", "EvImportCourseAction", &OL::ImportBahnAction},
                                      {"General", "EvImportCourseFormat", &OL::ImportBahnFormat},
                                      {"General", "CoursesImportControlsNew", &OL::ImportPostenNeu}};

// What holds for one event alone has a section with the folders of the events.
constexpr std::pair<const char *, bool OL::*> WKHaken[] = {{"EntrySetPaid", &OL::MldSetBezahlt},
                                                           {"EntryUseSurCharge", &OL::MldUseStgAdd},
                                                           {"EntryCalcStart", &OL::MldCalcStart}};

// A table of its own, so that WriteErgLiveAnzFenster can store the count without touching the
// other entries.
constexpr TCfgField<OL> LiveFields[] = {{"General", "LiveResultCount", &OL::ErgLiveAnzFenster}};

// LastInstallId is not in the table, because its number is checked against the range of the enum
// when it is read.
constexpr TCfgField<OL> EventorFields[] = {{"Eventor", "LastOrganisationId", &OL::LAstEvOrganisationId},
                                           {"Eventor", "TimeShiftISO8601Hour", &OL::TimeShiftIso8601Hour},
                                           {"Eventor", "TimeShiftISO8601Min", &OL::TimeShiftIso8601Min},
                                           {"Eventor", "TimeShiftISO8601HourZT", &OL::TimeShiftIso8601HourNZ},
                                           {"Eventor", "TimeShiftISO8601MinZT", &OL::TimeShiftIso8601MinNZ},
                                           {"Eventor", "LastClub", &OL::LastEvClub}};
// The order must stay that of the enum, since the index picks the key: the user name at eviSWE,
// index 1, is stored as Username_Sverige.
constexpr const char *EventorInstalls[] = {"IOF", "Sverige", "Australia"}; // by TEventorInstall

// WriteIni leaves these out; they are written by WriteAppCfgOris and WriteOwnGroups.
constexpr TCfgField<OL> OrisFields[] = {{"ORIS", "LastOrganisationId", &OL::LAstOrisOrganisationId},
                                        {"ORIS", "LastClub", &OL::LastOrisClub},
                                        {"ORIS", "LastClubShort", &OL::LastOrisClubShort}};

constexpr TCfgField<ZR> ZRFields[] = {{"General", "CopySICardNo", &ZR::MldSIKarteKopieren},
                                      {"ZRMain", "RptMldAllStages", &ZR::RptMldAlleEtappen},
                                      {"ZRMain", "RptStlAllStages", &ZR::RptStlAlleEtappen},
                                      {"ZRMain", "RptErgAllStages", &ZR::RptErgAlleEtappen},
                                      {"General", "maxTime", &ZR::maxPruefzeit}};
} // namespace

// The layer below reads first. The ticks in WKHaken are not read here, since their key is an event
// folder that only FollowWK knows.
void TOLAppCfg::ReadIni(TIniFile &ini)
{
  TAppCfg::ReadIni(ini);
  ReadCfgFields<OL>(ini, *this, OLFields);
  ReadCfgFields<OL>(ini, *this, LiveFields);
  ReadCfgFields<OL>(ini, *this, EventorFields);
  ReadCfgFields<OL>(ini, *this, OrisFields);
  const int install = ini.ReadInteger("Eventor", "LastInstallId", eviSWE);
  // A number outside the enum, such as 7 or -1, becomes eviSWE, so the value can be used as an
  // index into the arrays of three.
  LAstEvInstallId = install >= eviIOF && install <= eviAUS ? TEventorInstall(install) : eviSWE;
  for (std::size_t i = 0; i < EvUsername.size(); ++i) {
    EvUsername[i] = ini.ReadString("Eventor", QString("Username_") + EventorInstalls[i]);
    EvPassword[i] = ReadPassword(ini, "Eventor", QString("Password_") + EventorInstalls[i]);
  }
}

// Leaves out the Eventor and ORIS groups, which WriteOwnGroups adds. The count of live windows is
// written here as well as on its own.
void TOLAppCfg::WriteIni(TIniFile &ini)
{
  TAppCfg::WriteIni(ini);
  WriteCfgFields<OL>(ini, *this, OLFields);
  WriteCfgFields<OL>(ini, *this, LiveFields);
  // Here the section names the tick and the key is the folder of the event. With no event open
  // there is no key to write under, so the ticks stay out of the file.
  for (const auto &[section, haken] : WKHaken)
    if (!FWKVerz.isEmpty())
      ini.WriteBool(section, FWKVerz, this->*haken);
}

// Replaces the ticks in memory by those of the given event; one without an entry starts with
// false. Changed ticks of the previous event must be written before this call, as WriteIni files
// them under the folder that is current then.
void TOLAppCfg::FollowWK(const QString &aWKVerz)
{
  FWKVerz = aWKVerz;
  for (const auto &[section, haken] : WKHaken)
    this->*haken = MainIni().ReadBool(section, FWKVerz, false);
}

void TOLAppCfg::ForgetWK(const QString &aWKVerz)
{
  // Cleared before anything is written, since a later WriteIni would otherwise store the ticks of
  // the deleted event again.
  if (FWKVerz == aWKVerz)
    FWKVerz.clear();
  WritePart([&](TIniFile &ini) {
    for (const auto &[section, haken] : WKHaken)
      ini.DeleteKey(section, aWKVerz);
  });
}

void TOLAppCfg::WriteOwnGroups(TIniFile &ini)
{
  TAppCfg::WriteOwnGroups(ini);
  WriteEventor(ini);
  WriteCfgFields<OL>(ini, *this, OrisFields);
}

// Shared by WriteAppCfgEventor and WriteOwnGroups, so both store the same set. User names go to
// the ini file given, while the passwords take their own way through WritePassword.
void TOLAppCfg::WriteEventor(TIniFile &ini)
{
  ini.WriteInteger("Eventor", "LastInstallId", LAstEvInstallId);
  WriteCfgFields<OL>(ini, *this, EventorFields);
  for (std::size_t i = 0; i < EvUsername.size(); ++i) {
    ini.WriteString("Eventor", QString("Username_") + EventorInstalls[i], EvUsername[i]);
    WritePassword("Eventor", QString("Password_") + EventorInstalls[i], EvPassword[i]);
  }
}

void TOLAppCfg::WriteErgLiveAnzFenster()
{
  WritePart([this](TIniFile &ini) { WriteCfgFields<OL>(ini, *this, LiveFields); });
}

void TOLAppCfg::WriteAppCfgEventor()
{
  WritePart([this](TIniFile &ini) { WriteEventor(ini); });
}

// The table limits the write to the ORIS entries; changes to other fields wait for their own write
// function.
void TOLAppCfg::WriteAppCfgOris()
{
  WritePart([this](TIniFile &ini) { WriteCfgFields<OL>(ini, *this, OrisFields); });
}

void TZRAppCfg::ReadIni(TIniFile &ini)
{
  TOLAppCfg::ReadIni(ini);
  ReadCfgFields<ZR>(ini, *this, ZRFields);
}

void TZRAppCfg::WriteIni(TIniFile &ini)
{
  TOLAppCfg::WriteIni(ini);
  WriteCfgFields<ZR>(ini, *this, ZRFields);
}

int TZRAppCfg::ReadaktEtappe(int aEtappe, const QString &aWKVerz) const
{
  // Reads the file afresh instead of asking MainIni, just as WriteAktEtappe writes past it. Stages
  // count from 1: a stored 3 is returned, while a missing entry gives -1 and so the stage passed
  // in.
  const int etappe = TIniFile(GetIniDateiName()).ReadInteger("Stages", aWKVerz, -1);
  return etappe > 0 ? etappe : aEtappe;
}

void TZRAppCfg::WriteAktEtappe(int aEtappe, const QString &aWKVerz)
{
  TIniFile ini(GetIniDateiName());
  ini.WriteInteger("Stages", aWKVerz, aEtappe);
  ini.Save();
}

TTolvaAppCfg::TTolvaAppCfg(bool doReadAppCfg)
{
  // Set before Create, so that code running during the reading already finds the object through
  // AppCfg. An object for the folders only leaves the pointer alone.
  if (doReadAppCfg && !AppCfg)
    AppCfg = this;
  // Called here and not in a base constructor, because virtual calls made there would not reach
  // the overrides of this class.
  Create(doReadAppCfg);
  // Set here too, so that it holds for an object that reads no settings.
  AppId = ProductId;
}

TTolvaAppCfg::~TTolvaAppCfg()
{
  // Another object, such as the one for the splash window, may end without taking the registered
  // settings away.
  if (AppCfg == this)
    AppCfg = nullptr;
}

void TTolvaAppCfg::ReadIni(TIniFile &ini)
{
  TZRAppCfg::ReadIni(ini);
  // Comes after the layers below, so that no value they read can replace the product's own number.
  AppId = ProductId;
}

QString GetAppNameVersion()
{
  return "Tolvaro V.12.1";
}

// A negative index asks again with the stored one, which is unsigned, so this happens once at
// most. Index 1 gives a semicolon, and from 4 on aChar is returned. AppCfg is needed only for a
// negative index.
QChar GetCSVDelimiter(int aIndex, QChar aChar)
{
  constexpr char Delimiters[] = {'\t', ';', ',', ' '};
  if (aIndex < 0)
    return GetCSVDelimiter(AppCfg->CSVDelimiter, AppCfg->CSVDelimiterChar);
  return aIndex < int(std::size(Delimiters)) ? QChar(Delimiters[aIndex]) : aChar;
}

QString GetCSVStringDelimiter()
{
  // Values other than 0 and 1 mean no delimiter. AppCfg must exist.
  return AppCfg->CSVStringDelimiter == 0 ? "\"" : AppCfg->CSVStringDelimiter == 1 ? "'" : "";
}
