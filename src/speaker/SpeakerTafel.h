#pragma once
// The board of a class: how each runner stands at the finish and at some radio controls, with what is new. It is filled
// once and then refreshed; a pass changes only what has happened since.

#include "speaker/LiveZeiten.h"

// What of a runner is new, until it is old, seen by the user, or not good enough.
struct TNeuheit {
  static constexpr int Keine = -1, Ziel = 0; // k = the k-th control
  int Was = Keine;
  QDateTime Seit;
  bool IsVonHand = false; // whatever the place

  void Set(int was, const QDateTime &seit, bool vonHand = false) { *this = {was, seit, vonHand}; }
  void Clear() { *this = {}; }
  void Altern(const QDateTime &jetzt, int lebensdauer); // in hundredths
};

struct TTafelZelle {
  int Zeit = KeineZeit;
  int Platz = 0;
  int Diff = KeineZeit;
  bool IsLaufend = false; // the runner is on his way there
};

struct TTafelZeile {
  TLiveStand Stand;
  TTafelZelle Ziel;
  QList<TTafelZelle> Posten;
  TNeuheit Neu;
};

class TSpeakerTafel
{
public:
  explicit TSpeakerTafel(TLiveZeiten &live)
      : Live(live)
  {
  }

  int MaxPlatz = 999;        // only better times are shown as new
  int Lebensdauer = 18000;   // of what is new
  QList<TFunkposten> Posten; // that are shown
  QList<TTafelZeile> Zeilen;
  bool HatAndere = false; // others are in the class, and so in the rows, since this was last taken back

  void Load(int katNr, const QDateTime &jetzt); // nothing is new then
  void Refresh(const QDateTime &jetzt, bool mitPosten);

private:
  void WechsleTeilnehmer(const QDateTime &jetzt);
  void RefreshZeile(TTafelZeile &zeile, const QDateTime &jetzt, bool isErste);
  void RefreshPosten(TTafelZeile &zeile, const QDateTime &jetzt, bool isErste);
  void ShowLaufzeit(TTafelZeile &zeile, int jetzt) const;
  void Rangieren(int nr); // 0 = the finish

  TLiveZeiten &Live;
  int FKatNr = 0;
};
