#include "imports/TeilnZuordnung.h"

#include "entries/Meldungen.h"
#include "eventdb/event/OLWKDaten.h"
#include "eventdb/event/TeilnHelpers.h"
#include "foundation/text/Allgemein.h"
#include "imports/ImportFelder.h"
#include "imports/StammAnlage.h"

TGenannteClubs GetGenannteClubs(TWKCursor &clubs, const std::vector<TMeldeSatz> &liste)
{
  TGenannteClubs genannte;
  for (const TMeldeSatz &satz : liste) {
    const QStringList namen{satz.Club.Ort.toCaseFolded(), satz.Club.Abk.toCaseFolded()};
    if (namen.join("").isEmpty() || genannte.Namen.contains(namen))
      continue;
    genannte.Namen += namen;
    if (LocateGemeinten(clubs, satz.Club))
      genannte.Nummern += clubs.Int("ClubNr");
  }
  return genannte;
}

static QStringList IdentWerte(const TTeilnIdent &ident, const TMeldeSatz &satz, int etappe)
{
  if (ident.Name == "Name")
    return {satz.NachName, satz.Vorname};
  if (ident.Name == "DBIdNr")
    return {satz.DBIdNr};
  return {NummerText(ident.Name == "ChipNr"      ? satz.ChipNr[etappe]
                     : ident.Name == "EntryIdNr" ? satz.EntryIdNr
                                                 : satz.StartNr)};
}

TTeilnZuordnung::TTeilnZuordnung(TImport &import, const std::vector<TMeldeSatz> &liste, int etappe)
    : FImport(import),
      FListe(liste),
      FIdent(FindeIdent(import.Wahl.ImportIdentField)),
      FEtappe(etappe),
      FSuche(import.Cursor("Teiln"), FIdent, etappe),
      FNamen(import.Cursor("Teiln"), {"Name", "Vorname"}),
      FClubs(GetGenannteClubs(import.Cursor("Club"), liste))
{
  for (const TMeldeSatz &satz : liste) {
    FSuche.Zaehle(IdentWerte(FIdent, satz, etappe));
    FNamen.Zaehle({satz.NachName, satz.Vorname});
  }
  TWKCursor &teiln = import.Cursor("Teiln");
  for (teiln.First(); !teiln.Eof(); teiln.Next()) {
    auto &[genannt, alle] = FGenannteImClub[teiln.Int("ClubNr")];
    ++alle;
    genannt += IstGenannt(teiln);
  }
}

std::optional<int> TTeilnZuordnung::Finde(const TMeldeSatz &satz)
{
  const auto idNr =
      FSuche.FindePerson(FImport.Cursor("Teiln"), IdentWerte(FIdent, satz, FEtappe),
                         {satz.NachName, satz.Vorname, ReadGebJahr(satz.Jgg, satz.GebDatumText)}, Gelesen);
  if (idNr && FIdent.Name == "Name" && IstAusAnderemClub(satz, *idNr))
    throw EImportFehler{FIdent.NichtEindeutig};
  return idNr;
}

bool TTeilnZuordnung::IstEindeutig(const TMeldeSatz &satz) const
{
  const QStringList werte = IdentWerte(FIdent, satz, FEtappe);
  return FSuche.Alle(werte).size() == 1 && !FSuche.IstMehrfach(werte);
}

void TTeilnZuordnung::Merke(const TWKCursor &teiln)
{
  Gelesen.insert(teiln.Int("IdNr"));
  FSuche.Merke(teiln);
}

bool TTeilnZuordnung::IstGenannt(const TTable &teiln) const
{
  return teiln.Str("Name") != Unbekannt && (FSuche.IstGenannt(teiln) || FNamen.IstGenannt(teiln));
}

bool HatStartNr(const TTable &teiln, const TMeldeSatz &satz)
{
  return TextToInt(satz.StartNr) > 0 && TextToInt(satz.StartNr) == teiln.Int("StartNr");
}

bool TTeilnZuordnung::IstDerselbe(const TWKCursor &teiln, const TMeldeSatz &satz) const
{
  const QDate tag = DotStrToDate(satz.GebDatumText);
  return (!satz.DBIdNr.isEmpty() && MeintDasselbe(teiln.Str("DBIdNr"), satz.DBIdNr)) ||
         (HatStartNr(teiln, satz) &&
          std::ranges::count(FListe, satz.StartNr, &TMeldeSatz::StartNr) == 1) || // not copied
         (tag.isValid() && tag.dayOfYear() > 1 && tag == teiln.Date("GebDatum")); // January 1 stands for a year alone
}

// Who has changed his club stands in a list that names that club or most of his former mates as well, and so does a
// club that is spelt otherwise now.
bool TTeilnZuordnung::IstAusAnderemClub(const TMeldeSatz &satz, int idNr)
{
  TWKCursor &teiln = FImport.Cursor("Teiln"), &clubs = FImport.Cursor("Club");
  if ((satz.Club.Ort + satz.Club.Abk).isEmpty() || !teiln.Locate("IdNr", idNr) || teiln.IsNull("ClubNr") ||
      IsVakant(teiln) || IstDerselbe(teiln, satz) || !clubs.Locate("ClubNr", teiln.Value("ClubNr")) ||
      HeisstClub(clubs, satz.Club.Ort, satz.Club.Abk))
    return false;
  const auto istEr = [&](const TMeldeSatz &zeile) { // with his name and his club
    return MeintDasselbe(zeile.NachName, satz.NachName) && MeintDasselbe(zeile.Vorname, satz.Vorname) &&
           !(zeile.Club.Ort + zeile.Club.Abk).isEmpty() && HeisstClub(clubs, zeile.Club.Ort, zeile.Club.Abk);
  };
  if (FNamen.IstMehrfach({satz.NachName, satz.Vorname}) && std::ranges::any_of(FListe, istEr))
    return true;
  const int jahr = ReadGebJahr(satz.Jgg, satz.GebDatumText);
  if (FClubs.Namen.size() > 1 && jahr > 0 && jahr == teiln.Int("Jgg"))
    return false;
  const auto [genannt, alle] = FGenannteImClub.value(teiln.Int("ClubNr"));
  const bool sindMeisteGenannt = genannt > 1 && 2 * (genannt - 1) >= alle - 1;
  return !sindMeisteGenannt && !FClubs.Nummern.contains(teiln.Int("ClubNr"));
}

// The names of two schools may differ only behind the end of their field.
void TTeilnZuordnung::PruefeClub(const TMeldeSatz &satz, const QVariant &clubNr)
{
  TWKCursor &clubs = FImport.Cursor("Club");
  const QString gekuerzt = KuerzeText(clubs, "Ort", satz.Club.Ort);
  if (FImport.IsXML() || FClubs.Namen.size() != 1 || gekuerzt == satz.Club.Ort || !clubs.Locate("ClubNr", clubNr) ||
      !MeintDasselbe(clubs.Str("Ort"), gekuerzt))
    return;
  const auto [genannt, alle] = FGenannteImClub.value(clubNr.toInt());
  if (genannt < alle && genannt <= std::max(1, FImport.Anzahl() / 10)) // they may be namesakes
    throw EImportFehler{"Verein nicht eindeutig"};
}
