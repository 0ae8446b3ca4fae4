/*
 * Keeps the link between the open event and each online service: a table in the event's folder for
 * the data, a secret on this computer for the key. AlleDienste describes the services, and
 * FelderOf maps the members of TWebWK to table fields for reading and writing alike. CreateWebWK
 * has to make the table before WriteWebWK can change it; ReadWebWK updates an old table first,
 * then reads the fields and last the key, which it finds only by the event number just read. The
 * menus ask for the state through callbacks registered at program start.
 */
#include "online/WebWK.h"

#include "entries/WKCursor.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "platform/files/IniFile.h"
#include "platform/files/Secrets.h"
#include "platform/tables/Folder.h"
#include "shell/main/WebDienst.h"
#include "shell/transfer/WebHosts.h"

namespace {

// The texts name Eventor for other services too; FuerDienst puts the name of the service in its
// place.
const MLText UserUnbekannt = "Benutzer/Passwort auf Eventor unbekannt oder unzureichende Zugriffsrechte",
             TokenUnbekannt = "Das Token ist auf Eventor nicht bekannt!",
             ApiKeyUnbekannt = "Der Api-Key ist auf Eventor nicht bekannt!";

// The two lists at the end of a row are the HTTP codes for an unknown user or key, first for a
// download, then for an upload: OResults uses 404 and 403. ORIS stops after its hosts, so it has
// no key and no such codes. A service whose two host keys are equal has no separate test host.
const TWebDienst AlleDienste[] = {
    {TDienst::Eventor,
     "mpEventor",
     "Eventor",
     "EventorCfg",
     "Ev_",
     hkEventor,
     "Eventor%1Host",
     "Eventor%1TestHost",
     "",
     UserUnbekannt,
     {401, 403},
     {401, 403}},
    {TDienst::Oris, "mpOris", "ORIS", "OrisCfg", "Oris_", hkOris, "OrisHost", "OrisHost"},
    {TDienst::OlEvents,
     "mpolEvents",
     "ol-events",
     "olEventsCfg",
     "olEv_",
     hkOlEvents,
     "OlEventsHost",
     "OlEventsTestHost",
     "WKToken",
     TokenUnbekannt,
     {403},
     {403}},
    {TDienst::SICenter,
     "mpSICenter",
     "SportIdent Center",
     "SICenterCfg",
     "SIC_",
     hkSICenter,
     "SICenterHost",
     "SICenterTestHost",
     "WKToken",
     TokenUnbekannt,
     {401, 403},
     {401, 403}},
    {TDienst::OResults,
     "mpOResults",
     "OResults",
     "OResultsCfg",
     "ORes_",
     hkOResults,
     "OResultsHost",
     "OResultsHost",
     "WKApiKey",
     ApiKeyUnbekannt,
     {404},
     {403}},
};

// The field refers to the caller's variable, which must outlive it. Numbers of 0 and below are
// written as an empty value, so that "none" looks the same in the table whether it was 0 or -1.
TCfgField Nummer(const QString &name, int &nummer)
{
  TCfgField feld(name, nummer, -1);
  feld.Value = [&nummer] { return nummer > 0 ? QVariant(nummer) : QVariant(); };
  return feld;
}

// The fields point into wk: Read changes it, Value takes from it. Names differ between the
// services, as with IdNr and WKIdNr, and "SportId" holds the name of the sport while "SportIdNr"
// has its number. A member that is not listed for a service is neither stored nor read.
QList<TCfgField> FelderOf(TDienst dienst, TWebWK &wk)
{
  QList<TCfgField> felder{{"WKBez", wk.Bez}, {"WKNzDatum", wk.NzDatum}};
  if (dienst != TDienst::SICenter)
    felder += {"WKNullzeit", wk.Nullzeit, KeineZeit};
  if (dienst == TDienst::Eventor || dienst == TDienst::Oris)
    for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
      felder += Nummer(QString("RaceIdNr%1").arg(etappe), wk.RaceIdNr[etappe]);
  switch (dienst) {
  case TDienst::Eventor:
    return felder + QList<TCfgField>{Nummer("IdNr", wk.IdNr),
                                     {"EvWKTyp", wk.Typ},
                                     {"EvInstallId", wk.Installation, int(eviSWE)},
                                     {"UseTestEventor", wk.IstTest},
                                     Nummer("EvOrganisationId", wk.ClubId),
                                     {"EvClub", wk.Club}};
  case TDienst::Oris:
    return felder + QList<TCfgField>{Nummer("IdNr", wk.IdNr),
                                     {"OrisWKTyp", wk.Typ},
                                     Nummer("SportIdNr", wk.SportId),
                                     {"SportId", wk.Sport},
                                     Nummer("OrisOrganisationId", wk.ClubId),
                                     {"OrisClub", wk.Club},
                                     {"OrisClubShort", wk.ClubKurz}};
  case TDienst::OlEvents:
    return felder + QList<TCfgField>{Nummer("WKIdNr", wk.IdNr), {"WKTyp", wk.Typ}, {"Club", wk.Club}};
  case TDienst::SICenter:
    return felder + QList<TCfgField>{
                        Nummer("WKIdNr", wk.IdNr), {"WKTyp", wk.Typ}, {"Location", wk.Ort}, {"UseStaging", wk.IstTest}};
  case TDienst::OResults:
    return felder +
           QList<TCfgField>{Nummer("WKIdNr", wk.IdNr), {"WKTyp", wk.Typ}, {"Organiser", wk.Club}, {"Location", wk.Ort}};
  }
  return felder;
}

// Everybody who works on the event has the folder, and a backup goes to others: the key is in neither.
QString SecretName(const TWebDienst &dienst)
{
  return dienst.Tabelle + " " + WKDaten->aktWKVerz;
}

// With the number of the event that it opens. Another computer may link the folder to another one, and so may a backup
// that is restored there: its results must not go to the old one.
void WriteKey(const TWebDienst &dienst, int idNr, const QString &key)
{
  // Event 1234 with key "abc" gives "1234 abc"; without an event it is "0 abc". An empty key makes
  // the whole secret empty.
  const QString secret = key.isEmpty() ? QString() : QString::number(qMax(0, idNr)) + ' ' + key;
  if (dienst.HatKey() && ReadSecret(AppCfg->AppSettingsVerz, SecretName(dienst)) != secret)
    WriteSecret(AppCfg->AppSettingsVerz, SecretName(dienst), secret);
}

QString ReadKey(const TWebDienst &dienst, int idNr)
{
  const QString secret = ReadSecret(AppCfg->AppSettingsVerz, SecretName(dienst));
  // The number before the first space must be that of the event, the rest is the key, further
  // spaces included. "1234 abc" read for event 1300 gives no key.
  return secret.section(' ', 0, 0) == QString::number(qMax(0, idNr)) ? secret.section(' ', 1) : QString();
}

bool IsDa(const TWebDienst &dienst)
{
  // The order matters: WKDaten may be null, and only an open event has a folder to look in.
  return WKDaten && WKDaten->IsOpen() && TableExists(WKDaten->aktWKVerz, dienst.Tabelle);
}

void WriteWerte(const TWebDienst &dienst, const TDefaults &werte)
{
  RunDBStep([&] { TWKCursor(dienst.Tabelle).Change(werte); }, dienst.Tabelle);
}

// Brings a table of an older version up to date, and its key to the secrets.
void CheckVersion(const TWebDienst &dienst)
{
  TTable table = WKDaten->CreateWKTable(dienst.Tabelle);
  OpenDBTable(table);
  const QString key = dienst.HatKey() && table.HasField(dienst.KeyFeld) ? table.Str(dienst.KeyFeld) : QString();
  // All services with a key call their number WKIdNr, so the name can be fixed here.
  const int idNr = key.isEmpty() ? 0 : table.Int("WKIdNr");
  const bool istAlt = table.Str("WKDBVersion") != WebTableVersion;
  CloseDBTable(table);
  // The key goes to the secrets before the table loses it, so that it is not gone from both if the
  // second step fails.
  if (!key.isEmpty()) {
    WriteKey(dienst, idNr, key);
    WriteWerte(dienst, {{dienst.KeyFeld, {}}});
  }
  if (istAlt) {
    RunDBStep([&] { WKDaten->RebuildTable(dienst.Tabelle); }, dienst.Tabelle);
    // Stamped after the rebuild, since the version says that the table has the new structure.
    WriteWerte(dienst, {{"WKDBVersion", WebTableVersion}});
  }
}

// The main window asks at every moment, and says nothing of a damaged table.
TWebDienstStatus ReadStatus(const TWebDienst &dienst)
{
  if (!IsDa(dienst))
    return {};
  try {
    const TThrowDBErrors werfend;
    // This may bring an old table up to date, so even asking for the state can write.
    const TWebWK wk = ReadWebWK(dienst);
    const bool istEventor = dienst.Dienst == TDienst::Eventor;
    // Installation has the default eviSWE for other services too; without istEventor they would
    // all count as a national Eventor.
    return {true, wk.IstZugeordnet(), istEventor && wk.Installation != eviIOF, istEventor && wk.IstTest};
  } catch (const EDatabaseError &) {
    // A table that cannot be read still exists, but counts as not linked.
    return {.HasSettings = true};
  }
}

// Runs while the program's static objects are set up. It must stay below AlleDienste, which has to
// be complete by then; the callbacks keep references to its rows.
const bool Registriert = [] {
  for (const TWebDienst &dienst : AlleDienste)
    TWebDienstRegistration(dienst.Gruppe, [&dienst](const QString &) { return ReadStatus(dienst); });
  return true;
}();

} // namespace

