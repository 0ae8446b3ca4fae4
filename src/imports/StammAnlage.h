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

// Asked when nothing has the name of the line, but its number. Without it that is another one: other programs have
// numbers of their own.
using TIstUmbenannt = std::function<bool()>;

// Finds the class that a file means by its short or long name, and else by the number, which may be any text. The table
// then stands on it.
bool LocateKat(TTable &kat, const QString &katNr, const QString &kurz, const QString &lang,
               const TIstUmbenannt &istUmbenannt = {});
bool LocateGemeinten(TTable &clubs, const TOLClubExport &club, const TIstUmbenannt &istUmbenannt = {});
// In XML abbreviation and name stand in one text, which may be longer than the field of a name.
bool LocateClubSatz(TTable &clubs, const TOLClubExport &club);

// Does the record on which the table stands have this name? A line without a name says nothing else.
bool HeisstKat(const TTable &kat, const QString &kurz, const QString &lang);
bool HeisstClub(const TTable &clubs, const QString &ort, const QString &abk);

// The classes or clubs of a list, each by its number and two names, with those in which the runners are whom it names
// there. The list is read once.
class TGenannte
{
public:
  template <class TSatz, class TBez>
  TGenannte(const TUrWKDaten &daten, const QString &nrFeld, const std::vector<TSatz> &liste, const TBez &bez)
  {
    TWKCursor teiln(daten, "Teiln");
    const TTeilnSuche namen(teiln, {"Name", "Vorname"});
    for (teiln.First(); !teiln.Eof(); teiln.Next())
      ++FAlle[teiln.Int(nrFeld)];
    for (const TSatz &zeile : liste) {
      TWo &wo = FWo[bez(zeile)];
      ++wo.Zeilen;
      if (zeile.NachName != Unbekannt)
        for (const int idNr :
             namen.Alle({KuerzeText(teiln, "Name", zeile.NachName), KuerzeText(teiln, "Vorname", zeile.Vorname)}))
          if (teiln.Locate("IdNr", idNr))
            ++wo.Laeufer[teiln.Int(nrFeld)];
    }
  }
  // Has the organiser renamed the one with this number? Then the list does not know its present name, and its runners
  // are there, not only a namesake; "oderNeu": or none of them is entered.
  using THeisst = std::function<bool(const QString &, const QString &)>;
  bool IstUmbenannt(const QStringList &gemeint, const THeisst &heisst, bool oderNeu);

private:
  struct TWo {
    int Zeilen = 0;
    QHash<int, int> Laeufer; // by the number here
  };
  QHash<QStringList, TWo> FWo;
  QHash<int, int> FAlle;               // who is there
  QHash<QStringList, bool> FUmbenannt; // asked once each
};

// What the numbers of a list mean here.
class TNummernVergleich
{
public:
  // The name of a class or club that a line means by its number alone, once for each of them; else empty.
  QString Kat(const TTable &kat, const QString &kurz, const QString &lang);
  QString Club(const TTable &clubs, const TOLClubExport &club);

  template <class TSatz> TIstUmbenannt IstKatUmbenannt(TImport &import, const std::vector<TSatz> &liste,
                                                       const TSatz &satz, bool oderNeu = false)
  {
    return [&, this, oderNeu] {
      const auto bez = [](const TSatz &zeile) { return QStringList{zeile.KatNr, zeile.KatKurz, zeile.KatLang}; };
      if (!FGenannteKats) {
        FGenannteKats.emplace(import.Daten, "KatNr", liste, bez);
        TWKCursor kat(import.Daten, "Kat");
        FFremdeKatNr =
            import.IsXML() && std::ranges::any_of(liste, [&](const TSatz &zeile) {
              const int nr = TextToInt(zeile.KatNr);
              return nr > 0 && LocateKat(kat, zeile.KatNr, zeile.KatKurz, zeile.KatLang) && kat.Int("KatNr") != nr;
            });
      }
      return FGenannteKats->IstUmbenannt(
          bez(satz),
          [&](const QString &kurz, const QString &lang) { return HeisstKat(import.Cursor("Kat"), kurz, lang); },
          oderNeu && !FFremdeKatNr);
    };
  }
  template <class TSatz>
  TIstUmbenannt IstClubUmbenannt(TImport &import, const std::vector<TSatz> &liste, const TSatz &satz)
  {
    return [&, this] {
      const auto bez = [](const TSatz &zeile) {
        return QStringList{zeile.Club.ClubNr, zeile.Club.Ort, zeile.Club.Abk};
      };
      if (!FGenannteClubs)
        FGenannteClubs.emplace(import.Daten, "ClubNr", liste, bez);
      return FGenannteClubs->IstUmbenannt(
          bez(satz),
          [&](const QString &ort, const QString &abk) { return HeisstClub(import.Cursor("Club"), ort, abk); }, false);
    };
  }

private:
  QSet<int> FKats, FClubs;
  std::optional<TGenannte> FGenannteKats, FGenannteClubs;
  bool FFremdeKatNr = false; // the service numbers classes in its own way
};

// The table then stands on the record. A new one gets the next number when its own is taken, and another name when it
// has none, which is noted.
int KatNrOderNeu(TWKCursor &kat, const QString &katNr, const QString &kurz, const QString &lang,
                 const TIstUmbenannt &istUmbenannt, TImportZahlen &zahlen, QStringList &umbenannt);
QVariant ClubNrOderNeu(TWKCursor &clubs, const TOLClubExport &club, const TIstUmbenannt &istUmbenannt,
                       TImportZahlen &zahlen, QStringList &umbenannt); // Null for a runner without club
