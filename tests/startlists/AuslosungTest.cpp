// The rules of the draw on runners in memory, and the draw of whole events.
#include "startlists/Auslosung.h"
#include "eventdb/event/TeilnHelpers.h"
#include "kit/WKTest.h"
#include "platform/tables/Folder.h"
#include "startlists/Startfeld.h"

#include <QRandomGenerator>

namespace {

// Each letter is the club of a runner, "." an empty slot, "0" a vacant place; one minute between them.
TStarterListe Clubs(const QString &clubs)
{
  TStarterListe starter;
  for (int i = 0; i < clubs.size(); ++i)
    if (clubs[i] != '.')
      starter += TStarter{.IdNr = i + 1, .ClubNr = clubs[i] == '0' ? 0 : clubs[i].unicode(), .Start = i * ZeitMinute};
  return starter;
}

QString Folge(const TStarterListe &starter)
{
  QMap<int, QString> folge;
  for (const TStarter &each : starter)
    folge[each.Start / ZeitMinute] += each.ClubNr == 0 ? QChar('0') : QChar(each.ClubNr);
  QString text(folge.isEmpty() ? 0 : folge.lastKey() + 1, '.');
  for (const auto &[minute, clubs] : folge.asKeyValueRange())
    text.replace(minute, 1, clubs);
  return text;
}

TStartraster Raster(int plaetze, int startInt = ZeitMinute)
{
  return {.StartZ1 = 0, .StartInt = startInt, .Plaetze = plaetze};
}

int Paare(const QString &folge)
{
  int paare = 0;
  for (int i = 1; i < folge.size(); ++i)
    paare += folge[i] == folge[i - 1];
  return paare;
}

TEST(Auslosung, EveryOrderIsEquallyLikely)
{
  constexpr int Anz = 12000, Folgen = 120;
  QRandomGenerator zufall(1);
  for (const char *gemeldet : {"ABCDE", "DBECA"}) {
    QHash<QString, int> folgen;
    for (int i = 0; i < Anz; ++i) {
      TStarterListe starter = Clubs(gemeldet);
      Lose(starter, Raster(5), {}, zufall);
      ++folgen[Folge(starter)];
    }
    EXPECT_EQ(folgen.size(), Folgen);
    double chi = 0;
    for (const int anz : std::as_const(folgen))
      chi += (anz - double(Anz) / Folgen) * (anz - double(Anz) / Folgen) / (double(Anz) / Folgen);
    EXPECT_LT(chi, 173.6) << gemeldet; // a fair draw exceeds it once in a thousand times
  }
}

TEST(Auslosung, ClassesOfOneRunHaveNoOrderInCommon)
{
  constexpr int Laeufe = 4000, Groesse = 30;
  int gleiche = 0;
  for (int lauf = 0; lauf < Laeufe; ++lauf) {
    QRandomGenerator zufall(lauf);
    TStarterListe a = Clubs(QString(Groesse, 'A')), b = a;
    Lose(a, Raster(Groesse), {}, zufall);
    Lose(b, Raster(Groesse), {}, zufall);
    for (int i = 0; i < Groesse; ++i)
      gleiche += a[i].Start == b[i].Start;
  }
  EXPECT_NEAR(double(gleiche) / Laeufe, 1, 0.06); // by chance one of them, whatever the size
}

TEST(Auslosung, RankingsAndVacantPlacesSortBeforeChanceDoes)
{
  QRandomGenerator zufall(3);
  const auto folge = [&](const TLosRegeln &regeln) {
    TStarterListe starter = Clubs("ABCD00");
    for (int i = 0; i < 4; ++i) {
      starter[i].Rang = i; // A has none
      starter[i].StBlock = i == 3 ? -1 : 3 - i;
      starter[i].RangPunkte = i / 2.0;
    }
    Lose(starter, Raster(6), regeln, zufall);
    return Folge(starter);
  };
  using R = TLosRegeln;
  for (const auto &[regeln, erwartet] : {std::pair{R{R::Rang, false, R::Hinten}, "ABCD00"},
                                         {R{R::Rang, true, R::Hinten}, "ADCB00"},
                                         {R{R::Rang, true, R::Vorne}, "00ADCB"},
                                         {R{R::Startblock, false, R::Vorne}, "00DCBA"},
                                         {R{R::Startblock, true, R::Hinten}, "ABCD00"},
                                         {R{R::Ranglistenpunkte, true, R::Vorne}, "00DCBA"}})
    EXPECT_EQ(folge(regeln), erwartet) << regeln.Vorsortierung << regeln.Absteigend;
  QSet<int> plaetze;
  for (int i = 0; i < 300; ++i)
    plaetze += int(folge({R::Startblock, false, R::Auslosen}).indexOf('0'));
  EXPECT_EQ(plaetze, (QSet<int>{1, 2, 3})); // behind D, who has no block, and never behind the last one
}

TEST(Auslosung, ClubMatesAreTakenApart)
{
  struct TFall {
    const char *Vorher;
    bool Vorwaerts;
    const char *Nachher;
    int Getrennt, Geblieben;
  };
  for (const TFall &fall : {TFall{"AABC", true, "ABAC", 1, 0},
                            {"AAAB", true, "ABAA", 1, 1},
                            {"ABCC", false, "ACBC", 1, 0},
                            {"AA.B", true, "A.AB", 1, 0},
                            {"AA0B", true, "ABA0", 1, 0},
                            {"A00B", true, "A00B", 0, 0},
                            {"BAAA", true, "BAAA", 0, 2}}) {
    TStarterListe starter = Clubs(fall.Vorher);
    const TTrennung anz = Trenne(starter, Raster(4), fall.Vorwaerts);
    EXPECT_EQ(Folge(starter), fall.Nachher) << fall.Vorher;
    EXPECT_EQ(anz.Getrennt, fall.Getrennt) << fall.Vorher;
    EXPECT_EQ(anz.Geblieben, fall.Geblieben) << fall.Vorher;
  }
  TStarterListe massenstart = Clubs("AAB");
  for (TStarter &each : massenstart)
    each.Start = 0;
  EXPECT_EQ(Trenne(massenstart, Raster(3, 0), true).Geblieben, 0);
}

TEST(Auslosung, OnlyAsManyClubMatesStayTogetherAsTheirNumberForces)
{
  QRandomGenerator zufall(5);
  for (int i = 0; i < 10000; ++i) {
    const int anz = 1 + zufall.bounded(40), clubs = 1 + zufall.bounded(8), haeufig = zufall.bounded(100);
    QString vorher;
    while (vorher.size() < anz)
      vorher += QChar('A' + (zufall.bounded(100) < haeufig ? 0 : zufall.bounded(clubs)));
    int groesster = 0;
    for (const QChar club : std::as_const(vorher))
      groesster = std::max(groesster, int(vorher.count(club)));
    TStarterListe starter = Clubs(vorher);
    const TTrennung trennung = TrenneSoWeitMoeglich(starter, Raster(anz), zufall.bounded(2) == 0);
    const int erzwungen = std::max(0, 2 * groesster - anz - 1);
    ASSERT_EQ(Paare(Folge(starter)), erzwungen) << vorher << " " << Folge(starter);
    ASSERT_EQ(trennung.Geblieben, erzwungen) << vorher;
  }
}

// Two clubs share the first block, others the second one; some runners have a block of their own, or may start
// anywhere.
TEST(Auslosung, ClubMatesAreTakenApartWithinTheirTimeBlocks)
{
  QRandomGenerator zufall(11);
  TStartraster raster = Raster(0);
  raster.Zeitbloecke = true;
  raster.BlockAnz = 3;
  raster.BlockLaenge = 12 * ZeitMinute;
  int vorher = 0, nachher = 0;
  for (int i = 0; i < 2000; ++i) {
    TStarterListe starter;
    int jeBlock[4] = {};
    while (starter.size() < 20) {
      const int club = 1 + zufall.bounded(5), block = zufall.bounded(6) == 0 ? zufall.bounded(4) : 1 + club / 3;
      if (++jeBlock[block] < 12)
        starter += TStarter{.IdNr = int(starter.size()) + 1, .ClubNr = 'A' + club, .Zeitblock = block};
    }
    Lose(starter, raster, {}, zufall);
    const auto pruefe = [&] {
      QSet<int> starts;
      for (const TStarter &each : std::as_const(starter)) {
        ASSERT_TRUE(raster.ImBlock(each.Zeitblock, each.Start)) << i << ": " << each.Zeitblock << " " << each.Start;
        starts += each.Start;
      }
      ASSERT_EQ(starts.size(), starter.size());
    };
    const auto paare = [&] {
      int anz = 0;
      const QString folge = Folge(starter);
      for (int n = 1; n < folge.size(); ++n)
        anz += folge[n] == folge[n - 1] && folge[n] != '.';
      return anz;
    };
    pruefe();
    vorher += paare();
    const int geblieben = TrenneSoWeitMoeglich(starter, raster, i % 2 == 0).Geblieben;
    pruefe();
    EXPECT_EQ(paare(), geblieben) << Folge(starter);
    nachher += geblieben;
    if (HasFatalFailure())
      return;
  }
  EXPECT_GT(vorher, 1000);
  EXPECT_LT(nachher, vorher / 20);
}

TEST(Auslosung, AShiftedClassKeepsItsOrder)
{
  TStarterListe starter = Clubs("A.BCD");
  starter[1].Gemeldet = false;
  starter[3].Start = KeineZeit;
  TStartraster raster = Raster(4, 2 * ZeitMinute);
  raster.StartZ1 = 30 * ZeitMinute;
  Verschiebe(starter, raster);
  EXPECT_EQ(Folge(starter).mid(30, 3), "A.C");
  EXPECT_FALSE(starter[1].HatStart());
  EXPECT_FALSE(starter[3].HatStart());
}

TEST(Auslosung, TheStatusTellsWhatDoesNotFitThePlan)
{
  const auto status = [](
                          const QString &clubs, TStartraster raster,
                          const std::function<void(TStarterListe &)> &aendere = [](TStarterListe &) {}) {
    TStarterListe starter = Clubs(clubs);
    aendere(starter);
    return BildeReihe(starter, raster).Status;
  };
  const auto ohneStart = [](TStarterListe &starter) { starter[1].Start = KeineZeit; };
  const auto mitZiel = [](TStarterListe &starter) { starter[0].Ziel = 100; };
  EXPECT_EQ(status("ABC0", Raster(5)), StlKatOK); // one vacant place is not there yet
  EXPECT_EQ(BildeReihe(Clubs("ABC0"), Raster(5)).Plaetze.size(), 4);
  EXPECT_EQ(status("AB.C", Raster(3)), StlManuell);
  EXPECT_EQ(status("ABC", Raster(3), ohneStart), StlNichtGelost);
  EXPECT_EQ(status("ABC", Raster(3), mitZiel), StlZielDa);
  EXPECT_EQ(status("ABC", {}, mitZiel), StlOrgUnvollstaendig);
  EXPECT_EQ(status("", Raster(3)), StlLeer);
  TStartraster bloecke = Raster(3);
  bloecke.Zeitbloecke = true;
  bloecke.BlockAnz = 3;
  bloecke.BlockLaenge = 30 * ZeitMinute;
  const auto imBlock = [](int block) { return [=](TStarterListe &starter) { starter[0].Zeitblock = block; }; };
  EXPECT_EQ(status("AB.C", bloecke, imBlock(1)), StlKatOK);
  EXPECT_EQ(status("AB.C", bloecke, imBlock(2)), StlZeitblockFalsch);
  EXPECT_TRUE(bloecke.ImBlock(1, 30 * ZeitMinute) && bloecke.ImBlock(2, 30 * ZeitMinute));
  EXPECT_FALSE(bloecke.ImBlock(2, 30 * ZeitMinute - 1));
  TStarterListe neu = Clubs("AB");
  neu[1].Start = KeineZeit;
  EXPECT_FALSE(BildeReihe(neu, bloecke).Plaetze.last().StartOK); // nobody can be dropped there and lose his own
}

TEST(Auslosung, NumbersRiseOrFallWithTheStarts)
{
  for (const auto &[nummern, ok] :
       {std::pair{QList{1, 2, 3}, true}, {QList{3, 2, 1}, true}, {QList{1, 3, 2}, false}, {QList{2, 1, 3}, false}}) {
    QList<TPruefSatz> saetze;
    for (int i = 0; i < 3; ++i)
      saetze += {nummern[i], i, i};
    EXPECT_EQ(IstGeordnet(saetze), ok) << nummern[0] << nummern[1];
  }
  EXPECT_FALSE(IstGeordnet({{1, 5, 1}, {2, 5, 2}}));
  EXPECT_EQ(Doppelte({{1, 5, 1}, {2, 5, 2}, {1, 5, 3}, {1, 6, 4}, {1, 5, 5}}).size(), 3);
}

// --- whole events

class VolleAuslosung : public TWKTest
{
protected:
  QRandomGenerator Zufall{7};
  int W(int unter) { return int(Zufall.bounded(unter)); }

