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
    if (LocateGemeinten(clubs, satz.Club, [] { return false; }))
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
      if (!(kurz + lang).isEmpty() && LocateKat(kat, nr, kurz, lang, [] { return false; }))
        nummern += kat.Int("KatNr");
  return nummern;
}

// --- one entry

void TTeilnImport::BeforeImport()
{
  WandleDaten(Saetze);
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
  NenneUnlesbare(Kuerze(satz));
  if (EineEtappe && !IsXML()) // who stands in the list of a stage takes part in it
    satz.MldKen[Etappe] = "X";
  TKlassen klassen = FindeKat(satz);
  if (!satz.GebDatumText.isEmpty() && !DotStrToDate(satz.GebDatumText).isValid())
    throw EImportFehler{"Geburtsdatum: falsches Format"};
  Pruefe(satz);
  TTeam team = FindeTeam(satz, klassen.KatNr);
  if (satz.TeamPlatz == 0)
    satz.TeamPlatz = ++FZeilenJeTeam[team.IdNr];
  const std::optional<int> idNr = FindeTeiln(satz, team);
  const QVariant clubNr = FindeClub(satz); // last, since a refused entry takes back the club that was made for it
  if (BeginntNurGleich(satz, clubNr))
    throw EImportFehler{"Verein nicht eindeutig"};
  if (idNr)
    FGelesen.insert(*idNr);
  if (team.IdNr > 0) {
    FGeleseneTeams.insert(team.IdNr);
    FTeamEintraege[team.IdNr] = satz.TeamEintrag;
  }
  TWKCursor &teiln = Cursor("Teiln");
  const bool wechselt = idNr && teiln.Locate("IdNr", *idNr) && team.IdNr > 0 && teiln.Int("TeamIdNr") != team.IdNr;
  const bool istUnsereListe = !IsXML() && TextToInt(satz.TeamIdNr) > 0; // in which the organiser arranges the teams
  const bool istUmgesetzt = wechselt && IstUmgesetzt(teiln), bleibt = istUmgesetzt && !istUnsereListe;
  if (bleibt)
    Umgesetzte += Cursor("Team").Str("Name") + ": " + GetLayoutName(teiln, 1).trimmed();
  if (team.IstNeu && (bleibt || (idNr && Wahl.ImportAction == iaNurNeue))) // its members are there already, without it
    Cursor("Team").Delete(), --Teams.Neu;
  if (bleibt)
    team = {};
  if (idNr && Wahl.ImportAction == iaNurNeue) {
    ++Zahlen.Geaendert;
    return;
  }

  const int katDerListe = klassen.KatNr;
  if (team.IdNr > 0)
    klassen.KatNr = Cursor("Team").Int("KatNr");
  if (idNr) {
    if ((team.IdNr == 0 || team.IstNeu) && !BleibtKat(teiln, klassen))
      PruefeTeamKat(teiln, klassen.KatNr);
    if (team.IdNr > 0 && satz.NachName == Unbekannt) // the organiser may know him meanwhile
      satz.NachName = satz.Vorname = {};
    if (bleibt || (team.IdNr > 0 && IsXML() && teiln.Int("TeamIdNr") == team.IdNr)) // the id is the team's, not his
      satz.EntryIdNr = {};
    teiln.Edit();
  } else {
    teiln.Append();
    Daten.InitRec(teiln);
    teiln.NumberOnPost("IdNr", ErsteIdNr());
  }
  const int alteKat = teiln.Int("KatNr");
  const bool warVakant = idNr && IsVakant(teiln);
  SpeichereKat(teiln, klassen);
  if (team.IdNr > 0)
    teiln.Set("KatNr", klassen.KatNr); // also when he comes from another one
  if (teiln.Int("KatNr") != katDerListe)
    satz.IstStartgeld = {}; // that of another class
  const QString bisher = GetLayoutName(teiln, 1).trimmed();
  SpeichereFelder<TMeldeSatz>(teiln, satz, TeilnImportFelder);
  if (!satz.Jgg.isNull())
    teiln.Set("Jgg", TextToInt(satz.Jgg) < 0 ? QVariant() : ExpandYear(TextToInt(satz.Jgg)));
  if (!satz.GebDatumText.isNull())
    teiln.Set("GebDatum", satz.GebDatumText.isEmpty() ? QVariant() : DotStrToDate(satz.GebDatumText));
  if (!satz.Sex.isEmpty())
    teiln.Set("Maennlich", IsMaennlich(satz.Sex));
  if (idNr && !warVakant)
    NenneZurueckgenommenes(teiln);
  if (idNr && !warVakant && bisher != Unbekannt && !MeintDasselbe(bisher, GetLayoutName(teiln, 1).trimmed()))
    FAndereNamen += bisher + " -> " + GetLayoutName(teiln, 1).trimmed();
  if (!satz.Club.ClubNr.isNull() || !satz.Club.Ort.isNull())
    teiln.Set("ClubNr", clubNr);
  if (warVakant && IsVakant(teiln) && !MeintDasselbe(teiln.OldValue("Name").toString(), teiln.Str("Name")))
    teiln.Clear("ClubNr"); // somebody gets the place
  if (idNr && !warVakant)
    MerkeClubWechsel(teiln);
  SpeichereEtappen(teiln, satz);
  teiln.Set("AdressIdNr", SpeichereAdresse(Cursor("Adress"), teiln.Value("AdressIdNr"), satz.Adresse, Adressen));
  if (team.IdNr > 0 && teiln.Int("TeamIdNr") != team.IdNr)
    SpeichereTeam(teiln, team.IdNr, satz);
  SpeichereWeitere(teiln, satz);
  if (idNr) {
    MerkeStartNr(teiln);
    FolgeStart(teiln, alteKat);
  }
  PostWennAnders(teiln);
  if (warVakant && !IsVakant(teiln))
    PlaneVakant(alteKat, -1);

  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz && !idNr; ++etappe)
    if (const int chip = TextToInt(satz.ChipNr[etappe]); chip > 0)
      FListenChips->Merke(etappe, teiln.Int("IdNr"), chip);
  if (idNr)
    SpeichereChips(teiln);
  FGelesen.insert(teiln.Int("IdNr"));
  if (wechselt && istUnsereListe)
    Merke(mkTeam, 0, *idNr, {{.Nr = team.IdNr}});
  if (istUmgesetzt && istUnsereListe)
    FVersetzte += Cursor("Team").Str("Name") + ": " + GetLayoutName(teiln, 1).trimmed();
  if (team.IdNr > 0)
    AfterJoin(teiln);
  FSuche->Merke(teiln);
  AfterSatz(teiln, satz);
  ++(idNr ? Zahlen.Geaendert : Zahlen.Neu);
}

