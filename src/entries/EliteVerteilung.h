#pragma once
// An elite class takes its best runners by ranking points, up to its limit; the others go to its substitute class.
// "kat" stands on the elite class. Errors of the tables are thrown.

#include <QList>

class TTable;

struct TElitePlatz {
  int IdNr;
  int Platz; // the same for the same points; a team has that of its best
  bool IsUeberLimit;
};

bool HatErsatzKat(const TTable &kat); // one that exists
// Who is in the class now, the best first; those without points come last, vacant places not at all.
QList<TElitePlatz> RangiereElite(const TTable &kat, bool aufsteigend);
// Takes back who entered the class and is in its substitute class or in one behind that, then moves those beyond the
// limit: all of it or nothing.
QList<TElitePlatz> VerteileElite(const TTable &kat, bool aufsteigend);
