#pragma once
// The chasing start of the last stage: who leads after the stages before starts first, everybody else as far behind him
// as he is. Who is too far behind, or has no total, starts outside it, one after the other.

#include "startlists/Startplan.h"

struct TMtPunkteListe;

// What is planned for a class or course.
struct TJagdplan {
  int StartZ1 = KeineZeit; // of the leader
  int Laenge = KeineZeit;  // who is further behind him starts outside
  // Outside: the first start, or how long it is after the last one of the chasing start; and the interval.
  int Notstart = ZeitMinute, Intervall = ZeitMinute;
  bool IstFest = false; // Notstart is a time, or KeineZeit
  bool IstGeplant() const { return StartZ1 < KeineZeit && Laenge < KeineZeit; }
  bool IstNotstartFalsch() const
  {
    return IstFest && (Notstart >= KeineZeit || Notstart < StartZ1);
  } // before the leader
};
TJagdplan JagdplanOf(const TTable &gruppe, int etappe); // a class or course

struct TJaeger {
  int IdNr = 0;
  int Rueckstand = KeineZeit; // behind the leader; none without a total
  bool IstVakant = false;     // starts last
};

struct TJagdstart {
  int IdNr, Start;
  bool IstNotstart; // outside
};

QList<TJagdstart> BerechneJagdstart(const TJagdplan &plan, QList<TJaeger> laeufer); // in their order

// Computes and stores the starts of a class or course, all of them or none. It gets those of its entries that are
// single runners or leaders of teams; who is not entered for the last stage loses his start. Errors are thrown.
enum TJagdStand {
  jsOK,
  jsOhnePlan,
  jsHatZielzeit, // somebody is back, so nothing has changed
  jsNotstartFalsch,
  jsNiemand, // nobody starts
};
// With points, the gaps are those of their totals.
TJagdStand SetzeJagdstart(const TPlanArt &art, int nr, const QList<int> &idNrs, const TMtPunkteListe *punkte = nullptr);
