#pragma once
// Everybody who starts in a stage, by class or course, and the commands that draw and number them. Each command is one
// batch that reads the tables afresh: all of it or nothing, with the entries of other computers. Nothing is asked or
// shown here, errors are thrown.
//
//     const TStartfeld feld(PlanKategorien, FormEtappe);
//     const TStartreihe reihe = feld.Reihe(*feld.Plan.Find(katNr));

#include "entries/Meldungen.h"
#include "startlists/Auslosung.h"
#include "startlists/Startplan.h"

#include <optional>

class TStartfeld
{
public:
  TStartfeld(const TPlanArt &art, int etappe);

  const TStartplan Plan;
  // By class or course, in the order of their entry; also those who are not entered for the stage. By course, 0 has
  // those without one.
  QMap<int, TStarterListe> Starter;

  TStartraster Raster(const TPlanGruppe &gruppe) const;
  TStartreihe Reihe(const TPlanGruppe &gruppe) const;
  bool IstAusgelost(int nr) const; // somebody has a start; 0 = in any class or course
  bool HatZielzeit() const;

private:
  QSet<int> FVakantFalsch; // courses that lack vacant places, or have too many
};

struct TStartAuftrag {
  const TPlanArt &Art;
  int Etappe;
  int Nr = 0; // of a class or course, 0 = all
  bool Gilt(int nr) const { return Nr == 0 || Nr == nr; }
};

// Who has finished keeps his start, or his result would be wrong: then nothing at all is changed.
struct TStartErgebnis {
  bool HatZielzeiten = false;
  QStringList OhneStart; // these could not be drawn
  TTrennung Trennung;
  TVakantAnz Vakant;
};
// A class has one plan: when its runners get their starts by course, it loses its own box, first start and interval.
// Its start place stays. These have something to lose, by number.
QMap<int, QString> KatsMitPlan(const TStartAuftrag &auftrag);
struct TTrennWahl {
  bool Trennen = true, Vorwaerts = false;
};
// What one end leaves together is separated from the other one.
TStartErgebnis LoseStartzeiten(const TStartAuftrag &auftrag, const TLosRegeln &regeln, const TTrennWahl &wahl,
                               QRandomGenerator &zufall);
TStartErgebnis VerschiebeStartzeiten(const TStartAuftrag &auftrag);
TStartErgebnis TrenneVereine(const TStartAuftrag &auftrag, bool vorwaerts);
// Starts by entry, for the whole team of each. False: somebody has finished, and nothing is changed.
bool SetzeStartzeiten(int etappe, const QHash<int, int> &starts);

// --- start numbers; a team has one, an additional card that of its runner. They answer the next free number.
int NummeriereStarter(const TStartAuftrag &auftrag, int nr, bool aufsteigend);
// In this order; who was entered meanwhile comes last.
int NummeriereFolge(const TStartAuftrag &auftrag, int nr, QList<int> idNrs);
int NummeriereVereine(int nr);                     // vacant places last
int GetErsteStartNr(const TStartAuftrag &auftrag); // of its last numbering, or 0
bool SindNummernEindeutig(int von, int bis);       // each of them belongs to one who starts
// The text and number of a stage; those without a number lose theirs.
void SetzeXStartNr(int etappe, const QString &text, const QHash<int, std::optional<int>> &nummern);