QString TWebDienst::HostOf(const TWebWK &wk) const
{
  // With the test system and installation 2 the key becomes "EventorAustraliaTestHost". Keys
  // without %1 stay as they are, but the installation is looked up for them too and must be in
  // range.
  return GetWebHost(QString(wk.IstTest ? TestHost : Host).replace("%1", GetInstallationName(wk.Installation)));
}

const TWebDienst &GetWebDienst(TDienst dienst)
{
  // There is no check for the end, so a new TDienst needs its row in AlleDienste.
  return *std::ranges::find(AlleDienste, dienst, &TWebDienst::Dienst);
}

QString GetInstallationName(int installation)
{
  static const QString namen[] = {"IOF", "Sverige", "Australia"};
  // Takes 0 to 2 only; ReadWebWK sees to that for values from a table.
  return namen[installation];
}

TWebWK ReadWebWK(const TWebDienst &dienst)
{
  TWebWK wk;
  if (!IsDa(dienst))
    return wk;
  CheckVersion(dienst);
  TTable table = WKDaten->CreateWKTable(dienst.Tabelle);
  OpenDBTable(table);
  for (const TCfgField &feld : FelderOf(dienst.Dienst, wk))
    feld.Read(table.Value(feld.Name));
  if (wk.Installation < eviIOF || wk.Installation > eviAUS)
    wk.Installation = eviSWE;
  if (dienst.HatKey())
    wk.Key = ReadKey(dienst, wk.IdNr);
  // For ol-events the test system is a setting of the program and not of the event, so WriteWebWK
  // does not store it.
  if (dienst.Dienst == TDienst::OlEvents)
    wk.IstTest = TIniFile(AppCfg->GetIniDateiName()).ReadBool("ol-events", "Staging", false);
  return wk;
}

// Takes a copy because FelderOf needs an event it could change.
void WriteWebWK(const TWebDienst &dienst, TWebWK wk)
{
  TDefaults werte{{"WKDBVersion", WebTableVersion}};
  for (const TCfgField &feld : FelderOf(dienst.Dienst, wk))
    werte.emplaceBack(feld.Name, feld.Value());
  WriteWerte(dienst, werte);
  WriteKey(dienst, wk.IdNr, wk.Key);
}

void CreateWebWK(const TWebDienst &dienst)
{
  if (IsDa(dienst))
    return;
  RunDBStep(
      [&] {
        // Table and first record are committed together, as reading and changing both count on
        // that record.
        TBatch batch(WKDaten->aktWKVerz);
        WKDaten->CreateDB(WKDaten->aktWKVerz, dienst.Tabelle);
        TWKCursor table(dienst.Tabelle);
        table.Append();
        WKDaten->InitRec(table);
        table.Post();
        batch.Commit();
      },
      dienst.Tabelle);
  WriteKey(dienst, 0, {}); // of an event that was in this folder before
}
