#pragma once
// Who has passed a radio control, or the finish, during the last minutes, and how he stood there.

#include "speaker/SpeakerTafel.h"
#include "speaker/StempelAblage.h"

struct TVorwarnZeile {
  int IdNr = 0; // of the punch
  TLiveStand Stand;
  int PNr = 0; // 0: the control is not on his course
  int Stempel = KeineZeit;
  int Zeit = KeineZeit, Platz = 0, Diff = KeineZeit;          // in the stage
  int ZeitGes = KeineZeit, PlatzGes = 0, DiffGes = KeineZeit; // with the stages before
  TNeuheit Neu;                                               // a sum: 1 = here, 2 = in the total
};

class TVorwarnung
{
public:
  explicit TVorwarnung(TLiveZeiten &live)
      : Live(live),
        FAblage(live.Etappe)
  {
  }

  int CodeNr = FunkZiel;
  QSet<int> Kategorien;
  int Zeitraum = 15 * ZeitMinute, MaxPlatz = 999, Lebensdauer = 3 * ZeitMinute;
  bool MitGesamt = false;
  QList<TVorwarnZeile> Zeilen; // the newest last
  QSet<int> GeaenderteKats;    // by the last pass

  void Load(const QDateTime &jetzt);
  bool Refresh(const QDateTime &jetzt); // true: somebody new has come

  bool IsZiel() const { return CodeNr == FunkZiel; }
  TFunkposten PostenOf(const TVorwarnZeile &zeile) const { return {IsZiel() ? FunkZiel : zeile.PNr, CodeNr}; }
  // Everybody has a place of his own: who comes later with the same time stands behind.
  QList<TLivePlatz> Rangliste(const TVorwarnZeile &zeile, bool gesamt);

private:
  QList<TVorwarnZeile> ReadStempel(int ab);
  bool IsNeu(const TVorwarnZeile &zeile, const TVorwarnZeile &alt) const;
  bool Lade(TVorwarnZeile &zeile);
  void Rangieren(int katNr, int pNr, bool gesamt);

  TLiveZeiten &Live;
  TStempelAblage FAblage;
};
