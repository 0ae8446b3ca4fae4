#pragma once
// Names of clubs that are longer than their field. A name ends with its field. Those of a list that would then be the
// same keep their last words instead, as schools of one town: "Gemeinschaftsgr. Neustadt Nord".

#include "entries/WKCursor.h"

// As a list may have the name, and as it may be stored.
QStringList Schreibweisen(const TTable &clubs, const QString &ort);

struct TListenClub {
  QString *Ort;
  QString NachName, Vorname; // of its runner in this line; none in a list of clubs
};
// Before the list is stored. A club that has the name of several of them gets that under which the list has all its
// runners; answers which: "12 Gemeinschaftsgrundschule Neust -> Gemeinschaftsgr. Neustadt Nord".
QStringList UnterscheideLange(TWKCursor &clubs, TWKCursor &teiln, const QList<TListenClub> &liste);

template <class TSatz> QStringList UnterscheideLange(TWKCursor &clubs, TWKCursor &teiln, std::vector<TSatz> &saetze)
{
  QList<TListenClub> liste;
  for (TSatz &satz : saetze)
    liste += {&satz.Club.Ort, satz.NachName, satz.Vorname};
  return UnterscheideLange(clubs, teiln, liste);
}
