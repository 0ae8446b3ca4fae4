/*
 * Puts invented records into the event that the global WKDaten holds open, so an event must be
 * open before a TDemoBuilder is made. Neu and Aendern do the table work, and the other methods
 * compose values for them. Teiln creates a runner, Lauf invents a run with its stamps, and
 * Auslesen turns that run into a card and has the scoring store it in the runner's row. Names,
 * ages, cards and runs come from one seeded generator and two counters, so an added, dropped or
 * moved call changes the data that follow it.
 */
#include "DemoBuilder.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "platform/windows/Abort.h"
#include "scoring/ScoreAuswertung.h"

namespace {

const QStringList Frauen = QString("Anna Clara Emma Frieda Greta Hanna Ida Johanna Katrin Lena Marie Nora Paula Ronja "
                                   "Sophie Tereza Ulrike Vera Zoé")
                               .split(' ');
const QStringList Maenner =
    QString("Anton Björn David Emil Felix Georg Henrik Jakob Jürgen Karl Lukas Matti Niklas Oskar Pavel René Simon "
            "Tobias Valentin")
        .split(' ');
// Nachname steps through this list by 23, so its length matters; see there before adding or
// removing names.
const QStringList Nachnamen =
    QString("Achleitner Albrecht Bachmann Berger Böhm Brandt Czerny Dahl Dvořák Ebner Eckert Falk Fuchs Gärtner Graf "
            "Gruber Haas Hofer Huber Imhof Jansen Jung Kaiser Keller König Krüger Lang Leitner Lindner Maier Moser "
            "Müller Nagel Novak Oberholzer Ott Pichler Pohl Quast Reiter Roth Sauer Schäfer Seidel Sommer Stein Thaler "
            "Ulrich Vogel Wagner Weiß Winter Wolf Zeller Ziegler Öhlinger Arnold Engel Horn")
        .split(' ');
// Split at semicolons, since some entries contain blanks and commas.
const QStringList Merkmale =
    QString("Wegegabelung;Kuppe;Senke;Felsfuß, Nordseite;Bachknick;Wurzelstock;Lichtung, Ostrand;Hochsitz;Mulde;Stein, "
            "1 m;Quelle;Dickicht, Südecke;Grenzstein")
        .split(';');

// The order gives the clubs their numbers, from 1. Nat also decides in Clubs whether guests are
// entered.
const struct {
  QString Abk, Ort, Nat, Region, PLZ, Strasse;
} Vereine[] = {{"OLV", "Eichenbrück", "GER", "Nord", "21901", "Am Forsthaus 3"},
               {"TSV", "Falkenried", "GER", "Süd", "82991", "Schulstraße 14"},
               {"SC", "Mühlenau", "GER", "Süd", "79991", "Wehrweg 8"},
               {"OLG", "Tannegg", "SUI", "Ost", "9991", "Dorfplatz 1"},
               {"SV", "Birkenhagen", "GER", "Nord", "18991", "Lindenallee 27"},
               {"OK", "Lesná Hora", "CZE", "Ost", "999 01", "Polní 12"},
               {"OC", "Steinwald", "AUT", "Süd", "4999", "Bergzeile 5"},
               {"USV", "Rabenfurt", "GER", "Ost", "09991", "Campusring 2"}};

void SetWerte(TTable &table, const TDefaults &werte)
{
  // Written in the order of the list, so where a field is named twice the later value stays.
  for (const auto &[field, value] : werte)
    table.Set(field, value);
}
} // namespace

// wkArt also seeds the invention: 0 gives seed 1 and starts the surnames at the beginning, 2 gives
// seed 3 and starts them 22 steps further on. The two demos thus don't share their people.
TDemoBuilder::TDemoBuilder(const QString &name, int wkArt, QDate datum, int nullzeit)
    : FDatum(datum),
      FNullzeit(nullzeit),
      FDice(wkArt + 1),
      FNamen(wkArt * 11)
{
  WKDaten->Bez = name;
  WKDaten->WKArt = wkArt;
  WKDaten->ChipSystem = 1;
  WKDaten->EtappeNzDatum[1] = datum;
  WKDaten->EtappeNullZeit[1] = nullzeit;
  WKDaten->EtappeChipOptions[1].ChipOptionsOK = true;
  WKDaten->MIetChipPreis = 2;
  WKDaten->SondergeldName[1] = "Übernachtung";
  WKDaten->SondergeldPreis[1] = 4;
  WKDaten->WriteWKCfg();
  TTable katTyp = WKDaten->CreateWKTable("KatTyp");
  OpenDBTable(katTyp);
  WKDaten->InitKatTypDB(katTyp);
}

