#pragma once
// The checks of a class, a club or an entry that is about to be stored or deleted. They write nothing; those of an
// entry in edit are TMeldungPruefung.

#include "entries/Rueckfragen.h"

#include <QStringList>

class TTable;

void MarkLeereFelder(const TTable &table, const QStringList &fields, IRueckfragen &user);

void PruefeKat(TTable &kat, IRueckfragen &user);
void PruefeClub(TTable &club, IRueckfragen &user);

void PruefeKatLoeschen(const TTable &kat, IRueckfragen &user);
void PruefeClubLoeschen(const TTable &club, IRueckfragen &user);
void PruefeTeilnLoeschen(const TTable &teiln, IRueckfragen &user);

bool FrageStempelLoeschen(IRueckfragen &user); // a runner is about to lose his read-out
