#pragma once
// Calls those non-starters who have left no trace, and takes it back. What a trace is, FindVerbleib says.
//
//     const TStartPruefung pruefung(etappe, startArten, isZurueck); // reads the punches
//     const QList<int> gefunden = pruefung.Find(teiln);
//     if (FrageDlg(...))
//       pruefung.Store(gefunden);

#include "finish/Verbleib.h"

class TStartPruefung
{
public:
  // A control and the finish show a start too, whatever kinds are chosen.
  TStartPruefung(int etappe, int startArten, bool isZurueck);

  QList<int> Find(const QList<int> &teiln) const; // those of them whose status would change, in their order
  // Whose team has started without them. They keep their status: the user says whether the team goes on without them.
  QList<int> FindOhneMannschaft(const QList<int> &teiln) const;
  // All or nothing, and only those for whom it still holds: a card may have been read meanwhile. Answers how many.
  int Store(const QList<int> &teiln) const;
  // Whose punch shows that he has started competes again, whatever was said of him. All or nothing.
  int StoreGestartete(const QList<int> &teiln) const;

  const TStationsStempel &Stempel() const { return FStempel; }
  // With their start or check. Their runners may be among those found, or somebody has tried the station.
  const QMap<int, int> &FremdeChips() const { return FVerbleib.FremdeChips; }

private:
  using TRegel = std::function<bool(const TTeilnVerbleib &verbleib, const TTable &teiln)>;
  QList<int> Suche(const QList<int> &teiln, const TVerbleib &verbleib, const TRegel &regel) const;
  int Aendere(const QList<int> &teiln, const TRegel &regel, int ncKen) const;
  bool Fehlt(const TTeilnVerbleib &verbleib, const TTable &teiln) const;
  bool Trifft(const TTeilnVerbleib &verbleib, const TTable &teiln) const;

  int FEtappe, FStartArten;
  bool FIsZurueck;
  TStationsStempel FStempel;
  TVerbleib FVerbleib; // when the run began
};
