#pragma once
// Classes and clubs that the line of a runner names by number. One that is missing is made, under another name when its
// own is taken, which is noted.

#include "entries/WKCursor.h"
#include "eventdb/export/OLExport.h"
#include "imports/ImportProtokoll.h"

// In XML abbreviation and name stand in one text, which may be longer than the field of a name.
bool LocateClubSatz(TTable &clubs, const TOLClubExport &club);

int KatNrOderNeu(TWKCursor &kat, int nr, const QString &kurz, const QString &lang, TImportZahlen &zahlen,
                 QStringList &umbenannt);
QVariant ClubNrOderNeu(TWKCursor &clubs, const TOLClubExport &club, TImportZahlen &zahlen,
                       QStringList &umbenannt); // Null for a runner without club
