#pragma once
// The rules by which starts are drawn, club mates are kept apart and start numbers follow the starts. They work on
// runners in memory and know no table and no window; Startfeld.h reads and stores them.
//
//     Lose(starter, raster, regeln, zufall);  // everybody who is entered has a start
//     Trenne(starter, raster, true);          // the slots stay, the runners change places
//     naechste = Nummeriere(starter, 1, true);

#include "foundation/text/WKZeit.h"

#include <QList>
#include <QString>

class QRandomGenerator;

struct TStarter { // who starts for himself, a team as its leader, or a vacant place
  int IdNr = 0, KatNr = 0;
  int ClubNr = -1;      // -1 = none
  bool Gemeldet = true; // for the stage
  int Start = KeineZeit, Ziel = KeineZeit;
  int StBlock = -1;  // his own; with 0 he is drawn with his club, and may start anywhere
  int Zeitblock = 0; // in which he is drawn: his own or his club's; 0 = any
  int StartNr = 0;   // 0 = none
  int XStartNr = 0;  // of the stage
  double Rang = -1, RangPunkte = 0, RangIOF = -1, RangPunkteIOF = 0;

  bool IstVakant() const { return ClubNr == 0; }
  bool HatStart() const { return Start < KeineZeit; }
  bool HatZiel() const { return Ziel != KeineZeit; }
  int ErlaubterBlock() const { return StBlock == 0 ? 0 : Zeitblock; }
};
using TStarterListe = QList<TStarter>;

// The slots of a class or course.
struct TStartraster {
  int StartZ1 = KeineZeit, StartInt = KeineZeit; // interval 0: all start together
  int Plaetze = 0;                               // planned ones
  bool IstJagdstart = false;
  int BlockAnz = 0, BlockLaenge = 0; // with time blocks; then StartZ1 is the offset within them
  bool Zeitbloecke = false;

  bool IstMassenstart() const { return StartInt == 0; }
  bool HatStart() const { return StartZ1 < KeineZeit && StartInt < KeineZeit; }
  bool IstLosbar() const { return HatStart() && !IstJagdstart && (!Zeitbloecke || StartZ1 <= BlockAnz * BlockLaenge); }
  int Slots() const;                        // of an interval; with time blocks up to the end of the last one
  bool Passt(int start) const;              // the draw can give it
  bool ImBlock(int block, int start) const; // both ends belong to a block
};

struct TLosRegeln {
  enum { Startblock, Ranglistenpunkte, IOFRanglistenpunkte, Rang, IOFRang };
  enum { Vorne, Auslosen, Hinten };
  int Vorsortierung = Startblock;
  bool Absteigend = false;
  int Vakant = Auslosen;
};

// Who is not entered has no start afterwards. With time blocks the rules do not count: each starts within his block as
// long as it has room, else behind it.
void Lose(TStarterListe &starter, const TStartraster &raster, const TLosRegeln &regeln, QRandomGenerator &zufall);
// Those who have a start get the slots of the plan anew, in their order.
void Verschiebe(TStarterListe &starter, const TStartraster &raster);

struct TTrennung { // pairs of club mates who start one after the other
  int Getrennt = 0, Geblieben = 0;
};
// From the first to the last, or from the last to the first: the nearest runner of another club comes between a pair.
// Nobody leaves his time block.
TTrennung Trenne(TStarterListe &starter, const TStartraster &raster, bool vorwaerts);
// When pairs are left, it goes on from the other end. Then no more are together than the size of a club forces.
TTrennung TrenneSoWeitMoeglich(TStarterListe &starter, const TStartraster &raster, bool vorwaerts);

// One number after the other by start time, in a mass start vacant places last. Answers the next free one.
int Nummeriere(TStarterListe &starter, int nr, bool aufsteigend, bool istMassenstart);

// --- what has become of the draw
enum TStlStatus {
  StlKatOK,
  StlNichtGelost,
  StlLeer,
  StlManuell,
  StlZielDa,
  StlOrgUnvollstaendig,
  StlZeitblockFalsch,
  StlJagdstart,
  StlVakantFalsch = 11
};
struct TStartplatz {
  int Start = KeineZeit;
  int Index = -1; // of the starter, -1 = nobody
  bool StartOK = true, BlockOK = true;
};
struct TStartreihe {
  QList<TStartplatz> Plaetze; // by time, with the slots that nobody has
  TStlStatus Status = StlLeer;
};
TStartreihe BildeReihe(const TStarterListe &starter, const TStartraster &raster);

// --- checks
struct TPruefSatz {
  int Schluessel, Start, IdNr;
  auto operator<=>(const TPruefSatz &) const = default;
};
// All who share key and start with another one, sorted; each group has one fault less than members.
QList<TPruefSatz> Doppelte(QList<TPruefSatz> saetze);
// The numbers, which are the keys, rise or fall with the starts.
bool IstGeordnet(QList<TPruefSatz> saetze);
