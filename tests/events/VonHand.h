#pragma once
// What happened at a score event, and its result as it was worked out by hand.
//
// The controls 31 to 36 are worth 10, 10, 20, 20, 30 and 50 points, 37 to 43 are worth 10, and 44 to 50 are worth 20.
// Damen have only 31 to 34 on their map. Each minute begun after the limit costs 2 points; with the bonus, each full
// minute left gives one.

#include <QStringList>

inline const QList<int> PostenPunkte = {10, 10, 20, 20, 30, 50, 10, 10, 10, 10, 10, 10, 10, 20, 20, 20, 20, 20, 20, 20};

inline const struct TKlasse {
  QString Name, Bahn, Limit, Regel;
} Klassen[] = {
    {"Herren", "Lang", "1:00:00", "Streng"},  {"Damen", "Kurz", "0:45:00", "Bonus"},
    {"Paare", "Lang", "1:00:00", "Streng"},   {"Jugend", "Lang", "0:40:00", "Streng"},
    {"Senioren", "Lang", "1:00:00", "Bonus"},
};

inline const QString AllePosten = "31 32 33 34 35 36 37 38 39 40 41 42 43 44 45 46 47 48 49 50";

// In the order of the entries, which get the bibs from 1 on. Each runner punched a control every two minutes.
inline const struct TLauf {
  QString Klasse, Name, Verein;
  int ChipNr;
  QString Start, Posten, Ziel, Team = {};
} Laeufe[] = {
    {"Herren", "Otto Moser", "Berg", 412345, "11:30:00", "31 32 33 34 35 36", "12:28:20"},
    {"Herren", "Max Huber", "Tal", 2000102, "11:32:00", "31 32 33 34 35 36", "12:34:10"}, // 3 minutes late: -6
    {"Herren", "Ivo Dvořák", "Tal", 8000103, "11:34:00", "31 33 35 36", "12:30:00"},
    {"Herren", "Jan Gruber", "Berg", 2000104, "11:36:00", "31", "12:00:00"},           // gave up
    {"Damen", "Ida Novak", "Tal", 2000105, "11:31:00", "33 34", "12:16:00"},           // just in time
    {"Damen", "Anna Berger", "Berg", 2000106, "11:33:00", "31 32 33 34", "12:12:30"},  // 5 minutes left: +5
    {"Damen", "Eva Leitner", "Tal", 412346, "11:35:00", "34 33 32 31 36", "12:14:30"}, // 36 is not on her map
    {"Jugend", "Tim Adler", "Berg", 8000201, "11:10:00", "37 38 39 40 41 42 43", "11:45:00"},
    {"Jugend", "Pia Brandt", "Tal", 8000202, "11:10:00", "44 45 46 47 48 49 50", "11:49:59"},
    {"Jugend", "Udo Conrad", "Berg", 8000203, "11:10:00", "44 45 46 47 48 49 50", "11:50:01"}, // a second late: -2
    {"Jugend", "Mia Dorn", "Tal", 8000204, "11:10:00", "44 44 45", "11:30:00"},                // 44 counts once
    {"Jugend", "Nils Eder", "Berg", 8000205, "11:10:00", "99 50 36", "11:35:00"},              // 99 is no control
    {"Jugend", "Zoe Falk", "Tal", 8000206, "11:10:00", "37", "12:00:00"},                      // loses all she has
    {"Jugend", "Ole Graf", "Berg", 8000207, "11:10:00", "31 37 44", "11:31:00"},
    {"Jugend", "Liv Haas", "Tal", 8000208, "11:10:00", "35 36 49 50", "11:48:00"},
    {"Jugend", "Kai Imhof", "Berg", 8000209, "11:10:00", "33 34 35 36", "11:52:30"},
    {"Senioren", "Rolf Jung", "Berg", 8000301, "11:15:00", AllePosten, "12:13:00"},
    {"Senioren", "Ute Kern", "Tal", 8000302, "11:15:00", AllePosten, "12:15:00"},
    {"Senioren", "Karl Lang", "Berg", 8000303, "11:15:00", AllePosten, "12:20:00"},
    {"Senioren", "Gerd Mohr", "Tal", 8000304, "11:15:00", "44 45 46 47 48", "12:05:00"},
    {"Senioren", "Rita Noll", "Berg", 8000305, "11:15:00", "36 35 34", "12:04:30"},
    {"Senioren", "Hans Ott", "Tal", 8000306, "11:15:00", "41 42 43", "11:45:00"},
    {"Senioren", "Lore Pohl", "Berg", 8000307, "11:15:00", "31 50", "12:14:01"}, // no full minute left
    {"Senioren", "Sepp Rau", "Tal", 8000308, "11:15:00", "38 39 46", "12:16:00"},
    {"Senioren", "Vera Stein", "Berg", 8000309, "11:15:00", "40 47 48 49", "12:10:00"},
    {"Paare", "Leo Maier", "Berg", 2000108, "11:40:00", "31 32 36", "12:30:00", "Füchse"},
    {"Paare", "Lea Maier", "Berg", 8000109, "11:40:00", "31 32 36", "12:30:40", "Füchse"}, // the last one counts
    {"Paare", "Ben Wolf", "Tal", 2000110, "11:42:00", "31 36 35", "12:35:00", "Dachse"},   // his partner was not at 35
    {"Paare", "Kim Wolf", "Tal", 2000111, "11:42:00", "31 36", "12:34:50", "Dachse"},
};

