#pragma once
// Teams, start numbers and nations of entries. "teiln" stands on the entry; "refTeiln" is a second cursor on the
// entries, through which the others of a team are read.
//
// Rankings, lists and exports treat a team through its leader:
//
//     if (IsTeamLeaderOrEinzel(TeilnDB, RefTeamDB))
//       name = GetTeamNamesStr(TeilnDB, RefTeilnDB, nameLayout); // "Anna Berger / Otto Moser"

#include "platform/tables/Table.h"

bool IsTeamLeaderOrEinzel(const TTable &teiln, TTable &team); // false also when the team does not exist
bool IsTeamLeader(const TTable &teiln, TTable &team);
bool IsTeamMember(const TTable &teiln, TTable &team);     // and not its leader
int GetTeamLeaderIdNr(const TTable &teiln, TTable &team); // the entry itself when it has no team

QString GetTeamName(int teamIdNr, TTable &team);             // "???" for an unknown one, empty below 0
QString GetTeilnTeamName(const TTable &teiln, TTable &team); // empty without a team
QString GetTeamNamesStr(const TTable &teiln, TTable &refTeiln, int nameLayout);

// Leaves the team's members in refTeiln, whose filter is on; nobody when the entry has no team.
void SetTeamFilter(const TTable &teiln, TTable &refTeiln);
// Gives the status to the whole team; refTeiln stays filtered to it.
void SetTeamNCKen(int ncKen, int etappe, const TTable &teiln, TTable &refTeiln);

QString GetTeilnNat(const TTable &teiln, const TTable &club); // the club table stands on the entry's club

// The start number of a stage with its letters: "A 12".
QString GetNLStartNrStr(const TTable &teiln, int etappe);
void SetNLStartNr(TTable &teiln, int etappe, const QString &text);
