#pragma once
// Whom a record of the times at the line means, and what the line has for each entry. Who takes the times, whoever
// checks them later and who looks for missing runners ask here.

#include "eventdb/tables/PostenHelpers.h"
#include "foundation/text/WKZeit.h"

#include <QHash>

class TTable;

enum TZeitFehler { zfOffen = -1, zfKeiner, zfStartNr, zfZielVorStart, zfStartNachZiel, zfChip }; // FCode of a record

// The start number decides; among those who share it, as members of a team may, the card. Without a number it is the
// card alone. The second card of a runner is his.
bool LocateTeilnDerLinie(int startNr, int chipNr, int etappe, TTable &teiln, bool isEmitag = false);

struct TLinienZeit {
  int IdNr; // of the record
  int ZTyp; // opStart or a finish
  int Zeit; // KeineZeit: a punch alone
  int FCode;
};
QHash<int, QList<TLinienZeit>> ZeitenDerLinie(int etappe, const QString &filter = {}); // by entry

// Who starts with his card has no start before it is read, so his finish at the line was refused. He gets it now; the
// entry is in edit. The line finds the mark in ChipCnt and tells its receiver.
inline constexpr int zrNachgeholt = 2048;
void HoleZielNach(TTable &teiln, int etappe, bool mayWriteLog = true);

// Somebody else gets his place. What was taken for him stays in the log, and goes to nobody until a user gives it to
// him.
inline constexpr int zrVerlassen = 4096;
void LoeseZeitenDerLinie(int idNr, int etappe);
