#pragma once
// One runner of an entry list, as all its imports read him and write him into his entry.

#include "eventdb/export/TeilnExport.h"

struct TMeldeSatz : TTeilnSatz {
  QString BahnNr, BahnBez;
  QDateTime MeldeZeit;
  QString PartnerDBIdNr; // with whom the runner is one team
  int TeamPlatz = 0;     // of a member in the file
  int TeamEintrag = 0;   // which team of its XML file; the members of one share it
};

// What only the whole list can tell: which number of a date is the day, and which empty cells say nothing.
void DeuteListe(std::vector<TMeldeSatz> &liste);

// Brings the values into the form in which they are stored and compared; answers what could not be read.
QStringList KuerzeMeldung(TMeldeSatz &satz, const TTable &teiln, const TTable &teams);

// Into the entry in edit: what he is called and has, without club, class, stages and team.
void SpeicherePerson(TTable &teiln, const TMeldeSatz &satz);
