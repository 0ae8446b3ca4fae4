#pragma once

#include "foundation/text/WKZeit.h"

#include <QList>

inline constexpr int MaxStempelCode = 9998; // what a read-out and the event can store

// A punch of a runner at a control.
struct TTeilnStempel {
  int PNr = 0; // the place on the course that the check gave it, 0 = none; in a score event the points that it scored
  int CodeNr = 0;
  int CodeZeit = KeineZeit;
  bool IsFehlend = false; // put in for a missing control; old cards have punches without a time too
  qint8 Tag = -1;         // that the card told, as in TStempelRec
  bool operator==(const TTeilnStempel &other) const
  {
    return PNr == other.PNr && CodeNr == other.CodeNr && CodeZeit == other.CodeZeit && IsFehlend == other.IsFehlend;
  }
};

class TTeilnStempelList : public QList<TTeilnStempel>
{
public:
  using QList::QList;
  int Add(int pNr, int codeNr, int codeZeit) // its index
  {
    append({pNr, codeNr, codeZeit});
    return int(size()) - 1;
  }
  void ClearPNr()
  {
    for (TTeilnStempel &stempel : *this)
      stempel.PNr = 0;
  }
  void RemoveFehlende() // those that still have no time
  {
    removeIf([](const TTeilnStempel &stempel) { return stempel.IsFehlend && stempel.CodeZeit == KeineZeit; });
  }
};
