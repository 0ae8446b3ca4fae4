#pragma once
// The plan of the start of a stage: in which box, from when on and how fast each class starts, or each course. It is
// read in one pass over the tables. Whatever shows, checks or draws starts asks it.
//
//     const TStartplan plan(PlanKategorien, FormEtappe);
//     for (const TPlanGruppe &kat : plan.Gruppen)
//       for (const int start : plan.Starts(kat)) // after the zero time
//         ...

#include "entries/WKCursor.h"
#include "foundation/text/MLTranslate.h"
#include "foundation/text/WKZeit.h"

// What is planned: classes or courses.
struct TPlanArt {
  QString Tabelle, Nr, Name; // "#" stands for the stage
  QList<TFilterTerm> Nur;    // without additional cards, and the first part of each course
  bool IstBahn = false;
  TWKCursor Open(int etappe) const;
};
extern const TPlanArt PlanKategorien, PlanBahnen;

struct TPlanGruppe { // a class or course
  int Nr = 0;
  QString Name;                                  // the short one
  int Box = 0, Startplatz = 0;                   // 0 = none
  int StartZ1 = KeineZeit, StartInt = KeineZeit; // interval 0: all start together
  int Anz = 0;                                   // who starts; of a course with its vacant places
  QVariant Vakant;                               // planned ones of a class, Null = not said yet
  bool IstJagdstart = false;                     // its starts are computed from the stages before

  bool IstMassenstart() const { return StartInt == 0; }
  bool IstGeplant() const { return Box > 0 && StartZ1 < KeineZeit && StartInt < KeineZeit && !IstJagdstart; }
  int BoxWennGeplant() const { return IstGeplant() ? Box : 0; }
  bool IstLeer() const { return Anz + Vakant.toInt() <= 0; }
  int Plaetze() const { return std::max(1, Anz + Vakant.toInt()); } // an empty one is seen, and takes no start
  int Versatz() const; // of its starts against the grid of its interval: who has the same one can follow each other
};

MLText FehlendeBahnen(int etappe); // says who has no course; empty = all have one

class TStartplan
{
public:
  TStartplan(const TPlanArt &art, int etappe);

  const TPlanArt &Art;
  const int Etappe;
  const bool Zeitbloecke;     // then a first start is only an offset, and the draw chooses the block
  QList<TPlanGruppe> Gruppen; // by number

  const TPlanGruppe *Find(int nr) const;              // null when there is none
  QList<int> Starts(const TPlanGruppe &gruppe) const; // with time blocks those of two hours
  int LetzterStart(const TPlanGruppe &gruppe) const;  // KeineZeit when only the draw tells

  // Starts with an interval that two or more want at one time in one place: in one box, or whatever else the function
  // says; 0 = nowhere. Mass starts and empty classes collide with nobody.
  struct TKollision {
    int Ort, Start;
    QStringList Namen;
  };
  using TOrt = std::function<int(const TPlanGruppe &)>;
  QList<TKollision> Kollisionen(const TOrt &ort = &TPlanGruppe::BoxWennGeplant) const; // by place and time
  QMap<int, QList<int>> Startplaetze() const;                                          // by box
  bool IstInOrdnung() const; // everybody has a first start, and nothing collides
};