  // Classes, courses, clubs with blocks, teams, vacant places; in a batch that the caller takes back.
  void NeuesFeld(bool bloecke)
  {
    const auto plan = [&]() -> TWerte {
      return {{"Startbox1", 1 + W(3)}, {"StartZ11", W(2) * ZeitMinute}, {"StartInt1", W(4) * ZeitMinute}};
    };
    for (int nr = 1; nr <= 5; ++nr)
      TWKCursor("Club").Add({{"ClubNr", nr}, {"StBlock1", bloecke ? QVariant(W(4)) : QVariant()}});
    for (int nr = 1; nr <= 3; ++nr)
      TWKCursor("Bahnen1").Add(plan() + TWerte{{"BahnNr", nr}, {"TbNr", 1}});
    TWKCursor teiln("Teiln");
    for (int nr = 1; nr <= 4; ++nr) {
      TWKCursor("Kat").Add(plan() + TWerte{{"KatNr", nr},
                                           {"BahnNr1", 1 + W(3)},
                                           {"BahnIndividuell1", W(4) == 0},
                                           {"Vakant", W(3) == 0 ? QVariant() : QVariant(W(3))}});
      const bool teams = W(4) == 0;
      for (int anz = W(15); anz > 0; --anz) {
        const TWerte wer{{"KatNr", nr},
                         {"ClubNr", 1 + W(5)},
                         {"MldKen1", W(8) > 0},
                         {"BahnNr1", 1 + W(3)},
                         {"StBlock1", W(5) == 0 ? QVariant(W(5)) : QVariant()}};
        const int erster = teiln.Add(wer);
        if (!teams)
          continue;
        const int team = TWKCursor("Team").Add({{"KatNr", nr}, {"LeaderIdNr", erster}});
        teiln.Locate("IdNr", erster);
        teiln.Change({{"TeamIdNr", team}});
        teiln.Add(wer + TWerte{{"TeamIdNr", team}});
      }
    }
    GleicheVakantplaetzeAb();
  }

