#include "imports/TeilnImport.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/text/Allgemein.h"
#include "imports/ClubImport.h"
#include "imports/ClubNamen.h"
#include "imports/ImportAdresse.h"
#include "imports/ImportFelder.h"
#include "imports/KatImport.h"
#include "platform/tables/Folder.h"
#include "scoring/Korrektur.h"

using enum TImportArt;

TTeilnImport::TTeilnImport(const TUrWKDaten &daten, const TImportHandler &wahl, TImportProtokoll &protokoll)
    : TSatzImport(daten, wahl, protokoll),
      Etappe(WKDaten->aktEtappe),
      EineEtappe(IsXML() || !WKDaten->IsMTWK() || Option("SingleDay", false))
{
}

void TTeilnImport::Columns(TCSVColumns &csv, TMeldeSatz &satz) const
{
  TeilnColumns(csv, satz, Etappe, !EineEtappe);
  if (EineEtappe) // start lists and entry lists name the course behind the last column
    csv.Cell({}, satz.BahnNr, false).Cell({}, satz.BahnBez, true);
}

// --- old data

// The classes that the lines mean stay as they are, with all that the file does not know.
static QSet<int> GetGenannteKats(TWKCursor &kat, const std::vector<TMeldeSatz> &liste)
{
  QSet<int> nummern;
  for (const TMeldeSatz &satz : liste)
    for (const auto &[nr, kurz, lang] :
         {std::tie(satz.KatNr, satz.KatKurz, satz.KatLang), std::tie(satz.MldKatNr, satz.MldKatKurz, satz.MldKatLang)})
      if (!(kurz + lang).isEmpty() && LocateKat(kat, nr, kurz, lang))
        nummern += kat.Int("KatNr");
  return nummern;
}

TImportVerlust TTeilnImport::Verlust() const
{
  if (Wahl.ImportAction != iaNeuErzeugen)
    return {};
  TImportVerlust verlust{TWKCursor("Teiln").RecordCount()};
  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe)
    verlust.Auslesungen += TWKCursor(Tabelle::Chip[etappe]).RecordCount();
  return verlust;
}

bool TTeilnImport::LoeschtDaten() const
{
  return Wahl.ImportAction == iaNeuErzeugen || Option("ClubNew", true) || LoeschtKats();
}

void TTeilnImport::DeleteOldData()
{
  if (Wahl.ImportAction == iaNeuErzeugen) {
    TWKCursor &teiln = Cursor("Teiln"), &adress = Cursor("Adress");
    for (teiln.First(); !teiln.Eof(); teiln.Next())
      if (!teiln.IsNull("AdressIdNr") && adress.Locate("IdNr", teiln.Value("AdressIdNr")))
        adress.Delete();
    teiln.DeleteAll();
    Cursor("Team").DeleteAll();
    DeleteAlleTeilnDaten();
  }
  if (Option("ClubNew", true)) {
    TClubImport(Daten, Wahl, Protokoll).DeleteAusser(GetGenannteClubs(Cursor("Club"), Saetze).Nummern);
    CheckVakantClub();
  }
  if (LoeschtKats()) // their types stay
    TKatImport(Daten, Wahl, Protokoll).DeleteAusser(GetGenannteKats(Cursor("Kat"), Saetze));
}

// --- one entry

void TTeilnImport::BeforeImport()
{
  DeuteListe(Saetze);
  UmbenannteClubs = UnterscheideLange(Cursor("Club"), Cursor("Teiln"), Saetze);
  for (aktSatz = 0; aktSatz < Anzahl(); ++aktSatz)
    NenneUnlesbare(KuerzeMeldung(Saetze[aktSatz], Cursor("Teiln"), Cursor("Team")));
  Laeufer.emplace(*this, Saetze, EineEtappe ? Etappe : 1);
  Teams.emplace(*this, Saetze, *Laeufer, Ersetztes);
}

