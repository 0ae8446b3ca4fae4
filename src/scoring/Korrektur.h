#pragma once
// What follows when an entry or its read-out is corrected by hand. The logs of read-outs are left alone.

#include "scoring/TeilnStempel.h"

class TTable;
struct TEtappenTabellen;

inline constexpr int MaxGespeicherteStempel = 192;

// The punches that stay keep their order; each new one goes to the place of its time, without one to the end.
TTeilnStempelList MitNeuenStempeln(TTeilnStempelList stempel, const TTeilnStempelList &neue);

// For the batch that posts the entry, which is in edit. A typed start or finish replaces the card's punch, and the run
// time follows. Punches make a read-out for one who has none. Throws EDatabaseError.
void WriteKorrektur(TTable &teiln, TEtappenTabellen &tabellen, const TTeilnStempelList *stempel = nullptr);

bool IsFeldGeaendert(const TTable &table, const QString &field);
