// The evaluation of an entry and what lists, slips and windows show of it.
#include "kit/ChipTest.h"
#include "scoring/ScoreAuswertung.h"

namespace {

class AuswertungTest : public TChipTest
{
protected:
  void SetUp() override
  {
    TChipTest::SetUp();
    Posten(1, {{31, 10}, {32, 20}, {33, 30}, {34, -10}});
    Neu("PosBes1", {{"CodeNr", 35}}); // without points yet
    Neu("PosReserv1", {{"CodeNr", 31}, {"ReserveCodeNr", 131}});
    FRegel = Neu("ScoRegel1", {{"GutPunkteNeedAll", true}, {"Gut1", 1}, {"Strafe1", 1}, {"TeamStempelDiffStrafe", 5}});
    TeilnDB.SetTableName("Teiln");
    WKDaten->LinkDB(TeilnDB);
    OpenDBTable(TeilnDB);
  }
  void TearDown() override
  {
    TeilnDB.Close();
    TChipTest::TearDown();
  }

  void GoTo(int idNr) { ASSERT_TRUE(TeilnDB.Locate("IdNr", idNr)); }

  static TSIControlCard Karte()
  {
    TSIControlCard karte;
    karte.SCVersion = 8;
    karte.SNrKarte = 2000001;
    karte.PostenZeiger = 2;
    karte.Posten[1] = {31, 6, Zeit("10:05:00")};
    karte.Posten[2] = {33, 6, Zeit("10:10:00")};
    karte.ZielStempel = {2, 6, Zeit("10:45:20")};
    return karte;
  }