static void SpeichereClub(TWKCursor &teiln, const TMeldeSatz &satz, const QVariant &clubNr)
{
  const bool warVakant = IsVakant(teiln);
  if (!satz.Club.ClubNr.isNull() || !satz.Club.Ort.isNull() || !satz.Club.Abk.isEmpty())
    teiln.Set("ClubNr", clubNr);
  if (warVakant && IsVakant(teiln) && !MeintDasselbe(teiln.OldValue("Name").toString(), teiln.Str("Name")))
    teiln.Clear("ClubNr"); // somebody gets the place
}

// They come from the draw. All have one name and no id, so often only a start number would tell which of them a line
// means. In a team the place tells it.
bool TTeilnImport::IstIrgendeinVakanter(const TMeldeSatz &satz) const
{
  const QString vakant = MLTranslate("Vakant");
  return satz.NachName == vakant && satz.Club.Ort == vakant && !SindAlleNeu() && Laeufer->Ident().Name != "StartNr" &&
         TextToInt(satz.TeamIdNr) <= 0 && !Laeufer->IstEindeutig(satz);
}

void TTeilnImport::Import(TMeldeSatz &satz)
{
  if (IstIrgendeinVakanter(satz)) {
    ++Zahlen.Geaendert;
    return;
  }
  TGemeint gemeint = FindeGemeintes(satz);
  BehalteTeam(satz, gemeint);
  if (gemeint.IdNr && Wahl.ImportAction == iaNurNeue) {
    ++Zahlen.Geaendert;
    return;
  }
  if (gemeint.Team.IdNr > 0)
    Teams->Benenne(gemeint.Team.IdNr, satz);
  TWKCursor &teiln = Cursor("Teiln");
  Beginne(teiln, satz, gemeint);
  const int alteKat = teiln.Int("KatNr"), team = gemeint.Team.IdNr;
  const bool warVakant = gemeint.IdNr && IsVakant(teiln);

  SpeichereKat(teiln, satz, gemeint);
  SpeicherePerson(teiln, satz);
  SpeichereClub(teiln, satz, gemeint.ClubNr);
  SpeichereEtappen(teiln, satz);
  teiln.Set("AdressIdNr", SpeichereAdresse(Cursor("Adress"), teiln.Value("AdressIdNr"), satz.Adresse, Adressen));
  if (team > 0 && teiln.Int("TeamIdNr") != team)
    SpeichereTeam(teiln, team, satz);
  SpeichereWeitere(teiln, satz);
  if (gemeint.IdNr) {
    MerkeStartNr(teiln);
    FolgeStart(teiln, alteKat);
    if (!warVakant)
      Ersetztes.Merke(teiln);
  }
  PostWennAnders(teiln);

  if (warVakant && !IsVakant(teiln))
    PlaneVakant(alteKat, -1);
  MerkeGespeichertes(teiln, satz, gemeint);
  AfterSatz(teiln, satz);
  ++(gemeint.IdNr ? Zahlen.Geaendert : Zahlen.Neu);
}

// Refuses the line while nothing of the entry is stored.
TTeilnImport::TGemeint TTeilnImport::FindeGemeintes(TMeldeSatz &satz)
{
  if (EineEtappe && !IsXML()) // who stands in the list of a stage takes part in it
    satz.MldKen[Etappe] = "X";
  TGemeint gemeint;
  gemeint.Klassen = FindeKat(satz);
  gemeint.KatDerListe = gemeint.Klassen.KatNr;
  if (!satz.GebDatumText.isEmpty() && !DotStrToDate(satz.GebDatumText).isValid())
    throw EImportFehler{"Geburtsdatum: falsches Format"};
  Pruefe(satz);
  gemeint.Team = Teams->Finde(satz, gemeint.KatDerListe);
  gemeint.IdNr = FindeTeiln(satz, gemeint.Team.IdNr);
  gemeint.ClubNr = FindeClub(satz); // last, since a refused entry takes back the club that was made for it
  Laeufer->PruefeClub(satz, gemeint.ClubNr);
  if (gemeint.IdNr)
    Laeufer->Gelesen.insert(*gemeint.IdNr);
  if (gemeint.Team.IdNr > 0)
    Teams->Gelesen[gemeint.Team.IdNr] = satz.TeamEintrag;
  return gemeint;
}

