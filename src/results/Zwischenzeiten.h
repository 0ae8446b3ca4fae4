#pragma once
// The split times of the lists by time: at the controls of the read-outs, or by radio.
//
//     const auto zeiten = Postenzeiten(auswertung, true);
//     LoadZeilen(zeiten->BeginGruppe(teiln, katNr, bahnNr)); // what stands above the runners of a group
//     LoadZeilen(zeiten->Of(idNr, platz));                   // what each of them adds

#include "results/Wertung.h"

class TZeitAuswertung;

class IZwischenzeiten
{
public:
  virtual ~IZwischenzeiten() = default;
  // All whom a list ranks together, and the course that they have in common; Null for none. Others have times alone.
  virtual TSplitBlock BeginGruppe(const QList<int> &teiln, int katNr, const QVariant &bahnNr) = 0;
  virtual TSplitBlock Of(int idNr, const TPlatz &platz) = 0; // empty for who has none
};

std::unique_ptr<IZwischenzeiten> Postenzeiten(TZeitAuswertung &auswertung, bool mitPlaetzen);
std::unique_ptr<IZwischenzeiten> Funkzeiten(TZeitAuswertung &auswertung);
