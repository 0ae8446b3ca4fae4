#pragma once
// The read-out of a score event: every control is worth points, in any order, within a time limit. Use
// TScoreAuswertung, which takes the steps in their order.

#include "scoring/ChipSatz.h"

// The points of the course and the rules of the class.
struct TScoreSoll {
  QList<int> SollPunkte; // of each of Sollposten
  int Zeitlimit = KeineZeit;
  int GutPunkteLimit = 0;        // a bonus needs this many points
  int TeamStempelDiffStrafe = 0; // for each control that is lost because the team was too far apart
  TArray1<int, 30> Strafe;       // points per time unit in each step; AllePunkte = nothing is left
  TArray1<int, 5> Gut;
};
inline constexpr int AllePunkte = 999;

struct TScoreWertung {
  int TeamIdNr = -1;
  int ScoreStart = KeineZeit, ScoreZiel = KeineZeit;
  int ScorePunkte = 0;       // of the controls
  int ScoreStrafe = 0;       // bonus above 0, penalty below 0
  int XtraPunkteManuell = 0; // given by the organiser
  QString XtraPunkteText;
  int ScoreErgebnis = 0;                 // all together
  bool TeamKomplett = true;              // every member has the read-out of a run
  TTeilnStempelList FehlendeStempelTeam; // punched by others of the team only
  // Of each scoring punch of a team: first and last time of a member there, and the time between.
  TTeilnStempelList StempelDiff1S, StempelDiffLS, StempelDiff;
};

class TScoreChipSatz : public TChipSatz, public TScoreSoll, public TScoreWertung
{
public:
  using TChipSatz::Clear;
  using TChipSatz::TChipSatz;
  void Clear() override;
  bool IsTeam() const { return TeamIdNr > 0; }

  void CalcSollPosten(const TTable &teiln, TEtappenTabellen &tabellen) override;
  bool CheckCode() override; // gives every punch its points in PNr; always true
  // A control counts only when all members were there, close enough to each other.
  void CheckCodeTeam(int teamIdNr, const TErgZeiten &zeiten, TEtappenTabellen &tabellen);
  void CalcScorepunkte(const TErgZeiten &zeiten);

  void CalcErgStempel() override; // leaves the scoring punches, with run times
  void RechneLaufzeiten() override;
  void InsertFehlendeCodes() override;
  void IncludeFehlendeCodes() override;

  QString CodeNrStrScore(int index) const; // "31(10)"
  QString LoadExportCSV() const override;

protected:
  QString MergeStempel(const TChipSatz &satz) override; // also controls that this card does not have
  // One that the organiser has counted has no time either, but its points.
  bool IsVerpasst(const TTeilnStempel &stempel) const override
  {
    return stempel.PNr <= 0 && TChipSatz::IsVerpasst(stempel);
  }

private:
  void BerechneSollPunkte(int bahnNr, TEtappenTabellen &tabellen);
  std::vector<TChipSatz> ReadMembers(const TErgZeiten &zeiten, TEtappenTabellen &tabellen);
  void CalcStempelDiff(const std::vector<TChipSatz> &members, int start);
  bool IsPunchedIn(const TChipSatz &satz, int codeNr) const;
  QList<int> NotVisited() const;
};

// The most points that a course can give.
int GetBahnScoreMax(int bahnNr, TTable &bahnen, TTable &posbes);
