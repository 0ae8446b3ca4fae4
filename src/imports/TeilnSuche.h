#pragma once
// The runners of an event or archive by a value that identifies them, without regard to case. One look at all entries,
// and from then on as fast for ten thousand lines as for one. The entries of additional cards are no runners.

#include "foundation/text/MLTranslate.h"

#include <QHash>
#include <QStringList>

class TTable;

// A way to identify a runner, as the dialogs store it, with what there is to say when it fails.
struct TTeilnIdent {
  QString Name;
  QStringList Felder; // of the entry; "#" stands for the stage
  MLText Fehlt, Unbekannt, NichtEindeutig;
};
const TTeilnIdent &FindeIdent(const QString &name); // that by start numbers for an unknown one
QString NummerText(const QString &text);            // a number as the tables hold it; empty for none

struct TPersonSatz {
  QString NachName, Vorname;
  int GebJahr = 0; // 0 = the file does not tell
};
int ReadGebJahr(const QString &jgg, const QString &gebDatum = {});

class TTeilnSuche
{
public:
  TTeilnSuche(TTable &teiln, const QStringList &felder);
  TTeilnSuche(TTable &teiln, const TTeilnIdent &ident, int etappe); // an archive has none: 0

  QList<int> Alle(const QStringList &werte) const;          // their IdNr in rising order; none for empty values
  std::optional<int> Finde(const QStringList &werte) const; // refuses the line without a value, or with several runners
  void Merke(const TTable &teiln);                          // the entry was stored

  // Several lines of a file may have one identifier, by mistake. Zaehle takes each of them before the first one is
  // stored.
  void Zaehle(const QStringList &werte) { ++FZeilen[Schluessel(werte)]; }
  bool IstMehrfach(const QStringList &werte) const { return FZeilen.value(Schluessel(werte)) > 1; }
  bool IstGenannt(const TTable &teiln) const; // in one of them
  // Whom the line means beyond doubt: of such lines, or of several runners with one identifier, only that with his own
  // name, and a name alone only when the year of birth agrees; the id of a person not when name and year are another's.
  // All others are refused, and so is a second line for one of "gelesen".
  std::optional<int> FindePerson(TTable &teiln, const QStringList &werte, const TPersonSatz &person,
                                 const QSet<int> &gelesen) const;

private:
  static QString Schluessel(const QStringList &werte);
  QString Schluessel(const TTable &teiln) const;

  QStringList FFelder;
  const TTeilnIdent *FIdent = nullptr;
  QHash<QString, QList<int>> FTeiln;
  QHash<int, QString> FSchluessel;
  QHash<QString, int> FZeilen;
};
