#pragma once
// What an event has taught about the clubs and runners of the archive. First the clubs are paired, then the runners;
// the user looks at both, and what he ticks is written into the archive.

#include "eventdb/archive/ArchivDaten.h"

using TClubPaare = QHash<int, int>; // a club of the event and that of the archive; those without one are missing

// A number alone tells nothing: both give out their own.
TClubPaare FindeArchivClubs(const TArchivDaten &archiv);

// The cards by which the archive may know the runners. Neither a hired one is his, nor one with which he came in when
// somebody else brought it or has it in the archive, nor that of somebody else there while he has another one: then the
// archive keeps what it has.
class TEigeneChips
{
public:
  explicit TEigeneChips(const TArchivDaten &archiv);
  QVariant Von(const TTable &teiln) const; // Null for none

private:
  QSet<std::pair<int, int>> FVomZiel;            // entries with the cards that they got at the finish
  QMultiHash<int, QString> FImArchiv, FBesitzer; // of each card: there, and also in the event
  QSet<QString> FMitEigenem;                     // who has one there
};

struct TLaeuferIdent {
  QString Feld = "DBIdNr"; // of the archive's runner: also "ChipNr", "ChipNrEmit", "IOFIdNr" or "Name"
  bool MitJahrgang = false, MitVerein = false; // of several with the name
};

struct TLaeuferPaar {
  enum TStand { Geaendert, Neu, NichtEindeutig, OhneClub };
  int IdNr = 0; // the entry
  TStand Stand = Neu;
  int ArIdNr = 0;     // the runner in the archive, when he has changed
  bool ClubOK = true; // his club there is that of the entry
  // As they were compared. A number can be given out again after a deletion: with another name it is somebody else.
  QString Name, ArName;
};
QString LaeuferName(const QVariant &name, const QVariant &vorname);

// Only those by whom the archive would change, in the order in which they were entered. An entry without the value that
// identifies is looked up by his name, and a namesake of another year is not him.
QList<TLaeuferPaar> VergleicheLaeufer(const TArchivDaten &archiv, const TClubPaare &clubs, const TLaeuferIdent &ident);

// Is the runner's club in the archive that of the entry?
bool IstGleicherClub(const QVariant &clubNr, const QVariant &arClubNr, const TClubPaare &clubs);

// The columns that a runner who is there already gets from his entry. A new one gets all.
enum TArchivSpalte {
  asGeschlecht = 1,
  asChip = 2,
  asName = 4,
  asJahrgang = 8,
  asVerein = 16,
  asAdresse = 32,
  asIOFId = 64,
};

// All of them or, after an error, none. Passed over is who is somebody else by now.
void AktualisiereArchiv(const TArchivDaten &archiv, const QList<TLaeuferPaar> &paare, const TClubPaare &clubs,
                        int spalten);
