// Points, bonus and penalty: each row worked out by hand, with the values at each border.
#include "kit/ChipTest.h"
#include "scoring/ScoreAuswertung.h"

namespace {

class PunkteTest : public TChipTest
{
protected:
  // Takes at most N values. Slots behind the last value keep what the array held before.
  template <int N> static void Fill(TArray1<int, N> &array, const QList<int> &values)
  {
    std::copy(values.begin(), values.end(), array.begin());
  }

  static QList<int> Punkte(const TChipSatz &satz)
  {
    QList<int> points;
    for (const TTeilnStempel &stempel : satz.Stempel)
      points += stempel.PNr;
    return points;
  }

  // Writes code@time for each punch. Hundredths are cut off, so a difference of 2:00,01 reads 2:00
  // in the expected texts although it is over a limit of 2:00.
  static QString Text(const TTeilnStempelList &list)
  {
    QStringList texts;
    for (const TTeilnStempel &stempel : list)
      texts += QString("%1@%2").arg(stempel.CodeNr).arg(TWKZeit(stempel.CodeZeit, SSMMSS).RptText());
    return texts.join(' ');
  }
};

TEST_F(PunkteTest, StepsOfBonusAndPenalty)
{
  const QList<int> zwei{2}, eins{1}, einsDrei{1, 3}, einsAlle{1, AllePunkte}, stufen{1, 2, 3};
  // A penalty counts each unit begun, a bonus counts whole units. 1:07:30 with steps 1 and 3 costs
  // five minutes at 1 and three begun ones at 3, 14 in all. 34:30 is 25:30 early, so 25 whole
  // minutes give 10 at 1, 10 at 2 and 5 at 3, which is 45. A result does not fall below 0: 75
  // minutes late at 2 points is -150, but 120 points end at 0.
  const struct {
    QString Lauf;
    int Punkte;
    QList<int> Strafe, Gut;
    QStringList Enden; // of the steps, of bonus and penalty alike
    int Strafpunkte, Ergebnis;
    QString Unit = "1:00";
  } cases[] = {
      // the limit is 1:00:00
      {"1:00:00", 100, zwei, eins, {}, 0, 100},
      {"1:00:00,01", 100, zwei, eins, {}, -2, 98},
      {"1:02:00", 100, zwei, eins, {}, -4, 96},
      {"1:02:00,01", 100, zwei, eins, {}, -6, 94},
      {"1:05:00", 100, einsDrei, eins, {"5:00"}, -5, 95},
      {"1:05:00,01", 100, einsDrei, eins, {"5:00"}, -8, 92},
      {"1:07:30", 100, einsDrei, eins, {"5:00"}, -14, 86},
      {"1:05:00", 100, einsAlle, eins, {"5:00"}, -5, 95},
      {"1:05:00,01", 100, einsAlle, eins, {"5:00"}, -100, 0},
      {"1:00:00,01", 100, {AllePunkte}, eins, {}, -100, 0},
      {"2:15:00", 120, zwei, eins, {}, -150, 0},
      {"1:00:30", 100, eins, eins, {}, -1, 99, "0:30"},
      {"1:00:30,01", 100, eins, eins, {}, -2, 98, "0:30"},
      {"1:06:00", 100, einsDrei, eins, {"5:00"}, -5, 95, "2:00"}, // two whole units in the first step, one begun
      {"59:00,01", 100, zwei, eins, {}, 0, 100},
      {"59:00", 100, zwei, eins, {}, 1, 101},
      {"49:00,01", 100, zwei, eins, {}, 10, 110},
      {"50:00", 100, zwei, stufen, {"10:00", "20:00"}, 10, 110},
      {"49:00", 100, zwei, stufen, {"10:00", "20:00"}, 12, 112},
      {"40:00", 100, zwei, stufen, {"10:00", "20:00"}, 30, 130},
      {"34:30", 100, zwei, stufen, {"10:00", "20:00"}, 45, 145},
      {"50:00", 100, zwei, {1, 1, 1, 1, 1}, {"1:00", "2:00", "3:00", "4:00", "5:00"}, 5, 105}, // no step goes on
      {"50:00", 49, zwei, eins, {}, 0, 49},                                                    // 50 points are needed
      {"50:00", 50, zwei, eins, {}, 10, 60},
  };
  for (const auto &c : cases) {
    WKDaten->ZeitrasterUnit = Zeit(c.Unit);
    // WKDaten outlives the row, so all five ends are set each time; otherwise a row with fewer
    // steps would keep ends of the row before.
    for (int i = 0; i < 5; ++i)
      WKDaten->GutZeiten[i + 1] = WKDaten->StrafZeiten[i + 1] = Zeit(c.Enden.value(i));
    TScoreChipSatz satz(TChipSatzCfg(1));
    satz.Zeitlimit = Zeit("1:00:00");
    satz.GutPunkteLimit = 50;
    Fill(satz.Strafe, c.Strafe);
    Fill(satz.Gut, c.Gut);
    satz.Stempel.Add(c.Punkte, 31, 0);
    TErgZeiten zeiten;
    // The start is not zero, so that the limit is held against the run time: a finish at 1:10:00
    // is a run of exactly 1:00:00.
    zeiten.Start = Zeit("10:00");
    zeiten.Ziel = zeiten.Start + Zeit(c.Lauf);
    satz.CalcScorepunkte(zeiten);
    EXPECT_EQ(satz.ScoreStrafe, c.Strafpunkte) << c.Lauf;
    EXPECT_EQ(satz.ScoreErgebnis, c.Ergebnis) << c.Lauf;
    // The same object is calculated a second time. Penalty and bonus of the first call must not
    // remain in the result.
    satz.Zeitlimit = KeineZeit;
    satz.CalcScorepunkte(zeiten);
    EXPECT_EQ(satz.ScoreErgebnis, c.Punkte) << c.Lauf << " without a limit";
  }
}

// He was on his way without end: a penalty that goes on takes his points, but not a hundred thousand more.
TEST_F(PunkteTest, ARunnerWithoutAStart)
{
  // With steps 1 and 2 the second step has no end and takes the whole 100 points; the 7 extra
  // points are not touched. With 2 and 0 the first five minutes cost 5 * 2 = 10, which leaves 100
  // - 10 + 7 = 97. Without a limit there is no penalty.
  const struct {
    QList<int> Strafe;
    int Limit, Strafpunkte, Ergebnis;
  } cases[] = {
      {{1, 2}, ZeitStunde, -100, 7}, {{1, AllePunkte}, ZeitStunde, -100, 7},
      {{2, 0}, ZeitStunde, -10, 97}, // five minutes cost something, more does not
      {{0, 0}, ZeitStunde, 0, 107},  {{1, 2}, KeineZeit, 0, 107},
  };
  WKDaten->StrafZeiten[1] = Zeit("5:00");
  for (const auto &[strafe, limit, strafpunkte, ergebnis] : cases) {
    TScoreChipSatz satz(TChipSatzCfg(1));
    satz.Zeitlimit = limit;
    Fill(satz.Strafe, strafe);
    satz.Stempel.Add(100, 31, 0);
    // Start is left unset here, which is what makes him a runner without a start.
    TErgZeiten zeiten;
    zeiten.Ziel = Zeit("50:00");
    zeiten.XtraPunkte = 7;
    satz.CalcScorepunkte(zeiten);
    EXPECT_EQ(satz.ScoreStrafe, strafpunkte);
    EXPECT_EQ(satz.ScoreErgebnis, ergebnis);
  }
}

TEST_F(PunkteTest, AnImpossibleTimeUnitIsAMinute)
{
  TTable wkCfg = WKDaten->CreateWKTable("WKCfg");
  OpenDBTable(wkCfg);
  // Times are in hundredths of a second, so 6000 is a minute. Zero, negative, null and KeineZeit
  // fall back to it, while 1, the smallest positive value, is kept.
  for (const auto &[stored, unit] :
       {std::pair<QVariant, int>(0, 6000), {-1, 6000}, {{}, 6000}, {KeineZeit, 6000}, {1, 1}, {3000, 3000}}) {
    wkCfg.Edit();
    wkCfg.Set("WKZeitrasterUnit", stored);
    wkCfg.Post();
    WKDaten->ReadWKCfg();
    EXPECT_EQ(WKDaten->ZeitrasterUnit, unit);
  }
}

TEST_F(PunkteTest, AControlCountsOnce)
{
  const struct {
    bool HiddenCodeMode;
    QString Stempel;
    QList<int> Punkte;
  } cases[] = {
      {false, "31 32 31", {10, 20, 0}}, {false, "131 31", {10, 0}},
      {false, "31 131", {10, 0}},       {false, "34 34 99", {40, 0, 0}}, // stands on the course twice
      {false, "33 32", {-5, 20}},       {true, "31 131", {0, 10}},       // 31 is hidden: its code alone proves nothing
      {true, "32 232 33", {20, 0, -5}},                                  // 32 has no reserve control
  };
  for (const auto &[isHidden, stempel, punkte] : cases) {
    TScoreChipSatz satz(TChipSatzCfg(1));
    satz.HiddenCodeMode = isHidden;
    // Sollposten and SollPunkte belong together by index. CheckCode returns true in each row
    // although controls are missing, for instance 33 and 34 in the first.
    satz.Sollposten = {31, 32, 33, 34, 34};
    satz.SollPunkte = {10, 20, -5, 40, 40};
    satz.ReservePosten.AddObject(31, 131);
    satz.Stempel = Stempel(stempel);
    EXPECT_TRUE(satz.CheckCode());
    EXPECT_EQ(Punkte(satz), punkte) << stempel;
  }
}

// Its code counts for one of them, in whatever order the controls were visited.
TEST_F(PunkteTest, AStationThatStandsForTwoControls)
{
  using TPaare = QList<std::pair<int, int>>;
  // A pair is a control and the code that may stand for it. With swapped stations a lone 45 counts
  // for control 46 and brings 10, not 50. With one pair only, a lone kind of code 46 counts for
  // its own control, so the points do not decide. In "99 45" the 45 takes its own control, and 99
  // must then go to 46 although it was punched first: 10 + 50 = 60.
  const TPaare vertauscht{{45, 46}, {46, 45}}, eine{{45, 46}}, fremd{{45, 99}, {46, 99}};
  const struct {
    TPaare Reserve;
    QString Stempel;
    int Punkte;
    QString Fehlen;
  } cases[] = {
      {vertauscht, "45 46 47", 80, ""},
      {vertauscht, "46 45 46 47", 80, ""},
      {vertauscht, "46 46", 50, "46 47"}, // it stood at 45
      {vertauscht, "45", 10, "45 47"},
      {eine, "45 46", 60, ""},
      {eine, "46 45", 60, ""},
      {eine, "46 46", 10, "45 47"},
      {fremd, "99", 50, "46 47"},
      {fremd, "99 45", 60, "47"},
      {fremd, "46 45 99 47", 80, ""},
  };
  for (const auto &c : cases) {
    TScoreChipSatz satz(TChipSatzCfg(1));
    satz.Sollposten = {45, 46, 47};
    satz.SollPunkte = {50, 10, 20};
    for (const auto &[org, reserve] : c.Reserve)
      satz.ReservePosten.AddObject(org, reserve);
    satz.ReservePosten.SortList();
    satz.Stempel = Stempel(c.Stempel);
    // CheckCode assigns the punches to controls; the sum of points and the list of missing
    // controls are both built on that, so it has to run before them.
    satz.CheckCode();
    satz.CalcScorepunkte({});
    EXPECT_EQ(satz.ScorePunkte, c.Punkte) << c.Stempel;
    satz.InsertFehlendeCodes();
    QStringList fehlen;
    for (const TTeilnStempel &stempel : satz.FehlendeStempel)
      fehlen += QString::number(stempel.CodeNr);
    // An empty Fehlen means not checked rather than nothing missing: "45 46" with one pair lacks
    // 47 all the same.
    if (!c.Fehlen.isEmpty())
      EXPECT_EQ(fehlen.join(' '), c.Fehlen) << c.Stempel;
  }
}

// In a class that is punished when its teams drift apart, no other punch costs anything.
TEST_F(PunkteTest, APunchWithoutPointsCostsNothing)
{
  WKDaten->ChipSystem = 0;
  TErgZeiten zeiten;
  zeiten.Start = 0;
  zeiten.Ziel = Zeit("50:00");
  for (const char *stempel : {"31", "31 99@1:01 248 250", "31 31", "31 45 250"}) {
    TScoreChipSatz satz(TChipSatzCfg(1));
    satz.ChipVersion = EmitChip;
    // The team penalty is switched on so that a wrong charge would show. In "31 99@1:01 248 250"
    // three punches earn nothing, and still none of them may cost the 5 points.
    satz.MAxTeamStempelDiff = Zeit("2:00");
    satz.TeamStempelDiffStrafe = 5;
    satz.Sollposten = {31};
    satz.SollPunkte = {10};
    satz.Stempel = Stempel(stempel);
    satz.CheckCode();
    satz.CalcScorepunkte(zeiten);
    EXPECT_EQ(satz.ScoreStrafe, 0) << stempel;
  }
}

TEST_F(PunkteTest, AVisitedControlWorthNothingIsNotMissing)
{
  TScoreChipSatz satz(TChipSatzCfg(1));
  // A visit to 31 earns 0 points, just like no visit, so missing controls cannot be told from the
  // points. 31 was punched and 32 was not, though both are worth 0.
  satz.Sollposten = {31, 32, 33};
  satz.SollPunkte = {0, 0, 10};
  satz.Stempel = Stempel("31 33");
  satz.CheckCode();
  satz.InsertFehlendeCodes();
  ASSERT_EQ(satz.FehlendeStempel.size(), 1);
  EXPECT_EQ(satz.FehlendeStempel[0].CodeNr, 32);
}

// The leader's read-out beside those of the others.
TEST_F(PunkteTest, ATeamStaysTogether)
{
  Neu("PosReserv1", {{"CodeNr", 31}, {"ReserveCodeNr", 131}});
  Neu("PosReserv1", {{"CodeNr", 31}, {"ReserveCodeNr", 231}});
  for (const auto &[posten, reserve] : {std::pair(45, 46), {46, 45}})
    Neu("PosReserv1", {{"CodeNr", posten}, {"ReserveCodeNr", reserve}});
  const int offen = Kat("Team", {{"BahnNr1", Bahn("Score", {31, 32, 33})}}),
            vertauscht = Kat("Vertauscht", {{"BahnNr1", Bahn("Vertauscht", {31, 45, 46})}});
  Posten(1, {{31, 10}, {32, 20}, {33, 30}, {45, 50}, {46, 5}});
  const QString ohneMax = "";
  // Punkte has one value for each punch of the leader, and a control pays only if the whole team
  // was there. The time limit holds between any two members: with the leader at 10:00, punches at
  // 9:00 and 11:00,01 are each close to his but 2:00,01 apart, so the control pays 0. A difference
  // of exactly 2:00 is allowed. With the swapped stations his code 45 is control 46 and pays 5,
  // his 46 pays 50.
  const struct {
    QString MaxDiff, Leader;
    QStringList Andere;
    QList<int> Punkte;
    QString FehlenTeam = "", Diff = "";
    bool HiddenCodeMode = false, TeamKomplett = true;
  } cases[] = {
      {ohneMax, "31 32 33", {"33 32"}, {0, 20, 30}},
      {ohneMax, "31 32 33", {"31 32", "31 33"}, {10, 0, 0}},
      {ohneMax, "31", {"31 33@0:20:00"}, {10}, "33@20:00"},
      {ohneMax, "131", {"231"}, {10}},
      {ohneMax, "131", {"31"}, {10}},
      {ohneMax, "131", {"31"}, {0}, "31@1:00", "", true},
      {ohneMax, "131", {"231"}, {10}, "", "", true},
      {ohneMax, "31 32", {"31 32", "no read-out"}, {0, 0}, "", "", false, false},
      {ohneMax, "31 32", {""}, {0, 0}, "", "", false, false},
      {"2:00", "31@10:00 32@20:00", {}, {10, 20}, "", "31@0:00 32@0:00"},
      {"2:00", "31@10:00 32@20:00", {"31@12:00 32@0:22:00,01"}, {10, 0}, "", "31@2:00 32@2:00"},
      {"2:00", "31@10:00", {"31@9:00", "31@11:00,01"}, {0}, "", "31@2:00"},
      {"2:00", "31@10:00 32@20:00", {"131@50:00 32@20:30"}, {10, 20}, "", "31@0:00 32@0:30"},
      {ohneMax, "45 31", {"131 46"}, {0, 10}, "46@2:00"}, // each at another one
      {ohneMax, "45 46", {"46 45"}, {5, 50}},
  };
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  for (const auto &c : cases) {
    WKDaten->MAxTeamStempelDiff = Zeit(c.MaxDiff);
    WKDaten->HiddenCodeMode = c.HiddenCodeMode;
    const int kat = c.Leader.startsWith("45") ? vertauscht : offen, leader = Teiln("A B", kat);
    QList<int> team{leader};
    for (const QString &stempel : c.Andere) {
      team += Teiln("C D", kat);
      // An empty text still stores a card without punches, while "no read-out" stores no card.
      // Both leave the team incomplete and the leader without points.
      if (stempel != "no read-out")
        Auslesen(team.last(), stempel);
    }
    const int teamIdNr = Team("Team", kat, team);
    TEtappenTabellen tabellen(1);
    // Opened after the members and the team have been written, so that Locate can find the leader
    // of this row.
    OpenDBTable(teiln);
    ASSERT_TRUE(teiln.Locate("IdNr", leader));
    TScoreChipSatz satz(TChipSatzCfg(1), leader);
    satz.Stempel = Stempel(c.Leader);
    // The order matters: CalcSollPosten loads the course of the current record, CheckCode credits
    // the leader's own punches against it, and CheckCodeTeam then withdraws what the others do not
    // confirm.
    satz.CalcSollPosten(teiln, tabellen);
    satz.CheckCode();
    satz.CheckCodeTeam(teamIdNr, {}, tabellen);
    const std::string text = (c.Leader + " | " + c.Andere.join(" | ")).toStdString();
    EXPECT_EQ(Punkte(satz), c.Punkte) << text;
    EXPECT_EQ(Text(satz.FehlendeStempelTeam), c.FehlenTeam) << text;
    EXPECT_EQ(Text(satz.StempelDiff), c.Diff) << text;
    EXPECT_EQ(satz.TeamKomplett, c.TeamKomplett) << text;
  }
}

// The clock of an older card shows the same time twice a day. A start 13 hours after the zero time places the punches
// of all members, and who has rested for half a day was where his partner was.
TEST_F(PunkteTest, ATeamWithOldCardsStartsLateOrRestsForHalfADay)
{
  WKDaten->MAxTeamStempelDiff = Zeit("2:00");
  // The second team is under way for 22 hours, from 1:00:00 to 23:00:00. A limit of 24 hours keeps
  // a time penalty out of the expected points.
  const int kat = Kat("Team", {{"BahnNr1", Bahn("Score", {31, 32})}, {"ZeitLimit1", Zeit("24:00:00")}});
  Posten(1, {{31, 10}, {32, 20}});
  // On a 12-hour clock 15:00:00 looks like 3:00:00, which would also fit after a punch at 2:00:00.
  // The partner's newer card has 15:00:30, so the later reading is the right one and the
  // difference is 0:30 instead of about twelve hours. An empty Neue gives both members an old
  // card.
  const struct {
    int Dauer;
    QString Start, Ziel, Alte, Neue;
    int Punkte;
    QString Diff, Erste;
  } cases[] = {
      {0, "13:00:00", "13:40:00", "31@13:20:00", "", 10, "31@0:00", "31@13:20:00"},
      {24, "1:00:00", "23:00:00", "31@2:00:00 32@15:00:00", "31@2:01:00 32@15:00:30", 30, "31@1:00 32@0:30",
       "31@2:00:00 32@15:00:00"},
  };
  TTable teiln = WKDaten->CreateWKTable("Teiln"), chip = WKDaten->CreateWKTable("Chip1");
  const TOpenDBTables open(teiln, chip);
  for (const auto &c : cases) {
    WKDaten->EtappeChipOptions[1].WKDauerSI = c.Dauer;
    const TWerte zeiten{{"Start1", Zeit(c.Start)}, {"Ziel1", Zeit(c.Ziel)}};
    const QList<int> team{Teiln("A B", kat, 0, zeiten), Teiln("C D", kat, 0, zeiten)};
    Team("Team", kat, team);
    // Both cards must be stored before the first evaluation, since each member is compared with
    // the card of the other.
    for (const int idNr : team) {
      const bool isNeue = idNr == team[1] && !c.Neue.isEmpty();
      TChipSatz satz(TChipSatzCfg(1), idNr);
      satz.ChipNr = 1000 + idNr;
      satz.ChipVersion = isNeue ? 8 : 5;
      satz.Stempel = Stempel(isNeue ? c.Neue : c.Alte);
      ASSERT_TRUE(satz.WriteToDB(chip, false));
    }
    OpenDBTable(teiln);
    // The result must not depend on who is evaluated. StempelDiff1S holds the earliest punch of
    // the team at each control: the member with 31@2:01:00 also gets 31@2:00:00.
    for (const int idNr : team) {
      ASSERT_TRUE(teiln.Locate("IdNr", idNr));
      TScoreAuswertung auswertung(1);
      EXPECT_TRUE(auswertung.Evaluate(teiln));
      EXPECT_EQ(auswertung.Satz.ScoreErgebnis, c.Punkte);
      EXPECT_EQ(Text(auswertung.Satz.StempelDiff), c.Diff);
      EXPECT_EQ(Text(auswertung.Satz.StempelDiff1S), c.Erste);
    }
  }
}

} // namespace
