#pragma once
// What online services answer. A file that is none of theirs, or damaged, throws EWebAntwort.

#include "foundation/messages/MessageDlg.h"
#include "online/WebWK.h"

struct TOLClubExport;

struct EWebAntwort {
  MLText Meldung;
};

QList<TWebWK> ReadWettkaempfe(TDienst dienst, const QString &datei);
QSet<int> ReadEigeneVereine(const QString &datei); // in which the user of Eventor has a role
std::vector<TOLClubExport> ReadVereine(const QString &datei);
// In ORIS the clubs and runners of the country have letters, foreign ones a number.
inline bool StartsWithLetter(const QString &text)
{
  return !text.isEmpty() && text[0] > '9';
}

// Runs one of them; a message tells of a damaged answer, and aborts.
template <class TLesen> auto LiesAntwort(QWidget *form, const TLesen &lesen)
{
  try {
    return lesen();
  } catch (const EWebAntwort &fehler) {
    FehlerDlgAbort(form, fehler.Meldung);
  }
}
