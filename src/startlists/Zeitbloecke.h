#pragma once
// Time blocks: the start of a stage is cut into blocks of one length, and each club starts within its own.

#include <QHash>

int EtappenMitBloecken();               // from the first on; a chasing start has none
QHash<int, int> ZaehleClubTeilnehmer(); // all entries of each club, whatever their class or stage

// Each in one batch, for all clubs but that of additional cards; errors are thrown.
void VerteileBloecke(int etappe, int anz, bool ueberschreiben); // by chance; without overwriting who has none yet
void DupliziereBloecke();                                       // those of the first stage to all others
