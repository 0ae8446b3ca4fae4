#pragma once
// Teams, start numbers and nations of entries. "teiln" stands on the entry; "refTeiln" is a second cursor on the
// entries, through which the others of a team are read.
//
// Rankings, lists and exports treat a team through its leader:
//
//     if (IsTeamLeaderOrEinzel(TeilnDB, RefTeamDB))
//       name = GetTeamNamesStr(TeilnDB, RefTeilnDB, nameLayout); // "Anna Berger / Otto Moser"

#include "eventdb/tables/Felder.h"

inline constexpr int VakantClubNr = 0; // the club of start places that nobody has yet
bool IsVakant(const TTable &teiln);

bool IsTeamLeaderOrEinzel(const TTable &teiln, TTable &team); // false also when the team does not exist
bool IsTeamLeader(const TTable &teiln, TTable &team);
bool IsTeamMember(const TTable &teiln, TTable &team);     // and not its leader
int GetTeamLeaderIdNr(const TTable &teiln, TTable &team); // the entry itself when it has no team

QString GetTeamName(int teamIdNr, TTable &team);             // "???" for an unknown one, empty below 0
QString GetTeilnTeamName(const TTable &teiln, TTable &team); // empty without a team
QString GetTeamNamesStr(const TTable &teiln, TTable &refTeiln, int nameLayout);

// His own status or, while he has none, that of his team, which is its leader's.
int GetTeilnNCKen(const TTable &teiln, int etappe, TTable &refTeiln, TTable &team);
// Leaves the team's members in refTeiln, whose filter is on; nobody when the entry has no team.
void SetTeamFilter(const TTable &teiln, TTable &refTeiln);
// Gives the status to the whole team; refTeiln stays filtered to it.
void SetTeamNCKen(int ncKen, int etappe, const TTable &teiln, TTable &refTeiln);

// The course that the entry runs: its own where the class says so, else that of the class; Null for none. "teiln" may
// also be the row of a grid. The class table then stands on its class.
template <class TRecord> QVariant GetTeilnBahnNr(const TRecord &teiln, TTable &kat, int etappe)
{
  if (!kat.Locate("KatNr", teiln.Value("KatNr")))
    return {};
  const QString bahnNr = Feld::BahnNr[etappe];
  return kat.Bool(Feld::BahnIndividuell[etappe]) ? teiln.Value(bahnNr) : kat.Value(bahnNr);
}

// --- start times. One that is typed, drawn or computed goes through these: it is kept in OrgStart<n> too, and holds
// again when the read-out that has brought a punched start is taken away. A punched or timed one is Start<n> alone.
// A chasing start gives another OrgStart<n>: none, or the mark of those whom it sends off together.
inline constexpr int OrgStartGemeinsam = -1;
void SetStart(TTable &teiln, int etappe, int start, std::optional<int> orgStart = {}); // the entry is in edit
// The same for the entry and all others of its team, which are posted, in a batch of the caller.
void StoreTeamStart(TTable &teiln, TTable &refTeiln, int etappe, int start, std::optional<int> orgStart = {});
int GetOrgStart(const TTable &teiln, int etappe); // KeineZeit when it has none

QString GetTeilnNat(const TTable &teiln, const TTable &club); // the club table stands on the entry's club

// The start number of a stage with its letters: "A 12".
QString GetNLStartNrStr(const TTable &teiln, int etappe);
void SetNLStartNr(TTable &teiln, int etappe, const QString &text);
