/*
 * Builds two complete demo competitions through TDemoBuilder: an individual score event with some
 * runners still out, and a six-hour team event where everybody is back. Both first set the penalty
 * limits, then enter controls, courses, rules and clubs, and last the classes with their entrants,
 * whose runs are read out right after they are entered. Classes refer to courses and rules by
 * record number, which follows from the order of creation, so that order must match the class
 * tables. Special cases, such as who gives up, are likewise picked by record number.
 */
#include "DemoEvents.h"

#include "DemoBuilder.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "scoring/ScoreChipSatz.h"

namespace {

// Both ends are included: 31 to 54 gives 24 codes, 31 to 53 in steps of 2 gives 12.
QList<int> Codes(int first, int last, int step = 1)
{
  QList<int> codes;
  for (int code = first; code <= last; code += step)
    codes += code;
  return codes;
}

// BahnNr and Regel are record numbers, from 1 in the order in which the courses and rules are
// entered. Minuten is the time limit in minutes, Meldungen the number of runners or, in the
// rogaine, of teams.
struct TKlasse {
  QString Kurz, Lang;
  QVariant Maennlich; // none: mixed
  int AlterVon, AlterBis, KatTyp, Meldungen, Startgeld, BahnNr, Regel, Minuten;
};

int NeueKlasse(const TKlasse &klasse, const TDefaults &werte = {})
{
  const int katNr = TDemoBuilder::Neu("Kat", TDefaults{{"KatKurz", klasse.Kurz},
                                                       {"KatLang", klasse.Lang},
                                                       {"Maennlich", klasse.Maennlich},
                                                       {"AlterVon", klasse.AlterVon},
                                                       {"AlterBis", klasse.AlterBis},
                                                       {"KatTyp1", klasse.KatTyp},
                                                       {"Startgeld", klasse.Startgeld},
                                                       {"BahnNr1", klasse.BahnNr},
                                                       {"ScoRegel1", klasse.Regel},
                                                       {"ZeitLimit1", klasse.Minuten * ZeitMinute},
                                                       {"PreisAnz1", 3}} +
                                                 werte);
  // The sort number needs the record number, which is known only after the record exists. Steps of
  // ten leave gaps for classes put in between.
  TDemoBuilder::Aendern("Kat", katNr, {{"SortIdNr", 10 * katNr}});
  return katNr;
}

// Draws within 25 years from the youngest age and stays below AlterBis: H19 gives 19 to 43, H18
// gives 11 to 17, an open class 18 to 42. AlterBis must lie above the youngest age, or the range
// for Between would be empty.
int Alter(TDemoBuilder &demo, const TKlasse &klasse)
{
  const bool isOpen = klasse.AlterVon == 0 && klasse.AlterBis == 99;
  const int youngest = isOpen ? 18 : qMax(klasse.AlterVon, 11);
  return demo.Between(youngest, qMin(klasse.AlterBis - 1, youngest + 24));
}

// Most come back in the last minutes before the limit, a late one in the first minutes after it.
int Dauer(TDemoBuilder &demo, const TKlasse &klasse, bool isLate)
{
  const int limit = klasse.Minuten * ZeitMinute;
  // For 60 minutes the on-time runs last 52:00 to 59:55 and the late ones 60:20 to 67:00. For 360
  // minutes the earliest return is 48 minutes before the limit.
  return limit + (isLate ? demo.Between(20, 420) : -demo.Between(5, 8 * klasse.Minuten)) * Sekunde;
}
} // namespace

