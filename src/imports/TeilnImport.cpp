#include "imports/TeilnImport.h"

#include "entries/Meldungen.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/text/Allgemein.h"
#include "imports/ClubImport.h"
#include "imports/ClubNamen.h"
#include "imports/ImportAdresse.h"
#include "imports/ImportFelder.h"
#include "imports/KatImport.h"
#include "imports/StammAnlage.h"
#include "platform/tables/Folder.h"
#include "scoring/Korrektur.h"

#include <QRegularExpression>

using enum TImportArt;

namespace {

using T = TMeldeSatz;
constexpr TImportFeld<TMeldeSatz> TeilnImportFelder[] = {
    {"StartNr", &T::StartNr, Zahl},
    {"EntryIdNr", &T::EntryIdNr, Zahl},
    {"DBIdNr", &T::DBIdNr},
    {"IOFIdNr", &T::IOFIdNr},
    {"Name", &T::NachName},
    {"Vorname", &T::Vorname},
    {"Nat", &T::Nat},
    {"Rang", &T::Rang, Zahl},
    {"RangPunkte", &T::RangPunkte, Kommazahl},
    {"Num1", &T::Num1, Zahl},
    {"Num2", &T::Num2, Zahl},
    {"Num3", &T::Num3, Zahl},
    {"Text1", &T::Text1},
    {"Text2", &T::Text2},
    {"Text3", &T::Text3},
    {"MietChip", &T::MietChip, Ja},
    {"Bezahlt", &T::Bezahlt, Ja},
    {"IstStartgeld", &T::IstStartgeld, Betrag},
};

QStringList IdentWerte(const TTeilnIdent &ident, const TMeldeSatz &satz, int etappe)
{
  if (ident.Name == "Name")
    return {satz.NachName, satz.Vorname};
  if (ident.Name == "DBIdNr")
    return {satz.DBIdNr};
  return {NummerText(ident.Name == "ChipNr"      ? satz.ChipNr[etappe]
                     : ident.Name == "EntryIdNr" ? satz.EntryIdNr
                                                 : satz.StartNr)};
}

// A spreadsheet may have made "03/25/85" of "25.3.1985". Which number is the day only the whole file can tell, by one
// above 12; else the lines are refused.
void WandleDaten(std::vector<TMeldeSatz> &saetze)
{
  static const QRegularExpression schraeg("^(\\d{1,2})/(\\d{1,2})/(\\d{2}|\\d{4})$");
  bool istTag[3] = {};
  for (const TMeldeSatz &satz : saetze)
    if (const auto teile = schraeg.match(satz.GebDatumText); teile.hasMatch())
      for (const int i : {1, 2})
        istTag[i] = istTag[i] || teile.captured(i).toInt() > 12;
  if (istTag[1] != istTag[2])
    for (TMeldeSatz &satz : saetze)
      satz.GebDatumText.replace(schraeg, istTag[1] ? "\\1.\\2.\\3" : "\\2.\\1.\\3");
}

// The table of a club has nothing in these cells, and its runners keep what they got here.
void LassOrganisation(TMeldeSatz &satz)
{
  QList<QString *> werte{&satz.StartNr, &satz.EntryIdNr, &satz.DBIdNr, &satz.IOFIdNr, &satz.Rang, &satz.RangPunkte};
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
    werte += {&satz.XStartNr[etappe], &satz.StBlock[etappe]};
  for (QString *wert : werte)
    if (wert->isEmpty())
      *wert = {};
}

// Nor do its empty columns tell of cards and crosses. In one with values an empty cell means none, and so it does in
// our own list, which has a status for everybody.
void LassLeereSpalten(std::vector<TMeldeSatz> &saetze)
{
  for (const TMeldeSatz &satz : saetze)
    if (std::ranges::any_of(satz.NCKen, [](const QString &status) { return !status.isEmpty(); }))
      return;
  const auto lass = [&](const auto &wert) {
    if (std::ranges::all_of(saetze, [&](TMeldeSatz &satz) { return wert(satz).isEmpty(); }))
      for (TMeldeSatz &satz : saetze)
        wert(satz) = {};
  };
  lass([](TMeldeSatz &satz) -> QString & { return satz.MietChip; });
  lass([](TMeldeSatz &satz) -> QString & { return satz.Bezahlt; });
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe) {
    lass([etappe](TMeldeSatz &satz) -> QString & { return satz.ChipNr[etappe]; });
    lass([etappe](TMeldeSatz &satz) -> QString & { return satz.AKKen[etappe]; });
  }
}

} // namespace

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
    TClubImport(Daten, Wahl, Protokoll).DeleteAusser(ClubsDerDatei());
    CheckVakantClub();
  }
  if (LoeschtKats()) // their types stay
    TKatImport(Daten, Wahl, Protokoll).DeleteAusser(KatsDerDatei());
}