// The number comes from the count of records, so it stays unique only while nothing is deleted
// from the table. InitRec and the number come first, so that the caller's values win over both.
int TDemoBuilder::Neu(const QString &tableName, const TDefaults &werte)
{
  TTable table = WKDaten->CreateWKTable(tableName);
  OpenDBTable(table);
  table.Append();
  WKDaten->InitRec(table);
  table.Set(0, table.RecordCount() + 1);
  SetWerte(table, werte);
  table.Post();
  return table.Int(0);
}

// Finds the row by the first field, the one that Neu numbers. An unknown number ends in Abort
// before Edit could reach another row.
void TDemoBuilder::Aendern(const QString &tableName, int nr, const TDefaults &werte)
{
  TTable table = WKDaten->CreateWKTable(tableName);
  OpenDBTable(table);
  if (!table.Locate(table.Def().Fields[0].Name, nr))
    Abort();
  table.Edit();
  SetWerte(table, werte);
  table.Post();
}

// The feature follows from the code alone: 31 % 13 = 5 gives "Wurzelstock", and so does 44. Being
// a plain function pointer, punkte takes a lambda only if it captures nothing.
void TDemoBuilder::Posten(const QList<int> &codes, int (*punkte)(int code))
{
  for (const int code : codes)
    Neu(Tabelle::PosBes[1], {{"CodeNr", code}, {"Score", punkte(code)}, {"PBes", Merkmale[code % Merkmale.size()]}});
}

int TDemoBuilder::Bahn(const QString &bez, const QList<int> &codes, double km, int hm)
{
  TDefaults werte{{"TbNr", 1}, {"Bez", bez}, {"BahnKm", km}, {"BahnHm", hm}};
  // The fields count from 1 and the list from 0: codes 31, 32 become CodeNr1 = 31, CodeNr2 = 32.
  for (int i = 0; i < codes.size(); ++i)
    werte += {"CodeNr" + QString::number(i + 1), codes[i]};
  return Neu(Tabelle::Bahnen[1], werte);
}

// The count equals the clubs' record numbers only if the table was empty before. Callers use it as
// a modulus to spread runners over the clubs.
int TDemoBuilder::Clubs()
{
  int nr = 0;
  for (const auto &verein : Vereine) {
    ++nr;
    // The address goes first, because the club's row refers to it by number.
    const int adresse = Neu("Adress", {{"Vorname", Vorname(nr % 2)},
                                       {"Name", Nachname()},
                                       {"Strasse", verein.Strasse},
                                       {"PLZ", verein.PLZ},
                                       {"Ort", verein.Ort},
                                       {"Tel", QString("0999 555 01%1").arg(10 + nr)},
                                       {"EMail", verein.Abk.toLower() + "@example.org"}});
    // With the price of 4 from the constructor, a club from abroad gets SG1 = 4 * 4 = 16, a German
    // one 0.
    const int gaeste = verein.Nat == "GER" ? 0 : 4; // stay the night
    Neu("Club", {{"Abk", verein.Abk},
                 {"Ort", verein.Ort},
                 {"Nat", verein.Nat},
                 {"Region", verein.Region},
                 {"AdressIdNr1", adresse},
                 {"SGAnz1", gaeste},
                 {"SG1", gaeste * WKDaten->SondergeldPreis[1]}});
  }
  return nr;
}

// Takes one draw for either sex, so the choice of list doesn't shift later draws.
QString TDemoBuilder::Vorname(bool maennlich)
{
  const QStringList &namen = maennlich ? Maenner : Frauen;
  return namen[Between(0, int(namen.size()) - 1)];
}

QString TDemoBuilder::Nachname()
{
  // This holds because 23 and the 59 names have no common divisor: from 0 the positions are 23,
  // 46, 10 and so on. With 46 names only two would ever appear.
  return Nachnamen[++FNamen * 23 % Nachnamen.size()]; // each of them before the first comes again
}