std::optional<int> TTeilnImport::FindeTeiln(const TMeldeSatz &satz, int teamIdNr)
{
  if (SindAlleNeu())
    return {};
  const TTeilnIdent &ident = Laeufer->Ident();
  const bool alsMitglied = teamIdNr > 0 && (ident.Name == "EntryIdNr" || satz.NachName == Unbekannt);
  std::optional<int> gefunden = alsMitglied ? Teams->FindeMitglied(satz, teamIdNr) : Laeufer->Finde(satz);
  if (!gefunden && teamIdNr > 0)
    gefunden = Teams->FindeFreienPlatz(teamIdNr);
  if (!gefunden && Wahl.ImportAction == iaNurAendern)
    alsMitglied ? Teams->Refuse("Team: Update-Fehler") : throw EImportFehler{ident.Unbekannt};
  return gefunden;
}

// Only in our own list the organiser arranges the teams anew.
static bool OrdnetTeams(const TImport &import, const TMeldeSatz &satz)
{
  return !import.IsXML() && TextToInt(satz.TeamIdNr) > 0;
}

// Whom the organiser has put into a team stays there.
void TTeilnImport::BehalteTeam(TMeldeSatz &satz, TGemeint &gemeint)
{
  TGemeintesTeam &team = gemeint.Team;
  TWKCursor &teiln = Cursor("Teiln"), &teams = Cursor("Team");
  if (!gemeint.IdNr || team.IdNr <= 0 || !teiln.Locate("IdNr", *gemeint.IdNr) || !teams.Locate("IdNr", team.IdNr))
    return;
  const bool bleibt = teiln.Int("TeamIdNr") != team.IdNr && Teams->IstUmgesetzt(teiln) && !OrdnetTeams(*this, satz);
  if (bleibt)
    Umgesetzte += teams.Str("Name") + ": " + GetLayoutName(teiln, 1).trimmed();
  if (team.IstNeu && (bleibt || Wahl.ImportAction == iaNurNeue)) { // its members are there already, without it
    teams.Delete();
    --Teams->Zahlen.Neu;
  }
  if (bleibt) {
    team = {};
    satz.EntryIdNr = {}; // it is the team's, not his
  }
}

// His entry in edit, or a new one.
void TTeilnImport::Beginne(TWKCursor &teiln, TMeldeSatz &satz, TGemeint &gemeint)
{
  const TGemeintesTeam &team = gemeint.Team;
  if (team.IdNr > 0 && Cursor("Team").Locate("IdNr", team.IdNr))
    gemeint.Klassen.KatNr = Cursor("Team").Int("KatNr");
  if (!gemeint.IdNr) {
    teiln.Append();
    Daten.InitRec(teiln);
    teiln.NumberOnPost("IdNr", ErsteIdNr());
    return;
  }
  teiln.Locate("IdNr", *gemeint.IdNr);
  if ((team.IdNr == 0 || team.IstNeu) && !BleibtKat(teiln, gemeint.Klassen))
    Teams->PruefeKat(teiln, gemeint.Klassen.KatNr);
  if (team.IdNr > 0 && satz.NachName == Unbekannt) // the organiser may know him meanwhile
    satz.NachName = satz.Vorname = {};
  if (team.IdNr > 0 && IsXML() && teiln.Int("TeamIdNr") == team.IdNr)
    satz.EntryIdNr = {};
  if (satz.IstStartgeld.isEmpty()) // a new one then owes nothing; his fee stays
    satz.IstStartgeld = {};
  teiln.Edit();
}

int TTeilnImport::ErsteIdNr()
{
  int hoechste = 1;
  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz && FErsteIdNr == 0; ++etappe)
    hoechste = qMax(hoechste, NextNumber(Daten.aktWKVerz, Tabelle::Chip[etappe], "IdNr", 1));
  return FErsteIdNr = qMax(FErsteIdNr, hoechste);
}

