// The tables of MenuCommands.h. A row: name, caption, hint;
//                                      how it opens, its rules, the family's class, the product's class, report id.

#include "shell/main/MenuCommands.h"

using namespace Cmd;

// clang-format off
namespace {
TMenu Wettkampf()
{
  return {"miWK", "smWK", "Wettkampf", "", Always, {
    {"smbWK", "Wettkampf", Always, {
      {"miWKAuswaehlen", "Auswaehlen", "Wettkampf auswaehlen",
       Dialog, OpensEvent | ClosesAll, "TZRWKAuswaehlenForm", "TTolvaWKAuswaehlenForm"},
      {"miWKNeu", "Neu", "Neuen Wettkampf anlegen", Dialog, OpensEvent | ClosesAll, "TZRWKNeuForm", "TTolvaWKNeuForm"},
      {"miWKBearbeiten", "Einstellungen", "Wettkampf-Einstellungen bearbeiten",
       Dialog, NeedsEvent | OpensEvent | WithMT | ClosesAll, "TZRWKBearbeitenForm", "TTolvaWKBearbeitenForm"},
      {"miWKLoeschen", "LoeschenDel", "Wettkampf loeschen",
       Dialog, ClosesAll, "TZRWKLoeschenForm", "TTolvaWKLoeschenForm"},
    }},
    {"smbWKWartung", "Wartung", Always, {
      {"miWKSichern", "Sichern", "Wettkampf sichern", Dialog, NeedsEvent, "TOLWKSichernForm"},
      {"miWKWiederherstellen", "Wiederherstellen", "Wettkampf wiederherstellen",
       Dialog, OpensEvent | ClosesAll, "TZRWKWiederherstellenForm", "TTolvaWKWiederherstellenForm"},
      {"miWKKopieren", "Kopieren", "Wettkampf kopieren",
       Dialog, NeedsEvent | ClosesAll, "TZRWKKopierenForm", "TTolvaWKKopierenForm"},
      {"miWKReparieren", "Reparieren", "Wettkampf reparieren",
       SingleList, NeedsEvent | ClosesAll, "TZRRptWKReparierenForm", "TTolvaRptWKReparierenForm"},
    }},
  }};
}

TMenu Meldungen()
{
  return {"miMld", "smMld", "Meldungen", "", NeedsEvent, {
    {"smbMldBearbeiten", "Bearbeiten", Always, {
      {"miMldTeilnehmer", "Meldungen", "Meldungen bearbeiten",
       SingleWork, WithMT, "TZRMldTeilnehmerForm", "TTolvaMldTeilnehmerForm"},
      {"miMldDirekt", "Tagesmeldungen", "Tagesmeldungen hinzufuegen",
       SingleWork, Always, "TZRMldDirektForm", "TTolvaMldDirektForm"},
      {"miMldElite", "Elite-Meldungen verteilen", "Elite-Meldungen verteilen", SingleWork, Always, "TZRMldEliteForm"},
      {"miMldStgCfg", "Startgeld-Einstellungen", "Einstellungen zur Startgeldabrechnung",
       Dialog, Always, "TOLMldStgCfgForm"},
    }},
    {"smbMldImport", "Importieren", Below, {
      {"miMldImport", "Meldungen", "Meldungen importieren", Import, Always, "TZRMldImportForm", "", 2010015},
      {"miMldImportKategorien", "Kategorien", "Kategorien importieren",
       Import, Always, "TZRMldImportKategorienForm", "", 7020001},
      {"miMldImportRangliste", "Rangliste", "Rangliste importieren",
       Import, Always, "TZRMldImportRanglisteForm", "", 2060001},
      {"miMldImportChipNr", "Chipnummern", "Chipnummern importieren",
       Import, FamilyOnly, "TZRMldImportChipnrForm", "", 2220001},
      {"miMldImportFin", "Meldungen - Pirilae-Format", "Meldungen importieren: Spezialformat Finnland - Pirilae",
       Import, FamilyOnly, "TZRMldImportFinForm", "", 2180001},
    }},
    {"smbMldReports", "Berichte - Teilnehmer", Always, {
      {"hd_RptMld", "Meldungen", "", Heading},
      {"miMldRptMeldungenKategorien", "Kategorien", "Meldungen nach Kategorien",
       List, WithMT, "TZRRptMldMeldungenKategorienForm"},
      {"miMldRptMeldungenClubs", "Vereine", "Meldungen nach Vereinen", List, WithMT, "TZRRptMldMeldungenClubsForm"},
      {"miMldRptMeldungenTeilnehmer", "Teilnehmer einzeln", "Meldungen - Teilnehmer einzeln",
       List, WithMT, "TZRRptMldMeldungenTeilnehmerForm"},
      {"hd_RptTz", "Teilnehmerzahlen", "", Heading},
      {"miMldRptTeilnehmerzahlenKategorien", "Kategorien", "Teilnehmerzahlen nach Kategorien",
       List, WithMT, "TZRRptMldTeilnehmerzahlenKatForm"},
      {"miMldRptTeilnehmerzahlenClubs", "Vereine", "Teilnehmerzahlen nach Vereinen",
       List, WithMT, "TZRRptMldTeilnehmerzahlenClubForm"},
      {"hd_RptStg", "Startgelder", "", Heading},
      {"miMldRptStartgeld", "Uebersicht", "Startgelder - Uebersicht", List, Always, "TZRRptMldStartgeldForm"},
      {"miMldRptStartgeldClubs", "Vereine", "Startgelder nach Vereinen", List, WithMT, "TZRRptMldStartgeldClubsForm"},
      {"miMldRptStartgeldTeilnehmer", "Teilnehmer einzeln", "Startgelder nach Teilnehmern",
       List, WithMT, "TZRRptMldStartgeldTeilnehmerForm"},
    }},
    {"smbMldReportsWeitere", "Weitere Berichte", Always, {
      {"miMldRptKategorien", "Kategorien", "Kategorien", SingleList, Always, "TZRRptMldKategorienForm"},
      {"miMldRptClubs", "Vereine", "Vereine", SingleList, Always, "TZRRptMldClubsForm"},
      {"miMldRptAdrClubs", "Adressen Vereine", "Adressen Vereine", SingleList, Always, "TZRRptMldClubAdressenForm"},
      {"miMldRptCheckTeams", "Mannschaften pruefen",
       "Pruefung auf einheitliche Mannschaftsgroesse innerhalb jeder Kategorie",
       SingleList, OnlyTeams, "TZRRptMldCheckTeamsForm"},
    }},
    {"smbMldRptEtappen", "Berichte", Below | OnlyMT},
  }};
}

TMenu Bahnen()
{
  return {"miBahnen", "smBahnen", "Bahnen", "", NeedsEvent, {
    {"smbBahnenBearbeiten", "Bearbeiten", Always, {
      {"miBahnBahnen", "Bahnen", "Bahnen definieren", SingleWork, Always, "TZRBahnBahnenForm", "TTolvaBahnBahnenForm"},
      {"miBahnRegeln", "Regeln", "Regeln definieren", SingleWork, ProductOnly, "", "TTolvaBahnRegelnForm"},
      {"miBahnKategorien", "Kategorien", "Zuordnung Kategorie - Bahn",
       SingleWork, Always, "TZRBahnKategorienForm", "TTolvaBahnKategorienForm"},
      {"miBahnTeilnehmer", "Teilnehmers", "Zuordnung Teilnehmer - Bahn",
       SingleWork, FamilyOnly, "TZRBahnTeilnehmerForm"},
      {"miBahnPosReserv", "Ersatzposten", "Ersatzposten", SingleWork, Always, "TZRBahnPosReservForm"},
    }},
    {"smbBahnenImport", "Importieren", Below, {
      {"miBahnImport", "Bahnen", "Bahnen importieren", Import, Always, "TZRBahnImportForm", "", 3100001},
    }},
    {"smbBahnenReportsAllg", "Berichte", Always, {
      {"miBahnRptBahnen", "Bahnen", "Bahnen", List, Always, "TZRRptBahnBahnenForm", "TTolvaRptBahnBahnenForm"},
      {"miBahnRptPosten", "Postens", "Postens", List, Always, "TZRRptBahnPostenForm", "TTolvaRptBahnPostenForm"},
      {"miBahnRptBahnRegeln", "Regeln", "Regeln", List, ProductOnly, "", "TTolvaRptBahnRegelnForm"},
      {"miBahnRptBahnKategorien", "Kategorien", "Zuordnung Kategorie - Bahn",
       List, Always, "TZRRptBahnKategorienForm", "TTolvaRptBahnKategorienForm"},
      {"miBahnRptBahnTeilnehmer", "Teilnehmers", "Zuordnung Teilnehmer - Bahn",
       List, FamilyOnly, "TZRRptBahnTeilnehmerForm"},
      {"miBahnRptPosReserv", "Ersatzposten", "Ersatzposten", List, Always, "TZRRptBahnPosReservForm"},
    }},
    {"smbBahnenReportsTz", "Teilnehmerzahlen_2", Always, {
      {"miBahnRptBahnenTz", "Bahnen", "Teilnehmerzahlen pro Bahn",
       List, Always, "TZRRptBahnBahnenTzForm", "TTolvaRptBahnBahnenTzForm"},
      {"miBahnRptPostenTz", "Postens", "Teilnehmerzahlen pro Posten",
       List, Always, "TZRRptBahnPostenTzForm", "TTolvaRptBahnPostenTzForm"},
      {"miBahnRptBahnenPostenKat", "Bahnen/Kategorien pro Posten", "Bahnen/Kategorien pro Posten",
       List, Always, "TZRRptBahnPostenKatForm", "TTolvaRptBahnPostenKatForm"},
    }},
    {"smbBahnenReportsPosbes", "Postenbeschreibungen", Below | Hidden, {
      {"miBahnPosbesBahnen", "Bahnen", "Postenbeschreibungen nach Bahnen", Nothing},
      {"miBahnPosbesKategorien", "Kategorien", "Postenbeschreibungen nach Kategorien", Nothing},
      {"miBahnPosbesTeilnehmer", "Teilnehmers", "Postenbeschreibungen pro Teilnehmer", Nothing},
      {"miBahnPosbesPostennetz", "Postennetz", "Postenbeschreibungen nach Posten", Nothing},
    }},
  }};
}

TMenu Startliste()
{
  return {"miStl", "smStl", "Startliste", "", NeedsEvent, {
    {"smbStlOrganisation", "Organisation", Always, {
      {"miStlOrganisationKategorien", "Kategorien", "Startlisten-Organisation nach Kategorien",
       SingleWork, Always, "TZRStlOrganisationKatForm", "TTolvaStlOrganisationKatForm"},
      {"miStlOrganisationBahnen", "Bahnen", "Startlisten-Organisation nach Bahnen",
       SingleWork, Always, "TZRStlOrganisationBahnForm", "TTolvaStlOrganisationBahnForm"},
      {"miStlOrganisationClubs", "Vereine", "Startlisten-Organisation nach Vereinen",
       SingleWork, Always, "TZRStlOrganisationClubForm"},
    }},
    {"smbStlErstellen", "Erstellen", Always, {
      {"miStlErstellenKategorien", "Kategorien", "Startliste erstellen nach Kategorien",
       SingleWork, Always, "TZRStlErstellenKatForm"},
      {"miStlErstellenBahnen", "Bahnen", "Startliste erstellen nach Bahnen",
       SingleWork, Always, "TZRStlErstellenBahnForm"},
    }},
    {"smbStlJagdstart", "Jagdstart", Below | OnlyMT, {
      {"miStlJagdstart", "Kategorien", "Jagdstart erstellen nach Kategorien",
       SingleWork, Always, "TZRStlJagdstartForm"},
      {"miStlJagdstartBahnen", "Bahnen", "Jagdstart erstellen nach Bahnen",
       SingleWork, Always, "TZRStlJagdstartBahnenForm"},
    }},
    {"smbStlReports", "Startlisten-Berichte", Always, {
      {"miRptStlKategorien", "Kategorien", "Startliste nach Kategorien",
       List, WithMT, "TZRRptStlKategorienForm", "TTolvaRptStlKategorienForm"},
      {"miRptStlBahnen", "Bahnen", "Startliste nach Bahnen",
       List, WithMT, "TZRRptStlBahnenForm", "TTolvaRptStlBahnenForm"},
      {"miRptStlClubs", "Vereine", "Startliste nach Vereinen",
       List, WithMT, "TZRRptStlClubsForm", "TTolvaRptStlClubsForm"},
      {"miRptStlTeilnehmer", "Teilnehmer einzeln", "Startliste nach Teilnehmern",
       List, WithMT, "TZRRptStlTeilnehmerForm", "TTolvaRptStlTeilnehmerForm"},
      {"miRptStlStartzeiten", "Startzeiten", "Startliste nach Startzeiten",
       List, Always, "TZRRptStlStartzeitenForm", "TTolvaRptStlStartzeitenForm"},
    }},
    {"smbStlRptEtappen", "Berichte", Below | OnlyMT},
  }};
}

TMenu Wettkampftag()
{
  return {"miZiel", "smZiel", "Wettkampftag", "", NeedsEvent, {
    {"smbZielChips", "Chips", Always, {
      {"miZielChipsLesen", "Chips einlesen", "Chips einlesen",
       Work, Always, "TZRZielChipsLesenForm", "TTolvaZielChipsLesenForm"},
      {"miZielChipsLesenId", "Chips einlesen - Registration", "Chips einlesen - Registration",
       Work, NeedsNoTeams, "TZRZielChipsLesenIdForm", "TTolvaZielChipsLesenIdForm"},
      {"miZielChipsAuswerten", "Chips auswerten", "Chips auswerten",
       SingleWork, Always, "TZRZielChipsAuswertenForm", "TTolvaZielChipsAuswertenForm"},
      {"miZielSIStationenAuswerten", "SI-Stationen auswerten", "SI-Stationen auswerten",
       SingleWork, OnlySI, "TZRZielSIStationenAuswertenForm"},
      {"miZielLogDateien", "Log-Dateien", "Log-Dateien einlesen",
       SingleWork, Always, "TZRZielLogDateienForm", "TTolvaZielLogDateienForm"},
      {"miZielBackupCS", "Lesegeraet-Backup", "Lesegeraet-Backup einlesen",
       SingleWork, Always, "TZRZielBackupCSForm", "TTolvaZielBackupCSForm"},
      {"miZielChipReaderServer", "Chip Reader Server", "Servermodul fuer Chip Reader Clients",
       SingleWork, Always, "TZRZielChipReaderServerForm", "TTolvaZielChipReaderServerForm"},
    }},
    {"smbZielReports", "Berichte", Always, {
      {"miZielReportsPruefen", "Fehlende Teilnehmer", "Fehlende Teilnehmer",
       SingleList, Always, "TZRRptZielReportsPruefenForm"},
      {"miZielReportsProtokoll", "Zielprotokoll", "Zielprotokoll",
       SingleList, Always, "TZRRptZielReportsProtokollForm"},
      {"miZielReportsNC", "Teilnehmer ohne Wertung", "Teilnehmer ohne Wertung",
       SingleList, Always, "TZRRptZielReportsNCForm"},
      {"miRptZielChips", "Chips", "Bericht ueber ausgewaehlte Chips",
       SingleList, Always, "TZRRptZielChipsForm", "TTolvaRptZielChipsForm"},
      {"miRptZielChipsSchnellwertungAuswahl", "Schnellwertung", "Schnellwertungs-Abschnitte drucken mit Auswahl",
       SingleList, Always, "TZRRptZielChipsSchnellwertungAuswahlForm", "TTolvaRptZielChipsSchnellwertungAuswahlForm"},
      {"miRptZielChipsPruefstempel", "Pruefstempels", "Pruefstempel ueberpruefen",
       SingleList, OnlySI, "TZRRptZielChipsPruefStempelForm", "TTolvaRptZielChipsPruefStempelForm"},
      {"miRptZielChipsFehlstempel", "Fehlstempel", "Bericht mit allen Fehlstempeln",
       SingleList, FamilyOnly, "TZRRptZielChipsFehlstempelForm"},
      {"miRptZielchipsEmit99", "Emit Code 99", "Emit Code 99",
       SingleList, OnlyEmit, "TZRRptZielChipsEmit99Form", "TTolvaRptZielChipsEmit99Form"},
      {"miRptZielTeamStempelDiff", "Team-Stempels", "Liste der Stempel ueber der maximalen Differenz",
       SingleList, ProductOnly, "", "TTolvaRptZielTeamStempelDiffForm"},
    }},
    {"smbZielSpezial", "Spezialfunktionen", Always, {
      {"miZielZeitenEingeben", "Zeiten eingeben", "Zielzeiten, Disqualifikationen, usw. manuell eingeben",
       SingleWork, Always, "TZRZielZeitnahmeManuellForm"},
      {"miRptZielSIStationenNotStarted", "Nicht gestartete", "Nicht gestartete Teilnehmer ermitteln",
       SingleWork, Always, "TZRRptZielSIStationenNotStartedForm"},
      {"miZielStartBreak", "Start-Unterbrechung", "Start-Unterbrechung",
       SingleWork, Always, "TZRRptZielStartBreakForm"},
      {"miZielVoidLegs", "Teilstrecken annullieren", "Teilstrecken annullieren",
       SingleWork, FamilyOnly, "TZRZielVoidLegsForm"},
      {"miRptZielMaximalZeitPruefen", "Maximalzeit", "Teilnehmer ueber der Maximalzeit aus der Wertung nehmen",
       SingleWork, FamilyOnly, "TZRRptZielMaximalZeitPruefenForm"},
      {"miZielPreise", "Siegerehrung", "Siegerehrung", SingleWork, Always, "TZRZielPreiseForm"},
    }},
  }};
}

TMenu Ergebnisse()
{
  return {"miErg", "smErg", "Ergebnisse", "", NeedsEvent, {
    {"smbErgVorl", "Vorlaeufiges Ergebnis", Always, {
      {"miRptErgKatVorl", "Kategorien", "Vorlaeufiges Ergebnis nach Kategorien",
       List, WithMT, "TZRRptErgKategorienForm", "TTolvaRptErgKategorienForm", 5500001},
      {"miRptErgBahnenVorl", "Bahnen", "Vorlaeufiges Ergebnis nach Bahnen",
       List, WithMT, "TZRRptErgBahnenForm", "TTolvaRptErgBahnenForm", 5500011},
    }},
    {"smbErgOffz", "Offizielles Ergebnis", Below, {
      {"miRptErgKatOffz", "Kategorien", "Ergebnis nach Kategorien",
       List, WithMT, "TZRRptErgKategorienForm", "TTolvaRptErgKategorienForm", 5500003},
      {"miRptErgBahnenOffz", "Bahnen", "Ergebnis nach Bahnen",
       List, WithMT, "TZRRptErgBahnenForm", "TTolvaRptErgBahnenForm", 5500013},
      {"miRptErgClubsOffz", "Vereine", "Ergebnis nach Vereinen",
       List, WithMT, "TZRRptErgClubsForm", "TTolvaRptErgClubsForm", 5500021},
      {"miRptErgNationenOffz", "Nationen", "Ergebnis nach Nationen",
       List, WithMT, "TZRRptErgNationenForm", "TTolvaRptErgNationenForm", 5500024},
      {"miRptErgRegionenOffz", "Regionen", "Ergebnis nach Regionen",
       List, WithMT, "TZRRptErgNationenForm", "TTolvaRptErgNationenForm", 5500025},
      {"miRptErgTeilnOffz", "Teilnehmers", "Ergebnis - Teilnehmer einzeln",
       List, WithMT, "TZRRptErgTeilnehmerForm", "TTolvaRptErgTeilnehmerForm", 5500031},
    }},
    {"smbErgSplit", "Zwischenzeiten", Always, {
      {"miRptErgKatSplit", "Kategorien", "Zwischenzeiten nach Kategorien",
       List, Always, "TZRRptErgKategorienForm", "TTolvaRptErgKategorienForm", 5500004},
      {"miRptErgBahnenSplit", "Bahnen", "Zwischenzeiten nach Bahnen",
       List, Always, "TZRRptErgBahnenForm", "TTolvaRptErgBahnenForm", 5500014},
      {"miRptErgClubsSplit", "Vereine", "Zwischenzeiten nach Vereinen",
       List, Always, "TZRRptErgClubsForm", "TTolvaRptErgClubsForm", 5500022},
      {"miRptErgTeilnSplit", "Teilnehmers", "Zwischenzeiten - Teilnehmer einzeln",
       List, Always, "TZRRptErgTeilnehmerForm", "TTolvaRptErgTeilnehmerForm", 5500032},
    }},
    {"smbErgFp", "Funkpostens", Below | FamilyOnly, {
      {"miRptErgKatFp", "Kategorien", "Funkzeiten nach Kategorien",
       List, Always, "TZRRptErgKategorienForm", "", 5500010},
      {"miRptErgBahnenFp", "Bahnen", "Funkzeiten nach Bahnen", List, Always, "TZRRptErgBahnenForm", "", 5500019},
    }},
    {"smpErgEtappen", "Berichte", Below | OnlyMT},
    {"smbErgPresse", "Presse-Ergebnis", Always, {
      {"miRptErgClubsPresse", "Vereine", "Presse-Ergebnis nach Vereinen",
       List, WithMT, "TZRRptErgClubsPresseForm", "TTolvaRptErgClubsPresseForm", 5500026},
      {"miRptErgNationenPresse", "Nationen", "Presse-Ergebnis nach Nationen",
       List, WithMT, "TZRRptErgNationenForm", "TTolvaRptErgNationenForm", 5500027},
      {"miRptErgRegionenPresse", "Regionen", "Presse-Ergebnis nach Regionen",
       List, WithMT, "TZRRptErgNationenForm", "TTolvaRptErgNationenForm", 5500028},
    }},
    {"smbErgSieger", "Liste der Sieger", Below, {
      {"miRptErgKatSieger", "Kategorien", "Sieger pro Kategorie",
       List, WithMT, "TZRRptErgKatSiegerForm", "TTolvaRptErgKatSiegerForm", 5500006},
      {"miRptErgBahnenSieger", "Bahnen", "Sieger pro Bahn",
       List, WithMT, "TZRRptErgBahnenSiegerForm", "TTolvaRptErgBahnenSiegerForm", 5500016},
    }},
    {"smbErgRogaine", "Rogaining", Below | ProductOnly | OnlyRogaine, {
      {"miRptErgRogaine", "Gesamtergebnis", "Sieger pro Kategorie",
       List, Always, "", "TTolvaRptErgRogaineForm", 5500035},
    }},
    {"smbErgLive", "Live-Ergebnisse", Always, {
      {"miErgLiveShow", "Anzeigen", "Alle Live-Ergebnisse anzeigen",
       Own, OnlyWithoutLive | NeedsStoredLive, "TZRRptErgLiveKategorienForm", "TTolvaRptErgLiveKategorienForm"},
      {"miErgLiveClose", "Schliessen", "Alle Live-Ergebnisse schliessen und das Layout speichern",
       Own, OnlyWithLive, "TZRRptErgLiveKategorienForm", "TTolvaRptErgLiveKategorienForm"},
      {"miErgLiveAdd", "Hinzufuegen", "Neues Live-Ergebnis hinzufuegen",
       List, Always, "TZRRptErgLiveKategorienForm", "TTolvaRptErgLiveKategorienForm", 5530001},
    }},
    {"smbErgSpezial", "Spezialfunktionen", Below, {
      {"miErgDruckService", "Druck-Service", "Automatischer Ergebnis Druck-Service",
       SingleWork, Always, "TZRRptErgDruckServiceForm", "TTolvaRptErgDruckServiceForm"},
      {"miRptErgStatistik", "Statistik", "Statistik", SingleList, WithMT, "TZRRptErgStatistikForm"},
      {"miRptErgKatJagdstart", "Jagdstart-Ergebnis", "Ergebnis im Jagdstart bei Punktewertung",
       List, OnlyMT | NeedsJagdstart, "TZRRptErgKatJagdstartForm", "", 5500007},
      {"miErgAnullieren", "Kategorien annullieren", "Kategorien annullieren", Dialog, Always, "TZRErgAnullierenForm"},
    }},
  }};
}

TMenu Speaker()
{
  return {"miSpeaker", "smSpeaker", "Speaker", "", NeedsEvent | FamilyOnly, {
    {"smbSpOnline", "Online-Stempels", Always, {
      {"miSpFunkposten", "Funkpostens", "Funkposten definieren", SingleWork, Always, "TZRSpFunkpostenForm"},
      {"miSpMonOnlineServer", "Online-Monitor Server", "Online-Monitor Server",
       SingleWork, Always, "TZRSpMonOnlineServerForm"},
      {"miSpMonOnlineClient", "Online-Monitor Client", "Online-Monitor Client",
       Work, Always, "TZRSpMonOnlineClientForm"},
      {"miSpMonOnlineClientIP", "Online-Monitor Client Web", "Online-Monitor Client Web",
       Work, Always, "TZRSpMonOnlineClientIPForm"},
      {"miSpMonOnlineClientTCP", "Online-Monitor Client TCP", "Online-Monitor Client TCP",
       SingleWork, Always, "TZRSpMonOnlineClientTCPForm"},
      {"mispMonManuell", "Manuelle Eingabe", "Zwischenzeiten manuell eingeben",
       SingleWork, Always, "TZRSpMonManuellForm"},
      {"miSpPunchUpdate", "Online-Stempel Abgleich", "Online-Stempel Abgleich",
       SingleWork, Always, "TZRSpPunchUpdateForm"},
    }},
    {"smbSpSpeaker", "Speaker", Always, {
      {"miSpSpeaker", "Speaker Unterstuetzung", "Speaker Unterstuetzung", Work, Always, "TZRSpSpeakerForm"},
      {"miSpPrewarn", "Vorwarnung", "Vorwarnung", Work, Always, "TZRSpPrewarnForm"},
      {"miSpErgKat", "Zwischenergebnis", "Zwischenergebnis nach Kategorien",
       List, Always, "TZRRptErgSpKategorienForm", "", 6120001},
    }},
    {"smbSpSpezial", "Spezialfunktionen", Always, {
      {"miSpDisplay", "Anzeigetafel", "Anzeigetafel", Work, Always, "TZRSpDisplayForm"},
      {"miSpBiografie", "Biografien", "Biografien", SingleWork, Always, "TZRSpBiografieForm"},
      {"miSpBioImport", "Biografien importieren", "Biografien importieren",
       Import, Always, "TZRSpBioImportForm", "", 6090001},
    }},
  }};
}

TMenu Zeitnahme()
{
  return {"miZielZeitnahme", "smZielZeitnahme", "Zeitnahme", "", NeedsEvent | FamilyOnly, {
    {"smbZeitnahmeManuell", "Manuell", Always, {
      {"miZielZeitnahmeManuell", "Manuelle Eingabe", "Zielzeiten, Disqualifikationen, usw. manuell eingeben",
       SingleWork, Always, "TZRZielZeitnahmeManuellForm"},
      {"miZielZeitnahmePCUhr", "PC-Uhr", "Zeitnahme (PC-Uhr)", Work, Always, "TZRZielZeitnahmePCUhrForm"},
    }},
    {"smbZeitnahmeAuto", "Automatisch", Always, {
      {"miZielZeitnahmeSI", "SportIdent", "Zeitnahme (SportIdent)", Work, OnlySI, "TZRZielZeitnahmeSIForm"},
      {"miZielZeitnahmeEmit", "Emit", "Zeitnahme (Emit)", Work, OnlyEmit, "TZRZielZeitnahmeEmitForm"},
      {"miZielZeitnahmeMG", "MicroGate", "Zeitnahme (MicroGate)", Nothing},
      {"miZielZeitnahmeAlge", "Alge", "Zeitnahme (Alge)", Nothing},
      {"miZielZeitnahmeNetzwerkUpdate", "Netzwerk-Update", "Zeitnahme - Netzwerk-Update",
       List, Always, "TZRZielZeitnahmeNetzwerkUpdateForm"},
    }},
  }};
}

TMenu Web()
{
  return {"miWeb", "smWeb", "Web", "Up- und Downloads zu bekannten Web-Services (z.B. Eventor)", NeedsEvent | FamilyOnly, {
    {"mpPortale", "Web-Services", Always},
    {"mpEventor", "Eventor", Always, {
      {"miEventorCfg", "Einstellungen", "Verbindung mit Eventor definieren", Dialog, ClosesAll, "TOLEventorCfgForm"},
      {"miEventorDownloadKat", "Kategorien", "Kategorien von Eventor herunterladen und importieren",
       Import, Assigned, "TOLEventorDownloadKatForm", "", 83020001},
      {"miEventorDownloadMld", "Meldungen", "Meldungen von Eventor herunterladen und importieren",
       Import, Assigned, "TZREventorDownloadMldForm", "", 83030001},
      {"miEventorDownloadRank", "Rangliste", "Ranglistenpunkte von Eventor herunterladen und importieren",
       NotAvailable},
      {"miEventorUploadStl", "Startliste", "Startliste zu Eventor hochladen",
       List, Assigned, "TZRRptEventorUploadStlForm"},
      {"miEventorUploadErg", "Ergebnis", "Ergebnis zu Eventor hochladen",
       List, Assigned, "TZRRptEventorUploadErgForm", "", 5500004},
      {"miEventorDownloadArchivClub", "Vereine", "Vereine von Eventor herunterladen und ins Archiv importieren",
       Import, Assigned | IntoArchiv | NeedsEventor, "TOLEventorDownloadArchivClubsForm", "", 83040001},
      {"miEventorDownloadArchivTeiln", "Teilnehmers", "Teilnehmer von Eventor herunterladen und ins Archiv importieren",
       Import, Assigned | IntoArchiv | NeedsEventor, "TOLEventorDownloadArchivTeilnForm", "", 83050001},
    }},
    {"mpOris", "ORIS", Always, {
      {"miOrisCfg", "Einstellungen", "Verbindung mit ORIS definieren", Dialog, ClosesAll, "TOLOrisCfgForm"},
      {"miOrisDownloadKat", "Kategorien", "Kategorien von ORIS herunterladen und importieren",
       Import, Assigned, "TOLOrisDownloadKatForm", "", 83220001},
      {"miOrisDownloadMld", "Meldungen", "Meldungen von ORIS herunterladen und importieren",
       Import, Assigned, "TZROrisDownloadMldForm", "", 83230001},
      {"miOrisDownloadRank", "Rangliste", "Ranglistenpunkte von ORIS herunterladen und importieren",
       Import, Assigned, "TZROrisDownloadRankForm", "", 83260001},
      {"miOrisImportStlJugend", "Jugend-Auslosung", "CSOS-Auslosung Jugend importieren",
       Import, Assigned, "TZROrisImportStlJugendForm", "", 83270001},
      {"miOrisDownloadArchivClub", "Vereine", "Vereine von ORIS herunterladen und ins Archiv importieren",
       Import, Assigned | IntoArchiv, "TOLOrisDownloadArchivClubsForm", "", 83240001},
      {"miOrisDownloadArchivTeiln", "Teilnehmers", "Teilnehmer von ORIS herunterladen und ins Archiv importieren",
       Import, Assigned | IntoArchiv, "TOLOrisDownloadArchivTeilnForm", "", 83250001},
    }},
    {"mpOResults", "OResults", Always, {
      {"miOResultsCfg", "Einstellungen", "", Dialog, ClosesAll, "TOLOresultsCfgForm"},
      {"miOResultsUploadStl", "Startliste", "", List, Assigned, "TZRRptOResultsUploadStlForm"},
      {"miOResultsUploadErg", "Ergebnis", "", List, Assigned, "TZRRptOResultsUploadErgForm", "", 5500004},
      {"miOResultsUploadSpErg", "Live-Ergebnisse", "", List, Assigned, "TZRRptOResultsUploadSpErgForm", "", 6120001},
      {"miOResultsUploadSpFunkposten", "Funkpostens", "", List, Assigned, "TZRRptOResultsUploadFpForm"},
      {"miOResultsUploadPunches", "Online-Stempels", "", SingleWork, Assigned, "TZRRptOResultsUploadPunchesForm"},
    }},
    {"mpolEvents", "ol-events", Always, {
      {"miolEventsCfg", "Einstellungen", "", Dialog, ClosesAll, "TOLolEventsCfgForm"},
      {"miolEventsDownloadKat", "Kategorien", "", Import, Assigned, "TOLolEventsDownloadKatForm", "", 83320001},
      {"miolEventsDownloadMld", "Meldungen", "", Import, Assigned, "TZRolEventsDownloadMldForm", "", 83330001},
      {"miolEventsUploadStl", "Startliste", "", List, Assigned, "TZRRptolEventsUploadStlForm"},
      {"miolEventsUploadErg", "Ergebnis", "", List, Assigned, "TZRRptolEventsUploadErgForm", "", 5500004},
      {"miolEventsUploadSpErg", "Live-Ergebnisse", "", List, Assigned, "TZRRptolEventsUploadSpErgForm", "", 6120001},
      {"miolEventsUploadSpFunkposten", "Funkpostens", "", List, Assigned, "TZRRptolEventsUploadFpForm"},
    }},
    {"mpSICenter", "SportIdent Center", Always, {
      {"miSICenterCfg", "Einstellungen", "Verbindung mit SportIdent Center definieren",
       Dialog, ClosesAll, "TOLSICenterCfgForm"},
      {"miSICenterUploadStl", "Startliste", "Startliste zu SportIdent Center hochladen", NotAvailable},
      {"miSICenterUploadErg", "Ergebnis", "Ergebnis zu SportIdent Center hochladen",
       List, Assigned, "TZRRptSICenterUploadErgForm", "", 5500004},
      {"miSICenterUploadSpErg", "Live-Ergebnisse", "Zwischenzeiten von Funkposten zu SportIdent Center hochladen",
       NotAvailable},
    }},
    {"mpLiveResultat", "LiveResultat", Below | Hidden, {
      {"miLiveResultatUploadStl", "Startliste", "Startliste zu LiveResultat hochladen", NotAvailable},
      {"miLiveResultatUploadErg", "Ergebnis", "Ergebnis zu LiveResultat hochladen", NotAvailable},
    }},
  }};
}

TMenu Extras()
{
  return {"miExtras", "smExtras", "Extras", "", Always, {
    {"smbExtrasImport", "Importieren", Always, {
      {"miImportKategorien", "Kategorien", "Kategorien importieren",
       Import, NeedsEvent, "TZRImportKategorienForm", "", 7020001},
      {"miImportClubs", "Vereine", "Vereine importieren", Import, NeedsEvent, "TZRImportClubsForm", "", 7030001},
      {"miImportTeilnehmer", "Teilnehmers", "Teilnehmer importieren",
       Import, NeedsEvent, "TZRImportTeilnehmerForm", "", 7040001},
    }},
    {"smbExtrasSpezial", "Spezialfunktionen", Always, {
      {"miExtrasReports", "Berichts-Layouts", "Berichts-Layouts verwalten",
       SingleWork, Always, "TOLExtrasReportsForm"},
      {"miExtrasQMMigrate", "Ravont V10", "Wettkampf aus Ravont V10 migrieren", Dialog, ClosesAll, "TZRQMMigrateForm",
       "TTolvaQMMigrateForm"},
    }},
  }};
}

TMenu Archiv()
{
  return {"miArchiv", "smArchiv", "Archiv", "", Always, {
    {"smbArchiv", "Archiv", Always, {
      {"miArchivAuswaehlen", "Auswaehlen", "Archiv auswaehlen", Dialog, ClosesAll, "TOLArchivAuswaehlenForm"},
      {"miArchivNeu", "Neu", "Neues Archiv anlegen", Dialog, ClosesAll, "TOLArchivNeuForm"},
      {"miArchivBearbeiten", "Bearbeiten", "Archiv bearbeiten", SingleWork, NeedsArchiv, "TOLArchivBearbeitenForm"},
      {"miArchivLoeschen", "LoeschenDel", "Archiv loeschen", Dialog, ClosesAll, "TOLArchivLoeschenForm"},
    }},
    {"smbArchivWartung", "Wartung", Below, {
      {"miArchivSichern", "Sichern", "Archiv sichern", Dialog, NeedsArchiv, "TOLArchivSichernForm"},
      {"miArchivWiederherstellen", "Wiederherstellen", "Archiv wiederherstellen",
       Dialog, ClosesAll, "TOLArchivWiederherstellenForm"},
      {"miArchivReparieren", "Reparieren", "Archiv reparieren",
       SingleList, NeedsArchiv | ClosesAll, "TOLRptArchivReparierenForm"},
    }},
    {"smbArchivReports", "Berichte", NeedsArchiv, {
      {"hd_RptArchivTeiln", "Teilnehmers", "", Heading},
      {"miRptArchivTeilnKategorien", "Kategorien", "Teilnehmer nach Kategorien",
       List, Always, "TOLRptArchivTeilnKategorienForm"},
      {"miRptArchivTeilnClubs", "Vereine", "Teilnehmer nach Vereinen", List, Always, "TOLRptArchivTeilnClubsForm"},
      {"miRptArchivTeilnehmer", "Teilnehmer einzeln", "Teilnehmer einzeln",
       List, Always, "TOLRptArchivTeilnehmerForm"},
      {"hd_RptArchivTz", "Teilnehmerzahlen_2", "", Heading},
      {"miRptArchivTeilnehmerzahlenKat", "Kategorien", "Ar_Teilnehmerzahlen nach Kategorien",
       List, Always, "TOLRptArchivTeilnehmerzahlenKatForm"},
      {"miRptArchivTeilnehmerzahlenClub", "Vereine", "Ar_Teilnehmerzahlen nach Vereinen",
       List, Always, "TOLRptArchivTeilnehmerzahlenClubForm"},
      {"hd_RptArchivWeitere", "Weitere Berichte", "", Heading},
      {"miRptArchivKategorien", "Kategorien", "Kategorien", List, Always, "TOLRptArchivKategorienForm"},
      {"miRptArchivClubs", "Vereine", "Vereine", List, Always, "TOLRptArchivClubsForm"},
      {"miRptArchivAdrClubs", "Adressen Vereine", "Adressen Vereine", List, Always, "TOLRptArchivClubAdressenForm"},
    }},
    {"smbArchivImport", "Importieren", NeedsArchiv, {
      {"miArchivImportTeilnehmer", "Teilnehmers", "Teilnehmer importieren",
       Import, Always, "TOLArchivImportTeilnehmerForm", "", 8100001},
      {"miArchivImportKategorien", "Kategorien", "Kategorien importieren",
       Import, Always, "TOLArchivImportKategorienForm", "", 8110001},
      {"miArchivImportClubs", "Vereine", "Vereine importieren",
       Import, Always, "TOLArchivImportClubsForm", "", 8120001},
    }},
    {"smbArchivSpezial", "Spezialfunktionen", Below | NeedsArchiv | NeedsEvent, {
      {"miArchivKatKopieren", "Kategorien kopieren", "Kategorien vom Archiv in den Wettkampf kopieren",
       SingleList, ClosesAll, "TZRRptArchivKatKopierenForm"},
      {"miArchivClubKopieren", "Vereine kopieren", "Vereine vom Archiv in den Wettkampf kopieren",
       SingleList, ClosesAll, "TZRRptArchivClubKopierenForm"},
      {"miArchivWKUpdate", "Aktualisieren vom Wettkampf", "Archiv aktualisieren vom Wettkampf",
       SingleWork, Always, "TZRArchivWKUpdateForm"},
    }},
  }};
}

TMenu Einstellungen()
{
  return {"miCfg", "smCfg", "Einstellungen", "", InTitle, {
    {"smbCfg", "Einstellungen", Always, {
      {"miCfgLanguage", "Sprache", "Sprache der Benutzeroberflaeche einstellen", Dialog, ClosesAll, "TMLSelectForm"},
      {"miCfgSettingsPath", "Programm-Ordners", "Ordner definieren fuer Programm-Einstellungen und Daten",
       Dialog, ClosesAll, "TOLCfgSettingsPathForm"},
      {"miCfgStdFormat", "Anzeige-Formate", "Einheitliche Formate setzen fuer Berichte und Arbeitsfenster",
       Dialog, ClosesAll, "TOLCfgFormatForm"},
      {"miCfgMLOverride", "Extrafelder", "Bezeichnungen fuer die Extrafelder definieren",
       Dialog, ClosesAll, "TMLOverrideForm"},
      {"miCfgUI", "Benutzeroberflaeche", "Erscheinungsbild der Benutzeroberflaeche einstellen\\\\nz.B. Schriftart",
       Dialog, ClosesAll, "TOLCfgUIForm"},
    }},
  }};
}

TMenu Hilfe()
{
  return {"miHilfe", "smHilfe", "Hilfe", "Hilfe- und Online-Funktionen", InTitle, {
    {"smbHilfe", "Hilfe", Always, {
      {"miHilfeInhalt", "Programm-Hilfe", "Lokale Hilfe-Datei", Own},
      {"miHilfeDemos", "Demos wiederherstellen", "Demo-Wettkaempfe in den aktuellen Wettkampf-Ordner kopieren",
       Own, ClosesAll},
      {"miHilfeWWW", "Brenvold online", "", Own},
      {"miHilfeUpdate", "Nach Updates suchen", "", Own},
      {"miHilfeInfo", "Information", "", Dialog, Always, "TOLInfoForm"},
    }},
  }};
}
} // namespace