void FillScoreDemo()
{
  constexpr int Intervall = 4 * ZeitMinute, Aufgegeben = 5;
  TDemoBuilder demo("Demo Score-OL Eichenbrück", 0, QDate(2026, 5, 9), 10 * ZeitStunde);
  // Two limits here stand beside three penalties in the rules below; the rogaine has one limit and
  // two penalties.
  WKDaten->StrafZeiten[1] = 5 * ZeitMinute;
  WKDaten->StrafZeiten[2] = 15 * ZeitMinute;
  // The builder's constructor wrote the settings before these limits were set, so they are written
  // once more.
  WKDaten->WriteWKCfg();

  // Position 0 is course 1. The two shorter courses are subsets of the first, so entering its
  // controls gives all of them a value.
  const QList<int> bahnen[] = {Codes(31, 54), Codes(31, 48), Codes(31, 53, 2)};
  // Between 10 and 50 points: 35 gives 10, 31 gives 20, 34 gives 50.
  demo.Posten(bahnen[0], [](int code) { return 10 * (1 + code % 5); });
  // Control 37 is on all three courses.
  demo.Neu(Tabelle::PosReserv[1], {{"CodeNr", 37}, {"ReserveCodeNr", 137}});
  demo.Bahn("Lang", bahnen[0], 8.4, 210);
  demo.Bahn("Mittel", bahnen[1], 5.9, 140);
  demo.Bahn("Kurz", bahnen[2], 3.6, 70);
  // Becomes rule 1 and "Jugend" rule 2, the numbers that the classes name below.
  demo.Neu(Tabelle::ScoRegel[1],
           {{"Name", "Standard"}, {"Gut1", 0}, {"Strafe1", 10}, {"Strafe2", 20}, {"Strafe3", AllePunkte}});
  demo.Neu(
      Tabelle::ScoRegel[1],
      {{"Name", "Jugend"}, {"Strafe1", 5}, {"Strafe2", 5}, {"Strafe3", 10}, {"Gut1", 2}, {"GutPunkteNeedAll", true}});
  const int clubs = demo.Clubs();

  const TKlasse klassen[] = {{"H19", "Herren ab 19", true, 19, 99, 1, 15, 12, 1, 1, 60},
                             {"D19", "Damen ab 19", false, 19, 99, 1, 12, 12, 1, 1, 60},
                             {"H45", "Herren ab 45", true, 45, 99, 1, 9, 12, 2, 1, 60},
                             {"D45", "Damen ab 45", false, 45, 99, 1, 9, 12, 2, 1, 60},
                             {"H18", "Herren bis 18", true, 0, 18, 1, 9, 6, 3, 2, 45},
                             {"D18", "Damen bis 18", false, 0, 18, 1, 6, 6, 3, 2, 45}};
  int nr = 0;
  for (const TKlasse &klasse : klassen) {
    // H19 starts at minutes 1, 5, 9 and D19 at 3, 7, 11. This works as long as the classes of a
    // course stand in pairs in the table.
    const int ersterStart = (nr++ % 2 * 2 + 1) * ZeitMinute; // two classes of a course take turns
    const int katNr =
        NeueKlasse(klasse, {{"StartZ11", ersterStart}, {"StartInt1", Intervall}, {"Startbox1", klasse.BahnNr}});
    const QList<int> &codes = bahnen[klasse.BahnNr - 1];
    for (int i = 0; i < klasse.Meldungen; ++i) {
      const int start = ersterStart + i * Intervall;
      // The clubs advance by 3 among 8, so the first eight runners of a class come from eight
      // different clubs: in class 1 from 2, 5, 8, 3 and so on.
      const int idNr = demo.Teiln(klasse.Maennlich.toBool(), Alter(demo, klasse),
                                  {{"KatNr", katNr},
                                   {"ClubNr", (3 * i + katNr) % clubs + 1},
                                   {"Start1", start},
                                   {"OrgStart1", start},
                                   {"IstStartgeld", klasse.Startgeld}});
      // Of 15 entries the first 10 are read out, of 6 the first 4. Those skipped have a start time
      // but no card read.
      if (i >= klasse.Meldungen * 2 / 3) // the last starters are still out
        continue;
      // At least half of the course: 12 to 24 controls on the long one.
      const int anzahl = demo.Between(int(codes.size()) / 2, int(codes.size()));
      const int dauer = Dauer(demo, klasse, idNr % 6 == 3);
      demo.Auslesen(idNr, idNr == Aufgegeben ? demo.Lauf(codes, 4, start, dauer / 2)
                                             : demo.Lauf(codes, anzahl, start, dauer));
    }
  }
  // Comes after the loop, so that it is the last write to this row, which Auslesen has filled
  // before.
  demo.Aendern("Teiln", Aufgegeben, {{"NCKen1", ncAufgegeben}, {"NCKommentar1", "Knöchel verstaucht"}});
}