// What the lines mean stays as it is, with all that the file does not know.
QSet<int> TTeilnImport::ClubsDerDatei()
{
  QSet<int> nummern;
  TWKCursor &clubs = Cursor("Club");
  FClubNamen.clear();
  for (const TMeldeSatz &satz : Saetze) {
    const QStringList namen{satz.Club.Ort.toCaseFolded(), satz.Club.Abk.toCaseFolded()};
    if (namen.join("").isEmpty() || FClubNamen.contains(namen))
      continue;
    FClubNamen += namen;
    if (LocateGemeinten(clubs, satz.Club))
      nummern += clubs.Int("ClubNr");
  }
  return nummern;
}

QSet<int> TTeilnImport::KatsDerDatei()
{
  QSet<int> nummern;
  TWKCursor &kat = Cursor("Kat");
  for (const TMeldeSatz &satz : Saetze)
    for (const auto &[nr, kurz, lang] :
         {std::tie(satz.KatNr, satz.KatKurz, satz.KatLang), std::tie(satz.MldKatNr, satz.MldKatKurz, satz.MldKatLang)})
      if (!(kurz + lang).isEmpty() && LocateKat(kat, nr, kurz, lang))
        nummern += kat.Int("KatNr");
  return nummern;
}

// --- one entry

void TTeilnImport::BeforeImport()
{
  WandleDaten(Saetze);
  LassLeereSpalten(Saetze);
  UmbenannteClubs = UnterscheideLange(Cursor("Club"), Cursor("Teiln"), Saetze);
  FGenannteClubs = ClubsDerDatei();
  TWKCursor &teiln = Cursor("Teiln");
  const TTeilnIdent &ident = FindeIdent(Wahl.ImportIdentField);
  const int etappe = EineEtappe ? Etappe : 1;
  FSuche.emplace(teiln, ident, etappe);
  FNamen.emplace(teiln, QStringList{"Name", "Vorname"});
  FMitglieder.emplace(teiln, QStringList{"TeamIdNr"});
  FNamenImTeam.emplace(teiln, QStringList{"TeamIdNr", "Name", "Vorname"});
  for (TMeldeSatz zeile : Saetze) {
    Kuerze(zeile);
    FSuche->Zaehle(IdentWerte(ident, zeile, etappe));
    FNamen->Zaehle({zeile.NachName, zeile.Vorname});
  }
  for (teiln.First(); !teiln.Eof(); teiln.Next()) {
    auto &[genannt, alle] = FGenannteImClub[teiln.Int("ClubNr")];
    ++alle;
    genannt += IstGenannt(teiln);
  }
}

bool TTeilnImport::IstGenannt(const TTable &teiln) const
{
  return teiln.Str("Name") != Unbekannt && (FSuche->IstGenannt(teiln) || FNamen->IstGenannt(teiln));
}

