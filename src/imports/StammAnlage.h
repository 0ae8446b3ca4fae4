#pragma once
// Classes and clubs that the line of a runner names. The name decides, since both sides give out numbers; a number
// alone means one that the organiser has renamed. What is missing is made.

#include "entries/WKCursor.h"
#include "eventdb/export/OLExport.h"
#include "foundation/text/Allgemein.h"
#include "imports/Import.h"
#include "imports/ImportFelder.h"
#include "imports/TeilnSuche.h"

inline const QString Unbekannt = "N.N."; // a runner who is not named yet

using TIstUmbenannt = std::function<bool()>; // asked when nothing has the name of the line, but its number

// Finds the class that a file means by its short or long name, and else by the number. Those of other programs may be
// any text. The table then stands on it.
bool LocateKat(
    TTable &kat, const QString &katNr, const QString &kurz, const QString &lang,
    const TIstUmbenannt &istUmbenannt = [] { return true; });
bool LocateGemeinten(TTable &clubs, const TOLClubExport &club, const TIstUmbenannt &istUmbenannt);
// In XML abbreviation and name stand in one text, which may be longer than the field of a name.
bool LocateClubSatz(TTable &clubs, const TOLClubExport &club);

// Does the record on which the table stands have this name? A line without a name says nothing else.
bool HeisstKat(const TTable &kat, const QString &kurz, const QString &lang);
bool HeisstClub(const TTable &clubs, const QString &ort, const QString &abk);

// Has the organiser renamed the class or club of this number? Then the list does not know the present name, and
// somebody whom it names with the same number and name as this line is in it.
template <class TSatz, class TBez, class THeisst> bool IstUmbenannt(const TUrWKDaten &daten, const QString &nrFeld,
                                                                    const std::vector<TSatz> &liste, const TSatz &satz,
                                                                    const TBez &bez, const THeisst &heisst)
{
  const QStringList gemeint = bez(satz);
  TWKCursor dort(daten, "Teiln", {{nrFeld, "=", TextToInt(gemeint[0])}});
  const TTeilnSuche namen(dort, {"Name", "Vorname"});
  const auto istDort = [&](const TSatz &wer) {
    return wer.NachName != Unbekannt &&
           !namen.Alle({KuerzeText(dort, "Name", wer.NachName), KuerzeText(dort, "Vorname", wer.Vorname)}).isEmpty();
  };
  bool istEiner = false;
  for (const TSatz &zeile : liste) {
    const QStringList diese = bez(zeile);
    if (diese[0] == gemeint[0] && !(diese[1] + diese[2]).isEmpty() && heisst(diese[1], diese[2]))
      return false;
    istEiner = istEiner || (diese == gemeint && istDort(zeile));
  }
  return istEiner;
}
template <class TSatz>
TIstUmbenannt IstKatUmbenannt(TImport &import, const std::vector<TSatz> &liste, const TSatz &satz)
{
  return [&] {
    return IstUmbenannt(
        import.Daten, "KatNr", liste, satz,
        [](const TSatz &zeile) {
          return QStringList{zeile.KatNr, zeile.KatKurz, zeile.KatLang};
        },
        [&](const QString &kurz, const QString &lang) { return HeisstKat(import.Cursor("Kat"), kurz, lang); });
  };
}
template <class TSatz>
TIstUmbenannt IstClubUmbenannt(TImport &import, const std::vector<TSatz> &liste, const TSatz &satz)
{
  return [&] {
    return IstUmbenannt(
        import.Daten, "ClubNr", liste, satz,
        [](const TSatz &zeile) {
          return QStringList{zeile.Club.ClubNr, zeile.Club.Ort, zeile.Club.Abk};
        },
        [&](const QString &ort, const QString &abk) { return HeisstClub(import.Cursor("Club"), ort, abk); });
  };
}

// Answers the name of a class or club that a line means by its number alone, once for each of them; else empty.
class TNummernVergleich
{
public:
  QString Kat(const TTable &kat, const QString &kurz, const QString &lang);
  QString Club(const TTable &clubs, const TOLClubExport &club);

private:
  QSet<int> FKats, FClubs;
};

// The table then stands on the record. A new one gets the next number when its own is taken, and another name when it
// has none, which is noted.
int KatNrOderNeu(TWKCursor &kat, const QString &katNr, const QString &kurz, const QString &lang,
                 const TIstUmbenannt &istUmbenannt, TImportZahlen &zahlen, QStringList &umbenannt);
QVariant ClubNrOderNeu(TWKCursor &clubs, const TOLClubExport &club, const TIstUmbenannt &istUmbenannt,
                       TImportZahlen &zahlen, QStringList &umbenannt); // Null for a runner without club
