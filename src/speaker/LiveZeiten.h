#pragma once
// What the speaker's windows know of the runners while they are out: results, and times by radio as long as there is no
// result. A race is ranked by time, whatever else the event counts. A team counts through its leader.
//
//     TLiveZeiten live(etappe);
//     live.Refresh();                                // with what has arrived
//     if (live.TeilnDB.Locate("IdNr", idNr))
//       stand = live.Stand();                        // finished, on the way, out of the race
//     for (const TLivePlatz &p : live.Rangliste(katNr, posten))
//       ...                                          // who has passed there, the fastest first

#include "scoring/Funkposten.h"
#include "scoring/Rangfolge.h"

struct TLiveStand {
  int IdNr = 0, KatNr = 0;
  int Start = KeineZeit;
  int Ziel = KeineZeit;   // by radio until there is an official one
  int Zeit = KeineZeit;   // the run time, with the earlier stages when they count
  bool IsPerFunk = false; // there is no official one yet
  int ncKen = ncOK;       // ncAusserKonkurrenz for who does not compete
  int Vorher = 0;         // what the earlier stages add; KeineZeit: he has no result there
  bool IsOffiziell = true;

  bool IsUnterwegs() const { return ncKen == ncOK && Ziel >= ZeitMarken && Start < ZeitMarken && Vorher < ZeitMarken; }
  int LaufZeit(int um) const { return WKZeitAdd(WKZeitSub(um, Start), Vorher); } // at a moment of the race
  bool operator==(const TLiveStand &) const = default;
};

struct TLivePlatz : TErgebnis {
  int Platz = 0;        // equal times share it; 0 = none
  int Diff = KeineZeit; // behind the first
};

inline const TFunkposten LiveZiel{FunkZiel, FunkZiel, true, {}};

class TLiveZeiten
{
public:
  explicit TLiveZeiten(int etappe);
  void Refresh();
  void Close();

  bool MitVorher = false; // total times: with the earlier stages

  TLiveStand Stand();                                             // of the entry on which TeilnDB stands
  int ZeitAm(const TLiveStand &stand, const TFunkposten &posten); // since his start; KeineZeit = he has not been there
  // All of a class who have passed there, those without a valid result behind the others.
  QList<TLivePlatz> Rangliste(int katNr, const TFunkposten &posten);
  bool IsKatTeiln();                         // is the entry one of the race, and no member of a team?
  int Jetzt(const QDateTime &uhrzeit) const; // the moment of the race

  const int Etappe;
  TTable TeilnDB, RefTeilnDB, TeamDB, KatDB, ClubDB, BahnenDB, ChipDB, SpKatDB, SpPunchDB, SpMemoDB;

private:
  int VorherigeEtappen();
  QList<TTable *> Tabellen();
};

// Places of any times; equal ones share a place.
QList<TLivePlatz> LivePlaetze(const QList<TErgebnis> &ergebnisse);
