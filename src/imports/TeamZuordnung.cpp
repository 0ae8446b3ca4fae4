#include "imports/TeamZuordnung.h"

#include "eventdb/event/OLWKDaten.h"
#include "foundation/text/Allgemein.h"
#include "imports/ImportFelder.h"
#include "imports/StammAnlage.h"
#include "platform/tables/Folder.h"

TTeamZuordnung::TTeamZuordnung(TImport &import, const std::vector<TMeldeSatz> &liste, TTeilnZuordnung &laeufer,
                               TErsetztes &ersetztes)
    : FImport(import),
      FListe(liste),
      FLaeufer(laeufer),
      FErsetztes(ersetztes),
      FTeams(import.Cursor("Team")),
      FTeiln(import.Cursor("Teiln")),
      FMitglieder(FTeiln, {"TeamIdNr"}),
      FNamenImTeam(FTeiln, {"TeamIdNr", "Name", "Vorname"})
{
  if (!import.IsXML() && import.Wahl.ImportAction != iaAlleNeu)
    DeuteNummern();
}

void TTeamZuordnung::Refuse(const MLText &meldung)
{
  ++Zahlen.Fehler;
  throw EImportFehler{meldung};
}

bool TTeamZuordnung::LocateGemeintes(const TMeldeSatz &satz, int katNr)
{
  if (const int nr = TextToInt(satz.TeamIdNr); nr > 0) {
    if (!FImport.IsXML())
      return FTeams.Locate("IdNr", FGemeinte.value(nr, nr));
    // There it is the number of the entry, which its members have.
    for (TWKCursor gemeldet("Teiln", {{"EntryIdNr", "=", nr}, {"TeamIdNr", ">", 0}}); !gemeldet.Eof(); gemeldet.Next())
      if (FTeams.Locate("IdNr", gemeldet.Value("TeamIdNr")) &&
          (!IstUmgesetzt(gemeldet) || MeintDasselbe(FTeams.Str("Name"), satz.TeamName)))
        return true;
    return false;
  }
  return FImport.IsXML() ? LocateName(satz, katNr) : FTeams.Locate("Name", satz.TeamName, loCaseInsensitive);
}

// IOF XML has teams without a number, and several may have one name.
bool TTeamZuordnung::LocateName(const TMeldeSatz &satz, int katNr)
{
  if (!FTeamNamen)
    for (FTeamNamen.emplace(), FTeams.First(); !FTeams.Eof(); FTeams.Next())
      (*FTeamNamen)[FTeams.Str("Name").toCaseFolded()] += FTeams.Int("IdNr");
  std::pair bestes(0, 0); // how well it fits, and its number
  for (const int idNr : FTeamNamen->value(satz.TeamName.toCaseFolded()))
    if (FTeams.Locate("IdNr", idNr) && IstGemeldetIn(katNr))
      if (const TPassung passung = Passt(idNr, satz); passung != Fremd)
        bestes = std::max(bestes, std::pair(2 * passung + (FTeams.Int("KatNr") == katNr), -idNr));
  return bestes.first > 0 && FTeams.Locate("IdNr", -bestes.second);
}