// An entry list tells what was entered; the class that the organiser has chosen since then stays.
bool TTeilnImport::BleibtKat(const TWKCursor &teiln, const TKlassen &klassen) const
{
  const QVariant gemeldet = teiln.Value(teiln.IsNull("MldKatNr") ? "KatNr" : "MldKatNr");
  return gemeldet == klassen.MldKatNr && (IsXML() || teiln.Int("KatNr") == klassen.KatNr);
}

void TTeilnImport::SpeichereKat(TWKCursor &teiln, TMeldeSatz &satz, const TGemeint &gemeint) const
{
  const TKlassen &klassen = gemeint.Klassen;
  if (!BleibtKat(teiln, klassen)) {
    teiln.Set("KatNr", klassen.KatNr);
    teiln.Set("MldKatNr", klassen.MldKatNr);
  }
  if (gemeint.Team.IdNr > 0)
    teiln.Set("KatNr", klassen.KatNr); // also when he comes from another one
  if (teiln.Int("KatNr") != gemeint.KatDerListe)
    satz.IstStartgeld = {}; // that of another class
}

// Who changes to another mass start goes with it. Once somebody is back, only the organiser knows when he has started.
void TTeilnImport::FolgeStart(TWKCursor &teiln, int alteKat)
{
  const std::pair wechsel(alteKat, teiln.Int("KatNr"));
  if (wechsel.first == wechsel.second)
    return;
  if (!FKatWechsel.contains(wechsel))
    FKatWechsel[wechsel] = GetNeueStarts(wechsel.first, wechsel.second, true);
  for (const TNeuerStart &start : FKatWechsel[wechsel])
    if (!start.Betrifft(teiln) || IsFeldGeaendert(teiln, Feld::Start[start.Etappe])) // the list may bring it
      continue;
    else if (TWKCursor("Teiln", {{Feld::Ziel[start.Etappe], "<", KeineZeit}}).IsEmpty())
      SetStart(teiln, start.Etappe, start.Neu);
    else
      Ersetztes.Merke("Teilnehmer: neue Kategorie, aber noch der Start der alten",
                      GetKatKurzStr(alteKat, Cursor("Kat")), GetKatKurzStr(wechsel.second, Cursor("Kat")),
                      GetLayoutName(teiln, 1).trimmed());
}

// As the last list of this kind had it. Our own may have been exported before he got his card: then the service's.
std::optional<int> TTeilnImport::LetzteChipNr(int etappe, int idNr)
{
  const std::optional<int> nr = FListenChips->Nr(etappe, idNr);
  return nr || IsXML() ? nr : FDienstChips->Nr(etappe, idNr);
}

void TTeilnImport::SpeichereChipNr(TWKCursor &teiln, int etappe, const QString &ausDatei)
{
  const QString feld = Feld::ChipNr[etappe], neu = NummerText(ausDatei), bisher = teiln.Str(feld);
  if (neu.isEmpty() || teiln.State() == TTableState::Insert)
    return SpeichereWert(teiln, feld, "" + neu, Zahl);

  const int idNr = teiln.Int("IdNr");
  const std::optional<int> letzte = LetzteChipNr(etappe, idNr);
  const bool istGetippt = !bisher.isEmpty() && (letzte ? teiln.Int(feld) != *letzte : IsXML());
  if (istGetippt && neu.toInt() == letzte) // the list repeats itself: what was typed since then stays
    return;
  SpeichereWert(teiln, feld, neu, Zahl);
  if (!istGetippt || neu != bisher) // else our own list only tells what was typed
    FListenChips->Merke(etappe, idNr, neu.toInt());
}

void TTeilnImport::SpeichereEtappen(TWKCursor &teiln, const TMeldeSatz &satz)
{
  if (!FListenChips) {
    FListenChips.emplace(IsXML() ? mkListenChipNr : mkTabellenChipNr); // a service does not know what our own list says
    FDienstChips.emplace(mkListenChipNr);
  }
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe) {
    if (const QString &chip = satz.ChipNr[etappe]; !chip.isNull())
      SpeichereChipNr(teiln, etappe, chip);
    if (!satz.XStartNr[etappe].isNull())
      SetNLStartNr(teiln, etappe, satz.XStartNr[etappe]);
    SpeichereWert(teiln, Feld::StBlock[etappe], satz.StBlock[etappe], Zahl);
    SpeichereWert(teiln, Feld::AKKen[etappe], satz.AKKen[etappe], Ja);
    SpeichereWert(teiln, Feld::MldKen[etappe], satz.MldKen[etappe], Ja);
  }
  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz && WKDaten->IsMTWK(); ++etappe)
    if (!teiln.Bool(Feld::MldKen[etappe]))
      teiln.Clear(Feld::ChipNr[etappe]);
}

