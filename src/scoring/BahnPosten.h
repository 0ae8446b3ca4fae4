#pragma once
// The two halves of storing the controls of a course, for a window that has the course's record in edit. Everybody else
// calls TChipSatz::WriteZRBahnPostenToDB.

#include "eventdb/tables/WKTables.h"
#include "platform/tables/Table.h"

inline constexpr int MaxBahnSaetze = 3, MaxPostenInBahn = MaxBahnSaetze * PostenJeSatz;

void SetBahnCodes(TTable &bahn, const QList<int> &posten); // as many as the record in edit holds
// The further records of a long course come, change and go as the whole list needs.
void WriteBahnFortsetzung(int bahnNr, TTable &bahnen, const QList<int> &posten);