void TTeilnImport::Import(TMeldeSatz &satz)
{
  TGemeint gemeint = FindeGemeintes(satz);
  BehalteTeam(satz, gemeint);
  if (gemeint.IdNr && Wahl.ImportAction == iaNurNeue) {
    ++Zahlen.Geaendert;
    return;
  }
  TWKCursor &teiln = Cursor("Teiln");
  Beginne(teiln, satz, gemeint);
  const int alteKat = teiln.Int("KatNr"), team = gemeint.Team.IdNr;
  const bool warVakant = gemeint.IdNr && IsVakant(teiln);

  SpeichereKat(teiln, satz, gemeint);
  SpeicherePerson(teiln, satz, gemeint.ClubNr);
  if (warVakant && IsVakant(teiln) && !MeintDasselbe(teiln.OldValue("Name").toString(), teiln.Str("Name")))
    teiln.Clear("ClubNr"); // somebody gets the place
  SpeichereEtappen(teiln, satz);
  teiln.Set("AdressIdNr", SpeichereAdresse(Cursor("Adress"), teiln.Value("AdressIdNr"), satz.Adresse, Adressen));
  if (team > 0 && teiln.Int("TeamIdNr") != team)
    SpeichereTeam(teiln, team, satz);
  SpeichereWeitere(teiln, satz);
  if (gemeint.IdNr) {
    MerkeStartNr(teiln);
    FolgeStart(teiln, alteKat);
    if (!warVakant)
      Ersetztes.Merke(Daten, teiln);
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
  NenneUnlesbare(Kuerze(satz));
  if (EineEtappe && !IsXML()) // who stands in the list of a stage takes part in it
    satz.MldKen[Etappe] = "X";
  TGemeint gemeint;
  gemeint.Klassen = FindeKat(satz);
  gemeint.KatDerListe = gemeint.Klassen.KatNr;
  if (!satz.GebDatumText.isEmpty() && !DotStrToDate(satz.GebDatumText).isValid())
    throw EImportFehler{"Geburtsdatum: falsches Format"};
  Pruefe(satz);
  gemeint.Team = FindeTeam(satz, gemeint.KatDerListe);
  if (satz.TeamPlatz == 0)
    satz.TeamPlatz = ++FZeilenJeTeam[gemeint.Team.IdNr];
  gemeint.IdNr = FindeTeiln(satz, gemeint.Team);
  gemeint.ClubNr = FindeClub(satz); // last, since a refused entry takes back the club that was made for it
  if (BeginntNurGleich(satz, gemeint.ClubNr))
    throw EImportFehler{"Verein nicht eindeutig"};
  if (gemeint.IdNr)
    FGelesen.insert(*gemeint.IdNr);
  if (gemeint.Team.IdNr > 0) {
    FGeleseneTeams.insert(gemeint.Team.IdNr);
    FTeamEintraege[gemeint.Team.IdNr] = satz.TeamEintrag;
  }
  return gemeint;
}

// Whom the organiser has put into a team stays there. Only in our own list he arranges the teams anew.
void TTeilnImport::BehalteTeam(const TMeldeSatz &satz, TGemeint &gemeint)
{
  const std::optional<int> idNr = gemeint.IdNr;
  TTeam &team = gemeint.Team;
  TWKCursor &teiln = Cursor("Teiln");
  gemeint.WechseltTeam = idNr && teiln.Locate("IdNr", *idNr) && team.IdNr > 0 && teiln.Int("TeamIdNr") != team.IdNr;
  const bool bleibt = gemeint.BleibtImTeam = gemeint.WechseltTeam && IstUmgesetzt(teiln) && !OrdnetTeams(satz);
  if (bleibt)
    Umgesetzte += Cursor("Team").Str("Name") + ": " + GetLayoutName(teiln, 1).trimmed();
  if (team.IstNeu && (bleibt || (idNr && Wahl.ImportAction == iaNurNeue))) // its members are there already, without it
    Cursor("Team").Delete(), --Teams.Neu;
  if (bleibt)
    team = {};
}

// His entry in edit, on which the table stands, or a new one.
void TTeilnImport::Beginne(TWKCursor &teiln, TMeldeSatz &satz, TGemeint &gemeint)
{
  const TTeam &team = gemeint.Team;
  if (team.IdNr > 0)
    gemeint.Klassen.KatNr = Cursor("Team").Int("KatNr");
  if (!gemeint.IdNr) {
    teiln.Append();
    Daten.InitRec(teiln);
    teiln.NumberOnPost("IdNr", ErsteIdNr());
    return;
  }
  if ((team.IdNr == 0 || team.IstNeu) && !BleibtKat(teiln, gemeint.Klassen))
    PruefeTeamKat(teiln, gemeint.Klassen.KatNr);
  if (team.IdNr > 0 && satz.NachName == Unbekannt) // the organiser may know him meanwhile
    satz.NachName = satz.Vorname = {};
  if (gemeint.BleibtImTeam || (team.IdNr > 0 && IsXML() && teiln.Int("TeamIdNr") == team.IdNr))
    satz.EntryIdNr = {}; // it is the team's, not his
  LassOrganisation(satz);
  teiln.Edit();
}

void TTeilnImport::SpeicherePerson(TWKCursor &teiln, const TMeldeSatz &satz, const QVariant &clubNr) const
{
  SpeichereFelder<TMeldeSatz>(teiln, satz, TeilnImportFelder);
  if (!satz.Jgg.isNull())
    teiln.Set("Jgg", TextToInt(satz.Jgg) < 0 ? QVariant() : ExpandYear(TextToInt(satz.Jgg)));
  if (!satz.GebDatumText.isNull())
    teiln.Set("GebDatum", satz.GebDatumText.isEmpty() ? QVariant() : DotStrToDate(satz.GebDatumText));
  if (!satz.Sex.isEmpty())
    teiln.Set("Maennlich", IsMaennlich(satz.Sex));
  if (!satz.Club.ClubNr.isNull() || !satz.Club.Ort.isNull())
    teiln.Set("ClubNr", clubNr);
}

// What later lines and the next lists look for.
void TTeilnImport::MerkeGespeichertes(const TWKCursor &teiln, const TMeldeSatz &satz, const TGemeint &gemeint)
{
  const int idNr = teiln.Int("IdNr"), team = gemeint.Team.IdNr;
  if (gemeint.IdNr)
    SpeichereChips(teiln);
  else
    for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe)
      if (const int chip = TextToInt(satz.ChipNr[etappe]); chip > 0)
        FListenChips->Merke(etappe, idNr, chip);
  FGelesen.insert(idNr);
  if (gemeint.WechseltTeam && OrdnetTeams(satz))
    Merke(mkTeam, 0, idNr, {{.Nr = team}});
  if (team > 0)
    AfterJoin(teiln);
  if (!IsXML() && team > 0 && (!gemeint.IdNr || gemeint.WechseltTeam))
    ++FNeueMitglieder[team][teiln.Int("ClubNr")];
  FSuche->Merke(teiln);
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
      FAlteStarts += QString("%1: %2 -> %3")
                         .arg(GetLayoutName(teiln, 1).trimmed(), GetKatKurzStr(alteKat, Cursor("Kat")),
                              GetKatKurzStr(wechsel.second, Cursor("Kat")));
}

