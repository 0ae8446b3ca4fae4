#pragma once
// Which radio controls the interim results of each class show, and by which of them it is ranked. The choice lies in
// the event folder, so that every computer shows the same.

#include "scoring/Funkposten.h"

struct TKatPosten {
  static constexpr int MaxAnz = 10;
  bool Gewaehlt = true;      // the class is one of the list
  int SortIndex = 0;         // 0 = ranked at the finish, k = at the k-th control
  QList<TFunkposten> Posten; // in the order in which they stand
};

// As stored, as far as the controls are still those of the class; else all of them.
TKatPosten ReadSpResult(int katNr, int etappe, TTable &spKat);
void WriteSpResult(const QHash<int, TKatPosten> &kategorien, int etappe);