// An entry list tells what was entered; the class that the organiser has chosen since then stays.
bool TTeilnImport::BleibtKat(const TWKCursor &teiln, const TKlassen &klassen) const
{
  const QVariant gemeldet = teiln.Value(teiln.IsNull("MldKatNr") ? "KatNr" : "MldKatNr");
  return gemeldet == klassen.MldKatNr && (IsXML() || teiln.Int("KatNr") == klassen.KatNr);
}

void TTeilnImport::SpeichereKat(TWKCursor &teiln, const TKlassen &klassen) const
{
  if (BleibtKat(teiln, klassen))
    return;
  teiln.Set("KatNr", klassen.KatNr);
  teiln.Set("MldKatNr", klassen.MldKatNr);
}

// The list of a club does not know what was changed at the desk since then.
void TTeilnImport::NenneZurueckgenommenes(const TWKCursor &teiln)
{
  const QVariant bisher = teiln.OldValue("KatNr");
  if (!IsXML() && bisher != teiln.Value("KatNr") && bisher != teiln.OldValue("MldKatNr"))
    Hinweis("Kategorie",
            QString(": %1 -> %2")
                .arg(GetKatKurzStr(bisher, Cursor("Kat")), GetKatKurzStr(teiln.Value("KatNr"), Cursor("Kat"))));
  if (teiln.OldValue("Bezahlt").toBool() && !teiln.Bool("Bezahlt"))
    Hinweis("Bezahlt", ": X -> -");
}