  void PruefeGruppe(const TStartfeld &feld, const TPlanGruppe &gruppe)
  {
    const TStartraster raster = feld.Raster(gruppe);
    QMap<int, int> starts, jeBlock;
    int anz = 0;
    for (const TStarter &each : feld.Starter.value(gruppe.Nr)) {
      ASSERT_EQ(each.HatStart(), each.Gemeldet);
      if (!each.Gemeldet)
        continue;
      ++anz;
      ++starts[each.Start];
      ++jeBlock[each.Zeitblock];
      ASSERT_TRUE(raster.Passt(each.Start)) << each.Start;
    }
    if (!raster.IstMassenstart()) {
      ASSERT_EQ(starts.size(), anz); // none twice
      if (!raster.Zeitbloecke && anz > 0) {
        ASSERT_EQ(starts.lastKey(), raster.StartZ1 + (anz - 1) * raster.StartInt); // none left out
      }
    }
    const int platz = raster.IstMassenstart() ? INT_MAX : raster.BlockLaenge / raster.StartInt - 1;
    const bool hatPlatz = std::ranges::all_of(jeBlock, [&](int wieviele) { return wieviele <= platz; }) &&
                          (jeBlock.isEmpty() || jeBlock.lastKey() <= raster.BlockAnz);
    if (raster.Zeitbloecke && hatPlatz) {
      for (const TStarter &each : feld.Starter.value(gruppe.Nr))
        ASSERT_TRUE(raster.ImBlock(each.Zeitblock, each.Start)) << each.Zeitblock << " " << each.Start;
    }
  }
};

TEST_F(VolleAuslosung, EverybodyWhoStartsHasOneStartOfThePlan)
{
  constexpr int Events = 200;
  WKDaten->StlOrgZeitBlockAnz = 4;
  WKDaten->StlOrgZeitBlockLaenge = 20 * ZeitMinute;
  int gelost = 0;
  for (int i = 0; i < Events && !HasFatalFailure(); ++i) {
    const TBatch wirdVerworfen(WKDaten->aktWKVerz);
    WKDaten->StlOrgZeitBlock = i % 2 == 1;
    NeuesFeld(WKDaten->StlOrgZeitBlock);
    for (const TPlanArt &art : {PlanKategorien, PlanBahnen}) {
      const TStartErgebnis ergebnis =
          LoseStartzeiten({art, 1}, {0, W(2) == 0, W(3)}, {.Trennen = W(2) == 0, .Vorwaerts = W(2) == 0}, Zufall);
      ASSERT_TRUE(ergebnis.OhneStart.isEmpty());
      const TStartfeld feld(art, 1);
      for (const TPlanGruppe &gruppe : feld.Plan.Gruppen) {
        PruefeGruppe(feld, gruppe);
        gelost += int(feld.Starter.value(gruppe.Nr).size());
      }
      TWKCursor andere("Teiln"), team("Team"), leiter("Teiln");
      for (; !andere.Eof(); andere.Next()) {
        ASSERT_EQ(ZeitFeld(andere, "Start1") < KeineZeit, andere.Bool("MldKen1")) << "IdNr " << andere.Int("IdNr");
        if (IsTeamMember(andere, team) && leiter.Locate("IdNr", GetTeamLeaderIdNr(andere, team))) {
          ASSERT_EQ(andere.Int("Start1"), leiter.Int("Start1"));
        }
      }
    }
  }
  EXPECT_GT(gelost, 30 * Events);
}

} // namespace