// Every seventh has rented his card, every fifth has not paid yet.
int TDemoBuilder::Teiln(bool maennlich, int alter, const TDefaults &werte)
{
  const int nr = ++FTeilnehmer;
  const bool isGemietet = nr % 7 == 0;
  // Going back 1 to 100 days more makes the runner exactly this old on the day. Aged 19 on 9 May
  // 2026 means born between 29 January and 8 May 2007.
  const QDate geburt = FDatum.addYears(-alter).addDays(-Between(1, 100));
  // No number occurs twice: runner 7 rents 1400101, runner 14 rents 1400102, while runner 1 owns
  // one from 2001000 to 2001999 and runner 2 one from the next thousand. A rented card takes no
  // draw.
  const int chipNr = isGemietet ? 1400100 + nr / 7 : 2000000 + nr * 1000 + Between(0, 999);
  return Neu("Teiln", TDefaults{{"Vorname", Vorname(maennlich)},
                                {"Name", Nachname()},
                                {"Maennlich", maennlich},
                                {"GebDatum", geburt},
                                {"Jgg", geburt.year()},
                                {"StartNr", 100 + nr},
                                {"ChipNr1", chipNr},
                                {"MietChip", isGemietet},
                                {"Bezahlt", nr % 5 != 0}} +
                          werte);
}

// Leaves out controls by chance, and takes the others one way round or the other.
TDemoLauf TDemoBuilder::Lauf(QList<int> codes, int anzahl, int start, int dauer)
{
  // codes is a copy, so the caller's course stays whole. If anzahl exceeds its size, all controls
  // remain.
  while (codes.size() > anzahl)
    codes.removeAt(Between(0, int(codes.size()) - 1));
  if (Between(0, 1))
    std::reverse(codes.begin(), codes.end());
  TDemoLauf lauf{start, start + dauer};
  // Seconds per leg, counting the one to the finish: 3600 s with 17 controls make 3600 / 18 = 200.
  const int strecke = dauer / Sekunde / int(codes.size() + 1);
  // Each stamp moves by at most a third of a leg, so the times keep rising and stay before the
  // finish. With legs of 200 s the first falls between 134 and 266 s, the second between 334 and
  // 466 s.
  for (int i = 0; i < codes.size(); ++i)
    lauf.Stempel += {codes[i], start + ((i + 1) * strecke + Between(-strecke / 3, strecke / 3)) * Sekunde};
  return lauf;
}

// The runner must have been entered by Teiln before, as the card number is read from his row and
// the result goes back into it.
void TDemoBuilder::Auslesen(int idNr, const TDemoLauf &lauf) const
{
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  teiln.Locate("IdNr", idNr);
  // Qt counts Sunday as 7, which becomes 0 here. Times of a run count from the zero time, those on
  // the card from midnight: minute 1 with zero time 10:00 is stamped as 10:01.
  const auto stempel = [this](int code, int zeit) {
    return TStempelRec{code, FDatum.dayOfWeek() % 7, FNullzeit + zeit};
  };
  TSIControlCard karte;
  karte.SNrKarte = teiln.Int("ChipNr1");
  karte.SCVersion = teiln.Bool("MietChip") ? 9 : 8;
  // The run's start shows on the card only through these two stamps, 4 minutes and 1 minute before
  // it.
  karte.ClearStempel = stempel(1, lauf.Start - 4 * ZeitMinute);
  karte.CHeckStempel = stempel(2, lauf.Start - ZeitMinute);
  karte.ZielStempel = stempel(10, lauf.Ziel);
  // PostenZeiger moves before each write, so it ends on the last control stored.
  for (const auto &[code, zeit] : lauf.Stempel)
    karte.Posten[++karte.PostenZeiger] = stempel(code, zeit);

  TScoreAuswertung auswertung(1);
  auswertung.Satz.ReadFromSIKarte(karte);
  // Times are in hundredths of a second, hence the 10 for milliseconds. The card is read one
  // minute after the finish.
  auswertung.Satz.LeseZeit = FDatum.startOfDay().addMSecs(10LL * (FNullzeit + lauf.Ziel + ZeitMinute));
  auswertung.StoreSatz(teiln);
}
