/*
 * Ranks runners separately at each control or leg. PostenZeiten prepares one row per runner from a
 * read-out, and PostenPlaetze compares the same position across all rows, so these must belong to
 * the same course.
 */
#include "scoring/PostenPlaetze.h"

#include "scoring/ChipSatz.h"

QList<QList<TPostenPlatz>> PostenPlaetze(const QList<TPostenZeiten> &laeufer)
{
  QList<QList<TPostenPlatz>> plaetze;
  qsizetype anzahl = 0;
  for (const TPostenZeiten &l : laeufer) {
    plaetze += QList<TPostenPlatz>(l.Zeiten.size());
    anzahl = qMax(anzahl, qMin(l.Gewertet, l.Zeiten.size()));
  }
  std::vector<std::pair<int, qsizetype>> folge; // time and runner
  for (qsizetype posten = 0; posten < anzahl; ++posten) {
    folge.clear();
    // Rows may differ in length. Who has no time here, or no longer counts, keeps place 0.
    for (qsizetype i = 0; i < laeufer.size(); ++i)
      if (posten < qMin(laeufer[i].Gewertet, laeufer[i].Zeiten.size()) && laeufer[i].Zeiten[posten] < ZeitMarken)
        folge.emplace_back(laeufer[i].Zeiten[posten], i);
    std::ranges::sort(folge);
    int platz = 0;
    for (size_t k = 0; k < folge.size(); ++k) {
      const auto [zeit, i] = folge[k];
      // Equal times take the place of the first of them: 1, 2, 2, 4.
      if (k == 0 || zeit != folge[k - 1].first)
        platz = int(k) + 1;
      plaetze[i][posten] = {platz, zeit - folge[0].first};
    }
  }
  return plaetze;
}

static TPostenZeiten PostenZeiten(const TTeilnStempelList &zeiten, const TChipSatz &satz, bool akKen)
{
  TPostenZeiten posten;
  for (const TTeilnStempel &zeit : zeiten)
    posten.Zeiten += zeit.CodeZeit;
  // Looked up among the punches for legs too, so both kinds end at the same control. If the third
  // is missing, Gewertet is 2.
  const auto fehlt = std::ranges::find(satz.Stempel, FehlenderPosten, &TTeilnStempel::CodeZeit);
  if (!akKen)
    posten.Gewertet = fehlt == satz.Stempel.end() ? posten.Zeiten.size() : fehlt - satz.Stempel.begin();
  return posten;
}

TPostenZeiten StempelZeiten(const TChipSatz &satz, bool akKen)
{
  return PostenZeiten(satz.Stempel, satz, akKen);
}

TPostenZeiten TeilZeiten(const TChipSatz &satz, bool akKen)
{
  return PostenZeiten(satz.TeilZeiten, satz, akKen);
}