void TTeilnImport::SpeichereBahn(TWKCursor &teiln, const TMeldeSatz &satz)
{
  const int nr = TextToInt(satz.BahnNr);
  if ((nr <= 0 && satz.BahnBez.isEmpty()) || !Cursor("Kat").Locate("KatNr", teiln.Value("KatNr")) ||
      !Cursor("Kat").Bool(Feld::BahnIndividuell[Etappe]))
    return;
  TWKCursor &bahnen = Cursor(Tabelle::Bahnen[Etappe]);
  if ((nr > 0 && bahnen.Locate("BahnNr;TbNr", QVariantList{nr, 1})) ||
      (!satz.BahnBez.isEmpty() && bahnen.Locate("Bez", satz.BahnBez, loCaseInsensitive)))
    teiln.Set(Feld::BahnNr[Etappe], bahnen.Value("BahnNr"));
  else
    Hinweis("Bahn nicht gefunden");
}

// A read-out knows the card of its runner.
void TTeilnImport::SpeichereChips(const TWKCursor &teiln)
{
  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe)
    if (TWKCursor &chips = Cursor(Tabelle::Chip[etappe]);
        teiln.Int(Feld::ChipNr[etappe]) > 0 && chips.Locate("IdNr", teiln.Value("IdNr"))) {
      chips.Edit();
      chips.Set("ChipNr", teiln.Value(Feld::ChipNr[etappe]));
      PostWennAnders(chips);
    }
}

// --- teams

// Who comes to a team starts with it and bears its number, unless the file gives him another.
void TTeilnImport::SpeichereTeam(TWKCursor &teiln, int teamIdNr, const TMeldeSatz &satz)
{
  const int altesTeam = teiln.Int("TeamIdNr");
  teiln.Set("TeamIdNr", teamIdNr);
  if (altesTeam > 0)
    LeaveTeam(teiln, altesTeam);
  if (OrdnetTeams(*this, satz) && teiln.State() == TTableState::Edit)
    Merke(mkTeam, 0, teiln.Int("IdNr"), {{.Nr = teamIdNr}});
  if (!IsXML())
    ++FNeueMitglieder[teamIdNr][teiln.Int("ClubNr")];
  if (TextToInt(satz.StartNr) > 0)
    return;
  ::JoinTeam(teiln, Etappe);
  if (altesTeam > 0 && TeiltStartNr(teiln, altesTeam))
    teiln.Set("StartNr", NextNumber(Daten.aktWKVerz, "Teiln", "StartNr", 1));
}

void TTeilnImport::MerkeStartNr(const TWKCursor &teiln)
{
  const int alt = teiln.OldValue("StartNr").toInt(), neu = teiln.Int("StartNr");
  if (alt > 0 && neu > 0 && alt != neu && !FNeueStartNr.contains(alt))
    FNeueStartNr.insert(alt, neu);
}

void TTeilnImport::JoinTeam(TWKCursor &teiln, int teamIdNr)
{
  if (teiln.Int("TeamIdNr") != teamIdNr) {
    teiln.Edit();
    SpeichereTeam(teiln, teamIdNr, {});
    MerkeStartNr(teiln);
    teiln.Post();
  }
  Teams->Merke(teiln);
}

// What later lines and the next lists look for.
void TTeilnImport::MerkeGespeichertes(const TWKCursor &teiln, const TMeldeSatz &satz, const TGemeint &gemeint)
{
  if (gemeint.IdNr)
    SpeichereChips(teiln);
  else
    for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe)
      if (const int chip = TextToInt(satz.ChipNr[etappe]); chip > 0)
        FListenChips->Merke(etappe, teiln.Int("IdNr"), chip);
  if (gemeint.Team.IdNr > 0)
    Teams->Merke(teiln);
  Laeufer->Merke(teiln);
}

