#include "imports/ClubNamen.h"

#include "imports/ImportFelder.h"
#include "imports/TeilnSuche.h"

#include <QRegularExpression>

// With more and more of its last words, as long as a beginning is left. Some write "e.V." behind them, some do not.
static QStringList MitEnde(const TTable &clubs, QString ort)
{
  static const QRegularExpression eingetragen("[\\s,]+e\\.?\\s?V\\.?$");
  constexpr int beginn = 3;
  ort.remove(eingetragen);
  const int size = clubs.FieldDef("Ort").Size;
  if (ort.size() <= size)
    return {ort};
  QStringList namen;
  const qsizetype haelfte = ort.size() - size / 2, luecke = ort.indexOf(' ', haelfte);
  for (qsizetype ab = luecke < 0 ? haelfte : luecke; ab > 0 && ort.size() - ab < size - beginn;
       ab = ort.lastIndexOf(' ', ab - 1))
    namen += ort.first(size - 1 - (ort.size() - ab)).trimmed() + "." + ort.mid(ab);
  return namen;
}

QStringList Schreibweisen(const TTable &clubs, const QString &ort)
{
  const QString gekuerzt = KuerzeText(clubs, "Ort", ort);
  return gekuerzt == ort ? QStringList(ort) : QStringList(ort) + MitEnde(clubs, ort) + QStringList(gekuerzt);
}

// One name only begins the other, or they differ in signs alone: "Schule Neustadt" and "Schule-Neustadt e.V.".
static bool IstEinVerein(const QString &lang, const QString &kurz)
{
  static const QRegularExpression zeichen("[^\\p{L}\\p{N}]+");
  const auto woerter = [](const QString &ort) { return ort.toCaseFolded().replace(zeichen, " ").trimmed() + ' '; };
  const QString alle = woerter(lang), erste = woerter(kurz);
  return alle.startsWith(erste) || QString(alle).remove(' ') == QString(erste).remove(' ');
}

// How those that begin alike are stored when they are several clubs. Who begins the names of several tells none of
// them, and is cut.
static QMap<QString, QString> Unterscheide(const TTable &clubs, QStringList namen)
{
  std::ranges::sort(namen, std::greater(), [](const QString &name) { return std::pair(name.size(), name); });
  QList<QStringList> vereine; // the shortest name of each is the last
  for (const QString &name : namen) {
    QList<qsizetype> gleiche;
    for (qsizetype i = 0; i < vereine.size(); ++i)
      if (IstEinVerein(vereine[i].first(), name))
        gleiche += i;
    if (gleiche.isEmpty())
      vereine += QStringList(name);
    else if (gleiche.size() == 1)
      vereine[gleiche.first()] += name;
  }
  QMap<QString, QString> neue;
  if (vereine.size() < 2)
    return neue;
  QHash<QString, int> anzahl;
  for (const QStringList &verein : vereine)
    for (const QString &name : MitEnde(clubs, verein.last()))
      ++anzahl[name];
  for (const QStringList &verein : vereine) {
    const QStringList moegliche = MitEnde(clubs, verein.last());
    const auto eigener = std::ranges::find_if(moegliche, [&](const QString &name) { return anzahl[name] == 1; });
    for (const QString &name : verein)
      neue[name] = eigener == moegliche.end() ? moegliche.last() : *eigener;
  }
  return neue;
}

QStringList UnterscheideLange(TWKCursor &clubs, TWKCursor &teiln, const QList<TListenClub> &liste)
{
  const auto gekuerzt = [&](const QString &ort) { return KuerzeText(clubs, "Ort", ort).toCaseFolded(); };
  QHash<QString, QSet<QString>> gleiche;
  for (const TListenClub &zeile : liste)
    if (KuerzeText(clubs, "Ort", *zeile.Ort) != *zeile.Ort)
      gleiche[gekuerzt(*zeile.Ort)] += *zeile.Ort;
  QMap<QString, QString> neue; // by the whole names
  for (const QSet<QString> &namen : std::as_const(gleiche))
    if (namen.size() > 1)
      neue.insert(Unterscheide(clubs, namen.values()));
  if (neue.isEmpty())
    return {};

  const TTeilnSuche personen(teiln, {"Name", "Vorname"});
  QHash<int, QSet<QString>> vereine; // in which the list has somebody; a namesake may be in another one
  for (const TListenClub &zeile : liste)
    if (gleiche.contains(gekuerzt(*zeile.Ort))) {
      *zeile.Ort = neue.value(*zeile.Ort, *zeile.Ort);
      for (const int idNr :
           personen.Alle({KuerzeText(teiln, "Name", zeile.NachName), KuerzeText(teiln, "Vorname", zeile.Vorname)}))
        vereine[idNr] += *zeile.Ort;
    }
  QHash<int, QSet<QString>> namen; // by the clubs of the event
  for (const auto &[idNr, orte] : vereine.asKeyValueRange())
    if (orte.size() == 1 && teiln.Locate("IdNr", idNr))
      namen[teiln.Int("ClubNr")] += orte;

  QStringList umbenannt;
  for (const auto &[lang, neu] : neue.asKeyValueRange())
    for (const QString &bisher : Schreibweisen(clubs, lang))
      if (!clubs.Locate("Ort", neu, loCaseInsensitive) && clubs.Locate("Ort", bisher, loCaseInsensitive) &&
          namen.value(clubs.Int("ClubNr")) == QSet{neu}) {
        umbenannt += QString("%1 %2 -> %3").arg(clubs.Int("ClubNr")).arg(clubs.Str("Ort"), neu);
        clubs.Change({{"Ort", neu}});
      }
  return umbenannt;
}
