#pragma once
// What is done with entries as a whole, and what the records around them then need. Nothing here asks or shows
// anything; errors of the tables are thrown. "teiln" stands on the entry.

#include "eventdb/event/OLWKDaten.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/ZusatzChip.h"

bool HatZusatzChip(const QVariant &startNr);
// They follow their runners, whose new start numbers stand under the old ones. Two runners may have swapped theirs.
void NummeriereZusatzChips(const QHash<int, int> &nummern);

// --- classes
// The youngest junior class that takes the runner, else the oldest senior class; -1 = none.
int GetKatNrByAlter(const QVariant &jgg, const QVariant &maennlich, TTable &kat, int jahr);
// Where none does, "bisher" stays unless his sex or age forbids it; then the first one that takes him, a mixed one
// last, or at least his sex. Without "bisher" only one that alone comes into question.
int GetKatNrFuer(const QVariant &bisher, const QVariant &jgg, const QVariant &maennlich, TTable &kat, int jahr);
int CountKatTeiln(int katNr, int etappe); // entered for the stage
// Who starts in each class: without vacant places, and a team counts once.
QHash<int, int> CalcKatAnz(TTable &teiln, TTable &team, int etappe);
enum class TKatFuellung { OhneLimit, Frei, Knapp, Zuviel };
TKatFuellung GetKatFuellung(int anz, int max); // max below 0 = no limit
struct TEliteAnz {
  int InKat = 0;    // without vacant places
  int InErsatz = 0; // who entered the class and are in its substitute class now
  QString Text() const { return QString("%1/%2").arg(InKat).arg(InErsatz); }
};
TEliteAnz CountElite(const TTable &kat);
void CheckStartNachKat(int vonKatNr, int nachKatNr); // after entries have moved: only some classes punch their start
void FolgeKatNr(const QVariant &alt, const QVariant &neu); // what names a class beside its runners; Null: it is deleted

// Who moves to a class with a mass start still has the start of his old one, and may go with the new one.
struct TNeuerStart {
  int Etappe, Bisher, Neu; // Bisher is KeineZeit where nobody had the start of his class
  bool Einzeln;            // not of a whole class
  bool Betrifft(const TTable &teiln) const;
};
// That somebody needs. Of a whole class those keep their start who are back or had one of their own; a single runner
// may have been in the wrong class.
QList<TNeuerStart> GetNeueStarts(int vonKatNr, int nachKatNr, bool einzeln);
// Entries with their teams; answers how many entries.
int MoveKat(int vonKatNr, int nachKatNr, const QList<TNeuerStart> &starts = {});

// Of the entry in edit, whose start is another one now: that does not change when the runner came in.
void WriteStart(TTable &teiln, int etappe);
// The time of its runners begins with a punch. They get no other start: who forgot the punch would not be noticed.
bool StempeltStart(const QVariant &katNr, TTable &kat, int etappe);

// --- teams; the entry in edit is not stored yet
// The others then owe the fee of the new class. Who was to start with him still does.
void MoveTeamToKat(int teamIdNr, const TTable &teiln);
TDefaults GetTeamStart(const TTable &teiln, int etappe); // start and start number that all the others have
// Takes start and start number of its team, and its online id unless he has one of his own.
void JoinTeam(TTable &teiln, int etappe);
// The last one ends the team. Else its online id stays there, and a leader hands over all that he holds for it. Who is
// deleted is not in edit.
void LeaveTeam(TTable &teiln, int teamIdNr);
bool TeiltStartNr(const TTable &teiln, int teamIdNr); // with somebody else of the team
void LeadTeam(TTable &teiln);                         // in place of its leader, with all that he holds for the team

// --- addresses
// Writes the values into the address, or into a new one when there is none; answers its number.
int StoreAdresse(const TUrWKDaten &daten, const QVariant &idNr, const TDefaults &werte);
void DeleteAdresse(const TUrWKDaten &daten, const QVariant &idNr);

// --- cards
bool HatChipSatz(int idNr);                      // a read-out in any stage
void DeleteAuslesung(TTable &teiln, int etappe); // of the entry in edit, which has the times without it then
// The card numbers of this stage go to the later ones that have none, or with "ueberschreiben" no result yet.
void CopyChipNummern(int etappe, bool ueberschreiben);

// --- ending an entry
void DeleteTeilnDaten(TTable &teiln); // all that belongs to it, and its place in a team
void DeleteAlleTeilnDaten();          // of the entries that are all deleted
// Somebody else gets the entry, which is in edit, with its place and team: first it loses what was the former runner's,
// then it gets the values of the new one, and in the batch of its post the records go that belonged to the former one.
void LeereFuerAnderen(TTable &teiln);
void DeleteVorgaenger(TTable &teiln);
bool CanResetToVakant(const TTable &teiln); // not once he has a finish time or a status
void CheckVakantClub();                     // creates it when it is missing

// --- vacant places as entries: a class has as many as it plans. One that does not say how many keeps those that it
// has.
QHash<int, int> ZaehleVakantplaetze(); // by class
struct TVakantStand {
  bool OhneAngabe = false, Abweichend = false; // some classes
};
TVakantStand PruefeVakantplaetze();
struct TVakantAnz {
  int Neu = 0, Geloescht = 0;
};
void PlaneVakant(const QVariant &katNr, int mehr); // or less; a class that does not say how many stays so
// Of one class or of all, in one batch. A place on which somebody has run stays.
TVakantAnz GleicheVakantplaetzeAb(const QVariant &katNr = {});

// The place keeps what is its own; the start of a team that goes on stays there. False when it cannot be done, or when
// the entry does not have the values that were shown: another one may have got its number.
bool ResetToVakant(int idNr, const TDefaults &gezeigt = {});
