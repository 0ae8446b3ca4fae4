// The plan of the start and its changes, without a window.
#include "startlists/Planung.h"
#include "entries/Meldungen.h"
#include "kit/WKTest.h"
#include "platform/tables/Folder.h"
#include "startlists/Zeitbloecke.h"

#include <random>

namespace {

class PlanungTest : public TWKTest
{
public:
  PlanungTest()
      : TWKTest(2)
  {
  }

protected:
  // Box, first start and interval in minutes.
  int Klasse(const QString &name, int anz, int box, int start, int interval, const TWerte &werte = {})
  {
    const int katNr =
        Kat(name,
            TWerte{{"Startbox1", box}, {"StartZ11", start * ZeitMinute}, {"StartInt1", interval * ZeitMinute}} + werte);
    for (int i = 1; i <= anz; ++i)
      Teiln(QString("%1 %2").arg(name).arg(i), katNr, 1);
    return katNr;
  }
  // "A 1/0 B 2/30": boxes and first starts in minutes
  static QString Plan(const TPlanArt &art = PlanKategorien, int etappe = 1)
  {
    QStringList texte;
    for (const TPlanGruppe &gruppe : TStartplan(art, etappe).Gruppen)
      texte += gruppe.StartZ1 >= KeineZeit
                   ? gruppe.Name
                   : QString("%1 %2/%3").arg(gruppe.Name).arg(gruppe.Box).arg(gruppe.StartZ1 / ZeitMinute);
    return texte.join(' ');
  }
  static QString Kollisionen()
  {
    QStringList texte;
    for (const auto &each : TStartplan(PlanKategorien, 1).Kollisionen())
      texte += QString("%1/%2 %3").arg(each.Ort).arg(each.Start / ZeitMinute).arg(each.Namen.join('+'));
    return texte.join(", ");
  }
};

TEST_F(PlanungTest, AClassTakesASlotForEachRunnerTeamAndVacantPlace)
{
  const int a = Klasse("A", 5, 2, 10, 1, {{"Vakant", 2}}), b = Klasse("B", 0, 1, 0, 1), c = Klasse("C", 30, 1, 0, 0);
  Team("Rot", a, {1, 2});
  Neu("Teiln", {{"Name", "Vakant"}, {"KatNr", a}, {"ClubNr", VakantClubNr}});
  const TStartplan plan(PlanKategorien, 1);
  EXPECT_EQ(plan.Starts(*plan.Find(a)).size(), 6);
  EXPECT_EQ(plan.LetzterStart(*plan.Find(a)), 15 * ZeitMinute);
  EXPECT_EQ(plan.Starts(*plan.Find(b)), QList<int>{0});
  EXPECT_EQ(plan.Starts(*plan.Find(c)), QList<int>{0});
  EXPECT_TRUE(plan.IstInOrdnung()); // who starts together collides with nobody
  Aendern("Kat", a, {{"Vakant", {}}});
  const TStartplan ohneAngabe(PlanKategorien, 1);
  EXPECT_EQ(ohneAngabe.Starts(*ohneAngabe.Find(a)).size(), 5); // the vacant place that is there
  Aendern("Kat", a, {{"Vakant", 2}});

  Klasse("D", 2, 2, 14, 1);
  EXPECT_EQ(Kollisionen(), "2/14 A+D, 2/15 A+D");
  WKDaten->StlOrgZeitBlock = true;
  WKDaten->StlOrgZeitBlockLaenge = 30 * ZeitMinute;
  const TStartplan bloecke(PlanKategorien, 1);
  EXPECT_EQ(bloecke.Starts(*bloecke.Find(c)), (QList<int>{0, 180000, 360000, 540000, 720000}));
  EXPECT_EQ(bloecke.LetzterStart(*bloecke.Find(a)), KeineZeit);
  WKDaten->StlOrgZeitBlockLaenge = 0; // typed by mistake
  EXPECT_EQ(bloecke.Starts(*bloecke.Find(c)), QList<int>{0});
}

TEST_F(PlanungTest, ByCourseVacantPlacesAndOwnCoursesCount)
{
  const int lang = Bahn("Lang", {31, 32}), kurz = Bahn("Kurz", {31});
  const int a = Klasse("A", 12, 1, 0, 1, {{"BahnNr1", lang}, {"Vakant", 2}});
  Klasse("B", 5, 1, 0, 1, {{"BahnNr1", kurz}, {"BahnIndividuell1", true}});
  EXPECT_EQ(GleicheVakantplaetzeAb().Neu, 2);
  for (const int idNr : {13, 14, 15})
    Aendern("Teiln", idNr, {{"BahnNr1", lang}});
  Team("Rot", a, {1, 2, 3});
  const TStartplan plan(PlanBahnen, 1);
  EXPECT_EQ(plan.Find(lang)->Anz, 15);
  EXPECT_EQ(plan.Find(kurz)->Anz, 0);
}

TEST_F(PlanungTest, BoxesArePackedMovedAndCopied)
{
  Klasse("A", 10, 1, 5, 1, {{"Vakant", 2}});
  Klasse("B", 8, 1, 30, 1);
  Klasse("C", 3, 2, 20, 2);
  Klasse("D", 3, 2, 21, 2);
  Klasse("M", 3, 1, 7, 0); // stays where it is
  const int neu = Kat("N");
  PackeBoxen(PlanKategorien, 1);
  EXPECT_EQ(Plan(), "A 1/0 B 1/12 C 2/0 D 2/1 M 1/7 N");
  EXPECT_EQ(Kollisionen(), "");
  VerschiebeBox(PlanKategorien, 1, 2, 1);
  EXPECT_EQ(Plan(), "A 2/0 B 2/12 C 1/0 D 1/1 M 2/7 N");
  VerschiebeBox(PlanKategorien, 1, 1, 3);
  EXPECT_EQ(Plan(), "A 1/0 B 1/12 C 3/0 D 3/1 M 1/7 N");

  EXPECT_FALSE(HatPlan(PlanKategorien, 2));
  EXPECT_TRUE(KopierePlan(PlanKategorien, 1, 2));
  EXPECT_EQ(Plan(PlanKategorien, 2), Plan());
  WKDaten->StlDefStartInt = 4 * ZeitMinute;
  SetzeInBox(PlanKategorien, 1, neu, 3, 12 * ZeitMinute, 2);
  EXPECT_EQ(Wert("Kat", neu, "StartInt1"), 4 * ZeitMinute);
  EXPECT_EQ(Wert("Kat", neu, "Vakant"), 1);
  EXPECT_EQ(Wert("Kat", neu, "StartPlatz1"), 2);
  EntfernePlan(PlanKategorien, 1, neu);
  EXPECT_EQ(Plan(), "A 1/0 B 1/12 C 3/0 D 3/1 M 1/7 N");

  Bahn("Lang", {31}, 1, {{"StartZ11", 0}});
  EXPECT_TRUE(KopierePlan(PlanBahnen, 1, 2)); // there are none to get it
  Bahn("Nur hier", {31}, 2, {{"BahnNr", 5}});
  EXPECT_FALSE(KopierePlan(PlanBahnen, 1, 2));
}

TEST_F(PlanungTest, PackedBoxesHaveNoClashesAndStayAsTheyAre)
{
  std::mt19937 zufall(1);
  const auto halbeMinuten = [&](int bis) { return int(zufall() % bis) * ZeitMinute / 2; };
  TBatch batch(WKDaten->aktWKVerz);
  for (int box = 1; box <= 400; ++box)
    for (int i = 2 + int(zufall() % 5); i > 0; --i)
      Kat(QString("%1-%2").arg(box).arg(i), {{"Startbox1", box},
                                             {"StartZ11", halbeMinuten(120)},
                                             {"StartInt1", halbeMinuten(8) + ZeitMinute / 2},
                                             {"Vakant", int(zufall() % 25)}});
  batch.Commit();
  EXPECT_NE(Kollisionen(), "");
  PackeBoxen(PlanKategorien, 1);
  EXPECT_EQ(Kollisionen(), "");
  const QString plan = Plan();
  PackeBoxen(PlanKategorien, 1);
  EXPECT_EQ(Plan(), plan);
}

TEST_F(PlanungTest, TheUsualVacantPlacesAreAPercentageOrANumber)
{
  WKDaten->StlDefVakant = 10;
  for (const auto &[anz, vakant] : {std::pair{14, 1}, {25, 2}, {35, 4}, {3, 1}, {0, 1}})
    EXPECT_EQ(VakantVorgabe(anz), vakant) << anz;
  WKDaten->StlDefVakantUnit = 1;
  EXPECT_EQ(VakantVorgabe(3), 10);
  WKDaten->StlDefVakant = 0;
  EXPECT_EQ(VakantVorgabe(50), 0);
}

TEST_F(PlanungTest, WithTimeBlocksAFirstStartIsAnOffset)
{
  WKDaten->StlOrgZeitBlockLaenge = 30 * ZeitMinute;
  Klasse("A", 1, 1, 11, 2);
  Klasse("M", 1, 2, 40, 0);
  Kat("N");
  EXPECT_TRUE(BrauchtBlockversatz(PlanKategorien, 1));
  SetzeBlockversatz(PlanKategorien, 1);
  EXPECT_EQ(Plan(), "A 1/1 M 2/10 N");
  EXPECT_FALSE(BrauchtBlockversatz(PlanKategorien, 1));
}

TEST_F(PlanungTest, VacantPlacesFollowTheirClassesButWhoRanStays)
{
  Kat("H21", {{"Vakant", 3}});
  Kat("D21", {{"Vakant", 0}, {"Maennlich", false}});
  Kat("Offen");
  const TWerte vakant{{"Name", "Vakant"}, {"ClubNr", VakantClubNr}};
  Neu("Teiln", vakant + TWerte{{"KatNr", 1}});
  for (const TWerte &mehr : {TWerte{}, {{"Ziel1", 100}}, {{"NCKen2", 2}}, {}})
    Neu("Teiln", vakant + TWerte{{"KatNr", 2}} + mehr);
  Neu("Chip1", {{"IdNr", 5}, {"TbNr", 1}});
  EXPECT_TRUE(PruefeVakantplaetze().OhneAngabe);
  EXPECT_TRUE(PruefeVakantplaetze().Abweichend);
  const TVakantAnz anz = GleicheVakantplaetzeAb();
  EXPECT_EQ(anz.Neu, 2);
  EXPECT_EQ(anz.Geloescht, 1);
  EXPECT_EQ(ZaehleVakantplaetze(), (QHash<int, int>{{1, 3}, {2, 3}}));
  EXPECT_FALSE(PruefeVakantplaetze().Abweichend) << "nothing is left that could be done";
  EXPECT_EQ(Wert("Club", VakantClubNr, "Ort"), "Vakant");
  Aendern("Kat", 2, {{"Vakant", 4}});
  EXPECT_EQ(GleicheVakantplaetzeAb(1).Neu, 0);
  EXPECT_EQ(GleicheVakantplaetzeAb(2).Neu, 1);
  EXPECT_EQ(Wert("Teiln", 8, "Maennlich"), false);
}

TEST_F(PlanungTest, EveryClubGetsABlock)
{
  for (int nr = 1; nr <= 40; ++nr)
    Club("Club" + QString::number(nr));
  Neu("Club", {{"ClubNr", BckChipClubNr}, {"Ort", "Additional Chip"}});
  const int mit = Club("Mit", {}, {{"StBlock1", 9}});
  VerteileBloecke(1, 3, false);
  QSet<int> bloecke;
  for (TWKCursor club("Club"); !club.Eof(); club.Next())
    bloecke += club.Int("StBlock1");
  EXPECT_EQ(bloecke, (QSet<int>{0, 1, 2, 3, 9})); // 0 is that of additional cards
  EXPECT_EQ(Wert("Club", mit, "StBlock1"), 9);
  VerteileBloecke(1, 3, true);
  EXPECT_LE(Wert("Club", mit, "StBlock1").toInt(), 3);
  DupliziereBloecke();
  EXPECT_EQ(Wert("Club", mit, "StBlock2"), Wert("Club", mit, "StBlock1"));
}

} // namespace
