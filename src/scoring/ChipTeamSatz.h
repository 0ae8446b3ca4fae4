#pragma once
// The read-outs of a team that shares out a part of its course: each member visits the controls up to the divider, all
// others need one of the team.
//
//     TChipTeamSatz team(auswertung.Satz);       // the stage and formats of the list
//     team.ReadTeam(teiln, auswertung.Tabellen); // the team of the entry on which teiln stands
//     team.CheckCodeTeam();
//     if (team.PflichtFehler)
//       WriteLine(team.PflichtFehlerStr());

#include "scoring/ChipSatz.h"

class TChipTeamSatz
{
public:
  explicit TChipTeamSatz(const TChipSatzCfg &cfg)
      : FCfg(cfg)
  {
  }

  bool PflichtFehler = false; // somebody misses a control that all must visit, or has no read-out
  bool AufteilFehler = false; // nobody was at one of the others

  void ReadTeam(const TTable &teiln, TEtappenTabellen &tabellen);
  void CheckCodeTeam();
  bool IsOK() const { return !PflichtFehler && !AufteilFehler; }
  QString PflichtFehlerStr() const; // names the cards
  QString AufteilFehlerStr() const; // names the controls

private:
  struct TMitglied {
    TChipSatz Satz;
    int ChipNr; // 0 = none
    bool IsFehler = false;
  };
  const TChipSatzCfg FCfg;
  TChipSoll FSoll;
  std::vector<TMitglied> FMitglieder;
  QList<int> FFehlendeAufteilposten;
};
