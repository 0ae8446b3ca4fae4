#pragma once
// The one writer of the radio punches of a stage: what comes by radio, is typed, read from a card or corrected by the
// speaker is stored here. Each call stores all of its change or throws EDatabaseError. Many of them belong into one
// TBatch, which is much faster.
//
//     TStempelAblage ablage(etappe); // a new one after the settings were changed
//     for (const TAblage &stempel : ablage.Empfangen(recs, {.Ziel = true})) // finish punches give the official time
//       if (stempel.IsFuerEmpfaenger()) ...

#include "chipdrivers/OnlineStempel.h"
#include "foundation/text/MLTranslate.h"
#include "platform/tables/Table.h"
#include "scoring/Funkposten.h"

class TEtappeName;

// Which punches give an entry its official times.
struct TOffizielleZeiten {
  bool Start = false, Ziel = false;
};
TOffizielleZeiten OffizielleFunkzeiten(int etappe); // as the settings of the stage say

struct TAblage {
  enum TFolge { Abgelehnt, NichtsDa, Unveraendert, Geaendert, Neu, Geloescht };
  TFolge Folge = Abgelehnt;
  MLText Meldung;    // why it was refused, or what else the user must know
  int TeilnIdNr = 0; // 0 = nobody has this card
  int IdNr = 0;      // of the punch in its table
  int opTyp = opControl, CodeNr = 0;
  int PNr = 0; // the place on the course, FunkZiel for a finish, 0 = none
  int ChipNr = -1;
  int WKZeit = KeineZeit;
  int AltZeit = KeineZeit;  // the time that it has replaced
  bool WarGesendet = false; // to the external receiver, with its old time

  // He gets what tells where a runner is.
  bool IsFuerEmpfaenger() const
  {
    return (Folge == Neu || Folge == Geaendert) && opTyp != opClear && opTyp != opCheck &&
           (opTyp != opControl || PNr > 0);
  }
};

class TStempelAblage
{
public:
  explicit TStempelAblage(int etappe);

  // By radio, one answer for each. The time KeineZeit takes back what was stored. What stays here, as there is no
  // external receiver, counts as sent: a later one gets what comes then.
  QList<TAblage> Empfangen(const QList<TOnlineStempelRec> &stempel, const TOffizielleZeiten &offiziell,
                           bool bleibenHier = false);
  // Typed for an entry. KeineZeit deletes his last time at this control.
  TAblage Eintragen(int teilnIdNr, int codeNr, int zeit, const TOffizielleZeiten &offiziell);
  // From a card: only where no time is known yet. It takes nobody's official time away either.
  TAblage Ergaenzen(int teilnIdNr, int opTyp, const TFunkposten &posten, int zeit, int chipNr,
                    const TOffizielleZeiten &offiziell = {});
  void SetGesendet(int idNr, int wkZeit); // unless it has got another time meanwhile

  // --- corrections of the speaker; false: there is no such time
  bool Loeschen(int teilnIdNr, const TFunkposten &posten);
  bool Verschieben(int teilnIdNr, const TFunkposten &von, const TFunkposten &nach);

  // Who has an official finish time from then on, but no finish by radio, gets one, so that whoever watches the finish
  // sees him. Such a copy goes again with the official time, and never gives one.
  void KopiereZielzeiten(int ab);

private:
  template <class TSchritt> auto InBatch(const TSchritt &schritt);
  bool LocateChip(int chipNr);
  bool Locate(const TAblage &stempel);
  int ZeitOf(const TEtappeName &feld) const;
  int GespeicherteZeit(const TAblage &stempel); // a copy is none
  bool IsKopie() const;
  void SetTeiln(TAblage &stempel);
  void SetPNr(int pNr);
  void OrdneNeu();
  void Einordnen(TAblage &stempel);
  int FindPNr(TAblage stempel, const QList<int> &positionen);
  void SchiebeSpaetere(TAblage &stempel, const QList<int> &positionen);
  bool IsWiederholt(const TAblage &stempel);
  MLText PruefeOffiziell(const TAblage &stempel, int zeit) const;
  bool HatOffizielle(const TAblage &stempel) const;
  void SetOffiziell(TAblage &stempel, int zeit);
  TAblage Ablegen(const TOnlineStempelRec &rec, const TOffizielleZeiten &offiziell, bool bleibtHier);
  void Store(TAblage &stempel, bool bleibtHier = false);
  bool Delete(TAblage &stempel);

  const int FEtappe;
  TTable TeilnDB, SpKatDB, SpPunchDB;
};