void FillRogaineDemo()
{
  // These are team numbers, whereas the score demo picks a runner.
  constexpr int Aufgegeben = 4, Getrennt = 2;
  TDemoBuilder demo("Demo Rogaining Hochmoor 6h", 2, QDate(2026, 9, 12), 9 * ZeitStunde);
  WKDaten->StrafZeiten[1] = 30 * ZeitMinute;
  // Team members stamp at most 24 seconds apart below, well within this minute, except for the
  // team Getrennt.
  WKDaten->MAxTeamStempelDiff = ZeitMinute;
  WKDaten->WriteWKCfg();

  QList<int> codes; // the first digit tells what a control is worth
  // Gives 31 to 35, 41 to 45 and so on up to 95, 35 controls worth 30 to 90 points.
  for (int zehner = 3; zehner <= 9; ++zehner)
    codes += Codes(10 * zehner + 1, 10 * zehner + 5);
  demo.Posten(codes, [](int code) { return code / 10 * 10; });
  demo.Bahn("Hochmoor", codes, 42, 950);
  demo.Neu(Tabelle::ScoRegel[1], {{"Name", "Rogaining"}, {"Gut1", 0}, {"Strafe1", 10}, {"Strafe2", AllePunkte}});
  const int clubs = demo.Clubs();

  // The overall result needs every class type for men, women and mixed teams, also where nobody has entered.
  const TKlasse klassen[] = {{"MO", "Men Open", true, 0, 99, 1, 5, 25, 1, 1, 360},
                             {"WO", "Women Open", false, 0, 99, 1, 3, 25, 1, 1, 360},
                             {"XO", "Mixed Open", {}, 0, 99, 1, 4, 25, 1, 1, 360},
                             {"MV", "Men Veteran", true, 40, 99, 3, 3, 25, 1, 1, 360},
                             {"XV", "Mixed Veteran", {}, 40, 99, 3, 3, 25, 1, 1, 360},
                             {"WV", "Women Veteran", false, 40, 99, 3, 0, 25, 1, 1, 360},
                             {"MJ", "Men Junior", true, 0, 23, 2, 0, 25, 1, 1, 360},
                             {"WJ", "Women Junior", false, 0, 23, 2, 0, 25, 1, 1, 360},
                             {"XJ", "Mixed Junior", {}, 0, 23, 2, 0, 25, 1, 1, 360},
                             {"MSV", "Men Super Veteran", true, 55, 99, 4, 0, 25, 1, 1, 360},
                             {"WSV", "Women Super Veteran", false, 55, 99, 4, 0, 25, 1, 1, 360},
                             {"XSV", "Mixed Super Veteran", {}, 55, 99, 4, 0, 25, 1, 1, 360},
                             {"MUV", "Men Ultra Veteran", true, 65, 99, 5, 0, 25, 1, 1, 360},
                             {"WUV", "Women Ultra Veteran", false, 65, 99, 5, 0, 25, 1, 1, 360},
                             {"XUV", "Mixed Ultra Veteran", {}, 65, 99, 5, 0, 25, 1, 1, 360}};
  // One name for each of the 18 teams, used up in the order of the classes. Whoever raises a
  // number of entries above must add a name too.
  const QStringList namen = QString("Moorfüchse;Kompassnadeln;Querfeldein;Nasse Socken;Höhenlinie;Waldläuferinnen;Die "
                                    "Eulen;Heidekraut;Umweg & Co;Nordpfeil;Zwei im Dickicht;Trittsicher;Alte "
                                    "Hasen;Graue Wölfe;Sumpfdotter;Spätlese;Langer Atem;Kartenleser")
                                .split(';');
  int nr = 0;
  for (const TKlasse &klasse : klassen) {
    const int katNr = NeueKlasse(klasse, {{"StartZ11", 0}, {"StartInt1", 0}, {"Startbox1", 1}});
    for (int i = 0; i < klasse.Meldungen; ++i) {
      const int team = demo.Neu("Team", {{"Name", namen[nr++]}, {"KatNr", katNr}});
      const int anzahl = team == Aufgegeben ? 6 : demo.Between(14, 30);
      // Teams 3, 9 and 15 come back late.
      const int dauer = team == Aufgegeben ? 2 * ZeitStunde : Dauer(demo, klasse, team % 6 == 3);
      // The team shares one run, and its members get slightly shifted copies. All start at the
      // zero time.
      const TDemoLauf gemeinsam = demo.Lauf(codes, anzahl, 0, dauer);
      // Teams 5, 10 and 15 have three members, the others two.
      for (int mitglied = 0; mitglied < (team % 5 == 0 ? 3 : 2); ++mitglied) {
        // A mixed team gets a woman first, then a man, so both sexes are there even with two
        // members.
        const bool maennlich = klasse.Maennlich.isValid() ? klasse.Maennlich.toBool() : mitglied % 2;
        const int idNr = demo.Teiln(maennlich, Alter(demo, klasse),
                                    {{"KatNr", katNr},
                                     {"ClubNr", team % clubs + 1},
                                     {"TeamIdNr", team},
                                     {"Start1", 0},
                                     {"OrgStart1", 0},
                                     {"IstStartgeld", klasse.Startgeld}});
        // Team and leader refer to each other, so the leader is filled in once the first member
        // has a number.
        if (mitglied == 0)
          demo.Aendern("Team", team, {{"LeaderIdNr", idNr}});
        TDemoLauf lauf = gemeinsam;
        // Member 0 keeps the common times, member 1 is 2 to 12 seconds behind at each control,
        // member 2 is 4 to 24.
        for (auto &[code, zeit] : lauf.Stempel)
          zeit += mitglied * demo.Between(2, 12) * Sekunde;
        lauf.Ziel += mitglied * 2 * Sekunde;
        // Puts the fourth stamp 122 to 132 seconds behind the partner's, over the allowed minute.
        // The legs are long enough to keep the stamps in order.
        if (team == Getrennt && mitglied == 1)
          lauf.Stempel[3].second += 2 * ZeitMinute;
        demo.Auslesen(idNr, lauf);
        if (team == Aufgegeben)
          demo.Aendern("Teiln", idNr, {{"NCKen1", ncAufgegeben}});
      }
    }
  }
}
