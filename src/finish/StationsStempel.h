#pragma once
// What the memories of stations and the radio controls know of the runners of a stage, without their cards.

#include "foundation/text/WKZeit.h"

#include <QHash>
#include <QMap>

// The punches around the start, and that at the finish.
struct TStartZielStempel {
  int Clear = KeineZeit, Check = KeineZeit, Start = KeineZeit, Ziel = KeineZeit;
  int ErsterCheck = KeineZeit; // the others are the last of their kind
  bool IsGestartet = false;    // at the check, the start or a control, also when the station has no time for it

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
};