// Its runners tell whose entry in the file it is. Where the file knows none of them, it may be any.
TTeamZuordnung::TPassung TTeamZuordnung::Passt(int teamIdNr, const TMeldeSatz &satz)
{
  if (const int eintrag = Gelesen.value(teamIdNr); eintrag > 0)
    return eintrag == satz.TeamEintrag ? Seines : Fremd;
  TWKCursor teiln("Teiln", {{"TeamIdNr", "=", teamIdNr}});
  const TTeilnSuche mitglieder(teiln, {"Name", "Vorname"});
  TPassung passung = Frei;
  for (const TMeldeSatz &zeile : FListe)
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
bool TTeamZuordnung::IstVonAnderemClub(int teamIdNr, const TMeldeSatz &satz)
{
  if (Gelesen.contains(teamIdNr)) // an earlier line has it, perhaps for a member without a name
    return false;
  TWKCursor &clubs = FImport.Cursor("Club");
  for (const int idNr : FLaeufer.Namen().Alle({satz.NachName, satz.Vorname}))
    if (FTeiln.Locate("IdNr", idNr) && HatStartNr(FTeiln, satz))
      return false;
  const auto istMitglied = [&](const TMeldeSatz &zeile) {
    return MeintDasselbe(zeile.NachName, FTeiln.Str("Name")) && MeintDasselbe(zeile.Vorname, FTeiln.Str("Vorname")) &&
           ((zeile.TeamIdNr == satz.TeamIdNr && MeintDasselbe(zeile.TeamName, satz.TeamName)) ||
            HeisstClub(clubs, zeile.Club.Ort, zeile.Club.Abk));
  };
  bool hatClub = false;
  for (const int idNr : FMitglieder.Alle({QString::number(teamIdNr)}))
    if (FTeiln.Locate("IdNr", idNr)) {
      const bool hatEiner = clubs.Locate("ClubNr", FTeiln.Value("ClubNr"));
      if (hatEiner && HeisstClub(clubs, satz.Club.Ort, satz.Club.Abk))
        return false;
      const bool istNamensvetter = FLaeufer.Namen().IstGenannt(FTeiln) && std::ranges::none_of(FListe, istMitglied);
      if (FLaeufer.IstGenannt(FTeiln) && !istNamensvetter)
        return false;
      hatClub |= hatEiner;
    }
  return hatClub;
}

// Whoever sends pairs may have numbered them 1, 2, 3. A team that was renamed has its members in the file, or none yet.
bool TTeamZuordnung::HatNurDieNr(const QString &name)
{
  const QList<int> mitglieder = FMitglieder.Alle({FTeams.Str("IdNr")});
  return !name.isEmpty() && !MeintDasselbe(FTeams.Str("Name"), name) && !mitglieder.isEmpty() &&
         std::ranges::none_of(mitglieder, [this](int idNr) {
           return FTeiln.Locate("IdNr", idNr) && (FTeiln.Str("Name") == Unbekannt || FLaeufer.IstGenannt(FTeiln));
         });
}

// A school numbers its pairs anew when one has withdrawn. Then their names and runners tell which they are. In our own
// list, which has start numbers, the organiser may move a runner by the number alone.
void TTeamZuordnung::DeuteNummern()
{
  QHash<QString, QSet<int>> nummern;
  QHash<int, QSet<QString>> namen;
  for (const TMeldeSatz &zeile : FListe) {
    nummern[zeile.TeamName.toCaseFolded()] += TextToInt(zeile.TeamIdNr);
    namen[TextToInt(zeile.TeamIdNr)] += zeile.TeamName.toCaseFolded();
  }
  for (const TMeldeSatz &zeile : FListe) {
    const int nr = TextToInt(zeile.TeamIdNr);
    if (nr <= 0 || zeile.TeamName.isEmpty() || nummern[zeile.TeamName.toCaseFolded()].size() > 1 ||
        namen[nr].size() > 1 || !FTeams.Locate("IdNr", nr) || MeintDasselbe(FTeams.Str("Name"), zeile.TeamName))
      continue;
    for (const int idNr : FLaeufer.Namen().Alle({zeile.NachName, zeile.Vorname}))
      if (FTeiln.Locate("IdNr", idNr) && !HatStartNr(FTeiln, zeile) &&
          FTeams.Locate("IdNr", FTeiln.Value("TeamIdNr")) && MeintDasselbe(FTeams.Str("Name"), zeile.TeamName))
        FGemeinte[nr] = FTeams.Int("IdNr");
  }
}

// The organiser may have moved a team of an entry list to another class.
bool TTeamZuordnung::IstGemeldetIn(int katNr) const
{
  const QVariant idNr = FTeams.Value("IdNr");
  return FTeams.Int("KatNr") == katNr ||
         (FImport.IsXML() && !TWKCursor("Teiln", {{"TeamIdNr", "=", idNr}, {"MldKatNr", "=", katNr}}).IsEmpty());
}

TGemeintesTeam TTeamZuordnung::Finde(const TMeldeSatz &satz, int katNr)
{
  const TGemeintesTeam team = Suche(satz, katNr);
  ++FZeilen[team.IdNr];
  return team;
}

TGemeintesTeam TTeamZuordnung::Suche(const TMeldeSatz &satz, int katNr)
{
  const int nr = TextToInt(satz.TeamIdNr);
  if (nr == 0 || (nr < 0 && satz.TeamName.isEmpty()))
    return {};
  if (const auto neu = FNeue.constFind(nr); neu != FNeue.cend() && FTeams.Locate("IdNr", *neu))
    return {*neu, false};
  if (!FGemeinte.contains(nr) && FGemeinte.key(nr) > 0) // that team has another number in the list
    return {FNeue[nr] = Neues(0, katNr, satz.TeamName), true};
  const bool istDa = LocateGemeintes(satz, katNr),
             istFremd = istDa && !FImport.IsXML() &&
                        (IstVonAnderemClub(FTeams.Int("IdNr"), satz) || (nr > 0 && HatNurDieNr(satz.TeamName)));
  if (istDa && nr > 0 && FImport.Wahl.ImportAction == iaAlleNeu &&
      (istFremd || !MeintDasselbe(FTeams.Str("Name"), satz.TeamName)))
    return {FNeue[nr] = Neues(0, katNr, satz.TeamName), true}; // the number is a stranger's
  if (!istDa)
    return {Neues(FImport.IsXML() ? 0 : nr, katNr, satz.TeamName), true};
  if (istFremd)
    Refuse("Team-Bezeichnung nicht eindeutig");
  const int idNr = FTeams.Int("IdNr");
  if (nr < 0 && !FImport.IsXML()) {
    int gleiche = 0;
    for (FTeams.First(); !FTeams.Eof(); FTeams.Next())
      gleiche += FTeams.Str("Name").compare(satz.TeamName, Qt::CaseInsensitive) == 0;
    if (gleiche > 1)
      Refuse("Team-Bezeichnung nicht eindeutig");
    FTeams.Locate("IdNr", idNr);
  }
  if (!IstGemeldetIn(katNr))
    Refuse("Team: Kategoriennr. falsch");
  ++Zahlen.Geaendert;
  return {idNr, false};
}

void TTeamZuordnung::Benenne(int teamIdNr, const TMeldeSatz &satz)
{
  if (satz.TeamName.isEmpty() || !FTeams.Locate("IdNr", teamIdNr) || MeintDasselbe(FTeams.Str("Name"), satz.TeamName))
    return;
  FErsetztes.Merke("Team: Name geaendert", FTeams.Str("Name"), satz.TeamName,
                   (satz.NachName + " " + satz.Vorname).trimmed());
  FTeams.Change({{"Name", satz.TeamName}});
}

int TTeamZuordnung::Neues(int idNr, int katNr, const QString &name)
{
  if (idNr < 1)
    idNr = NextNumber(FImport.Daten.aktWKVerz, "Team", "IdNr", 1);
  ++Zahlen.Neu;
  if (FTeamNamen)
    (*FTeamNamen)[name.toCaseFolded()] += idNr;
  return FTeams.Add({{"IdNr", idNr},
                     {"KatNr", katNr},
                     {"Name", name.isEmpty() ? MLTranslate("Team") + " " + QString::number(idNr) : name}});
}

void TTeamZuordnung::PruefeKat(const TTable &teiln, int katNr)
{
  if (teiln.Int("TeamIdNr") > 0 && FTeams.Locate("IdNr", teiln.Value("TeamIdNr")) && FTeams.Int("KatNr") != katNr)
    Refuse("Team: Kategoriennr. falsch");
}

// --- members

std::optional<int> TTeamZuordnung::Ungelesen(const QList<int> &idNr) const
{
  const auto eine = std::ranges::find_if(idNr, [this](int nr) { return !FLaeufer.Gelesen.contains(nr); });
  return eine == idNr.end() ? std::nullopt : std::optional(*eine);
}

// The members of a team share its entry id. The name tells them apart, then the place.
std::optional<int> TTeamZuordnung::FindeMitglied(const TMeldeSatz &satz, int teamIdNr)
{
  const QString team = QString::number(teamIdNr);
  const QList<int> gleiche = FNamenImTeam.Alle({team, satz.NachName, satz.Vorname}), alle = FMitglieder.Alle({team});
  if (const auto idNr = Ungelesen(gleiche))
    return idNr;
  if (!gleiche.isEmpty() && satz.NachName != Unbekannt)
    return gleiche.first();
  for (const int idNr :
       satz.NachName == Unbekannt ? QList<int>() : FLaeufer.Namen().Alle({satz.NachName, satz.Vorname}))
    if (!FLaeufer.Gelesen.contains(idNr) && FTeiln.Locate("IdNr", idNr) && IstUmgesetzt(FTeiln))
      return idNr;
  const int platz = satz.TeamPlatz > 0 ? satz.TeamPlatz : FZeilen[teamIdNr];
  const auto amPlatz = Ungelesen(alle.mid(platz - 1, 1));
  return amPlatz ? amPlatz : Ungelesen(alle);
}

std::optional<int> TTeamZuordnung::FindeFreienPlatz(int teamIdNr) const
{
  return Ungelesen(FNamenImTeam.Alle({QString::number(teamIdNr), Unbekannt, {}}));
}

bool TTeamZuordnung::IstUmgesetzt(const TTable &teiln)
{
  if (!FUmgesetzte)
    FUmgesetzte.emplace(mkTeam);
  return FUmgesetzte->Nr(0, teiln.Int("IdNr")) == teiln.Int("TeamIdNr");
}

// The first member leads.
void TTeamZuordnung::Merke(const TTable &teiln)
{
  FMitglieder.Merke(teiln);
  FNamenImTeam.Merke(teiln);
  if (FTeams.Locate("IdNr", teiln.Value("TeamIdNr")) && FTeams.IsNull("LeaderIdNr"))
    FTeams.Change({{"LeaderIdNr", teiln.Value("IdNr")}});
}
