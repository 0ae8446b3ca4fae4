#pragma once
// What of an entry belongs to whom. Whoever gives an entry, a place or a card to somebody else, or copies entries, asks
// here, so that a new field or table is remembered by all of them:
//
//     SetWerte(teiln, GetLeer(bsPerson | bsErgebnis));      // somebody else begins there as in a new entry
//     for (const auto &[name, idFeld, besitz] : GetTeilnTabellen(WKDaten->aktWKVerz))
//       TWKCursor(name, {{idFeld, "=", idNr}}).DeleteAll(); // and so do the records that name him

#include "eventdb/tables/WKTables.h"

#include <QHash>
#include <QMap>
#include <QSet>
#include <QStringList>
#include <optional>

class TTable;

enum TBesitz {
  bsPerson = 1,  // who he is, what he owes and rents, his card numbers
  bsLauf = 2,    // his finish, run time and radio punches
  bsKarte = 4,   // what was read from a card, wherever it was merged
  bsWertung = 8, // status, credits and the like of a single runner; those of a team, held by its leader
  bsKat = 16,    // the place: class, sex, own course and the stages in which it is one,
  bsStart = 32,  // its start. A punched one is the card's (ClearChipZeiten),
  bsNummer = 64, // its start numbers
  bsTeam = 128,  // the team itself, and an online id that all its members have; one of his own is the person's
  bsErgebnis = bsLauf | bsKarte | bsWertung,
  bsPlatz = bsKat | bsStart | bsNummer,
};

QStringList GetTeilnFelder(int besitz); // of the entry, for all stages
TDefaults GetLeer(int besitz);          // the same, each with its value in a new entry

// The tables whose records belong to entries, as far as the event has them, and the field with the entry's number. Its
// address is another one: the entry names it.
struct TTeilnTabelle {
  QString Name, IdFeld;
  TBesitz Besitz;
};
QList<TTeilnTabelle> GetTeilnTabellen(const QString &folder);
// Payments, orders and time blocks of the clubs in a table. A club that is copied over the same one, by number and
// name, keeps them:
//
//     const TClubKonten konten = GetClubKonten(club);
//     club.DeleteAll(); ...
//     for (const auto &[feld, wert] : konten.value(GetClubSchluessel(club)))
//       club.Set(feld, wert);
using TClubKonten = QHash<QString, TDefaults>;
QString GetClubSchluessel(const TTable &club);
TClubKonten GetClubKonten(TTable &club);

// Those who name a club, a class or a course by its number, while its table is replaced:
//
//     const TVerweise verweise(folder, "Kat");
//     ... // now it is another table
//     verweise.Verlorene(); // "4": a number that nothing has any more
//     verweise.Andere();    // "3 H19 -> D16": one that means something else
class TVerweise
{
public:
  TVerweise(const QString &folder, const QString &tabelle);
  QStringList Verlorene() const;
  QStringList Andere() const;

private:
  using TNamen = QMap<int, std::optional<QString>>; // by number; without a record none
  TNamen Lies() const;

  QString FFolder, FTabelle;
  TNamen FVorher;
};
// What stands in these fields, without Null: the clubs that entries have, for example. Fields that it lacks do not
// matter.
QSet<int> GetNummern(TTable &table, const QStringList &felder);
QSet<int> GetNummern(const QString &folder, const QString &tabelle, const QStringList &felder);

QList<int> GetEtappenMitTabellen(const QString &folder); // an event may have had more stages than it has
