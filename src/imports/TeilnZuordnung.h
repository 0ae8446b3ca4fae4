#pragma once
// Which runner of the event a line of a list means. Each school sends its own list, and two pupils, or the beginnings
// of two schools, have one name.

#include "imports/Import.h"
#include "imports/MeldeSatz.h"
#include "imports/TeilnSuche.h"

struct TGenannteClubs {
  QSet<QStringList> Namen; // as the list has them
  QSet<int> Nummern;       // of the clubs here that it means
};
TGenannteClubs GetGenannteClubs(TWKCursor &clubs, const std::vector<TMeldeSatz> &liste);

class TTeilnZuordnung
{
public:
  TTeilnZuordnung(TImport &import, const std::vector<TMeldeSatz> &liste, int etappe);

  const TTeilnIdent &Ident() const { return FIdent; }
  std::optional<int> Finde(const TMeldeSatz &satz);                // refuses a line that may mean somebody else
  bool IstEindeutig(const TMeldeSatz &satz) const;                 // one line and one runner have what tells them apart
  void PruefeClub(const TMeldeSatz &satz, const QVariant &clubNr); // in which the line would put him
  void Merke(const TWKCursor &teiln);                              // his line is stored
  bool IstGenannt(const TTable &teiln) const;                      // in the list
  const TTeilnSuche &Namen() const { return FNamen; }

  QSet<int> Gelesen; // whom a line has meant so far

private:
  bool IstDerselbe(const TWKCursor &teiln, const TMeldeSatz &satz) const;
  bool IstAusAnderemClub(const TMeldeSatz &satz, int idNr);

  TImport &FImport;
  const std::vector<TMeldeSatz> &FListe;
  const TTeilnIdent &FIdent;
  const int FEtappe;
  TTeilnSuche FSuche, FNamen;
  const TGenannteClubs FClubs;
  QHash<int, std::pair<int, int>> FGenannteImClub; // of a club's runners: in the list, and all
};

bool HatStartNr(const TTable &teiln, const TMeldeSatz &satz); // as in our own list
