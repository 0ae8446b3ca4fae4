#pragma once
// What the memories of stations and the radio controls know of the runners of a stage, without their cards.

#include "eventdb/tables/PostenHelpers.h"
#include "foundation/text/WKZeit.h"

#include <QHash>
#include <QMap>

class TChipSatz;
class TTable;

// What a punch is for, as a bit: several kinds make a set.
constexpr int StempelArt(TOpTyp opTyp)
{
  return 1 << opTyp;
}
inline constexpr int GiltAlsStart = StempelArt(opStart) | StempelArt(opCheck) | StempelArt(opControl);

// The punches around the start, and that at the finish.
struct TStartZielStempel {
  int Clear = KeineZeit, Check = KeineZeit, Start = KeineZeit, Ziel = KeineZeit;
  int ErsterCheck = KeineZeit; // the others are the last of their kind
  int Arten = 0;               // also of those for which the station has no time; a control only after the zero time

  void Add(int opTyp, int zeit);
  // The punch that stands for the start: that of the start station or, without a start time, the one next to it.
  int StartFuer(int startzeit) const;
  bool IsGestartetNach(int zeit) const; // at the check or the start
};

struct TFunkStempel {
  int opTyp, CodeNr, Zeit;
};

class TStationsStempel
{
public:
  TStationsStempel() = default;
  explicit TStationsStempel(int etappe); // reads all of them

  QMap<int, TStartZielStempel> Stationen; // by card
  QHash<int, QList<TFunkStempel>> Funk;   // by entry
  TStartZielStempel FunkStartZiel(int idNr) const;
  QMap<int, int> AnzStationen, AnzFunk; // punches of each TOpTyp
};

// When a punch of a station's memory was made, by the settings of the stage that hold now. Whatever shows or uses such
// a time asks here; the field WKZeit only keeps it.
int StationsZeit(const TTable &punch, const TChipSatz &uhr);
void StoreStationsZeiten(int etappe);

// The entry of each card, by its first or its additional number.
QHash<int, int> TeilnNachChip(int etappe);
