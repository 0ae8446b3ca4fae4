#pragma once
// What some runners, or clubs with their runners, owe and have paid, at the prices of the open event.

#include "eventdb/event/OLWKDaten.h"

class TTable;

inline constexpr int Sondergelder = 5;

struct TRechnung {
  double Startgeld = 0, Bezahlt = 0;
  int MietChips = 0;
  TArray1<int, Sondergelder> SondergeldAnz;

  void AddTeiln(const TTable &teiln); // who has paid has paid his rented chips too
  TRechnung &operator+=(const TRechnung &other);

  double Miete() const;
  double Sondergeld(int nr) const;
  double Extras() const; // rent and special fees
  double Summe() const { return Startgeld + Extras(); }
  double Offen() const;
};

int GetMietChipEtappenAnz(const TTable &teiln); // one chip for each stage that he entered
// Of the club on which the table stands, with its runners of one stage or, for stage 0, all of them.
TRechnung ClubRechnung(const TTable &club, TTable &teiln, int etappe);
