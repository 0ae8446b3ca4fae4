#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/tables/PostenHelpers.h"
#include "kit/WKTest.h"

namespace {

class ErgZeitenTest : public TWKTest
{
protected:
  struct TMitglied {
    QString Start, Ziel, Zeit; // after the zero time; empty = none
    QString GutZeit = {}, StrafZeit = {};
    int NCKen = 0;
    bool AKKen = false;
  };

  int Neu(const TMitglied &mitglied)
  {
    return Teiln("A B", Klasse, {},
                 {{"Start1", Zeit(mitglied.Start)},
                  {"Ziel1", Zeit(mitglied.Ziel)},
                  {"Zeit1", Zeit(mitglied.Zeit)},
                  {"GutZeit1", Zeit(mitglied.GutZeit)},
                  {"StrafZeit1", Zeit(mitglied.StrafZeit)},
                  {"NCKen1", mitglied.NCKen},
                  {"AKKen1", mitglied.AKKen}});
  }

  const int Klasse = 1;
};

TEST_F(ErgZeitenTest, ATeamRunsFromItsFirstStartToItsLastFinish)
{
  struct TCase {
    QString Bez;
    QList<TMitglied> Team; // the first one leads
    QString Zeit;
    int NCKen = 0;
    bool AKKen = false;
  };
  const QList<TCase> cases = {
      {"plain", {{"0:05:00", "1:05:00", "1:00:00"}, {"0:04:00", "1:06:00", "1:02:00"}}, "1:02:00"},
      {"nobody has finished", {{"0:05:00", "", ""}, {"0:04:00", "", ""}}, ""},
      {"credit, penalty and status of the leader",
       {{"0:00:00", "1:00:00", "1:01:00", "0:01:00", "0:02:00", 3}, {"0:00:00", "1:00:00", "1:00:00", "", "", 2}},
       "1:01:00",
       3},
      {"one member has a voided leg",
       {{"0:00:00", "1:00:00", "0:57:00"}, {"0:00:00", "1:00:00", "1:00:00"}},
       "0:57:00"},
      {"the leader's credit is no voided time",
       {{"0:00:00", "1:00:00", "0:56:30", "0:00:30"}, {"0:00:00", "1:00:00", "1:00:00"}},
       "0:56:30"},
      {"nor is that of another member",
       {{"0:00:00", "1:00:00", "1:00:00"}, {"0:00:00", "1:00:00", "0:59:30", "0:00:30"}},
       "1:00:00"},
      {"two members have voided legs",
       {{"0:00:00", "1:00:00", "0:57:00"}, {"0:00:00", "1:00:00", "0:58:00"}},
       "1:00:00"},
      {"one member does not compete",
       {{"0:00:00", "1:00:00", "1:00:00"}, {"0:00:00", "1:00:00", "1:00:00", "", "", 0, true}},
       "1:00:00",
       0,
       true},
  };
  TTable teiln = WKDaten->CreateWKTable("Teiln"), refTeiln = WKDaten->CreateWKTable("Teiln"),
         team = WKDaten->CreateWKTable("Team");
  const TOpenDBTables open(teiln, refTeiln, team);
  for (const TCase &c : cases) {
    QList<int> members;
    for (const TMitglied &member : c.Team)
      members += Neu(member);
    Team(c.Bez, Klasse, members);
    ASSERT_TRUE(teiln.Locate("IdNr", members.last()));
    const TErgZeiten erg = WKDaten->CalcErgZeiten(true, teiln, refTeiln, team, 1, TErgRegeln::NachZeit);
    EXPECT_EQ(erg.ErgZeit.Wert, Zeit(c.Zeit)) << c.Bez;
    EXPECT_EQ(erg.ErgZeit.ncKen, c.NCKen) << c.Bez;
    EXPECT_EQ(erg.AKKen, c.AKKen) << c.Bez;
    EXPECT_EQ(WKDaten->CalcErgZeiten(false, teiln, refTeiln, team, 1).ErgZeit.Wert, Zeit(c.Team.last().Zeit));
    EXPECT_EQ(refTeiln.Filter(), "");
  }
}

TEST_F(ErgZeitenTest, AnEmptyTimeIsNoTime)
{
  const int leer = Teiln("A B", Klasse, {}, {{"Start1", {}}, {"Ziel1", {}}, {"Zeit1", {}}, {"GutZeit1", {}}});
  Team("Team", Klasse, {leer, Neu({"0:10:00", "0:40:00", "0:30:00"})});
  TTable teiln = WKDaten->CreateWKTable("Teiln"), refTeiln = WKDaten->CreateWKTable("Teiln"),
         team = WKDaten->CreateWKTable("Team");
  const TOpenDBTables open(teiln, refTeiln, team);
  ASSERT_TRUE(teiln.Locate("IdNr", leer));
  const TErgZeiten einzeln = WKDaten->CalcErgZeiten(false, teiln, refTeiln, team, 1);
  EXPECT_EQ(einzeln.Start, KeineZeit);
  EXPECT_EQ(einzeln.ErgZeit.Wert, KeineZeit);
  EXPECT_EQ(einzeln.Gutzeit, KeineZeit);
  EXPECT_EQ(WKDaten->CalcErgZeiten(true, teiln, refTeiln, team, 1).ErgZeit.Wert, Zeit("0:30:00"));
  EXPECT_EQ(WKDaten->CalcTeamStartzeit(teiln, refTeiln, 1), Zeit("0:10:00"));
}

TEST_F(ErgZeitenTest, FindsTheNextFreeStart)
{
  struct TCase {
    QString Erster, Abstand;
    QStringList Belegt;
    QString Hinten, Vorn;
    bool Zeitbloecke = false;  // the first start is a place in them
    QStringList InDerBox = {}; // those of another class
    bool NachBahn = false;     // planned by course
  };
  const QList<TCase> cases = {
      {"1:00:00", "0:02:00", {}, "1:02:00", "0:58:00"},
      {"1:00:00", "0:02:00", {"1:20:00", "", "1:10:00"}, "1:22:00", "0:58:00"},
      {"1:00:00", "0:02:00", {"0:50:00"}, "1:02:00", "0:48:00"},
      {"1:00:00", "", {"1:20:00"}, "", ""},
      {"", "0:02:00", {"1:20:00"}, "", ""},
      {"0:01:00", "0:02:00", {"1:31:00", "1:33:00"}, "1:35:00", "1:29:00", true},
      {"0:01:00", "0:02:00", {}, "0:03:00", "-0:01:00", true},
      {"1:00:00", "0:02:00", {"1:00:00"}, "1:06:00", "1:06:00", false, {"0:58:00", "1:02:00", "1:04:00", "1:07:00"}},
      {"1:00:00", "0:02:00", {"1:04:00"}, "1:08:00", "0:58:00", false, {"1:06:00"}, true},
      {"1:00:00", "0:00:00", {}, "1:00:00", "1:00:00", false, {"1:00:00"}},
      {"1:00:00", "0:00:00", {"1:20:00", "1:20:00", "1:20:00"}, "1:00:00", "1:00:00"}, // the first team comes late
      {"1:10:00", "0:00:00", QStringList(6, "1:25:00"), "", ""},                       // put off by hand
      {"0:01:00", "0:00:00", {"1:31:00"}, "1:31:00", "1:31:00", true},
  };
  TTable teiln = WKDaten->CreateWKTable("Teiln"), kat = WKDaten->CreateWKTable("Kat");
  const TOpenDBTables open(teiln, kat);
  for (const TCase &c : cases) {
    WKDaten->StlOrgZeitBlock = c.Zeitbloecke;
    const QString name = "K" + QString::number(kat.RecordCount());
    const TWerte plan{{"StartZ11", Zeit(c.Erster)}, {"StartInt1", Zeit(c.Abstand)}, {"Startbox1", kat.RecordCount()}};
    const TWerte bahn = c.NachBahn ? TWerte{{"BahnNr1", Bahn(name, {31}, 1, plan)}} : plan;
    const int andere = Kat(name + "B", c.NachBahn ? bahn : TWerte{{"Startbox1", kat.RecordCount()}});
    const int katNr = Kat(name, bahn);
    for (const QString &start : c.Belegt)
      Teiln("A B", c.NachBahn ? andere : katNr, {}, {{"Start1", Zeit(start)}});
    for (const QString &start : c.InDerBox)
      Teiln("A B", andere, {}, {{"Start1", Zeit(start)}});
    EXPECT_EQ(WKDaten->CalcNextFreeStart(1, katNr, teiln, kat, false), Zeit(c.Hinten)) << katNr;
    EXPECT_EQ(WKDaten->CalcNextFreeStart(1, katNr, teiln, kat, true), Zeit(c.Vorn)) << katNr;
  }
  EXPECT_EQ(WKDaten->CalcNextFreeStart(1, 99, teiln, kat, false), KeineZeit);
  EXPECT_FALSE(teiln.Filtered());
}

// --- teams

TEST_F(ErgZeitenTest, TellsWhoLeadsATeam)
{
  const int anna = Teiln("Anna Berger", Klasse), otto = Teiln("Otto Moser", Klasse), eva = Teiln("Eva Huber", Klasse),
            max = Teiln("Max Moritz", Klasse, {}, {{"TeamIdNr", 99}});
  const int teamNr = Team("Füchse", Klasse, {otto, anna});
  struct TCase {
    int IdNr;
    bool IstGewertet, IstLeader, IstMember;
    int Leader;
    QString Team, Namen;
  };
  const QList<TCase> cases = {
      {anna, false, false, true, otto, "Füchse", "Berger Anna / Moser Otto"},
      {otto, true, true, false, otto, "Füchse", "Moser Otto / Berger Anna"},
      {eva, true, false, false, eva, "", "Huber Eva"},
      {max, false, false, false, max, "???", "Moritz Max"},
  };
  TTable teiln = WKDaten->CreateWKTable("Teiln"), refTeiln = WKDaten->CreateWKTable("Teiln"),
         team = WKDaten->CreateWKTable("Team");
  const TOpenDBTables open(teiln, refTeiln, team);
  for (const TCase &c : cases) {
    ASSERT_TRUE(teiln.Locate("IdNr", c.IdNr));
    EXPECT_EQ(IsTeamLeaderOrEinzel(teiln, team), c.IstGewertet) << c.Namen;
    EXPECT_EQ(IsTeamLeader(teiln, team), c.IstLeader) << c.Namen;
    EXPECT_EQ(IsTeamMember(teiln, team), c.IstMember) << c.Namen;
    EXPECT_EQ(GetTeamLeaderIdNr(teiln, team), c.Leader) << c.Namen;
    EXPECT_EQ(GetTeilnTeamName(teiln, team), c.Team);
    EXPECT_EQ(GetTeamNamesStr(teiln, refTeiln, 1), c.Namen);
  }
  EXPECT_EQ(GetTeamName(-1, team), "");

  ASSERT_TRUE(teiln.Locate("IdNr", anna));
  SetTeamNCKen(4, 1, teiln, refTeiln); // the filter of refTeiln is off
  for (const int idNr : {anna, otto, eva, max})
    EXPECT_EQ(Wert("Teiln", idNr, "NCKen1"), idNr == anna || idNr == otto ? 4 : 0);
  refTeiln.SetFiltered(true);
  SetTeamFilter(teiln, refTeiln);
  EXPECT_EQ(refTeiln.RecordCount(), 2);
  ASSERT_TRUE(teiln.Locate("IdNr", eva));
  SetTeamFilter(teiln, refTeiln);
  EXPECT_EQ(refTeiln.RecordCount(), 0);
  EXPECT_EQ(WKDaten->CalcTeamStartzeit(teiln, refTeiln, 1), KeineZeit);
  EXPECT_EQ(teamNr, 1);
}

// --- texts

TEST_F(ErgZeitenTest, StartNumbersMayHaveLetters)
{
  const int idNr = Teiln("A B", Klasse);
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  ASSERT_TRUE(teiln.Locate("IdNr", idNr));
  teiln.Edit();
  const QList<std::pair<QString, QString>> cases = {{"123", "123"},    {"A12", "A 12"},  {"A 12", "A 12"},
                                                    {"A-12", "A- 12"}, {"12B", ""},      {"", ""},
                                                    {"0", "0"},        {"A1B2", "A1B 2"}};
  for (const auto &[text, shown] : cases) {
    SetNLStartNr(teiln, 2, text);
    EXPECT_EQ(GetNLStartNrStr(teiln, 2), shown) << text;
  }
}

TEST_F(ErgZeitenTest, ControlsAreReadAsTheyAreShown)
{
  const QList<std::tuple<int, int, QString>> shown = {
      {3, 45, "3 (45)"}, {0, 45, "45"}, {999, 999, "Zielstempel"}, {3, 0, ""}};
  for (const auto &[pNr, codeNr, text] : shown)
    EXPECT_EQ(GetPostenStr(pNr, codeNr), text);
  const QList<std::tuple<QString, int, int>> read = {{"3 (45)", 3, 45}, {"45", 0, 45}, {"Zielstempel", 999, 999},
                                                     {"3 (45", 3, 45},  {"x", 0, -1},  {"x (y)", 0, -1}};
  for (const auto &[text, pNr, codeNr] : read) {
    const TPostenNr posten = ParsePostenStr(text);
    EXPECT_EQ(posten.PNr, pNr) << text;
    EXPECT_EQ(posten.CodeNr, codeNr) << text;
  }
}

} // namespace
