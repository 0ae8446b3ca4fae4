#pragma once
// Courses and controls of the open event: who uses them, and what is done with a course as a whole.

#include "foundation/text/MLTranslate.h"
#include "platform/tables/Table.h"

#include <QHash>

// --- what is in use can be neither renumbered nor deleted; all of these look at what other computers have stored
bool IsBahnFrei(int bahnNr, int etappe);   // of classes and runners
bool IsCodeNrFrei(int codeNr, int etappe); // of courses; 1 to 9 can also be their start codes
QSet<int> CodesAllerBahnen(int etappe);
bool IsRegelFrei(int regelNr, int etappe);   // of classes
bool SindKategorienVollstaendig(int etappe); // each has its course, time limit and rule

// --- each in one batch; errors are thrown
int DupliziereBahn(int bahnNr, int etappe);      // answers the number of the copy
bool SetzeAllePostenEin(int bahnNr, int etappe); // in the order of their codes; false when not all have room
void FolgeCodeNr(int alt, std::optional<int> neu, int etappe); // the reserve of a control; no new number: it is deleted

MLText ChipsEingelesenText(); // the warning for who changes a course after cards were checked against it
QString BahnName(int bahnNr); // of a new course
QString PostenListeToText(const QList<int> &posten); // "[3] 31 45 100 "

// Of the course on which the table stands.
int AnzNummeriertePosten(const TTable &bahn, const QList<int> &posten); // behind a divider the order is free
QStringList PostenFolge(const TTable &bahn, const QList<int> &posten);  // from start to finish, as lists show it

struct TCodeCheckTyp {
  int Typ;
  MLText Text;
};
QList<TCodeCheckTyp> CodeCheckTypen(bool teams); // those of teams that share out the controls, or the others
QString CodeCheckText(int typ);

// --- runners
struct TKatZahl {
  QString KatLang;
  int Anzahl = 0;
};
// By the number of a course: its classes with their runners. A class with individual courses is with those that it
// uses.
QHash<int, QList<TKatZahl>> ZaehleBahnTeilnehmer(int etappe);
int Summe(const QList<TKatZahl> &kategorien);

struct TPostenZahl {
  int Gesamt = 0, AlsErster = 0;
};
QHash<int, TPostenZahl> ZaehlePostenTeilnehmer(int etappe); // by code

bool HatIndividuelleBahn(const TTable &teiln, TTable &kat, int etappe); // and is entered for the stage
