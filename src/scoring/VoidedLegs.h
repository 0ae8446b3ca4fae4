#pragma once
// Legs of a course that do not count, for all or some classes.
//
//     TVoidedLegsList legs;
//     legs.ReadfromDB(etappe);
//     zeit -= satz.GetVoidedTime(legs, katNr);

#include "eventdb/event/UrWKDaten.h"

inline constexpr int VoidedStart = 998, VoidedZiel = 999; // as control codes

struct TVoidedLeg {
  int IdNr = 0;
  int CodeNr1 = 0, CodeNr2 = 0;
  bool AllVoided = true;
  int VoidedLimit = KeineZeit; // the most that is taken out
  TArray1<int, 5> KatNr{-1};   // the first one not above 0 ends the list

  bool AppliesTo(int katNr) const;
  bool operator<(const TVoidedLeg &other) const; // from the start first, to the finish last
};

class TVoidedLegsList : public QList<TVoidedLeg>
{
public:
  int AddObject(const TVoidedLeg &leg); // its index
  void SortList();
  void ReadfromDB(int etappe);
  // "Ann. Teilstr.: 31-32, 45-Z(1:00)": those of the class on a course; empty = none.
  QString GetVoidedKatStr(int katNr, const QList<int> &sollPosten) const;
};

bool HasVoidedLegs(int etappe);