int TTeilnImport::ErsteIdNr()
{
  int hoechste = 1;
  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz && FErsteIdNr == 0; ++etappe)
    hoechste = qMax(hoechste, NextNumber(Daten.aktWKVerz, Tabelle::Chip[etappe], "IdNr", 1));
  return FErsteIdNr = qMax(FErsteIdNr, hoechste);
}

// Names are compared as they are stored.
QStringList TTeilnImport::Kuerze(TMeldeSatz &satz)
{
  QStringList unlesbar = KuerzeFelder(Cursor("Teiln"), satz, TeilnImportFelder);
  for (QString *nummer : {&satz.Jgg, &satz.KatNr, &satz.MldKatNr, &satz.Club.ClubNr, &satz.TeamIdNr})
    LiesWert(*nummer, Zahl, unlesbar);
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe) {
    for (QString *nummer : {&satz.ChipNr[etappe], &satz.StBlock[etappe]})
      LiesWert(*nummer, Zahl, unlesbar);
    for (QString *ja : {&satz.AKKen[etappe], &satz.MldKen[etappe]})
      LiesWert(*ja, Ja, unlesbar);
  }
  satz.TeamName = KuerzeText(Cursor("Team"), "Name", satz.TeamName);
  return unlesbar;
}

// He is not back: his number is how the stations know him.
bool TTeilnImport::Fehlt(const TWKCursor &teiln, int etappe)
{
  TWKCursor &chips = Cursor(Tabelle::Chip[etappe]);
  return !chips.Locate("IdNr", teiln.Value("IdNr")) && teiln.Int(Feld::NCKen[etappe]) == ncOK;
}

