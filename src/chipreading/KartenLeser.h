#pragma once
// The road of every card, from a station, a memory, a log or the network: the read-out log first, then the event, and
// the emergency log when the event fails. It shows nothing and asks nothing; the signal is the caller's.
//
//     const TLesung lesung = Leser.Lesen(karte);
//     if (lesung.IsSicher())
//       Station.SetSignal(karte.Card);

#include "chipreading/Lesung.h"
#include "eventdb/event/OLWKDaten.h"
#include "scoring/EtappenTabellen.h"

class TKartenLeser
{
public:
  explicit TKartenLeser(int etappe)
      : FEtappe(etappe)
  {
  }

  void Vorbereiten() noexcept;        // so that the first card is as fast as the others
  TLesung Lesen(const TKarte &karte); // throws nothing
  // Cards that are safe elsewhere: takes the next ones from the list, as many as fit into one change of the event,
  // since a slow disk makes each change wait. A failure throws EDatabaseError and takes none.
  QList<TLesung> Nachlesen(QList<TKarte> &karten);
  QList<TLesung> LesenAusNotfall(QList<TKarte> &karten); // the same, but as Lesen after a failure

  // --- single steps, for a card whose event is on another computer
  QStringList Protokollieren(const QList<TKarte> &karten); // what their lines say of a failure
  TLesung InNotfallLog(const TKarte &karte);               // starts the emergency mode
  QList<TKarte> NichtZugestellt() const;              // what others before left in the emergency log in the last day
  void Zugestellt(const QList<TKarte> &karten) const; // takes them out of there

  // --- the emergency mode begins at the first failure, and the event is tried no more
  bool IsNotfall() const { return FIsNotfall; }
  const QList<TKarte> &NotfallKarten() const { return FNotfallKarten; } // logged since it began
  QString NotfallGrund;                                                 // of the failure
  QList<TKarte> EndeNotfall();                                          // the caller reads them again
  int NurImNotfallLog() const; // cards of this event that a program which did not end the mode has left there

private:
  using TBindLog = void (TOLWKDaten::*)(int, TTable &) const;
  void OpenLog(TTable &log, TBindLog bind) const;
  bool WriteLog(TTable &log, TBindLog bind, const QList<TKarte> &karten) const;

  const int FEtappe;
  TTable FLog, FNotfallLog;
  std::optional<TEtappenTabellen> FTabellen; // open tables stay in memory from card to card
  bool FIsNotfall = false;
  QList<TKarte> FNotfallKarten;
};
