/*
 * Counts the members of each team of a class and picks the size that occurs most often. One cursor
 * walks through the class while a second one on the same table is filtered to the team in hand.
 */
#include "entries/TeamPruefung.h"

#include "entries/WKCursor.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/tables/Felder.h"

#include <algorithm>

QList<TTeamGroesse> GetTeamGroessen(int katNr, int etappe)
{
  TWKCursor teiln("Teiln", {{"KatNr", "=", katNr}}), mitglieder("Teiln"), team("Team");
  teiln.SetIndexName("StartNr");
  mitglieder.SetFiltered(true);
  QList<TTeamGroesse> teams;
  for (teiln.First(); !teiln.Eof(); teiln.Next())
    if (teiln.Bool(Feld::MldKen[etappe]) && IsTeamLeaderOrEinzel(teiln, team)) {
      SetTeamFilter(teiln, mitglieder);
      teams += {teiln.Int("IdNr"), mitglieder.RecordCount()};
    }
  return teams;
}

int GetUeblicheGroesse(const QList<TTeamGroesse> &teams)
{
  constexpr int MaxGroesse = 10;
  const auto anzahl = [&](int groesse) { return std::ranges::count(teams, groesse, &TTeamGroesse::Groesse); };
  // Only a strictly higher count replaces the larger size: of 3, 3, 4 and 4 the result is 4. An
  // empty list gives 10.
  int ueblich = MaxGroesse;
  for (int groesse = MaxGroesse - 1; groesse > 0; --groesse)
    if (anzahl(groesse) > anzahl(ueblich))
      ueblich = groesse;
  return ueblich;
}