void TTeilnImport::SpeichereChipNr(TWKCursor &teiln, int etappe, const QString &ausDatei)
{
  const QString feld = Feld::ChipNr[etappe], neu = NummerText(ausDatei), bisher = teiln.Str(feld);
  if (neu.isEmpty() && !bisher.isEmpty() && etappe <= WKDaten->IstEtappenAnz && Fehlt(teiln, etappe))
    Hinweis("Chipnummer geaendert", QString(": %1 -> -").arg(bisher));
  if (neu.isEmpty() || teiln.State() == TTableState::Insert)
    return SpeichereWert(teiln, feld, "" + neu, Zahl);

  const int idNr = teiln.Int("IdNr");
  std::optional<int> letzte = FListenChips->Nr(etappe, idNr);
  if (!letzte && !IsXML()) // our own list may have been exported before he got his card
    letzte = FDienstChips->Nr(etappe, idNr);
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

// --- finding the runner

std::optional<int> TTeilnImport::FindeTeiln(const TMeldeSatz &satz, const TTeam &team)
{
  if (Wahl.ImportAction == iaNeuErzeugen || Wahl.ImportAction == iaAlleNeu)
    return {};
  TWKCursor &teiln = Cursor("Teiln");
  const TTeilnIdent &ident = FindeIdent(Wahl.ImportIdentField);
  const bool alsMitglied = team.IdNr > 0 && (ident.Name == "EntryIdNr" || satz.NachName == Unbekannt);
  std::optional<int> gefunden =
      alsMitglied
          ? FindeMitglied(satz, team.IdNr)
          : FSuche->FindePerson(teiln, IdentWerte(ident, satz, EineEtappe ? Etappe : 1),
                                {satz.NachName, satz.Vorname, ReadGebJahr(satz.Jgg, satz.GebDatumText)}, FGelesen);
  if (gefunden && !alsMitglied && ident.Name == "Name" && IstAusAnderemClub(satz, *gefunden))
    throw EImportFehler{ident.NichtEindeutig};
  if (!gefunden && team.IdNr > 0) // takes the place that nobody had
    gefunden = Ungelesen(FNamenImTeam->Alle({QString::number(team.IdNr), Unbekannt, {}}));
  if (!gefunden && Wahl.ImportAction == iaNurAendern) {
    Teams.Fehler += alsMitglied;
    throw EImportFehler{alsMitglied ? MLText("Team: Update-Fehler") : ident.Unbekannt};
  }
  return gefunden;
}

static bool HatStartNr(const TWKCursor &teiln, const TMeldeSatz &satz) // as in our own list
{
  return TextToInt(satz.StartNr) > 0 && TextToInt(satz.StartNr) == teiln.Int("StartNr");
}

bool TTeilnImport::IstDerselbe(const TWKCursor &teiln, const TMeldeSatz &satz) const
{
  const QDate tag = DotStrToDate(satz.GebDatumText);
  return (!satz.DBIdNr.isEmpty() && MeintDasselbe(teiln.Str("DBIdNr"), satz.DBIdNr)) ||
         (HatStartNr(teiln, satz) &&
          std::ranges::count(Saetze, satz.StartNr, &TMeldeSatz::StartNr) == 1) || // not copied
         (tag.isValid() && tag.dayOfYear() > 1 && tag == teiln.Date("GebDatum")); // January 1 stands for a year alone
}

// Each school sends its own list, and two pupils have one name. Who has changed his club stands in a list that names
// that club or most of his former mates as well, and so does a club that is spelt otherwise now.
bool TTeilnImport::IstAusAnderemClub(const TMeldeSatz &satz, int idNr)
{
  TWKCursor &teiln = Cursor("Teiln"), &clubs = Cursor("Club");
  if ((satz.Club.Ort + satz.Club.Abk).isEmpty() || !teiln.Locate("IdNr", idNr) || teiln.IsNull("ClubNr") ||
      IsVakant(teiln) || IstDerselbe(teiln, satz) || !clubs.Locate("ClubNr", teiln.Value("ClubNr")) ||
      HeisstClub(clubs, satz.Club.Ort, satz.Club.Abk))
    return false;
  const auto istEr = [&](const TMeldeSatz &zeile) { // with his name and his club
    return MeintDasselbe(zeile.NachName, satz.NachName) && MeintDasselbe(zeile.Vorname, satz.Vorname) &&
           !(zeile.Club.Ort + zeile.Club.Abk).isEmpty() && HeisstClub(clubs, zeile.Club.Ort, zeile.Club.Abk);
  };
  if (FNamen->IstMehrfach({satz.NachName, satz.Vorname}) && std::ranges::any_of(Saetze, istEr))
    return true;
  const int jahr = ReadGebJahr(satz.Jgg, satz.GebDatumText);
  if (FClubNamen.size() > 1 && jahr > 0 && jahr == teiln.Int("Jgg"))
    return false;
  const auto [genannt, alle] = FGenannteImClub.value(teiln.Int("ClubNr"));
  const bool sindMeisteGenannt = genannt > 1 && 2 * (genannt - 1) >= alle - 1;
  return !sindMeisteGenannt && !FGenannteClubs.contains(teiln.Int("ClubNr"));
}

// Each school sends its own list, and two names differ only behind the end of their field.
bool TTeilnImport::BeginntNurGleich(const TMeldeSatz &satz, const QVariant &clubNr)
{
  TWKCursor &clubs = Cursor("Club");
  const QString gekuerzt = KuerzeText(clubs, "Ort", satz.Club.Ort);
  if (IsXML() || FClubNamen.size() != 1 || gekuerzt == satz.Club.Ort || !clubs.Locate("ClubNr", clubNr) ||
      !MeintDasselbe(clubs.Str("Ort"), gekuerzt))
    return false;
  const auto [genannt, alle] = FGenannteImClub.value(clubNr.toInt());
  return genannt < alle && genannt <= std::max(1, Anzahl() / 10); // they may be namesakes
}

std::optional<int> TTeilnImport::Ungelesen(const QList<int> &idNr) const
{
  const auto eine = std::ranges::find_if(idNr, [this](int nr) { return !FGelesen.contains(nr); });
  return eine == idNr.end() ? std::nullopt : std::optional(*eine);
}

// The members of a team share its entry id. The name tells them apart, then the place.
std::optional<int> TTeilnImport::FindeMitglied(const TMeldeSatz &satz, int teamIdNr)
{
  const QString team = QString::number(teamIdNr);
  const QList<int> gleiche = FNamenImTeam->Alle({team, satz.NachName, satz.Vorname}), alle = FMitglieder->Alle({team});
  if (const auto idNr = Ungelesen(gleiche))
    return idNr;
  if (!gleiche.isEmpty() && satz.NachName != Unbekannt)
    return gleiche.first();
  for (const int idNr : satz.NachName == Unbekannt ? QList<int>() : FNamen->Alle({satz.NachName, satz.Vorname}))
    if (!FGelesen.contains(idNr) && Cursor("Teiln").Locate("IdNr", idNr) && IstUmgesetzt(Cursor("Teiln")))
      return idNr;
  const auto amPlatz = Ungelesen(alle.mid(satz.TeamPlatz - 1, 1));
  return amPlatz ? amPlatz : Ungelesen(alle);
}

// --- teams

bool TTeilnImport::LocateTeam(TWKCursor &teams, const TMeldeSatz &satz, int katNr)
{
  if (const int nr = TextToInt(satz.TeamIdNr); nr > 0) {
    if (!IsXML())
      return teams.Locate("IdNr", nr);
    // There it is the number of the entry, which its members have.
    for (TWKCursor gemeldet("Teiln", {{"EntryIdNr", "=", nr}, {"TeamIdNr", ">", 0}}); !gemeldet.Eof(); gemeldet.Next())
      if (teams.Locate("IdNr", gemeldet.Value("TeamIdNr")) &&
          (!IstUmgesetzt(gemeldet) || MeintDasselbe(teams.Str("Name"), satz.TeamName)))
        return true;
    return false;
  }
  return IsXML() ? LocateTeamName(teams, satz, katNr) : teams.Locate("Name", satz.TeamName, loCaseInsensitive);
}

// IOF XML has teams without a number, and several may have one name.
bool TTeilnImport::LocateTeamName(TWKCursor &teams, const TMeldeSatz &satz, int katNr)
{
  if (!FTeamNamen)
    for (FTeamNamen.emplace(), teams.First(); !teams.Eof(); teams.Next())
      (*FTeamNamen)[teams.Str("Name").toCaseFolded()] += teams.Int("IdNr");
  std::pair bestes(0, 0); // how well it fits, and its number
  for (const int idNr : FTeamNamen->value(satz.TeamName.toCaseFolded()))
    if (teams.Locate("IdNr", idNr) && IstGemeldetIn(teams, katNr))
      if (const TPassung passung = Passt(idNr, satz); passung != Fremd)
        bestes = std::max(bestes, std::pair(2 * passung + (teams.Int("KatNr") == katNr), -idNr));
  return bestes.first > 0 && teams.Locate("IdNr", -bestes.second);
}

// Its runners tell whose entry in the file it is. Where the file knows none of them, it may be any.
TTeilnImport::TPassung TTeilnImport::Passt(int teamIdNr, const TMeldeSatz &satz)
{
  if (const int eintrag = FTeamEintraege.value(teamIdNr); eintrag > 0)
    return eintrag == satz.TeamEintrag ? Seines : Fremd;
  TWKCursor teiln("Teiln", {{"TeamIdNr", "=", teamIdNr}});
  const TTeilnSuche mitglieder(teiln, {"Name", "Vorname"});
  TPassung passung = Frei;
  for (const TMeldeSatz &zeile : Saetze)
    if (zeile.TeamName.startsWith(satz.TeamName, Qt::CaseInsensitive) && zeile.NachName != Unbekannt &&
        !mitglieder.Alle({zeile.NachName, zeile.Vorname}).isEmpty()) {
      if (zeile.TeamEintrag == satz.TeamEintrag)
        return Seines;
      passung = Fremd;
    }
  return passung == Frei && IstVonAnderemClub(teamIdNr, satz) ? Fremd : passung;
}

// Two schools each have a pair "Rehe", or number theirs 1, 2, 3. Of our own list the organiser may have kept only the
// lines that he has changed. A namesake of a member is none.
bool TTeilnImport::IstVonAnderemClub(int teamIdNr, const TMeldeSatz &satz)
{
  TWKCursor &teiln = Cursor("Teiln"), &clubs = Cursor("Club");
  for (const int idNr : FNamen->Alle({satz.NachName, satz.Vorname}))
    if (teiln.Locate("IdNr", idNr) && HatStartNr(teiln, satz))
      return false;
  const auto istMitglied = [&](const TMeldeSatz &zeile) {
    return MeintDasselbe(zeile.NachName, teiln.Str("Name")) && MeintDasselbe(zeile.Vorname, teiln.Str("Vorname")) &&
           ((zeile.TeamIdNr == satz.TeamIdNr && MeintDasselbe(zeile.TeamName, satz.TeamName)) ||
            HeisstClub(clubs, zeile.Club.Ort, zeile.Club.Abk));
  };
  bool hatClub = false;
  for (const int idNr : FMitglieder->Alle({QString::number(teamIdNr)}))
    if (teiln.Locate("IdNr", idNr)) {
      const bool hatEiner = clubs.Locate("ClubNr", teiln.Value("ClubNr"));
      if (hatEiner && HeisstClub(clubs, satz.Club.Ort, satz.Club.Abk))
        return false;
      const bool istNamensvetter = FNamen->IstGenannt(teiln) && std::ranges::none_of(Saetze, istMitglied);
      if (IstGenannt(teiln) && !istNamensvetter)
        return false;
      hatClub |= hatEiner;
    }
  return hatClub;
}

// Whoever sends pairs may have numbered them 1, 2, 3. A team that was renamed has its members in the file, or none yet.
bool TTeilnImport::HatNurDieNr(const TTable &teams, const QString &name)
{
  const QList<int> mitglieder = FMitglieder->Alle({teams.Str("IdNr")});
  return !name.isEmpty() && !MeintDasselbe(teams.Str("Name"), name) && !mitglieder.isEmpty() &&
         std::ranges::none_of(mitglieder, [this](int idNr) {
           const TWKCursor &teiln = Cursor("Teiln");
           return Cursor("Teiln").Locate("IdNr", idNr) && (teiln.Str("Name") == Unbekannt || IstGenannt(teiln));
         });
}

// The organiser may have moved a team of an entry list to another class.
bool TTeilnImport::IstGemeldetIn(const TWKCursor &teams, int katNr) const
{
  const QVariant idNr = teams.Value("IdNr");
  return teams.Int("KatNr") == katNr ||
         (IsXML() && !TWKCursor("Teiln", {{"TeamIdNr", "=", idNr}, {"MldKatNr", "=", katNr}}).IsEmpty());
}

TTeilnImport::TTeam TTeilnImport::FindeTeam(const TMeldeSatz &satz, int katNr)
{
  const int nr = TextToInt(satz.TeamIdNr);
  if (nr == 0 || (nr < 0 && satz.TeamName.isEmpty()))
    return {};
  if (const auto neu = FNeueTeams.constFind(nr); neu != FNeueTeams.cend() && Cursor("Team").Locate("IdNr", *neu))
    return {*neu, false};
  const auto refuse = [this](const MLText &meldung) {
    ++Teams.Fehler;
    throw EImportFehler{meldung};
  };
  TWKCursor &teams = Cursor("Team");
  const bool istDa = LocateTeam(teams, satz, katNr),
             istFremd = istDa && !IsXML() &&
                        (IstVonAnderemClub(teams.Int("IdNr"), satz) || (nr > 0 && HatNurDieNr(teams, satz.TeamName)));
  if (istDa && nr > 0 && Wahl.ImportAction == iaAlleNeu &&
      (istFremd || !MeintDasselbe(teams.Str("Name"), satz.TeamName)))
    return {FNeueTeams[nr] = NeuesTeam(0, katNr, satz.TeamName), true}; // the number is a stranger's
  if (!istDa)
    return {NeuesTeam(IsXML() ? 0 : nr, katNr, satz.TeamName), true};
  if (istFremd)
    refuse("Team-Bezeichnung nicht eindeutig");
  const int idNr = teams.Int("IdNr");
  if (nr < 0 && !IsXML()) {
    int gleiche = 0;
    for (teams.First(); !teams.Eof(); teams.Next())
      gleiche += teams.Str("Name").compare(satz.TeamName, Qt::CaseInsensitive) == 0;
    if (gleiche > 1)
      refuse("Team-Bezeichnung nicht eindeutig");
    teams.Locate("IdNr", idNr);
  }
  if (!IstGemeldetIn(teams, katNr))
    refuse("Team: Kategoriennr. falsch");
  ++Teams.Geaendert;
  if (!satz.TeamName.isEmpty() && !MeintDasselbe(teams.Str("Name"), satz.TeamName)) {
    teams.Change({{"Name", satz.TeamName}});
    Hinweis("Team: Name geaendert", QString(": %1 ").arg(idNr) + satz.TeamName);
  }
  return {idNr, false};
}

int TTeilnImport::NeuesTeam(int idNr, int katNr, const QString &name)
{
  TWKCursor &teams = Cursor("Team");
  if (idNr < 1)
    idNr = NextNumber(Daten.aktWKVerz, "Team", "IdNr", 1);
  ++Teams.Neu;
  if (FTeamNamen)
    (*FTeamNamen)[name.toCaseFolded()] += idNr;
  return teams.Add({{"IdNr", idNr},
                    {"KatNr", katNr},
                    {"Name", name.isEmpty() ? MLTranslate("Team") + " " + QString::number(idNr) : name}});
}

void TTeilnImport::PruefeTeamKat(const TWKCursor &teiln, int katNr)
{
  if (TWKCursor &teams = Cursor("Team");
      teiln.Int("TeamIdNr") > 0 && teams.Locate("IdNr", teiln.Value("TeamIdNr")) && teams.Int("KatNr") != katNr) {
    ++Teams.Fehler;
    throw EImportFehler{"Team: Kategoriennr. falsch"};
  }
}

bool TTeilnImport::IstUmgesetzt(const TTable &teiln)
{
  if (!FTeams)
    FTeams.emplace(mkTeam);
  return FTeams->Nr(0, teiln.Int("IdNr")) == teiln.Int("TeamIdNr");
}

// Who comes to a team starts with it and bears its number, unless the file gives him another.
void TTeilnImport::SpeichereTeam(TWKCursor &teiln, int teamIdNr, const TMeldeSatz &satz) const
{
  const int altesTeam = teiln.Int("TeamIdNr");
  teiln.Set("TeamIdNr", teamIdNr);
  if (altesTeam > 0)
    LeaveTeam(teiln, altesTeam);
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
  AfterJoin(teiln);
}

// The first member leads.
void TTeilnImport::AfterJoin(const TWKCursor &teiln)
{
  FMitglieder->Merke(teiln);
  FNamenImTeam->Merke(teiln);
  if (TWKCursor &teams = Cursor("Team"); teams.Locate("IdNr", teiln.Value("TeamIdNr")) && teams.IsNull("LeaderIdNr"))
    teams.Change({{"LeaderIdNr", teiln.Value("IdNr")}});
}

// --- protocol

void TTeilnImport::AfterImport()
{
  for (const auto &[wechsel, starts] : FKatWechsel)
    CheckStartNachKat(wechsel.first, wechsel.second);
  NummeriereZusatzChips(FNeueStartNr);
  std::vector<std::pair<std::pair<int, int>, QString>> startNr;
  std::vector<std::pair<int, QString>> chips;
  std::vector<std::pair<QString, QString>> dbIdNr, namen;
  TWKCursor &teiln = Cursor("Teiln");
  for (teiln.First(); !teiln.Eof(); teiln.Next()) {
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
    // Whom the file has replaced stays in his team, until the organiser decides.
    if (const int team = teiln.Int("TeamIdNr");
        FGeleseneTeams.contains(team) && !FGelesen.contains(teiln.Int("IdNr")) && Cursor("Team").Locate("IdNr", team))
      FUebrigeMitglieder += Cursor("Team").Str("Name") + ": " + GetLayoutName(teiln, 1).trimmed();
  }
  for (const auto &[team, clubs] : FNeueMitglieder.asKeyValueRange()) // two friends may be of two clubs
    if (std::ranges::count_if(clubs, [](int anzahl) { return anzahl > 1; }) > 1 && Cursor("Team").Locate("IdNr", team))
      FTeamsMehrererClubs += Cursor("Team").Str("Name");
  FDoppelteStartNr = Doppelte(startNr, [](const auto &a, const auto &b) {
    return a.first == b.first && (a.second != b.second || a.second <= 0);
  });
  FDoppelteChips = Doppelte(chips);
  FDoppelteDBIdNr = Doppelte(dbIdNr);
  FDoppelteNamen = Doppelte(namen);
  FDoppelteNamen.removeDuplicates();
}

void TTeilnImport::WriteWarnings()
{
  Protokoll.Werte("Teilnehmer: doppelte Startnummern", FDoppelteStartNr);
  Protokoll.Werte("Teilnehmer: doppelte Datenbank-Id", FDoppelteDBIdNr);
  Protokoll.Eintraege("Teilnehmer: doppelte Namen", FDoppelteNamen);
  Protokoll.Werte("Teilnehmer: doppelte Chip-Nummern", FDoppelteChips);
  Ersetztes.Schreibe(Protokoll);
  if (!FUebrigeMitglieder.isEmpty())
    Protokoll.Eintraege("Teams: weitere Mitglieder, die nicht eingelesen wurden", FUebrigeMitglieder);
  if (!FTeamsMehrererClubs.isEmpty())
    Protokoll.Eintraege("Teams: Mitglieder aus mehreren Vereinen", FTeamsMehrererClubs);
  if (!Umgesetzte.isEmpty())
    Protokoll.Eintraege("Teams: Mitglieder, die bleiben, wo Sie sie eingetragen haben", Umgesetzte);
  if (!FAlteStarts.isEmpty())
    Protokoll.Eintraege("Teilnehmer: neue Kategorie, aber noch der Start der alten", FAlteStarts);
  Protokoll.Eintraege("Vereine: Bezeichnung geaendert", UmbenannteClubs);
  Protokoll.Eintraege("Kategorien: Kurzbezeichnung geaendert", UmbenannteKats);
}