// The organiser may have put him right, or renamed his club. Then all of it change: that is one line.
void TTeilnImport::MerkeClubWechsel(const TWKCursor &teiln)
{
  const QVariant bisher = teiln.OldValue("ClubNr"), neu = teiln.Value("ClubNr");
  const auto name = [this](const QVariant &nr) { return nr.isNull() ? "-" : GetClubStr(nr, Cursor("Club"), true); };
  if (!bisher.isNull() && bisher != neu)
    FAndereClubs[name(bisher) + " -> " + name(neu)] += GetLayoutName(teiln, 1).trimmed();
}

// Who changes to another mass start goes with it. Once somebody is back, only the organiser knows when he has started.
void TTeilnImport::FolgeStart(TWKCursor &teiln, int alteKat)
{
  const std::pair wechsel(alteKat, teiln.Int("KatNr"));
  if (wechsel.first == wechsel.second)
    return;
  if (!FKatWechsel.contains(wechsel))
    FKatWechsel[wechsel] = GetNeueStarts(wechsel.first, wechsel.second);
  for (const TNeuerStart &start : FKatWechsel[wechsel])
    if (!start.Betrifft(teiln) || IsFeldGeaendert(teiln, Feld::Start[start.Etappe])) // the list may bring his start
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

// The number of the last list does not replace one that was typed since then.
void TTeilnImport::SpeichereChipNr(TWKCursor &teiln, int etappe, const QString &ausDatei)
{
  const QString feld = Feld::ChipNr[etappe], neu = NummerText(ausDatei), bisher = teiln.Str(feld);
  auto letzte = teiln.State() == TTableState::Edit ? FListenChips->Nr(etappe, teiln.Int("IdNr")) : std::optional<int>();
  if (!letzte && !IsXML() && teiln.State() == TTableState::Edit) // it may have been exported before he got his card
    letzte = FDienstChips->Nr(etappe, teiln.Int("IdNr"));
  const bool istGetippt = !bisher.isEmpty() && (letzte ? teiln.Int(feld) != *letzte : IsXML());
  if (istGetippt && letzte && !neu.isEmpty() && neu.toInt() == *letzte)
    return;
  if (istGetippt && neu != bisher && !neu.isEmpty())
    Hinweis("Chipnummer geaendert", QString(": %1 -> %2").arg(bisher, neu));
  if (neu.isEmpty() && !bisher.isEmpty() && etappe <= WKDaten->IstEtappenAnz && Fehlt(teiln, etappe))
    Hinweis("Chipnummer geaendert", QString(": %1 -> -").arg(bisher));
  SpeichereWert(teiln, feld, "" + neu, Zahl);
  if (!neu.isEmpty() && teiln.State() == TTableState::Edit && !(istGetippt && neu == bisher)) // in our own list
    FListenChips->Merke(etappe, teiln.Int("IdNr"), neu.toInt());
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
             istFremd = istDa && !IsXML() && IstVonAnderemClub(teams.Int("IdNr"), satz);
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
  if (!FAndereNamen.isEmpty())
    Protokoll.Eintraege("Teilnehmer: Name geaendert", FAndereNamen);
  if (!FAndereClubs.isEmpty()) {
    constexpr int hoechstens = 3;
    QStringList wechsel;
    for (const auto &[clubs, laeufer] : FAndereClubs.asKeyValueRange())
      wechsel += clubs + ": " + (laeufer.size() > hoechstens ? QString::number(laeufer.size()) : laeufer.join(", "));
    Protokoll.Eintraege("Teilnehmer: Verein geaendert", wechsel);
  }
  if (!FUebrigeMitglieder.isEmpty())
    Protokoll.Eintraege("Teams: weitere Mitglieder, die nicht eingelesen wurden", FUebrigeMitglieder);
  if (!Umgesetzte.isEmpty())
    Protokoll.Eintraege("Teams: Mitglieder, die bleiben, wo Sie sie eingetragen haben", Umgesetzte);
  if (!FVersetzte.isEmpty())
    Protokoll.Eintraege("Teams: Mitglieder, die nicht bleiben, wo Sie sie eingetragen hatten", FVersetzte);
  if (!FAlteStarts.isEmpty())
    Protokoll.Eintraege("Teilnehmer: neue Kategorie, aber noch der Start der alten", FAlteStarts);
  Protokoll.Eintraege("Vereine: Bezeichnung geaendert", UmbenannteClubs);
  Protokoll.Eintraege("Kategorien: Kurzbezeichnung geaendert", UmbenannteKats);
}
