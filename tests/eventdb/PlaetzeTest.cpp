/*
 * Checks the places within a stage, the sums over several stages and what happens to start times
 * when the zero time moves. NeuerTeiln stores an entry with one result per stage; a ranking then
 * fills the list PlatzMem with a row per ranked entry, and Plaetze turns one field of these rows
 * into a text to compare. PlatzMem needs its fields and must be open before the first ranking,
 * which SetUp sees to. Sums and shifted times do not go through it: they come from the return
 * value and from the table Kat.
 */
#include "kit/WKTest.h"

namespace {

class PlaetzeTest : public TWKTest
{
protected:
  PlaetzeTest()
      : TWKTest(3)
  {
  }

  void SetUp() override
  {
    TWKTest::SetUp();
    PlatzMem.BindList(TZRWKDaten::PlatzMemDef());
    OpenDBTable(PlatzMem);
  }

  // With the defaults a time is a valid result. Any other NCKen makes it invalid, and AKKen keeps
  // even a valid time out of the ranking.
  struct TErgebnis {
    QString Zeit; // empty = none
    int NCKen = 0;
    bool AKKen = false;
  };

  int NeuerTeiln(int katNr, const QList<TErgebnis> &etappen)
  {
    TWerte werte;
    // The first result belongs to stage 1, hence i + 1. The start is 0, so the finish equals the
    // running time and the fields fit each other. Stages beyond the list are not touched.
    for (int i = 0; i < etappen.size(); ++i) {
      const QString etappe = QString::number(i + 1);
      const int zeit = Zeit(etappen[i].Zeit);
      werte += TWerte{{"Zeit" + etappe, zeit},
                      {"Start" + etappe, 0},
                      {"Ziel" + etappe, zeit},
                      {"NCKen" + etappe, etappen[i].NCKen},
                      {"AKKen" + etappe, etappen[i].AKKen}};
    }
    return Teiln("A B", katNr, {}, werte);
  }

  // The field of each entry, "-" for Null and "?" for one without a row.
  QString Plaetze(const QString &field, const QList<int> &teilnehmer)
  {
    QStringList texts;
    // Locate has to come first, since IsNull and Str read the row on which it has put the list.
    for (const int idNr : teilnehmer)
      texts += !PlatzMem.Locate("IdNr", idNr) ? "?" : PlatzMem.IsNull(field) ? "-" : PlatzMem.Str(field);
    return texts.join(' ');
  }

  void Rechne(int etappe)
  {
    TTable kat = WKDaten->CreateWKTable("Kat"), teiln = WKDaten->CreateWKTable("Teiln");
    // The two tables are open only for the calculation. PlatzMem stays open, and its rows can be
    // read afterwards.
    const TOpenDBTables open(kat, teiln);
    WKDaten->RechneTagesErgebnisse(kat, teiln, etappe, PlatzMem);
  }

