// Points over several stages, worked out by hand.
#include "scoring/MtPunkte.h"
#include "kit/WKTest.h"

namespace {

// "50:00" a time, "A50:00" one out of competition, "N" did not start, "F" missing punch, "-" nothing yet.
TMtErgebnis Laeufer(int idNr, const QString &etappen, int katNr = 1)
{
  TMtErgebnis ergebnis{.IdNr = idNr, .KatNr = katNr};
  int nr = 0;
  for (QString text : etappen.split(' ')) {
    // Stages are counted from 1, so the first text goes to Etappen[1].
    auto &etappe = ergebnis.Etappen[++nr];
    // All share one course, whatever their class, which the test of the Welsh reference relies on.
    etappe.BahnNr = 7;
    etappe.ncKen = text.startsWith('A') ? ncAusserKonkurrenz
                   : text == "N"        ? ncNichtAngetreten
                   : text == "F"        ? ncFehlstempel
                                        : ncOK;
    // Stays KeineZeit for a text without a colon, so "-" becomes ncOK without a time.
    TWKZeit zeit(KeineZeit, MMMSS);
    if (text.contains(':')) {
      // remove changes text itself, turning "A45:00" into "45:00". The A must therefore have been
      // looked at before, when ncKen was set.
      EXPECT_TRUE(zeit.StrToZeit(text.remove('A')));
      etappe.Zeit = zeit.Wert;
    }
  }
  return ergebnis;
}

// "1000 (800) 1000 = 2000 1.": the struck ones in brackets, the place last. Empty for who has no points.
QStringList Texte(const TMtpCfg &cfg, const QList<TMtErgebnis> &laeufer, int etappen)
{
  const TMtPunkteListe punkte = MtPunkte(cfg, laeufer, etappen);
  QList<TErgebnis> ergebnisse;
  for (const TMtErgebnis &l : laeufer)
    if (punkte.Laeufer.contains(l.IdNr))
      ergebnisse += punkte.Laeufer[l.IdNr].Ergebnis();
  QHash<int, int> plaetze;
  // Keyed by IdNr, so that the texts can follow the order of laeufer whatever order the ranking
  // has.
  for (const TRangZeile &zeile : Rangieren(ergebnisse).Zeilen)
    plaetze[zeile.IdNr] = zeile.Platz;
  QStringList texte;
  for (const TMtErgebnis &l : laeufer) {
    QString text;
    if (const auto found = punkte.Laeufer.constFind(l.IdNr); found != punkte.Laeufer.constEnd()) {
      for (int etappe = 1; etappe <= etappen; ++etappe) {
        const auto &e = found->Etappen[etappe];
        // A negative value means no points at all, which is not the same as 0: in most cases below
        // "N" gives "-" where "F" gives 0.
        const QString wert = e.Wert < 0 ? "-" : QString::number(e.Wert);
        text += (e.IsGestrichen ? "(" + wert + ")" : wert) + " ";
      }
      // Ten significant digits without trailing zeros: 2000 stays "2000" and 77.0499 keeps its
      // fraction.
      text += QString("= %1 %2.").arg(found->GesamtPunkte, 0, 'g', 10).arg(plaetze[l.IdNr]);
    }
    texte += text;
  }
  return texte;
}

TEST(MtPunkte, SixWaysToCountWithTheWorstStageStruck)
{
  const QList<TMtErgebnis> klasse = {Laeufer(1, "50:00 60:00 40:00"), Laeufer(2, "55:00 48:00 F"),
                                     Laeufer(3, "A45:00 N 50:00"), Laeufer(4, "A40:00 A40:00 A30:00"),
                                     Laeufer(5, "- - -")};
  // The numbers can be followed on the first two stages. With 1000 points, 55:00 against 50:00 is
  // 1000 * 50 / 55 = 909. With percent it is 10 % behind, so 90, and with the Danish way 5 minutes
  // behind, so 95. In stage 2, 60:00 against 48:00 gives 800, 75 and 88.
  const struct {
    TMtpMethode Methode;
    QStringList Erwartet;
  } cases[] = {
      {mtpStandard, {"1057 (867) 1133 = 2190 1.", "943 1133 (0) = 2076 2.", "0 (-) 867 = 867 3."}},
      {mtp1000Punkte, {"1000 (800) 1000 = 2000 1.", "909 1000 (0) = 1909 2.", "0 (-) 800 = 800 3."}},
      {mtpProzent, {"100 (75) 100 = 200 1.", "90 100 (0) = 190 2.", "0 (-) 75 = 75 3."}},
      {mtpDaenisch, {"100 (88) 100 = 200 1.", "95 100 (0) = 195 2.", "0 (-) 90 = 90 3."}},
      {mtpBrasilianisch, {"40 (37) 40 = 80.05 1.", "37 40 (0) = 77.05 2.", "0 (0) 37 = 37.05 3."}},
      {mtpWalisisch, {"1250 (1100) 1317 = 2567 1.", "1190 1250 (0) = 2440 2.", "0 (-) 1183 = 1183 3."}},
  };
  for (const auto &c : cases) {
    // Two of three stages count. A stage without points is struck before one with 0, and of equal
    // ones the later goes: "0 0 (0)".
    const TMtpCfg cfg{.CalcMethod = c.Methode, .CalcEtAnz = 2, .CAlcDez = 0};
    // Who never competed stands in the list without a place; who never ran does not.
    EXPECT_EQ(Texte(cfg, klasse, 3), c.Erwartet + QStringList({"0 0 (0) = 0 0.", ""})) << c.Methode;
  }
}

TEST(MtPunkte, EqualTotals)
{
  // Both of the first two have 77 points. Runner 2 needed 101:00 in all and gets the full 0.05,
  // runner 1 needed 102:00 and gets 0.0499. Runner 3 has nobody level with him and keeps the full
  // 0.05.
  const TMtpCfg brasil{.CalcMethod = mtpBrasilianisch, .CalcEtAnz = 2};
  EXPECT_EQ(Texte(brasil, {Laeufer(1, "50:00 52:00"), Laeufer(2, "52:00 49:00"), Laeufer(3, "52:00 52:00")}, 2),
            QStringList({"40 37 = 77.0499 2.", "37 40 = 77.05 1.", "37 37 = 74.05 3."})); // the shorter time
  // Here both needed 102:00, so the fraction is the same too and they share the first place.
  EXPECT_EQ(Texte(brasil, {Laeufer(1, "50:00 52:00"), Laeufer(2, "52:00 50:00"), Laeufer(3, "F F")}, 2),
            QStringList({"40 37 = 77.05 1.", "37 40 = 77.05 1.", "0 0 = 0 0."}));
  EXPECT_EQ(Texte(brasil, {Laeufer(1, "- -"), Laeufer(2, "50:00 52:00"), Laeufer(3, "52:00 49:00")}, 2),
            QStringList({"", "40 37 = 77.0499 2.", "37 40 = 77.05 1."})); // the first one never ran
  const TMtpCfg tausend{.CalcMethod = mtp1000Punkte, .CalcEtAnz = 2, .CAlcDez = 0};
  // No fraction separates equal totals here: two share place 1 and the next is third.
  EXPECT_EQ(Texte(tausend, {Laeufer(1, "50:00 60:00"), Laeufer(2, "60:00 50:00"), Laeufer(3, "F 60:00")}, 2),
            QStringList({"1000 833 = 1833 1.", "833 1000 = 1833 1.", "0 833 = 833 3."}));
  const TMtPunkteListe liste = MtPunkte(tausend, {Laeufer(1, "F F"), Laeufer(2, "F 60:00")}, 2);
  EXPECT_FALSE(liste.Laeufer[1].HatGueltige); // he has a place, but wins nothing
  EXPECT_TRUE(liste.Laeufer[2].HatGueltige);
}

TEST(MtPunkte, AStageThatDoesNotCountGivesNone)
{
  QList<TMtErgebnis> klasse = {Laeufer(1, "50:00 60:00"), Laeufer(2, "55:00 48:00")};
  // Runner 2 was faster in stage 2, yet the order must follow stage 1 alone. Percent shows the
  // stage as "-", the Brazilian way as 0.
  for (TMtErgebnis &ergebnis : klasse)
    ergebnis.Etappen[2].Zaehlt = false;
  const std::pair<TMtpMethode, QStringList> cases[] = {{mtpProzent, {"100 - = 100 1.", "90 - = 90 2."}},
                                                       {mtpBrasilianisch, {"40 0 = 40.05 1.", "37 0 = 37.05 2."}}};
  for (const auto &[methode, erwartet] : cases)
    EXPECT_EQ(Texte({.CalcMethod = methode, .CalcEtAnz = 2}, klasse, 2), erwartet);
}

// The faster half of all who started on the course, or nine tenths of those who came back when they are fewer.
TEST(MtPunkte, TheWelshReferenceIsThatOfTheCourse)
{
  const QList<TMtErgebnis> bahn = {Laeufer(1, "60:00"),     Laeufer(2, "40:00", 2), Laeufer(3, "50:00", 2),
                                   Laeufer(4, "A30:00", 2), Laeufer(5, "F", 2),     Laeufer(6, "200:00", 2)};
  TMtpCfg cfg{.CalcMethod = mtpWalisisch, .CAlcDez = 1};
  // The reference is the mean of 40:00, 50:00 and 60:00. The expected numbers fit 1250 - 600 * (60
  // / 50 - 1) = 1130.
  EXPECT_EQ(Texte(cfg, bahn, 1)[0], "1130 = 1130 3."); // three of five count: 50:00
  QList<TMtErgebnis> annulliert = bahn; // for the second class, whose times still tell how long the course is
  for (TMtErgebnis &ergebnis : annulliert)
    ergebnis.Etappen[1].Zaehlt = ergebnis.KatNr == 1;
  // The reference stays at 50:00 and so do the points, but nobody of the second class is ranked
  // ahead any more.
  EXPECT_EQ(Texte(cfg, annulliert, 1)[0], "1130 = 1130 1.");
  cfg.CAlcWelshBahnen = false;
  // Now each class has its own reference. Runner 1 is alone in his, so his 60:00 is the reference
  // and gives 1250.
  EXPECT_EQ(Texte(cfg, bahn, 1)[0], "1250 = 1250 2.");
  // 200:00 is so far behind that the same sum would fall below zero; 100 is what remains.
  EXPECT_EQ(Texte(cfg, bahn, 1)[5], "100 = 100 4.");
}

TEST(MtPunkte, RoundedOrCutOff)
{
  // A half goes upwards even below zero, so -12.375 becomes -12.37, and cutting off goes towards
  // zero. 0.29 * 100 is slightly less than 29 as a double, and must not be cut to 28.99.
  for (const auto &[punkte, gerundet, abgeschnitten] :
       {std::tuple(12.375, 12.38, 12.37), {-12.375, -12.37, -12.37}, {0.29 * 100, 29.0, 29.0}}) {
    EXPECT_EQ(MtpRunden({.CAlcRounded = true}, punkte), gerundet);
    EXPECT_EQ(MtpRunden({.CAlcRounded = false}, punkte), abgeschnitten);
  }
}

class MtErgebnisseTest : public TWKTest
{
protected:
  MtErgebnisseTest()
      : TWKTest(2)
  {
  }
};

TEST_F(MtErgebnisseTest, TeamsCountOnceAndEachRunsHisOwnCourse)
{
  // EtOK1 false is why stage 1 is expected not to count. BahnIndividuell2 makes the runner's own
  // BahnNr2 replace the 8 of the class: 9 for Anna, 0 for Eva, who has none.
  const int he = Kat("HE", {{"BahnNr1", 7}, {"BahnNr2", 8}, {"BahnIndividuell2", true}, {"EtOK1", false}});
  const auto gelaufen = [](const QString &et, const QString &ziel) {
    return TWerte{{"Start" + et, 0}, {"Ziel" + et, Zeit(ziel)}, {"Zeit" + et, Zeit(ziel)}};
  };
  const int anna = Teiln("Anna B", he, {}, gelaufen("1", "40:00") + gelaufen("2", "50:00") + TWerte{{"BahnNr2", 9}}),
            otto = Teiln("Otto M", he, {}, gelaufen("1", "45:00") + TWerte{{"AKKen1", true}});
  Teiln("Vakant", he, 0);
  const int allein = Teiln("Eva K", he, {}, {{"NCKen1", 1}});
  Team("T", he, {anna, otto});
  const QList<TMtErgebnis> ergebnisse = LoadMtErgebnisse(2);
  // Anna and Otto make one result, Eva another, and the vacant entry none. Without both the
  // indexing below would fail.
  ASSERT_EQ(ergebnisse.size(), 2);
  const auto text = [](const TMtErgebnis &e) {
    QString text = QString::number(e.IdNr);
    for (int et = 1; et <= 2; ++et)
      text += QString(" | %1 %2 %3 %4")
                  .arg(TWKZeit(e.Etappen[et].Zeit, MMMSS).RptText())
                  .arg(e.Etappen[et].ncKen)
                  .arg(e.Etappen[et].Zaehlt)
                  .arg(e.Etappen[et].BahnNr);
    return text;
  };
  // The team stands under Anna's number. Stage 1 has the slower time, 45:00, and Otto's mark for
  // being out of competition; stage 2 has only Anna's run.
  EXPECT_EQ(text(ergebnisse[0]), QString("%1 | 45:00 10 0 7 | 50:00 0 1 9").arg(anna));
  EXPECT_EQ(text(ergebnisse[1]), QString("%1 |  1 0 7 |  0 1 0").arg(allein));

  WKDaten->MtpCfg.CalcMethod = mtpDaenisch;
  WKDaten->MtpCfg.CalcEtAnz = 2;
  WKDaten->WriteWKCfg(5500);
  // The event is opened afresh, so the values compared next come from what was written and not
  // from the object that was set.
  WKDaten = OpenWKDaten<TTolvaWKDaten>(EventFolder());
  EXPECT_EQ(WKDaten->MtpCfg.CalcMethod, mtpDaenisch);
  EXPECT_EQ(WKDaten->MtpCfg.CalcEtAnz, 2);
  EXPECT_EQ(WKDaten->MtpCfg.ProzentMax, 100);
}

} // namespace