const QList<TMenu> &MainMenus()
{
  static const QList<TMenu> menus = {
    Wettkampf(), Meldungen(), Bahnen(), Startliste(), Wettkampftag(), Ergebnisse(), Speaker(), Zeitnahme(), Web(),
    {"miSpeakerTolva", "", "Speaker", "", NeedsEvent | ProductOnly},
    Extras(), Archiv(),
    {"miExit", "", "Beenden", "Programm beenden", Always},
    Einstellungen(), Hilfe()};
  return menus;
}

const QList<TReportDef> &ReportDefs()
{
  static const QList<TReportDef> reports = {
    {2010015, "miMldImport", SingleList, Always, "TZRRptMldImportForm"},
    {2060001, "miMldImportRangliste", SingleList, Always, "TZRRptMldImportRanglisteForm"},
    {2170001, "miMldElite", SingleList, Always, "TZRRptMldEliteForm"},
    {2170002, "miMldElite", SingleList, Always, "TZRRptMldEliteVerteilenForm"},
    {2180001, "miMldImportFin", SingleList, Always, "TZRRptMldImportFinForm"},
    {2220001, "miMldImportChipNr", SingleList, Always, "TZRRptMldImportChipnrForm"},
    {3100001, "miBahnImport", SingleList, Always, "TZRRptBahnImportForm",
     "TTolvaRptBahnImportForm"},
    {4010001, "miStlOrganisationKategorien", SingleList, Anew, "TZRRptStlOrganisationKatForm",
     "TTolvaRptStlOrganisationKatForm"},
    {4010002, "miStlOrganisationKategorien", SingleList, Anew, "TZRRptStlOrganisationKatPruefenForm"},
    {4030001, "miStlOrganisationBahnen", SingleList, Anew, "TZRRptStlOrganisationBahnForm"},
    {4030002, "miStlOrganisationBahnen", SingleList, Anew, "TZRRptStlOrganisationBahnPruefenForm"},
    {4060001, "miStlOrganisationClubs", SingleList, Anew, "TZRRptStlOrganisationClubForm"},
    {4070001, "miStlErstellenKategorien", SingleList, Anew, "TZRRptStlErstellenKatPruefenForm"},
    {4080001, "miStlErstellenBahnen", SingleList, Anew, "TZRRptStlErstellenBahnPruefenForm"},
    {4120001, "miStlJagdstart", SingleList, Anew, "TZRRptStlJagdstartForm"},
    {4120002, "miStlJagdstart", SingleList, Anew, "TZRRptStlJagdstartPruefenForm"},
    {4120003, "miStlJagdstart", SingleWork, Anew, "TZRRptStlJagdstartBerechnenForm"},
    {4130001, "miStlJagdstartBahnen", SingleList, Anew, "TZRRptStlJagdstartBahnenForm"},
    {4130002, "miStlJagdstartBahnen", SingleList, Anew, "TZRRptStlJagdstartBahnenPruefenForm"},
    {4130003, "miStlJagdstartBahnen", SingleWork, Anew, "TZRRptStlJagdstartBahnenBerechnenForm"},
    {5070005, "miZielChipsAuswerten", SingleList, Anew, "TZRRptZielChipsCodeKontrolleForm"},
    {5070006, "miZielChipsAuswerten", SingleList, Anew, "TZRRptZielChipsPostenWertenForm",
     "TTolvaRptZielChipsPostenWertenForm"},
    {5090001, "miZielSIStationenAuswerten", List, Always, "TZRRptZielSIStationenStempelForm"},
    {5090002, "miZielSIStationenAuswerten", List, Always, "TZRRptZielSIStationenForm"},
    {5120001, "miZielVoidLegs", SingleList, Always, "TZRRptZielVoidLegsForm"},
    {5160001, "miZielPreise", SingleList, Anew, "TZRRptZielPreiseForm",
     "TTolvaRptZielPreiseForm"},
    {6030001, "miSpFunkposten", SingleList, Anew, "TZRRptSpFunkpostenForm"},
    {6080001, "miSpBiografie", SingleList, Always, "TZRRptSpBiografieForm"},
    {6090001, "miSpBioImport", SingleList, Always, "TZRRptSpBioImportForm"},
    {7020001, "miImportKategorien", SingleList, Always, "TZRRptImportKategorienForm"},
    {7030001, "miImportClubs", SingleList, Always, "TZRRptImportClubsForm"},
    {7040001, "miImportTeilnehmer", SingleList, Always, "TZRRptImportTeilnehmerForm"},
    {8100001, "miArchivImportTeilnehmer", SingleList, Always, "TOLRptArchivImportTeilnehmerForm"},
    {8110001, "miArchivImportKategorien", SingleList, Always, "TOLRptArchivImportKategorienForm"},
    {8120001, "miArchivImportClubs", SingleList, Always, "TOLRptArchivImportClubsForm"},
    {83020001, "miEventorDownloadKat", SingleList, Always, "TZRRptEventorDownloadKatForm"},
    {83030001, "miEventorDownloadMld", SingleList, Always, "TZRRptEventorDownloadMldForm"},
    {83040001, "miEventorDownloadArchivClub", SingleList, Always, "TOLRptEventorDownloadArchivClubsForm"},
    {83050001, "miEventorDownloadArchivTeiln", SingleList, Always, "TOLRptEventorDownloadArchivTeilnForm"},
    {83220001, "miOrisDownloadKat", SingleList, Always, "TZRRptOrisDownloadKatForm"},
    {83230001, "miOrisDownloadMld", SingleList, Always, "TZRRptOrisDownloadMldForm"},
    {83240001, "miOrisDownloadArchivClub", SingleList, Always, "TOLRptOrisDownloadArchivClubsForm"},
    {83250001, "miOrisDownloadArchivTeiln", SingleList, Always, "TOLRptOrisDownloadArchivTeilnForm"},
    {83260001, "miOrisDownloadRank", SingleList, Always, "TZRRptOrisDownloadRankForm"},
    {83270001, "miOrisImportStlJugend", SingleList, Always, "TZRRptOrisImportStlJugendForm"},
    {83320001, "miolEventsDownloadKat", SingleList, Always, "TZRRptolEventsDownloadKatForm"},
    {83330001, "miolEventsDownloadMld", SingleList, Always, "TZRRptolEventsDownloadMldForm"},
  };
  return reports;
}
// clang-format on
