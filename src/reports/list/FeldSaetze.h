#pragma once
// The fields that many lists write alike, each set from the current record of its table. layouts/Felder.txt has a set
// of columns of the same name for each. A list that wants another text in one of them sets it afterwards.

#include "reports/list/Zeile.h"

class TTable;
struct TTeilnQuelle;

// The suffix stands behind the names, as a count does in the header of a group.
TFelder KatFelder(const TTable &kat, const QString &suffix = {});   // number, short and long name
TFelder ClubFelder(const TTable &club, const QString &suffix = {}); // number, name, nation, place, region
TFelder ClubDetailFelder(const TTable &club);                       // the parts of its name, its own numbers and texts
// Number, name, length, number of controls; none for an unknown course.
TFelder BahnFelder(const QVariant &bahnNr, TTable &bahnen, const QString &suffix = {});
TFelder ScoreBahnFelder(const QVariant &bahnNr, TTable &bahnen, TTable &posbes); // its most points behind its controls
TFelder AdressFelder(const QVariant &adressNr, TTable &adress, int nameLayout);  // none for an unknown one

// What a runner and a team both have: class, club, region, nation, team name, start numbers, own numbers and texts, and
// the name, which with NameIsTeam is that of all members. Leaves the tables of classes and clubs on those of the entry.
TFelder TeilnFelder(const TTeilnQuelle &quelle, int etappe);
// In a narrow column: the team's name first, then as many of its members as fit.
void MannschaftZuerst(TZeile &zeile);
// What only a person has: the parts of the name, birth, sex, card, ids.
TFelder PersonFelder(const TTable &teiln, int etappe);
// The line of a member below his team: a person with his full name, also in place of the surname.
TFelder MitgliedFelder(const TTable &teiln, int etappe, int nameLayout);
