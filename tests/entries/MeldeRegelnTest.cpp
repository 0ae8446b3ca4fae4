// The rules of entries, without a window.
#include "MeldungenTest.h"
#include "entries/EliteVerteilung.h"
#include "entries/MeldungPruefung.h"
#include "entries/Meldungen.h"
#include "entries/Startgeld.h"

namespace {

class MeldeRegelnTest : public TMeldungenTest
{
public:
  MeldeRegelnTest()
      : TMeldungenTest(3)
  {
  }
};

TEST_F(MeldeRegelnTest, TheFeeIsRightToTheCent)
{
  const int voll = Kat("A", {{"Startgeld", 20}, {"Startgeld2", 15}, {"StartgeldEt", 8}});
  const int krumm = Kat("B", {{"Startgeld", 15.5}});
  const struct {
    int Kat;
    bool Etappe2;
    TStartgeldRegel Regel;
    double Startgeld;
  } cases[] = {
      {voll, true, {}, 20},
      {voll, false, {}, 16},
      {krumm, false, {}, 15.5},
      {voll, false, {true}, 15},
      {voll, true, {false, 5, 1}, 25},
      {krumm, true, {false, 7.5, 0}, 16.66},
      {krumm, true, {false, 7, 0}, 16.58}, // 1.085: to the even cent
      {krumm, true, {false, 9, 0}, 16.90}, // 1.395
      {99, true, {false, 5, 1}, 0},
  };
  TWKCursor teiln("Teiln"), kat("Kat");
  for (const auto &each : cases) {
    teiln.Add({{"KatNr", each.Kat}, {"MldKen2", each.Etappe2}});
    EXPECT_NEAR(CalcStartgeld(each.Regel, teiln, kat), each.Startgeld, 1e-9);
  }
}

TEST_F(MeldeRegelnTest, AgeAndSexChooseTheClass)
{
  Kat("H14", {{"AlterVon", 13}, {"AlterBis", 14}});
  Kat("H12", {{"AlterBis", 12}});
  Kat("H35", {{"AlterVon", 35}});
  Kat("H40", {{"AlterVon", 40}});
  Kat("H60", {{"AlterVon", 60}, {"AlterBis", 64}});
  Kat("Offen", {{"Maennlich", {}}, {"AlterBis", 99}});
  TWKCursor kat("Kat");
  for (const auto &[alter, katNr] : {std::pair{12, 2}, {13, 1}, {25, -1}, {44, 4}, {62, 5}, {70, 4}, {0, -1}})
    EXPECT_EQ(GetKatNrByAlter(2024 - alter, true, kat, 2024), katNr) << alter;
  EXPECT_EQ(GetKatNrByAlter(2012, false, kat, 2024), -1);
  Kat("D19", {{"Maennlich", false}, {"AlterVon", 19}, {"AlterBis", 99}});
  const int d45 = Kat("D45", {{"Maennlich", false}, {"AlterVon", 45}, {"AlterBis", 99}});
  EXPECT_EQ(GetKatNrByAlter(1977, false, kat, 2024), d45);
}

TEST_F(MeldeRegelnTest, NobodyInheritsAClassThatIsNotHis)
{
  const int herren = Kat("Herren"), damen = Kat("Damen", {{"Maennlich", false}}), h60 = Kat("H60", {{"AlterVon", 60}}),
            d12 = Kat("D12", {{"Maennlich", false}, {"AlterBis", 12}}), kurz = Kat("Herren kurz");
  TWKCursor kat("Kat");
  const struct {
    QVariant Bisher;
    int Alter; // 0: unknown
    bool Maennlich;
    int KatNr;
  } cases[] = {{{}, 69, true, h60},     {h60, 34, false, damen}, {h60, 33, true, herren}, {damen, 8, false, d12},
               {d12, 24, true, herren}, {d12, 39, false, damen}, {kurz, 24, true, kurz},  {kurz, 0, true, kurz},
               {d12, 0, true, herren},  {{}, 24, false, damen},  {{}, 24, true, -1}}; // the last may choose
  for (const auto &[bisher, alter, maennlich, katNr] : cases)
    EXPECT_EQ(GetKatNrFuer(bisher, alter > 0 ? QVariant(2024 - alter) : QVariant(), maennlich, kat, 2024), katNr)
        << bisher.toInt() << " " << alter;
}

TEST_F(MeldeRegelnTest, OneQuestionOffersTheNewStartsOfAllStages)
{
  struct : IRueckfragen {
    bool IsSichtbar(const QString &) const override { return true; }
    void MarkFeld(const QString &, const MLText &) override {}
    void StopWennMarkiert() override {}
    void StopMitFehler(const MLText &) override {}
    void StopBeiFeld(const QString &) override {}
    bool Frage(TVNMsgDlgTyp kind, const MLText &, const MLText &text) override
    {
      Fragen += text;
      return kind == TVNMsgDlgTyp::mdtFrage;
    }
    QStringList Fragen;
  } enter; // the user presses only this
  const QList<TNeuerStart> starts{{1, 0, ZeitStunde}, {2, 2 * ZeitStunde, 0}};
  for (const int etappe : {1, 2})
    WKDaten->EtappeName[etappe] = "Tag " + QString::number(etappe);
  for (const int tage : {1, -1}) { // until the first of them
    WKDaten->EtappeNzDatum[1] = QDate::currentDate().addDays(tage);
    WKDaten->EtappeNzDatum[2] = QDate::currentDate().addDays(2);
    EXPECT_EQ(FrageNeueStarts(starts, "", enter), tage > 0);
  }
  EXPECT_EQ(enter.Fragen.size(), 2);
  EXPECT_EQ(enter.Fragen.last(), "Tag 1: Die neue Kategorie startet um 11:00:00, die bisherige um 10:00:00.\n"
                                 "Tag 2: Die neue Kategorie startet um 10:00:00, die bisherige um 12:00:00.\n"
                                 "Soll jetzt der neue Start gelten?");
  EXPECT_FALSE(FrageNeueStarts({}, "", enter));
  EXPECT_EQ(enter.Fragen.size(), 2);
}

TEST_F(MeldeRegelnTest, ASingleRunnerMayGoWithTheNewClassThoughHeHadAStartOfHisOwn)
{
  for (const int kat : {1, 2})
    Kat(QString::number(kat), {{"StartZ11", kat * ZeitStunde}, {"StartInt1", 0}});
  Teiln("Bo Berg", 1, 1, {{"Start1", ZeitStunde + ZeitMinute}});
  EXPECT_EQ(GetNeueStarts(1, 2, true).size(), 1);
  EXPECT_EQ(GetNeueStarts(1, 2, false).size(), 0); // the class goes without asking him
}

TEST_F(MeldeRegelnTest, AClassIsNearlyFullBeforeItsLimit)
{
  using enum TKatFuellung;
  for (const auto &[anz, max, fuellung] : {std::tuple{7, 10, Frei},
                                           {8, 10, Knapp},
                                           {10, 10, Knapp},
                                           {11, 10, Zuviel},
                                           {15, 20, Frei},
                                           {16, 20, Knapp},
                                           {5, 7, Frei},
                                           {6, 7, Knapp},
                                           {9, -1, OhneLimit}})
    EXPECT_EQ(GetKatFuellung(anz, max), fuellung) << anz << " of " << max;
}

TEST_F(MeldeRegelnTest, AVacantPlaceKeepsNothingOfItsRunner)
{
  const int bo = Teiln("Bo Berg", 1, 1,
                       TWerte{{"StartNr", 7},
                              {"Start1", 6000}, // which stays with his team
                              {"IOFIdNr", "9"},
                              {"GebDatum", QDate(2000, 1, 1)},
                              {"ArchivIdNr", 3},
                              {"ChipNr3", 4},
                              {"ChipNrBck1", 5},
                              {"MldKen2", false},
                              {"Bezahlt", true},
                              {"Text3", "x"},
                              {"IstStartgeld", 20},
                              {"AdressIdNr", Neu("Adress")}});
  Neu("Teiln", {{"StartNr", 7}, {"Name", "Vakant"}, {"KatNr", 1}, {"ClubNr", 0}});
  Team("Rot", 1, {bo, Teiln("Al Ek", 1)});
  ASSERT_TRUE(ResetToVakant(bo));
  const QStringList saetze = Dump("Teiln").split("; ");
  EXPECT_EQ(saetze[0].mid(1), saetze[1].mid(1));
  EXPECT_EQ(Dump("Club", {"ClubNr", "Ort"}) + " / " + Dump("Team") + " / " + Dump("Adress"), "0,Vakant / 1,Rot,3,1 / ");
  Neu("Kat", {{"KatNr", 2}});
  Neu("Kat", {{"KatNr", 1}, {"Vakant", 3}}); // two of them are not drawn yet
  EXPECT_EQ(MoveKat(1, 2), 3);
  EXPECT_EQ(Dump("Team") + " / " + Dump("Kat", {"KatNr", "Vakant"}), "1,Rot,3,2 / 1,0; 2,3");
}

TEST_F(MeldeRegelnTest, AVoidedLegFollowsItsClasses)
{
  Neu("VoidLeg1", {{"AllVoided", false}, {"KatNr1", 1}, {"KatNr2", 2}, {"KatNr3", 3}});
  Neu("VoidLeg2", {{"AllVoided", false}, {"KatNr1", 1}});
  Neu("VoidLeg3");
  FolgeKatNr(2, 9);
  FolgeKatNr(1, {});
  const auto legs = [](int etappe) { return Dump(Tabelle::VoidLeg[etappe], {"KatNr1", "KatNr2", "KatNr3"}); };
  EXPECT_EQ(legs(1) + " / " + legs(2) + " / " + legs(3), "9,3, /  / ,,");
}

TEST_F(MeldeRegelnTest, PairsStayTogetherWhenAnEliteClassIsDistributed)
{
  const int ha = Kat("HA", {{"Num3", 2}}), hb = Kat("HB"), he = Kat("HE", {{"Num3", ha}, {"KatAnzTeiln1", 3}});
  const auto neu = [&](const char *name, int kat, const QVariant &punkte) {
    return Teiln(name, kat, {}, {{"MldKatNr", he}, {"RangPunkte", punkte}});
  };
  neu("A A", hb, 90);
  const int schwach = neu("B B", he, 10), stark = neu("C C", he, 80);
  neu("D D", he, 50);
  neu("E E", Kat("Offen"), 99); // by the organiser
  const int dritter = neu("F F", ha, 40), partner = neu("G G", ha, {});
  Team("Blau", he, {schwach, stark});
  Team("Rot", ha, {dritter, partner});
  TWKCursor kat("Kat", {{"KatNr", "=", he}});
  QString plaetze;
  for (const TElitePlatz &platz : VerteileElite(kat, false))
    plaetze += QString("%1:%2%3 ").arg(platz.IdNr).arg(platz.Platz).arg(platz.IsUeberLimit ? "*" : "");
  EXPECT_EQ(plaetze, "1:1 2:2 3:2 4:4* 6:5* 7:5* ");
  EXPECT_EQ(Dump("Teiln", {"KatNr"}), "3; 3; 3; 1; 4; 1; 1");
  EXPECT_EQ(Dump("Team", {"KatNr"}), "3; 1");
}

TEST_F(MeldeRegelnTest, ACursorWorksInAnArchiveByTheNamesOfTheEvent)
{
  MakeArchiv();
  const auto archiv = OpenWKDaten<TArchivDaten>(AppCfg->LAstArchivVerz);
  EXPECT_EQ(TWKCursor(*archiv, "Teiln").Add({{"Name", "Ek"}}), 4);
  EXPECT_TRUE(TWKCursor(*archiv, "ArTeiln", {{"Name", "=", "Ek"}}).Bool("Maennlich")); // by default
  EXPECT_EQ(Anzahl("Teiln"), 0);
}

TEST_F(MeldeRegelnTest, CardsAreCopiedToLaterStagesWithoutAResult)
{
  Teiln("A A", 1, {}, {{"ChipNr1", 1}, {"ChipNr3", 9}});
  Teiln("B B", 1, {}, {{"ChipNr1", 2}, {"MldKen2", false}, {"ChipNr3", 8}, {"Ziel3", 100}});
  CopyChipNummern(1, false);
  EXPECT_EQ(Dump("Teiln", {"ChipNr2", "ChipNr3"}), "1,9; ,8");
  CopyChipNummern(1, true);
  EXPECT_EQ(Dump("Teiln", {"ChipNr2", "ChipNr3"}), "1,1; ,8");
}

} // namespace
