// Results without points: the check of the course, split times, and teams that share out a part of their course.
#include "scoring/ZeitAuswertung.h"
#include "kit/ChipTest.h"
#include "scoring/ChipTeamSatz.h"
#include "scoring/PostenPlaetze.h"

namespace {

// Keeps one table object open over the runners for the whole test, linked to the event that the
// base class has set up. It must be opened after that setup, because LinkDB takes its event from
// WKDaten.
class ZeitAuswertungTest : public TChipTest
{
protected:
  void SetUp() override
  {
    TChipTest::SetUp();
    FTeiln.SetTableName("Teiln");
    WKDaten->LinkDB(FTeiln);
    OpenDBTable(FTeiln);
  }
  // Refreshes before it looks up the row, so that what other table objects have written meanwhile
  // is seen. The reference leads to the one shared table: the next call moves it to another row,
  // so take what you need from one runner before you ask for the next.
  TTable &TeilnAuf(int idNr)
  {
    FTeiln.Refresh();
    EXPECT_TRUE(FTeiln.Locate("IdNr", idNr));
    return FTeiln;
  }
  void TearDown() override
  {
    FTeiln.Close();
    TChipTest::TearDown();
  }

private:
  TTable FTeiln;
};

// Points, the time limit and the rules of the score event have no say here.
TEST_F(ZeitAuswertungTest, EachRunsHisOwnCourseAndLosesItsVoidedLegs)
{
  const int lang = Bahn("Lang", {31, 32, 33}), kurz = Bahn("Kurz", {31, 33});
  const int he = Kat("HE", {{"BahnNr1", lang}, {"BahnIndividuell1", true}});
  Neu("VoidLeg1", {{"CodeNr1", 31}, {"CodeNr2", 33}});
  // The stored 35:00 is the 40:00 from start to finish less 5:00 for the voided leg, which lasts
  // from 31 at 5:00 to 33 at 10:00.
  const TWerte zeiten{{"Start1", 0}, {"Ziel1", Zeit("40:00")}, {"Zeit1", Zeit("35:00")}};
  const int auf = Teiln("A B", he, 0, zeiten + TWerte{{"BahnNr1", lang}}),
            ab = Teiln("C D", he, {}, zeiten + TWerte{{"BahnNr1", kurz}, {"AKKen1", true}}),
            ohne = Teiln("E F", he, {}, {{"BahnNr1", kurz}, {"NCKen1", 1}});
  for (const int idNr : {auf, ab})
    Auslesen(idNr, "31@5:00 33@10:00");

  TZeitAuswertung auswertung(1);
  // Evaluate returns true although the check fails, so its result is no verdict on the run. The
  // same two punches lack 32 on Lang but complete Kurz, which the second runner has as his
  // individual course. False comes below for the one without times or punches.
  EXPECT_TRUE(auswertung.Evaluate(TeilnAuf(auf)));
  EXPECT_EQ(auswertung.Satz.StatusNachCheck(), ncFehlstempel);
  EXPECT_TRUE(auswertung.Evaluate(TeilnAuf(ab)));
  EXPECT_EQ(auswertung.Satz.StatusNachCheck(), ncOK);
  auswertung.CalcZwischenzeiten(TeilnAuf(ab));
  // Legs, not times since the start: 10:00 less 5:00 for 33, and 40:00 less 10:00 for the finish,
  // which has code 0. The voided leg keeps its 5:00 here.
  EXPECT_EQ(auswertung.Satz.TeilZeiten,
            TTeilnStempelList({{0, 31, Zeit("5:00")}, {1, 33, Zeit("5:00")}, {0, 0, Zeit("30:00")}}));
  EXPECT_FALSE(auswertung.Evaluate(TeilnAuf(ohne)));

  // The state in a result is not that of the check: the first runner counts as ncOK here although
  // his punches gave ncFehlstempel above.
  const struct {
    int IdNr, Zeit, ncKen;
    bool IstGemeldet;
  } ergebnisse[] = {{auf, Zeit("35:00"), ncOK, false}, // a vacant place
                    {ab, Zeit("35:00"), ncAusserKonkurrenz, true},
                    {ohne, KeineZeit, ncNichtAngetreten, true}};
  for (const auto &e : ergebnisse) {
    const TErgebnis ergebnis = auswertung.Ergebnis(TeilnAuf(e.IdNr));
    EXPECT_EQ(std::tuple(ergebnis.Zeit, ergebnis.ncKen, ergebnis.Punkte, ergebnis.IstGemeldet),
              std::tuple(e.Zeit, e.ncKen, 0, e.IstGemeldet));
  }
}

// "place+seconds behind" at each control, "-" for none.
QString PlaetzeText(const QList<TPostenPlatz> &plaetze)
{
  QStringList text;
  // Diff counts hundredths of a second, so a minute behind is 6000 and prints as 60.
  for (const TPostenPlatz &platz : plaetze)
    text += platz.Platz == 0 ? QString("-") : QString("%1+%2").arg(platz.Platz).arg(platz.Diff / 100);
  return text.join(' ');
}

TEST_F(ZeitAuswertungTest, WhoMissesAControlHasPlacesUpToThere)
{
  const int he = Kat("HE", {{"BahnNr1", Bahn("Lang", {31, 32, 33})}});
  // On the leg from 31 to 32 the first runner needs 5:00, the second and the last 4:00 each. These
  // two share place 1, and the first gets "3+60", as place 2 stays empty after a tie.
  const struct {
    QString Stempel;
    bool AKKen;
    QString Posten, Teilstrecken; // the last leg leads to the finish
  } cases[] = {
      {"31@5:00 32@10:00 33@15:00", false, "1+0 2+60 1+0", "1+0 3+60 1+0 2+300"},
      {"31@5:00 32@9:00 33@20:00", false, "1+0 1+0 2+300", "1+0 1+0 2+360 1+0"},
      {"31@6:00 33@14:00", false, "3+60 - -", "3+60 - - -"},
      {"31@4:00 32@8:00 33@12:00", true, "- - -", "- - - -"}, // the best of all, out of competition
      {"31@7:00 32@11:00", false, "4+120 3+120 -", "4+120 1+0 - -"},
  };
  QList<TPostenZeiten> stempel, teilZeiten;
  TZeitAuswertung auswertung(1);
  for (const auto &c : cases) {
    const int idNr = Teiln("A B", he, {}, {{"Start1", 0}, {"Ziel1", Zeit("30:00")}, {"AKKen1", c.AKKen}});
    Auslesen(idNr, c.Stempel);
    auswertung.Evaluate(TeilnAuf(idNr));
    auswertung.CalcZwischenzeiten(TeilnAuf(idNr));
    // The evaluation holds one runner at a time, so his times are collected before the next
    // Evaluate.
    stempel += StempelZeiten(auswertung.Satz, auswertung.ErgZeiten.AKKen);
    teilZeiten += TeilZeiten(auswertung.Satz, auswertung.ErgZeiten.AKKen);
  }
  // Places can be given once every runner is in the list. They come back in the order of the
  // input, which lets the index of a case find its own row.
  const auto posten = PostenPlaetze(stempel), teilstrecken = PostenPlaetze(teilZeiten);
  for (int i = 0; i < int(std::size(cases)); ++i) {
    EXPECT_EQ(PlaetzeText(posten[i]), cases[i].Posten) << i;
    EXPECT_EQ(PlaetzeText(teilstrecken[i]), cases[i].Teilstrecken) << i;
  }
}

TEST_F(ZeitAuswertungTest, TeamsShareOutTheControlsBehindTheDivider)
{
  // The first type demands the controls in course order, the second takes them in any order; two
  // cases with equal punches show the difference.
  enum { deutsch = 10, frei = 12 };
  Neu("PosReserv1", {{"CodeNr", 42}, {"ReserveCodeNr", 142}});
  // The course is 31 32 41 42 with its divider at 32. Each member must have 31 and 32, while 41
  // and 42 need just one of the team. With "31 41 42" Anna lacks 32, so her chip 4711 is named;
  // with "31 32 41" and "31 32" nobody has 42.
  const struct {
    int Typ;
    QString Anna, Otto; // empty = no read-out
    QString Pflicht, Aufteil;
  } cases[] = {
      {deutsch, "31 41 32", "31 142 32", "", ""}, // 142 stands in for 42
      {deutsch, "31 41 42", "31 32", "4711", ""},    {deutsch, "31 32 41", "31 32", "", "42"},
      {deutsch, "32 31 41", "31 32 42", "4711", ""}, // in the wrong order
      {frei, "32 31 41", "31 32 42", "", ""},        {deutsch, "31 32 41 42", "", "---", ""},
      {deutsch, "", "", "4711; ---", "41; 42"},
  };
  int nr = 0;
  for (const auto &c : cases) {
    const int bahn = Bahn(QString::number(++nr), {31, 32, 41, 42}, 1, {{"CodeCheckTyp", c.Typ}, {"PNrEnde1", 32}});
    const int kat = Kat(QString::number(nr), {{"BahnNr1", bahn}});
    // Only Anna has a chip number, so a fault of Otto's appears as "---".
    const int anna = Teiln("Anna B", kat, {}, {{"ChipNr1", 4711}}), otto = Teiln("Otto M", kat);
    Team("T" + QString::number(nr), kat, {anna, otto});
    for (const auto &[idNr, stempel] : {std::pair(anna, c.Anna), {otto, c.Otto}})
      if (!stempel.isEmpty())
        Auslesen(idNr, stempel);
    TEtappenTabellen tabellen(1);
    TChipTeamSatz team(TChipSatzCfg(1));
    // The row of one member is enough to read the whole team. The check must come after it, and it
    // sets the two flags that are tested next.
    team.ReadTeam(TeilnAuf(anna), tabellen);
    team.CheckCodeTeam();
    EXPECT_EQ(team.PflichtFehler, !c.Pflicht.isEmpty()) << nr;
    EXPECT_EQ(team.AufteilFehler, !c.Aufteil.isEmpty()) << nr;
    if (team.PflichtFehler)
      EXPECT_EQ(team.PflichtFehlerStr(), "+++ Pflichtposten fehlen, Chips: " + c.Pflicht) << nr;
    if (team.AufteilFehler)
      EXPECT_EQ(team.AufteilFehlerStr(), "+++ Aufteilposten fehlen: " + c.Aufteil) << nr;
  }
}

} // namespace
