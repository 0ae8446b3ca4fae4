#pragma once
// The check of an entry in edit, and what is written with it. First come all questions, which write no table; then, in
// the batch of its post, the rest:
//
//     TMeldungPruefung pruefung(TeilnDB, KatDB, optionen, user);
//     pruefung.PruefeEingabe();
//     pruefung.PruefeAufnahme();
//     TeilnDB.WithPost = [&] { pruefung.PruefeErneut(); pruefung.Write(); };

#include "entries/Rueckfragen.h"
#include "entries/Startgeld.h"
#include "platform/tables/Table.h"

struct TMeldeOptionen {
  int Etappe = 1;
  bool AlleEtappen = false;  // starts and cards of all stages are entered together
  bool Tagesmeldung = false; // a start number that is taken gives way to the next one
  bool CalcStart = false, CalcStartVorn = true;
  TStartgeldRegel Startgeld;
  int LetzteChipNr = 0;    // of the card that a station read last
  QVariant OrgChipNr;      // which that card has replaced in the entry
  bool IstAnderer = false; // than before: the read-outs go
};

// Whether all of them shall hold. Not asked without any.
struct TNeuerStart;
bool FrageNeueStarts(const QList<TNeuerStart> &starts, const MLText &caption, IRueckfragen &user);

class TMeldungPruefung
{
public:
  // The class table holds the classes that may be chosen.
  TMeldungPruefung(TTable &teiln, TTable &kat, const TMeldeOptionen &optionen, IRueckfragen &user);

  void PruefeEingabe(const std::function<void()> &extra = {}); // its own fields; extra: the checks of a product
  void PruefeAufnahme();                                       // its club, room in its class, and who goes with it
  QVariant NeuerChip() const; // that may be a rented one: Null when it was read out or the stages differ
  void PruefeErneut();        // in the batch: what others may have taken or deleted while the user was asked
  void Write();

private:
  void PruefeZusatzChip();
  void PruefePflichtfelder();
  void FrageOhneStartzeit(int etappe, const MLText &caption);
  bool BekommtTeamStart(int etappe) const;
  void PruefeTeamKat();
  void FragePartner();
  void FrageNeuenStart();
  void PruefeStartNr();
  void PruefeKat();
  void PruefeClub();
  bool IsStartNrErlaubt() const;
  void PruefeBahn();
  void PruefeChip();
  void PruefeChipsAllerEtappen();
  void GleicheChipsAn();
  void FrageDoppelterChip(int etappe);
  void FrageChipGeaendert(int etappe, const QVariant &bisher, const MLText &frage = "Die Chipnummer wird geaendert.");
  void PruefeChipSatz(int etappe, bool fragen);
  bool CheckKatAnzTeiln();

  void WriteChipSatz(int etappe);
  void WriteTeam();

  bool IsNeu() const { return Teiln.State() == TTableState::Insert; }
  int Alt(const QString &field) const; // as stored; -1 for Null and in a new entry
  bool IsGeaendert(const QString &field) const { return Teiln.Value(field) != Teiln.OldValue(field); }
  QList<TFilterTerm> AndereMit(const QString &field) const; // the other entries with the same value
  bool BrauchtStart() const;
  int NaechsterStart() const;

  TTable &Teiln, &Kat;
  const TMeldeOptionen Optionen;
  IRueckfragen &User;
  QList<int> FAusgelesen; // the stages in which the entry has a read-out
  QVariant FGemeinsamerChip;
};
