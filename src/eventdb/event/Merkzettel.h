#pragma once
// What a correction, a wrong card or an import has taken from an entry and may have to give back. It is kept in the
// event, so it also comes back at another computer, in a table that the first one who needs it makes.
//
//     Merke(mkZiel, etappe, idNr, {{.Zeit = ziel}});           // in the batch of the change; in place of what was kept
//     for (const TMerk &merk : GetGemerkt(mkZiel, etappe, idNr))
//       teiln.Set(Feld::Ziel[etappe], merk.Zeit);              // at most once here: a list comes back as it was kept
//     Merke(mkZiel, etappe, idNr, {});                         // forgotten
//
// Whoever deletes entries or their read-outs, or gives them to somebody else, does the same here.

#include "foundation/text/WKZeit.h"
#include "platform/tables/Table.h"

#include <QHash>
#include <QList>

inline constexpr char MerkTabelle[] = "Merk"; // its records belong to the entry "IdNr"

enum TMerkArt {         // stored: a number keeps its meaning
  mkStempel = 1,        // punches that the user has taken from the read-out, as they stood on the card
  mkZiel = 2,           // the typed finish that a card has replaced
  mkChipNr = 3,         // TErsetzterChip
  mkListenChipNr = 4,   // the card number in the last list of a service
  mkGemischt = 5,       // TGemischterChip, of an additional card
  mkTeam = 6,           // the team (0: none) that the organiser has given him; no list moves him from there. Behind it:
                        // the one that he left with a status
  mkVorWettkampf = 7,   // the run of a reserve entry was over before the event began; a runner's counts all the same
  mkTabellenChipNr = 8, // the card number in the last table
};

struct TMerk {
  int Nr = 0; // of a control or card
  int Tag = -1;
  int Zeit = KeineZeit;
  bool operator==(const TMerk &) const = default;
};

QList<TMerk> GetGemerkt(TMerkArt art, int etappe, int idNr);
void Merke(TMerkArt art, int etappe, int idNr, const QList<TMerk> &merke);
QList<int> GetMitMerk(TMerkArt art, int etappe);           // the entries that have some
QHash<int, int> GetVerlasseneTeams(const QString &folder); // by entry: the team that he left with a status

// He has run with another card than the one that he was entered with.
struct TErsetzterChip {
  int Eigener = 0; // 0: none
  int Anderer = 0;

  static std::optional<TErsetzterChip> Lies(int etappe, int idNr);
  static QHash<int, TErsetzterChip> Alle(const QString &folder, int etappe); // by the numbers of the entries
  void Merke(int etappe, int idNr) const;                                    // forgotten when both are the same
};

// What an additional card has added to the read-out of its runner.
struct TGemischterChip {
  static constexpr int StartCode = -1, ZielCode = -2;
  int Laeufer = 0;
  int ZweiteNr = 0; // his second card number before
  QList<int> Codes; // that he got from it

  static std::optional<TGemischterChip> Lies(int etappe, int zusatz);
  void Merke(int etappe, int zusatz) const;
};

// For many entries in one batch: a single value each.
class TMerkReihe
{
public:
  explicit TMerkReihe(TMerkArt art); // makes the table
  std::optional<int> Nr(int etappe, int idNr);
  void Merke(int etappe, int idNr, int nr);

private:
  bool Locate(int etappe, int idNr);

  const TMerkArt FArt;
  TTable FMerk;
};