// --- protocol

void TTeilnImport::AfterImport()
{
  for (const auto &[wechsel, starts] : FKatWechsel)
    CheckStartNachKat(wechsel.first, wechsel.second);
  NummeriereZusatzChips(FNeueStartNr);
}

void TTeilnImport::WriteWarnings()
{
  WriteDoppelte();
  WriteTeams();
  Protokoll.Eintraege("Vereine: Bezeichnung geaendert", UmbenannteClubs);
  Protokoll.Eintraege("Kategorien: Kurzbezeichnung geaendert", UmbenannteKats);
  Ersetztes.Schreibe(Protokoll); // last, since it may be long
}

void TTeilnImport::WriteDoppelte()
{
  std::vector<std::pair<std::pair<int, int>, QString>> startNr;
  std::vector<std::pair<int, QString>> chips;
  std::vector<std::pair<QString, QString>> dbIdNr, namen;
  for (TWKCursor teiln("Teiln"); !teiln.Eof(); teiln.Next()) {
    if (const int nr = teiln.Int(Feld::ChipNr[Etappe]); nr > 0)
      chips.push_back({nr, QString::number(nr)});
    if (IsZusatzChip(teiln))
      continue;
    if (const int nr = teiln.Int("StartNr"); nr > 0)
      startNr.push_back({{nr, teiln.Int("TeamIdNr")}, QString::number(nr)});
    if (const QString id = teiln.Str("DBIdNr"); !id.isEmpty())
      dbIdNr.push_back({id.toCaseFolded(), id});
    if (const QString name = GetLayoutName(teiln, 1).trimmed();
        !name.isEmpty() && name != Unbekannt && !IsVakant(teiln))
      namen.push_back({name.toCaseFolded(), name});
  }
  QStringList doppelteNamen = Doppelte(namen);
  doppelteNamen.removeDuplicates();
  Protokoll.Werte("Teilnehmer: doppelte Startnummern", Doppelte(startNr, [](const auto &a, const auto &b) {
                    return a.first == b.first && (a.second != b.second || a.second <= 0);
                  }));
  Protokoll.Werte("Teilnehmer: doppelte Datenbank-Id", Doppelte(dbIdNr));
  Protokoll.Eintraege("Teilnehmer: doppelte Namen", doppelteNamen);
  Protokoll.Werte("Teilnehmer: doppelte Chip-Nummern", Doppelte(chips));
}

void TTeilnImport::WriteTeams()
{
  QStringList uebrige, gemischte;
  TWKCursor teams("Team");
  for (TWKCursor teiln("Teiln"); !teiln.Eof(); teiln.Next()) // whom the list has replaced stays in his team
    if (const int team = teiln.Int("TeamIdNr"); Teams->Gelesen.contains(team) && !IsZusatzChip(teiln) &&
                                                !Laeufer->Gelesen.contains(teiln.Int("IdNr")) &&
                                                teams.Locate("IdNr", team))
      uebrige += teams.Str("Name") + ": " + GetLayoutName(teiln, 1).trimmed();
  for (const auto &[team, clubs] : FNeueMitglieder.asKeyValueRange()) // two friends may be of two clubs
    if (std::ranges::count_if(clubs, [](int anzahl) { return anzahl > 1; }) > 1 && teams.Locate("IdNr", team))
      gemischte += teams.Str("Name");
  for (const auto &[titel, eintraege] :
       {std::pair<MLText, QStringList>("Teams: weitere Mitglieder, die nicht eingelesen wurden", uebrige),
        {"Teams: Mitglieder aus mehreren Vereinen", gemischte},
        {"Teams: Mitglieder, die bleiben, wo Sie sie eingetragen haben", Umgesetzte}})
    if (!eintraege.isEmpty())
      Protokoll.Eintraege(titel, eintraege);
}
