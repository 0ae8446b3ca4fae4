#pragma once
// Which team of the event a line of a list means, and which of its members. A table has numbers and names of teams, and
// two schools may each have a "Team 1". In IOF XML the members of an entry are one team, and several may have one name.

#include "eventdb/event/Merkzettel.h"
#include "imports/Ersetztes.h"
#include "imports/TeilnZuordnung.h"

struct TGemeintesTeam {
  int IdNr = 0; // 0: none
  bool IstNeu = false;
};

class TTeamZuordnung
{
public:
  TTeamZuordnung(TImport &import, const std::vector<TMeldeSatz> &liste, TTeilnZuordnung &laeufer,
                 TErsetztes &ersetztes);

  TGemeintesTeam Finde(const TMeldeSatz &satz, int katNr); // makes a new one
  int Neues(int idNr, int katNr, const QString &name);
  void Benenne(int teamIdNr, const TMeldeSatz &satz); // as the list does
  std::optional<int> FindeMitglied(const TMeldeSatz &satz, int teamIdNr);
  std::optional<int> FindeFreienPlatz(int teamIdNr) const;
  // Has the organiser given him the team that he has, or taken him out of one? A list leaves him there.
  bool IstUmgesetzt(const TTable &teiln);
  void PruefeKat(const TTable &teiln, int katNr); // of who stays in his team
  void Merke(const TTable &teiln);                // he is stored with his team
  [[noreturn]] void Refuse(const MLText &meldung);

  TImportZahlen Zahlen;
  QHash<int, int> Gelesen; // the teams that lines have meant so far, with their entry in the XML file

private:
  enum TPassung { Fremd, Frei, Seines };
  TGemeintesTeam Suche(const TMeldeSatz &satz, int katNr);
  bool LocateGemeintes(const TMeldeSatz &satz, int katNr);
  bool LocateName(const TMeldeSatz &satz, int katNr);
  TPassung Passt(int teamIdNr, const TMeldeSatz &satz);
  bool IstVonAnderemClub(int teamIdNr, const TMeldeSatz &satz);
  bool HatNurDieNr(const QString &name);
  void DeuteNummern();
  bool IstGemeldetIn(int katNr) const;
  std::optional<int> Ungelesen(const QList<int> &idNr) const; // the first whom no line has meant yet

  TImport &FImport;
  const std::vector<TMeldeSatz> &FListe;
  TTeilnZuordnung &FLaeufer;
  TErsetztes &FErsetztes;
  TWKCursor &FTeams, &FTeiln;
  TTeilnSuche FMitglieder, FNamenImTeam;
  std::optional<QHash<QString, QList<int>>> FTeamNamen;
  QHash<int, int> FZeilen, FNeue; // by the team's number here, and in the file
  QHash<int, int> FGemeinte;      // teams of this event, by their number in a file that has others
  std::optional<TMerkReihe> FUmgesetzte;
};
