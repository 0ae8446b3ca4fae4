#pragma once
// Runners and clubs of the archive in the open event. The archive's tables stand on the record that is meant.

#include <QString>

class TTable;

QString GetArchivChipFeld(); // that holds the cards of the event's chip system

// Whether the record is a runner other than the one who is stored in the entry. A card for rent is nobody.
bool IstAndererLaeufer(const TTable &arTeiln, const TTable &teiln);

// The entry in edit gets his card for this stage, or with 0 for all; who has none keeps that of the entry.
// "ohneChipGemietet": who has no card at all rents one.
void CopyArchivChip(const TTable &arTeiln, TTable &teiln, int etappe, bool ohneChipGemietet);
void CopyArchivTeiln(const TTable &arTeiln, TTable &teiln); // the runner without card, club and address

// The number that the club has in the event, by its name, since both give out their own numbers; -1 = none.
int FindArchivClub(const TTable &arClub);
// Copies it into the event with its addresses and answers its number there; -1 after a failure.
int InsertArchivClub(TTable &arClub, TTable &arAdress, bool useArchivClubNr, bool silent);