  TTable PlatzMem;
};

TEST_F(PlaetzeTest, RanksEachClass)
{
  struct TCase {
    QList<TErgebnis> Teilnehmer;
    QString Plaetze, Diff; // in seconds, "." = none
    bool EtOK = true;
  };
  // Equal times share a place, and the next one counts all who are ahead: 50, 50 and 52 minutes
  // give 1, 1 and 3. The difference is that to the best of the class, here 2 minutes or 120
  // seconds.
  const QList<TCase> cases = {
      {{{"0:52:00"}, {"0:50:00"}, {"0:50:00"}}, "3 1 1", "120 0 0"},
      {{{"0:50:00"}, {"0:52:00"}, {"0:52:00"}, {"0:53:00"}}, "1 2 2 4", "0 120 120 180"},
      {{{"0:50:00", 0, true}, {"0:52:00"}, {"0:54:00"}}, "- 1 2", ". 0 120"},                   // not competing
      {{{"0:50:00", 3}, {"0:40:00", 4}, {"0:52:00"}, {"", 1}, {""}}, "- - 1 - -", ". . 0 . ."}, // no valid result
      {{{""}, {"", 2}}, "- -", ". ."},
      {{{"0:50:00"}, {"0:52:00"}}, "- -", ". .", false}, // the stage does not count for the class
      {{}, "", ""},
  };
  QList<QList<int>> teilnehmer;
  for (const TCase &c : cases) {
    // Each case is a class of its own, named K0, K1 and so on. One run ranks them all, so it also
    // shows that the places start again in each class.
    const int katNr = Kat("K" + QString::number(teilnehmer.size()), {{"EtOK1", c.EtOK}});
    teilnehmer += QList<int>();
    for (const TErgebnis &ergebnis : c.Teilnehmer)
      teilnehmer.last() += NeuerTeiln(katNr, {ergebnis});
  }
  Rechne(1);
  for (int i = 0; i < cases.size(); ++i) {
    EXPECT_EQ(Plaetze("Pl1", teilnehmer[i]), cases[i].Plaetze) << i;
    QStringList diffs;
    // Times are counted in hundredths of a second, so 120 becomes 12000. No difference is stored
    // as KeineZeit and not as Null, which Plaetze would show as "-".
    for (const QString &text : cases[i].Diff.split(' ', Qt::SkipEmptyParts))
      diffs += QString::number(text == "." ? KeineZeit : text.toInt() * 100);
    EXPECT_EQ(Plaetze("Diff1", teilnehmer[i]), diffs.join(' ')) << i;
  }
}

TEST_F(PlaetzeTest, ATeamIsRankedByItsLeader)
{
  const int he = Kat("HE");
  const int anna = NeuerTeiln(he, {{"0:40:00"}}), otto = NeuerTeiln(he, {{"0:55:00"}}),
            eva = NeuerTeiln(he, {{"0:50:00"}});
  // Anna is the first member and stands for the team. It counts with Otto's 55 minutes, not her
  // 40, and so comes after Eva with 50; Otto has no row of his own.
  Team("Füchse", he, {anna, otto});
  Rechne(1);
  EXPECT_EQ(Plaetze("Pl1", {anna, otto, eva}), "2 ? 1"); // the team has finished with its last member
}

TEST_F(PlaetzeTest, AddsUpTheStages)
{
  struct TCase {
    QList<TErgebnis> Etappen;
    QString Zeit;
    int NCKen;
  };
  const TErgebnis nAng{"", 1};
  // A sum needs a valid time in each stage: 50 + 50 + 60 minutes are 2:40:00. After a good first
  // stage, an invalid or uncompetitive one gives 20, one with NCKen 1 gives 21 and one without a
  // result 22. If the first stage already has NCKen 1 that remains, and with no result at all it
  // is 0.
  const QList<TCase> cases = {
      {{{"0:50:00"}, {"0:50:00"}, {"1:00:00"}}, "2:40:00", 0},
      {{{"0:40:00"}, {"0:50:00"}, {"1:00:00"}}, "2:30:00", 0},
      {{{"0:10:00"}, {"0:10:00", 4}, {"0:10:00"}}, "", 20},
      {{{"0:10:00"}, {"0:10:00"}, {"0:10:00", 0, true}}, "", 20},
      {{{"0:10:00"}, {""}, {""}}, "", 22},
      {{{"0:10:00"}, nAng, {""}}, "", 21},
      {{nAng, nAng, nAng}, "", 1},
      {{nAng, {""}, {""}}, "", 1},
      {{{""}, {""}, {""}}, "", 0},
  };
  // A stage with EtOK off is left out for the class. DE gets 10 + 20 minutes although the second
  // result is invalid, and X has no stage left to add up when one is asked for.
  const int he = Kat("HE"), de = Kat("DE", {{"EtOK2", false}}), annulliert = Kat("X", {{"EtOK1", false}});
  QList<int> teilnehmer;
  for (const TCase &c : cases)
    teilnehmer += NeuerTeiln(he, c.Etappen);
  const int ohneZweite = NeuerTeiln(de, {{"0:10:00"}, {"0:10:00", 4}, {"0:20:00"}});
  const int ohneWertung = NeuerTeiln(annulliert, {{"0:10:00"}});

  TTable kat = WKDaten->CreateWKTable("Kat"), teiln = WKDaten->CreateWKTable("Teiln"),
         refTeiln = WKDaten->CreateWKTable("Teiln"), team = WKDaten->CreateWKTable("Team");
  const TOpenDBTables open(kat, teiln, refTeiln, team);
  const auto gesamt = [&](int idNr, int etappen = 3) {
    // The calculation works on the rows where the tables stand, so the entry and its class have to
    // be found first.
    EXPECT_TRUE(teiln.Locate("IdNr", idNr) && kat.Locate("KatNr", teiln.Value("KatNr")));
    return WKDaten->CalcGesamtErgZeiten(etappen, kat, teiln, refTeiln, team, SSMMSS).ErgZeit;
  };
  for (int i = 0; i < cases.size(); ++i) {
    EXPECT_EQ(gesamt(teilnehmer[i]).Wert, Zeit(cases[i].Zeit)) << i;
    EXPECT_EQ(gesamt(teilnehmer[i]).ncKen, cases[i].NCKen) << i;
  }
  EXPECT_EQ(gesamt(ohneZweite).Wert, Zeit("0:30:00"));
  EXPECT_EQ(gesamt(ohneWertung, 1).Wert, KeineZeit);
}

TEST_F(PlaetzeTest, ClassesOfOneCourseAreRankedTogether)
{
  const int kurz = Bahn("Kurz", {31, 32}), lang = Bahn("Lang", {31, 32, 33});
  // In stage 2 HE and H20 share the short course, and DE runs the long one alone.
  const int he = Kat("HE", {{"BahnNr1", lang}, {"BahnNr2", kurz}}), h20 = Kat("H20", {{"BahnNr2", kurz}}),
            de = Kat("DE", {{"BahnNr2", lang}});
  const int a = NeuerTeiln(he, {{"0:50:00"}, {"0:30:00"}}), b = NeuerTeiln(h20, {{"0:45:00"}, {"0:35:00"}}),
            c = NeuerTeiln(de, {{"0:40:00"}, {"0:40:00"}});
  TTable bahnen = WKDaten->CreateWKTable("Bahnen1"), kat = WKDaten->CreateWKTable("Kat"),
         teiln = WKDaten->CreateWKTable("Teiln");
  const TOpenDBTables open(bahnen, kat, teiln);
  // The courses of stage 2 form the groups for both stages: in stage 1, H20 with 45 minutes is
  // ahead of HE with 50, and DE is first on its own. Differences of the earlier stage are not
  // worked out.
  WKDaten->RechneTagesErgebnisseBahnen(bahnen, kat, teiln, 2, PlatzMem);
  EXPECT_EQ(Plaetze("Pl1", {a, b, c}), "2 1 1");
  EXPECT_EQ(Plaetze("Pl2", {a, b, c}), "1 2 1");
  EXPECT_EQ(Plaetze("Diff1", {a}), "-");
  // The caller gets the table of courses back without a filter.
  EXPECT_EQ(bahnen.Filter(), "");
}

// With another zero time what shows a time of the clock goes on doing so, and a duration stays one.
TEST_F(PlaetzeTest, FirstStartsKeepTheirTimeOfDay)
{
  const int normal = Kat("HE", {{"StartZ12", Zeit("1:00:00")}, {"StartZ13", Zeit("1:00:00")}});
  const int jagd = Kat("DE", {{"StartZ12", Zeit("1:00:00")},
                              {"StartZ13", Zeit("0:10:00")},
                              {"JagdStartZ1", Zeit("2:00:00")},
                              {"JagdStartZL", Zeit("0:30:00")}});
  struct TCase {
    bool Zeitbloecke, IstFest;
    int Etappe;
    QString Normal, Notstart, Jagdstart;
  };
  // The zero time moves by 0:30:00 in each case. A gap such as 0:10:00 stays; as a fixed time it
  // becomes 0:40:00. The chasing start moves only with stage 3, from 2:00:00 to 2:30:00, and
  // JagdStartZL stays 0:30:00 throughout.
  const TCase cases[] = {
      {false, false, 2, "1:30:00", "0:10:00", "2:00:00"},
      {false, false, 3, "1:30:00", "0:10:00", "2:30:00"}, // the others start after a gap
      {false, true, 3, "1:30:00", "0:40:00", "2:30:00"},  // or at a time
      {true, false, 3, "1:00:00", "0:10:00", "2:30:00"},  // a place in its block
  };
  WKDaten->MitJagdstart = true;
  for (const TCase &c : cases) {
    WKDaten->StlOrgZeitBlock = c.Zeitbloecke;
    WKDaten->StlNQStartZ1 = c.IstFest;
    WKDaten->VerschiebeZeiten(c.Etappe, Zeit("0:30:00"));
    EXPECT_EQ(Wert("Kat", normal, Feld::StartZ1[c.Etappe]), Zeit(c.Normal));
    EXPECT_EQ(Wert("Kat", jagd, "StartZ13"), Zeit(c.Notstart));
    EXPECT_EQ(Wert("Kat", jagd, "JagdStartZ1"), Zeit(c.Jagdstart));
    EXPECT_EQ(Wert("Kat", jagd, "JagdStartZL"), Zeit("0:30:00"));
    // The next case has to start from the same times, or the shifts would add up.
    Aendern("Kat", normal, {{"StartZ12", Zeit("1:00:00")}, {"StartZ13", Zeit("1:00:00")}});
    Aendern("Kat", jagd, {{"StartZ13", Zeit("0:10:00")}, {"JagdStartZ1", Zeit("2:00:00")}});
  }
}

} // namespace
