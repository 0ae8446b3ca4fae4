#pragma once
// What follows when an entry or its read-out is corrected by hand. The logs of read-outs are left alone.

#include "scoring/TeilnStempel.h"

class TAuswertung;
class TChipSatz;
class TTable;
struct TStempelRec;
struct TEtappenTabellen;

inline constexpr int MaxGespeicherteStempel = 192;

// The punches that stay keep their order; each new one goes to the place of its time, without one to the end.
TTeilnStempelList MitNeuenStempeln(TTeilnStempelList stempel, const TTeilnStempelList &neue);

// What the user takes away from a read-out or changes there, its card had nevertheless. All punches of the card are
// kept from the first such correction on; these functions answer as before when there was none.
TChipSatz WieGelesen(TChipSatz satz, int etappe); // of a read-out as it was just read
// Those that another card has added since "bisher" count as read, too.
void ErgaenzeGelesene(const TChipSatz &satz, const QList<TStempelRec> &bisher, int etappe);
// Those of the evaluated read-out, and between them those that were taken away, with IsFehlend.
TTeilnStempelList MitEntfernten(const TChipSatz &satz, const TTable &teiln, TEtappenTabellen &tabellen);

// For the batch that posts the entry, which is in edit. A typed start or finish replaces the card's punch, and the run
// time follows. Punches make a read-out for one who has none. Throws EDatabaseError.
void WriteKorrektur(TTable &teiln, TEtappenTabellen &tabellen, const TTeilnStempelList *stempel = nullptr);

// Which finish holds when another one goes. Whoever gives an entry a finish that may turn out not to be its own, such
// as that of a wrong card or of a wrong number at the line, first keeps the one that stands there. When the new one
// goes, the one before it holds again. All this belongs into the batch of the change.
void BehalteZiel(const TTable &teiln, int etappe, int chipNr = 0); // on whose card it was punched; 0: typed or timed
// That finish, which is then kept no more; KeineZeit: there was none. What was punched on the card chipNr goes with it.
int NimmFrueheresZiel(const TTable &teiln, int etappe, int chipNr = 0);
void VergissZiel(const TTable &teiln, int etappe, int ziel); // it was not his, though another one has replaced it

// The entry in edit has lost this read-out, which is deleted: it gets the times that it had without its card, and not
// what the check of its controls had found.
void ClearChipZeiten(TTable &teiln, const TChipSatz &satz, TEtappenTabellen &tabellen);

// Is this typed finish of the entry before its start? In a long event his last control tells its day.
bool IsZielVorStart(const TTable &teiln, int ziel, int etappe);

bool IsFeldGeaendert(const TTable &table, const QString &field);

// A read-out as it was stored, with the controls that it should have. False when there is nothing to check.
bool LeseChip(TChipSatz &satz, const TTable &teiln, TEtappenTabellen &tabellen);
void SetWertung(TTable &teiln, int etappe, int ncKen);
// Checks the read-out again, since the course may have changed; on a course that teams share out, those of the whole
// team. Only a status that comes from such a check gives way. False when it stays.
bool CodeKontrolle(TTable &teiln, TAuswertung &auswertung);
