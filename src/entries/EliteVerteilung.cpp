#include "entries/EliteVerteilung.h"

#include "entries/Meldungen.h"
#include "entries/WKCursor.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/Felder.h"
#include "platform/tables/Folder.h"

#include <algorithm>
#include <cmath>
#include <limits>

// The lower the better. Points count to three decimals.
static double RangWert(const TTable &teiln, bool aufsteigend)
{
  if (teiln.IsNull("RangPunkte"))
    return std::numeric_limits<double>::max();
  return std::nearbyint(teiln.Float("RangPunkte") * 1000) * (aufsteigend ? 1 : -1);
}

bool HatErsatzKat(const TTable &kat)
{
  return TWKCursor("Kat").Locate("KatNr", kat.Value("Num3"));
}

QList<TElitePlatz> RangiereElite(const TTable &kat, bool aufsteigend)
{
  QList<std::pair<double, int>> werte;
  TWKCursor teiln("Teiln", {{"KatNr", "=", kat.Value("KatNr")}, {"ClubNr", "<>", VakantClubNr}});
  for (teiln.First(); !teiln.Eof(); teiln.Next())
    werte += {RangWert(teiln, aufsteigend), teiln.Int("IdNr")};
  std::ranges::sort(werte);

  const int limit = kat.Int(Feld::KatAnzTeiln[1]);
  QList<TElitePlatz> plaetze;
  for (int i = 0; i < werte.size(); ++i) {
    const int platz = i > 0 && werte[i].first == werte[i - 1].first ? plaetze.last().Platz : i + 1;
    plaetze += {werte[i].second, platz, limit > 0 && platz > limit};
  }
  return plaetze;
}

QList<TElitePlatz> VerteileElite(const TTable &kat, bool aufsteigend)
{
  const QVariant katNr = kat.Value("KatNr");
  TBatch batch(WKDaten->aktWKVerz);
  TWKCursor("Teiln", {{"MldKatNr", "=", katNr}}).ChangeAll({{"KatNr", katNr}});
  const QList<TElitePlatz> plaetze = RangiereElite(kat, aufsteigend);
  TWKCursor teiln("Teiln");
  for (const TElitePlatz &platz : plaetze)
    if (platz.IsUeberLimit && teiln.Locate("IdNr", platz.IdNr))
      teiln.Change({{"KatNr", kat.Value("Num3")}});
  batch.Commit();
  return plaetze;
}
