#pragma once
// The checks of a class, a club or an entry that is about to be stored or deleted. They write nothing; those of an
// entry in edit are TMeldungPruefung. Classes and clubs are those of an event or of an archive, which is without the
// questions.

#include "entries/Rueckfragen.h"

#include <QStringList>

class TTable;
class TUrWKDaten;

void MarkLeereFelder(const TTable &table, const QStringList &fields, IRueckfragen &user);

// A number that the program itself gives a meaning in events: that of the reserve class, of vacant places or of
// additional cards.
bool IsReserviert(const TUrWKDaten &daten, const QString &field, int nr);
void PruefeKat(const TUrWKDaten &daten, TTable &kat, IRueckfragen &user);
void PruefeClub(const TUrWKDaten &daten, TTable &club, IRueckfragen &user);
void FrageWertung(const TTable &kat, IRueckfragen &user);
void FrageVakantName(const TTable &club, IRueckfragen &user);

// Another number for a class or club is refused while entries have the stored one. Again in the batch: another computer
// may have brought some while the user was asked.
void PruefeUmnummerieren(const TUrWKDaten &daten, const TTable &table, IRueckfragen &user);
void PruefeKatLoeschen(const TUrWKDaten &daten, const TTable &kat, IRueckfragen &user);
void PruefeClubLoeschen(const TUrWKDaten &daten, const TTable &club, IRueckfragen &user);
void PruefeTeilnLoeschen(const TTable &teiln, IRueckfragen &user);

bool FrageStempelLoeschen(IRueckfragen &user); // a runner is about to lose his read-out
