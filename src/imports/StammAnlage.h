#pragma once
// Classes and clubs that the line of a runner names by number. One that is missing is made, under another name when its
// own is taken, which is noted.

#include "entries/WKCursor.h"
#include "eventdb/export/OLExport.h"
#include "imports/ImportProtokoll.h"

// In XML abbreviation and name stand in one text, which may be longer than the field of a name.
bool LocateClubSatz(TTable &clubs, const TOLClubExport &club);

inline QString ClubSchluessel(const TOLClubExport &club)
{
  return QStringList{club.ClubNr, club.Ort, club.Abk}.join('\n').toCaseFolded();
}

// Does the record on which the table stands have this name? A line without a name says nothing else.
bool HeisstKat(const TTable &kat, const QString &kurz, const QString &lang);
bool HeisstClub(const TTable &clubs, const TOLClubExport &club);

// The number decides, but those of another program may mean other records. Answers their name, once for each number;
// empty when it is that of the line.
class TNummernVergleich
{
public:
  QString Kat(const TTable &kat, const QString &kurz, const QString &lang);
  QString Club(const TTable &clubs, const TOLClubExport &club);
  QString Anderer; // that of the last call below

private:
  QSet<int> FKats, FClubs;
};

// The table then stands on the record.
int KatNrOderNeu(TWKCursor &kat, int nr, const QString &kurz, const QString &lang, TImportZahlen &zahlen,
                 QStringList &umbenannt, TNummernVergleich &vergleich);
QVariant ClubNrOderNeu(TWKCursor &clubs, const TOLClubExport &club, TImportZahlen &zahlen, QStringList &umbenannt,
                       TNummernVergleich &vergleich); // Null for a runner without club