inline const QStringList Ergebnis = {
    "Herren",
    "1 Otto Moser OLV Berg 58:20 140",
    "2 Max Huber SC Tal 1:02:10 134",
    "3 Ivo Dvořák SC Tal 56:00 110",
    "Jan Gruber OLV Berg 24:00 Aufg",
    "Damen",
    "1 Anna Berger OLV Berg 39:30 65",
    "1 Eva Leitner SC Tal 39:30 65",
    "3 Ida Novak SC Tal 45:00 40",
    "Paare",
    "1 Leo Maier / Lea Maier OLV Berg 50:40 70",
    "2 Ben Wolf / Kim Wolf SC Tal 53:00 60",
    "Jugend",
    "1 Pia Brandt SC Tal 39:59 140",
    "2 Udo Conrad OLV Berg 40:01 138",
    "3 Liv Haas SC Tal 38:00 120",
    "4 Kai Imhof OLV Berg 42:30 114",
    "5 Nils Eder OLV Berg 25:00 70",
    "6 Tim Adler OLV Berg 35:00 70",
    "7 Mia Dorn SC Tal 20:00 40",
    "8 Ole Graf OLV Berg 21:00 40",
    "9 Zoe Falk SC Tal 50:00 0",
    "Senioren",
    "1 Rolf Jung OLV Berg 58:00 352",
    "2 Ute Kern SC Tal 1:00:00 350",
    "3 Karl Lang OLV Berg 1:05:00 340",
    "4 Rita Noll OLV Berg 49:30 110",
    "5 Gerd Mohr SC Tal 50:00 110",
    "6 Vera Stein OLV Berg 55:00 75",
    "7 Hans Ott SC Tal 30:00 60",
    "8 Sepp Rau SC Tal 1:01:00 38",
    "9 Lore Pohl OLV Berg 59:01 30",
};

// Place and number of the placed on each slip, by the cards of the class that were read until then. They come in the
// order of the entries, but Max, Vera and Kim last; that Jan gave up is not yet known.
inline const QStringList Zwischenplaetze = {
    "Otto Moser 1/1",
    "Ivo Dvořák 2/2",
    "Jan Gruber 3/3",
    "Max Huber 2/4",
    "Ida Novak 1/1",
    "Anna Berger 1/2",
    "Eva Leitner 1/3",
    "Tim Adler 1/1",
    "Pia Brandt 1/2",
    "Udo Conrad 2/3",
    "Mia Dorn 4/4",
    "Nils Eder 3/5",
    "Zoe Falk 6/6",
    "Ole Graf 6/7",
    "Liv Haas 3/8",
    "Kai Imhof 4/9",
    "Rolf Jung 1/1",
    "Ute Kern 2/2",
    "Karl Lang 3/3",
    "Gerd Mohr 4/4",
    "Rita Noll 4/5",
    "Hans Ott 6/6",
    "Lore Pohl 7/7",
    "Sepp Rau 7/8",
    "Vera Stein 6/9",
    "Leo Maier / Lea Maier 1/1",
    "Ben Wolf / Kim Wolf 2/2",
};
