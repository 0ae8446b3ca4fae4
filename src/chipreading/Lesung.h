#pragma once
// What became of a card, and the rules that decide it.

#include "chipreading/Karte.h"

class TAuswertung;
class TTable;
class TZuordnung;

struct TLesung {
  enum TAblage {
    Nirgends,    // the runner keeps his card and waits
    NotfallLog,  // the event cannot be reached
    Gespeichert, // with a runner: new, in place of an earlier reading, or merged
    Gefunden,    // the event had it already
    Reserve      // it waits for its runner
  };
  enum TFrage {
    KeineFrage,
    Unbekannt,
    Mehrdeutig,  // several entries have its number
    Anders,      // than the read-out that its runner has of this card
    VorWettkampf // was the run over
  };

  std::shared_ptr<const TKarte> Karte; // none when a stored read-out was given to a runner
  int ChipNr = 0;
  QDateTime LeseZeit;
  TAblage Ablage = Nirgends;
  bool IsNeu = false; // the event has changed
  int IdNr = -1;      // the runner, or the reserve entry
  TFrage Frage = KeineFrage;
  int LaeuferIdNr = -1;         // of Anders and VorWettkampf
  QStringList Fehler, Hinweise; // translated
  QString OhneErgebnis;         // why; red as well, but there may be nothing to put right
  bool IsLeihchip = false;
  bool HasErgebnis = false; // a runner has, a team when its last member is in

  bool IsSicher() const { return Ablage != Nirgends; }
  bool IsRot() const { return !Fehler.isEmpty() || !OhneErgebnis.isEmpty(); }
  // Who cannot put right what is missing gets his slip by reading the card again.
  bool WantsSlip() const { return HasErgebnis && (Fehler.isEmpty() || Ablage == Gefunden); }
  QString Bemerkung() const;
};

// Looks for an identical read-out, else for the entry, and stores, all in one transaction. Throws EDatabaseError.
TLesung SpeichereKarte(const TKarte &karte, int etappe);
// Who has run before the event began, as it seemed, may get his card by now: the date of the event, its zero time or a
// clock was wrong.
void HoleVorWettkampf(int etappe);
QList<bool> SindVorWettkampf(const QList<TKarte> &karten, int etappe); // each of these runs
// How many of these readings the event lacks, in one look at it. Their numbers may have been read for others, and runs
// from before it began are none of its.
int CountNichtImWettkampf(const QList<TKarte> &karten, int etappe);

// What there is to tell about a runner who has just got a read-out: what is missing for him or his class, his team, a
// rented card.
void BeurteileLaeufer(TLesung &lesung, TZuordnung &zuordnung, int idNr);
// The same for the read-out that an entry has, as it holds now; none for an additional card.
std::optional<TLesung> GespeicherteLesung(const TTable &teiln, TAuswertung &auswertung);
QString GemischtText(const QStringList &genommen);