  const TWerte FZeiten{{"Start1", 0}, {"Ziel1", Zeit("40:00")}, {"Zeit1", Zeit("40:00")}};
  int FRegel = 0;
  TTable TeilnDB;
};

// One evaluation serves a whole list; nothing of an entry stays for the next one.
TEST_F(AuswertungTest, EachEntryHasTheRulesOfItsClass)
{
  const int bahn = Bahn("Score", {31, 32, 32, 33, 34, 35, 36}), kurz = Bahn("Kurz", {31});
  const QVariant limit = Zeit("1:00:00");
  const struct {
    TWerte Kat;
    int Sollpunkte, Erwartet; // 31 32 33 with 20 minutes left
  } cases[] = {
      {{{"BahnNr1", bahn}, {"ScoRegel1", FRegel}, {"ZeitLimit1", limit}}, 70, 60}, // all are 70: 32 counts double
      {{{"BahnNr1", kurz}, {"ScoRegel1", FRegel}, {"ZeitLimit1", limit}}, 10, 30},
      {{{"BahnNr1", kurz}, {"ZeitLimit1", limit}}, 0, 10},  // no rule
      {{{"BahnNr1", kurz}, {"ScoRegel1", FRegel}}, 10, 10}, // no limit
      {{{"BahnNr1", kurz}, {"ScoRegel1", FRegel}, {"ZeitLimit1", {}}}, 0, 10},
      {{{"ScoRegel1", FRegel}, {"ZeitLimit1", limit}}, 0, 0}, // no course
  };
  TScoreAuswertung auswertung(1);
  QList<int> entries;
  for (const auto &c : cases)
    for (int i = 0; i < 2; ++i) {
      entries += Teiln("A B", Kat(QString::number(entries.size()), c.Kat), 0, FZeiten);
      Auslesen(entries.last(), "31 32 33");
    }
  auswertung.Tabellen.KatDB.Refresh();
  for (int i = 0; i < entries.size(); ++i) {
    GoTo(entries[i]);
    EXPECT_TRUE(auswertung.Evaluate(TeilnDB));
    EXPECT_EQ(auswertung.Satz.GutPunkteLimit, cases[i / 2].Sollpunkte) << i;
    EXPECT_EQ(auswertung.Satz.ScoreErgebnis, cases[i / 2].Erwartet) << i;
  }
  EXPECT_EQ(GetBahnScoreMax(bahn, auswertung.Tabellen.BahnenDB, auswertung.Tabellen.PosbesDB), 80);
}

TEST_F(AuswertungTest, ACardJustReadIsWorthWhatItIsWhenStored)
{
  const int kat = Kat("HE", {{"BahnNr1", Bahn("Score", {31, 32, 33})}}), idNr = Teiln("A B", kat, 0, FZeiten);
  GoTo(idNr);
  TScoreAuswertung read(1), stored(1);
  read.Satz.ReadFromSIKarte(Karte());
  read.StoreSatz(TeilnDB);
  EXPECT_TRUE(stored.Evaluate(TeilnDB));
  EXPECT_EQ(stored.Satz.Stempel, read.Satz.Stempel);
  EXPECT_EQ(stored.Satz.ScoreErgebnis, 40);
}

TEST_F(AuswertungTest, ACardJustReadIsStoredWithTheTimesOfTheEntry)
{
  const int kat = Kat("HE", {{"BahnNr1", Bahn("Score", {31, 32, 33})}}),
            idNr = Teiln("A B", kat, 0, {{"Start1", Zeit("5:00")}, {"StrafZeit1", Zeit("1:00")}, {"NCKen1", 2}});
  GoTo(idNr);
  TScoreAuswertung auswertung(1);
  auswertung.Satz.ReadFromSIKarte(Karte());
  {
    const TFullDisk full;
    EXPECT_THROW(auswertung.StoreSatz(TeilnDB), EDatabaseError);
    EXPECT_FALSE(TeilnDB.IsEditing());
    EXPECT_EQ(TeilnDB.Int("Ziel1"), KeineZeit);
  }
  auswertung.StoreSatz(TeilnDB);
  EXPECT_EQ(auswertung.Satz.ScoreErgebnis, 40);
  EXPECT_EQ(Wert("Teiln", idNr, "Start1"), Zeit("5:00"));
  EXPECT_EQ(Wert("Teiln", idNr, "Ziel1"), Zeit("45:20"));
  EXPECT_EQ(Wert("Teiln", idNr, "Zeit1"), Zeit("41:20"));
  EXPECT_EQ(Wert("Teiln", idNr, "NCKen1"), 2); // who gave up may still have a card
}

TEST_F(AuswertungTest, ASecondCardBringsTheControlsThatTheFirstOneLacks)
{
  GoTo(Teiln("A B", Kat("HE", {{"BahnNr1", Bahn("Score", {31, 32, 33, 32})}}), 0, FZeiten));
  TScoreAuswertung eigene(1), zweite(1);
  eigene.Satz.Stempel = Stempel("31@10:00 33@30:00");
  zweite.Satz.Stempel = Stempel("131@11:00 32@20:00 45@25:00");
  zweite.Satz.ChipNr = 99;
  zweite.StoreSatz(TeilnDB);
  eigene.StoreSatz(TeilnDB);
  eigene.Satz.IncludeFehlendeCodes(); // as a window shows them
  EXPECT_EQ(eigene.Satz.Merge(zweite.Satz), "Eingefuegt 99: 20(32)");
  EXPECT_EQ(eigene.Satz.Merge(zweite.Satz), "");
  eigene.StoreSatz(TeilnDB);
  EXPECT_EQ(eigene.Satz.Stempel,
            TTeilnStempelList({{10, 31, Zeit("10:00")}, {20, 32, Zeit("20:00")}, {30, 33, Zeit("30:00")}}));
  EXPECT_EQ(eigene.Satz.ScoreErgebnis, 60);
}

TEST_F(AuswertungTest, ASecondCardBringsTheControlThatCountsWhereACodeStandsForTwo)
{
  for (const int code : {31, 32})
    Neu("PosReserv1", {{"CodeNr", code}, {"ReserveCodeNr", 140}});
  GoTo(Teiln("A B", Kat("HE", {{"BahnNr1", Bahn("Score", {31, 32, 33})}}), 0, FZeiten));
  TScoreAuswertung eigene(1), zweite(1);
  eigene.Satz.Stempel = Stempel("140@10:00");
  zweite.Satz.Stempel = Stempel("140@10:01 32@20:00");
  zweite.Satz.ChipNr = 99;
  zweite.StoreSatz(TeilnDB);
  eigene.StoreSatz(TeilnDB);
  EXPECT_EQ(eigene.Satz.Merge(zweite.Satz), "Eingefuegt 99: 20(32)");
  eigene.StoreSatz(TeilnDB);
  EXPECT_EQ(eigene.Satz.ScoreErgebnis, 30);
}

// Somebody typed the wrong start number first, and has seen what was missing there.
TEST_F(AuswertungTest, ACardGoesToAnotherEntry)
{
  const int he = Kat("HE", {{"BahnNr1", Bahn("Score", {31, 32})}}), ohne = Kat("Ohne");
  TScoreAuswertung auswertung(1);
  auswertung.Satz.Stempel = Stempel("31");
  for (const auto &[kat, punkte] : {std::pair(he, 10), {ohne, 0}, {he, 10}}) {
    const int idNr = Teiln("A B", kat, 0, FZeiten);
    GoTo(idNr);
    auswertung.StoreSatz(TeilnDB);
    EXPECT_EQ(auswertung.Satz.IdNr, idNr);
    EXPECT_EQ(auswertung.Satz.ScoreErgebnis, punkte);
    auswertung.Satz.IncludeFehlendeCodes();
  }
}

TEST_F(AuswertungTest, AMemberStandsInForALeaderWithoutReadOut)
{
  const int kat = Kat("Team", {{"BahnNr1", Bahn("Score", {31, 32})}});
  const QList<int> team{Teiln("A B", kat, 0, FZeiten), Teiln("C D", kat, 0, FZeiten), Teiln("E F", kat, 0, FZeiten)};
  Team("Team", kat, team);
  Auslesen(team[2], "31 32");
  GoTo(team[0]);
  TScoreAuswertung auswertung(1);
  EXPECT_FALSE(auswertung.Evaluate(TeilnDB));
  EXPECT_TRUE(auswertung.Evaluate(TeilnDB, true));
  EXPECT_EQ(auswertung.Satz.Stempel.size(), 2);
  EXPECT_FALSE(auswertung.Satz.TeamKomplett);
  EXPECT_EQ(auswertung.Satz.ScoreErgebnis, 0); // the leader was nowhere
}

TEST_F(AuswertungTest, ShowsTheScoringPunchesAndTheOthers)
{
  const int kat = Kat("HE", {{"BahnNr1", Bahn("Score", {31, 32, 33})}}),
            idNr = Teiln("A B", kat, 0, {{"Start1", Zeit("5:00")}, {"Ziel1", Zeit("40:00")}});
  Auslesen(idNr, "131@10:00 45@12:00 33@15:00 33@15:10");
  GoTo(idNr);
  TScoreAuswertung auswertung(1);
  TScoreChipSatz &satz = auswertung.Satz;
  ASSERT_TRUE(auswertung.Evaluate(TeilnDB));
  satz.InsertFehlendeCodes();
  QStringList texts;
  for (const TTeilnStempel &stempel : satz.Stempel + satz.FehlendeStempel)
    texts += QString("%1:%2").arg(stempel.PNr).arg(stempel.CodeNr);
  EXPECT_EQ(texts.join(' '), "10:131 0:45 30:33 0:33 -1:32");
  satz.IncludeFehlendeCodes();
  EXPECT_EQ(satz.Stempel.value(4).CodeNr, 32);
  satz.RemoveFehlendeCodes();

  satz.CalcErgStempel();
  EXPECT_THROW(satz.WriteToDB(auswertung.Tabellen.ChipDB, false), std::logic_error); // two punches are gone from it
  EXPECT_EQ(satz.LoadExportCSV(), "0:00;35:00;131;10;5:00;33;30;10:00;45;;7:00;33;;10:10;");
  EXPECT_EQ(satz.CodeNrStrScore(0), "131(10)");
  EXPECT_EQ(satz.TeilZeitStr(2), "25:00");
  satz.HiddenCodeMode = true;
  EXPECT_EQ(satz.CodeNrStrScore(0), "31(10)");
  EXPECT_EQ(satz.CodeNrStrScore(9), "");

  satz.Clear();
  EXPECT_EQ(satz.ScoreErgebnis, 0);
  EXPECT_EQ(satz.TeamIdNr, -1);
}

TEST_F(AuswertungTest, ExportsTheCourse)
{
  const int bahn = Bahn("Tal & Berg", {31, 32, 34}, 1, {{"PNrEnde1", 32}});
  TEtappenTabellen tabellen(1);
  const auto lines = [&](int nr, int etappe, int limit) {
    return WKDaten->LoadExportXMLV3Bahn(nr, etappe, tabellen.PosbesDB, tabellen.BahnenDB, limit).split("\r\n");
  };
  EXPECT_EQ(
      lines(bahn, 1, Zeit("1:30:30")),
      QStringList({"<Course raceNumber=\"1\">", "<Id>1</Id>", "<Name>Tal &amp; Berg</Name>", "<Length>90</Length>",
                   "<Climb>30</Climb>", "<NumberOfControls>3</NumberOfControls>", "</Course>"}));
  EXPECT_EQ(lines(bahn, -1, KeineZeit).mid(0, 4),
            QStringList({"<Course>", "<Id>1</Id>", "<Name>Tal &amp; Berg</Name>", "<Climb>30</Climb>"}));
  EXPECT_EQ(lines(9, 1, 0), QStringList(""));
}

} // namespace
