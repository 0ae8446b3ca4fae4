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
  QList<std::tuple<double, int, int>> werte; // with the team and the entry
  QHash<int, double> beste;                  // of each team
  TWKCursor teiln("Teiln", {{"KatNr", "=", kat.Value("KatNr")}, {"ClubNr", "<>", VakantClubNr}});
  for (teiln.First(); !teiln.Eof(); teiln.Next()) {
    const int team = std::max(0, teiln.Int("TeamIdNr"));
    const double wert = RangWert(teiln, aufsteigend);
    werte += {wert, team, teiln.Int("IdNr")};
    beste[team] = std::min(beste.value(team, wert), wert);
  }
  for (auto &[wert, team, idNr] : werte)
    if (team > 0)
      wert = beste[team];
  std::ranges::sort(werte);

  const int limit = kat.Int(Feld::KatAnzTeiln[1]);
  QList<TElitePlatz> plaetze;
  for (int i = 0; i < werte.size(); ++i) {
    const auto &[wert, team, idNr] = werte[i];
    const int platz = i > 0 && wert == std::get<double>(werte[i - 1]) ? plaetze.last().Platz : i + 1;
    plaetze += {idNr, platz, limit > 0 && platz > limit};
  }
  return plaetze;
}

namespace {

// The substitute class of the class, that one's, and so on.
QList<int> FindErsatzKats(const TTable &kat)
{
  QList<int> kats;
  TWKCursor ersatz("Kat");
  for (bool found = ersatz.Locate("KatNr", kat.Value("Num3"));
       found && ersatz.Int("KatNr") != kat.Int("KatNr") && !kats.contains(ersatz.Int("KatNr"));
       found = ersatz.Locate("KatNr", ersatz.Value("Num3")))
    kats += ersatz.Int("KatNr");
  return kats;
}

// With their teams.
void Versetze(const QList<int> &idNummern, const QVariant &katNr)
{
  const TDefaults kat{{"KatNr", katNr}};
  TWKCursor teiln("Teiln");
  for (const int idNr : idNummern) {
    if (!teiln.Locate("IdNr", idNr) || teiln.Value("KatNr") == katNr)
      continue;
    teiln.Change(kat);
    if (const int team = teiln.Int("TeamIdNr"); team > 0) {
      TWKCursor("Teiln", {{"TeamIdNr", "=", team}}).ChangeAll(kat);
      TWKCursor("Team", {{"IdNr", "=", team}}).ChangeAll(kat);
    }
  }
}

} // namespace

QList<TElitePlatz> VerteileElite(const TTable &kat, bool aufsteigend)
{
  TBatch batch(WKDaten->aktWKVerz);
  QList<int> zurueck, weiter;
  for (const int ersatz : FindErsatzKats(kat)) // who is elsewhere was given another class by the organiser
    for (TWKCursor teiln("Teiln", {{"KatNr", "=", ersatz}, {"MldKatNr", "=", kat.Value("KatNr")}}); !teiln.Eof();
         teiln.Next())
      zurueck += teiln.Int("IdNr");
  Versetze(zurueck, kat.Value("KatNr"));
  const QList<TElitePlatz> plaetze = RangiereElite(kat, aufsteigend);
  for (const TElitePlatz &platz : plaetze)
    if (platz.IsUeberLimit)
      weiter += platz.IdNr;
  Versetze(weiter, kat.Value("Num3"));
  batch.Commit();
  return plaetze;
}
