#pragma once
// Times taken at the line, and whose they are. Each call stores the record of the log and the times of its runners in
// one step, or throws EDatabaseError.
//
//     TZeitLog log(etappe);
//     log.AddZeit({.Zeit = zeit, .ZTyp = opFinish, .StartNr = 17}); // the runner has finished
//     log.Aendern(idNr, 18, opFinish);                               // it was another one
//
// The emergency log takes the same, and leaves the runners alone until its records are taken over.

#include "eventdb/tables/PostenHelpers.h"
#include "foundation/text/WKZeit.h"
#include "platform/tables/Table.h"
#include "scoring/EtappenTabellen.h"
#include "scoring/ZeitenDerLinie.h"

#include <QDateTime>

struct TBaseOnlineStempel;
struct TOnlineStempelRec;

enum TZeitFlag { // ChipCnt: where it came from, and what was done with it
  zrGeraet = 1,
  zrPCUhr = 4,
  zrGetippt = 16,
  zrMitStempel = 128,
  zrMitStartNr = 256,
  zrVonHand = 512,
  zrGesendet = 1024
};

struct TNeueZeit {
  int Zeit = KeineZeit; // after the zero time
  int ZTyp = opFinish;  // or opStart
  int StartNr = -1;     // -1 = not known yet
  int Flags = 0;
  QDateTime Aufgezeichnet = QDateTime::currentDateTime(); // tells the same time from another one
};

// What a change has led to.
struct TZeitFolge {
  int IdNr = 0; // of the record in the log; 0 = there was nothing to do
  bool IsNeu = false;
  QList<int> Zugeordnet; // the records whose runner has got their time
  struct TVerlust {
    int IdNr, ChipNr, ZTyp;
    int Zeit = KeineZeit; // the one before, which holds again
  };
  QList<TVerlust> Verloren; // who has lost his
};

template <class TRecord> bool HatPerson(const TRecord &record)
{
  return record.Int("StartNr") > 0 || record.Int("ChipNr") > 0;
}

class TZeitLog
{
public:
  explicit TZeitLog(int etappe);

  // --- what arrives
  TZeitFolge AddZeit(const TNeueZeit &neu); // a start without a number goes to the card that has punched before it
  // A punch finds its time by the order at the line: the earliest one that has nobody yet.
  TZeitFolge AddStempel(const TBaseOnlineStempel &stempel, int zTyp);
  // The record on which it stands. One that is there changes nothing, unless it found its runner there later.
  TZeitFolge Uebernehmen(const TTable &anderesLog);
  int ZeitAus(const TTable &anderesLog) const; // after the zero time of today, whatever it was then

  // --- corrections, by the numbers of the records. Nobody keeps a time that is no longer his.
  TZeitFolge Aendern(int idNr, const QVariant &startNr, int zTyp);
  TZeitFolge Verschieben(int idNr, int nachIdNr); // the runner to a time that has nobody
  TZeitFolge Tauschen(int idNr, int mitIdNr);
  TZeitFolge Loesen(int idNr);
  bool Loeschen(int idNr); // false: it has somebody
  void SetGesendet(const QList<int> &idNrs, bool gesendet);
  TZeitFolge NimmNachgeholte(); // what runners have got with their cards since the last call

  // --- the emergency log, until the event can be reached again. It serves all events; only what is stored from now on
  // counts, and what waits at the line for its runner or its time goes on waiting there.
  void StartNotfall();
  bool IsNotfall() const { return FIsNotfall; }
  QList<TZeitFolge> EndeNotfall(); // takes over what was stored since it began
  int AnzNotfall() const { return FAnzNotfall; }

  // --- what a record says, also as the row of a grid; the entry table is one of the caller
  template <class TRecord> bool LocateTeiln(const TRecord &record, TTable &teiln) const
  {
    return LocateTeilnDerLinie(record.Int("StartNr"), record.Int("ChipNr"), FEtappe, teiln, IsEmitag);
  }
  template <class TRecord> bool HatZeit(const TRecord &record, const TTable &teiln) const // has he this very time?
  {
    return !record.Value("Zeit").isNull() && HatZeit(record.Int("Zeit"), record.Int("ZTyp"), teiln);
  }
  template <class TRecord> bool IsSendbar(const TRecord &record, TTable &teiln) const
  {
    return record.Value("FCode") == QVariant(int(zfKeiner)) && LocateTeiln(record, teiln) &&
           (FIsNotfall || HatZeit(record, teiln)); // he gets it later
  }
  TOnlineStempelRec SendeRec(const TTable &record) const;
  TOnlineStempelRec SendeRec(const TZeitFolge::TVerlust &verlust) const;
  int Stempelzeit(const QVariant &tag, const QVariant &stempel) const; // after the zero time

  TTable &Log() { return FLog; }
  bool IsEmitag = false; // the cards are known by the number in Num2, too

private:
  struct TPerson; // whose record it is
  bool HatZeit(int zeit, int zTyp, const TTable &teiln) const;
  template <class TSchritt> TZeitFolge InBatch(const TSchritt &schritt);
  void Append(int zTyp);
  int EigeneKarte(int chipNr);
  bool LocateStartOhneZeit(int startNr);
  bool LocateZeitOhneTeiln();
  TPerson PersonOf() const;
  void SetPerson(const TPerson &person);
  int Pruefe(const TTable &record);
  void Zuordnen(); // the record in edit
  int GestempeltesZiel();
  void NimmZeit();                       // takes the time of the record back from its runner
  void SetTeilnZeit(int zTyp, int zeit); // KeineZeit: the one before holds again
  void PruefeAndere(const QVariant &startNr);
  void PostUndMelden();
  void KopiereWartende(TTable &notfall);

  const int FEtappe;
  bool FIsNotfall = false;
  std::optional<int> FNotfallNach; // the last record that was there before
  int FAnzNotfall = 0, FNotfallNullzeit = 0;
  int FNullzeitUm = 0; // another computer has just changed it: so much later is a time that was taken before
  TTable FLog, FTeiln;
  std::optional<TEtappenTabellen> FTabellen; // open tables stay in memory from time to time
  TZeitFolge FFolge;
};

// A time of day after the zero time. What is taken a little early belongs to that day, not to the next one.
int ZeitNachNullzeit(int uhrzeit, int nullzeit);
int UhrzeitDerEtappe(int etappe, const QDateTime &wann); // the same for the computer's clock, which knows the day
