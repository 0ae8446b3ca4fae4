/*
 * Checks how stored start, finish and run times are worked out again from cards, the finish log
 * and radio punches, and how a second card is merged into a first. A test writes an entry to Teiln
 * and its evidence to Chip1, FinishLog1 or SpPunch1, and then calls CheckEtappeStempelZeiten,
 * which corrects the whole stage in the database. The evidence has to be there before that call,
 * and Zeiten reads the outcome back as text. The last tests call the merge and the creation of
 * reserve entries directly.
 */
#include "kit/WKTest.h"
#include "scoring/ChipSatz.h"
#include "scoring/Funkposten.h"

namespace {

class StempelZeitenTest : public TWKTest
{
protected:
  void SetUp() override
  {
    TWKTest::SetUp();
    Klasse = Kat("HE", {{"BahnNr1", Bahn("Lang", {31, 32, 33})}});
  }

  int Laeufer(const QString &start, const QString &ziel, const QString &zeit, const TWerte &werte = {})
  {
    return Teiln("Anna Berger", Klasse, {},
                 TWerte{{"Start1", Zeit(start)}, {"Ziel1", Zeit(ziel)}, {"Zeit1", Zeit(zeit)}} + werte);
  }

  // A card with its punches, "" = the control is missing.
  static TChipSatz Karte(int idNr, int chipNr, const QStringList &posten, const QString &ziel)
  {
    TChipSatz satz(TChipSatzCfg(1), idNr);
    satz.ChipVersion = 8;
    satz.ChipNr = chipNr;
    // The position gives the code, starting at 31, so {"", "0:30:00", ""} is a card with just
    // control 32.
    for (int i = 0; i < posten.size(); ++i)
      if (!posten[i].isEmpty())
        satz.Stempel.Add(0, 31 + i, Zeit(posten[i]));
    satz.ZielStempel.CodeZeit = Zeit(ziel);
    return satz;
  }
  static void Auslesen(const TChipSatz &satz)
  {
    TTable chip = WKDaten->CreateWKTable("Chip1");
    OpenDBTable(chip);
    EXPECT_TRUE(satz.WriteToDB(chip, false));
  }

  // Start, finish and run time, "-" = none
  QString Zeiten(int idNr)
  {
    QStringList texts;
    for (const QString field : {"Start1", "Ziel1", "Zeit1"}) {
      const QString text = TWKZeit(Wert("Teiln", idNr, field).toInt(), SSMMSSZ).RptText();
      texts += text.isEmpty() ? "-" : text;
    }
    return texts.join(' ');
  }

  int Klasse = 0;
};

TEST_F(StempelZeitenTest, TimesFollowFromPunches)
{
  TChipOptions &options = WKDaten->EtappeChipOptions[1];
  options.PunchZielzeit = true;
  const int richtig = Laeufer("0:00:00", "1:00:00", "1:00:00"), // nothing is known of him but what stands there
      ziel = Laeufer("0:00:00", "1:00:00", "1:00:00"),
            strafe = Laeufer("0:10:00", "", "", {{"StrafZeit1", Zeit("1:00")}}),
            genau = Laeufer("0:00:00,50", "1:00:00", "0:59:59,50", {{"ChipNr1", 4711}}),
            negativ = Laeufer("1:30:00", "", "");
  for (const int idNr : {ziel, strafe, negativ})
    Auslesen(Karte(idNr, 100 + idNr, {"0:20:00", "0:30:00", "0:50:00"}, "0:55:00,70"));
  // The leg from 32 to 33 is taken out of the run time, here 50:00 - 30:00 = 20:00. A finish at
  // 55:00 thus gives 35:00, and with a start at 10:00 and a penalty of 1:00 it gives 55 - 10 - 20
  // + 1 = 26:00.
  Neu("VoidLeg1", {{"CodeNr1", 32}, {"CodeNr2", 33}});
  WKDaten->CheckEtappeStempelZeiten(1);
  EXPECT_EQ(Zeiten(richtig), "0:00,0 1:00:00,0 1:00:00,0");
  EXPECT_EQ(Zeiten(ziel), "0:00,0 55:00,0 35:00,0");
  EXPECT_EQ(Zeiten(strafe), "10:00,0 55:00,0 26:00,0");
  EXPECT_EQ(Zeiten(genau), "0:00,0 1:00:00,0 1:00:00,0"); // the stage counts whole seconds

  // now the start comes from the finish log, the finish from a radio control
  options.ZielpostenTyp = 1;
  // The log finds its runner by the card number, 4711. His start of 2:00 and the radio finish of
  // 58:00 make a run of 56:00.
  Neu("FinishLog1", {{"ChipNr", 4711}, {"ZTyp", 1}, {"Zeit", Zeit("0:02:00")}});
  Neu("FinishLog1", {{"ZTyp", 1}, {"Zeit", Zeit("0:03:00")}}); // of nobody
  Neu("SpPunch1", {{"TeilnIdNr", genau}, {"opTyp", 9}, {"WKZeit", Zeit("0:58:00")}});
  WKDaten->CheckEtappeStempelZeiten(1);
  EXPECT_EQ(Zeiten(genau), "2:00,0 58:00,0 56:00,0");
  EXPECT_EQ(Zeiten(richtig), "0:00,0 1:00:00,0 1:00:00,0");

  // at the line he got another of his times; one was refused
  Neu("FinishLog1", {{"ChipNr", 4711}, {"ZTyp", 1}, {"Zeit", Zeit("0:04:00,30")}});
  Neu("FinishLog1", {{"ChipNr", 4712}, {"ZTyp", 1}, {"Zeit", Zeit("0:05:00")}, {"FCode", 3}});
  // The log now has 2:00 and 4:00,30 for him. The stored 4:00 matches one of them to the second,
  // so it stays and is not replaced by the other.
  Aendern("Teiln", genau, {{"Start1", Zeit("0:04:00")}, {"Zeit1", Zeit("0:54:00")}});
  Aendern("Teiln", richtig, {{"ChipNr1", 4712}});
  WKDaten->CheckEtappeStempelZeiten(1);
  EXPECT_EQ(Zeiten(genau), "4:00,0 58:00,0 54:00,0");
  EXPECT_EQ(Zeiten(richtig), "0:00,0 1:00:00,0 1:00:00,0");
}

TEST_F(StempelZeitenTest, AFinishAtTheLineIsThatOfItsNumberAndACorrectedOneStays)
{
  WKDaten->EtappeChipOptions[1].PunchZielzeit = false;
  const int mitNummer = Laeufer("0:00:00", "", "", {{"StartNr", 7}, {"ChipNr1", 4712}}),
            hatteKarte = Laeufer("0:00:00", "", "", {{"StartNr", 8}, {"ChipNr1", 4711}}),
            korrigiert = Laeufer("0:00:00", "0:50:00", "0:50:00", {{"StartNr", 9}}),
            imTeam = Laeufer("0:00:00", "", "", {{"StartNr", 9}, {"ChipNr1", 4713}}),
            funk = Laeufer("0:00:00", "0:57:00", "0:57:00", {{"StartNr", 10}});
  const auto ziel = [this](int startNr, int chipNr, const QString &zeit) {
    Neu("FinishLog1", {{"StartNr", startNr}, {"ChipNr", chipNr}, {"ZTyp", 9}, {"Zeit", Zeit(zeit)}});
  };
  // The start number goes before the card: number 7 gets this finish although card 4711 is now
  // stored with number 8, who stays without one.
  ziel(7, 4711, "0:55:00"); // his card then
  ziel(9, 0, "0:40:00");
  // Two entries share number 9, so here the card number decides which of them gets the time.
  ziel(9, 4713, "0:56:00");
  ziel(10, 0, "0:58:00");
  Neu("SpPunch1", {{"TeilnIdNr", funk}, {"opTyp", 9}, {"WKZeit", Zeit("0:57:00")}});
  // FunkKopie as card number marks a corrected finish, and 50:00 withstands the log. An ordinary
  // radio punch does not protect a time: number 10 goes from 57:00 to the 58:00 of the log.
  Neu("SpPunch1", {{"TeilnIdNr", korrigiert}, {"opTyp", 9}, {"ChipNr", FunkKopie}, {"WKZeit", Zeit("0:50:00")}});
  WKDaten->CheckEtappeStempelZeiten(1);
  EXPECT_EQ(Zeiten(mitNummer), "0:00,0 55:00,0 55:00,0");
  EXPECT_EQ(Zeiten(hatteKarte), "0:00,0 - -");
  EXPECT_EQ(Zeiten(korrigiert), "0:00,0 50:00,0 50:00,0");
  EXPECT_EQ(Zeiten(imTeam), "0:00,0 56:00,0 56:00,0");
  EXPECT_EQ(Zeiten(funk), "0:00,0 58:00,0 58:00,0");
}

TEST_F(StempelZeitenTest, APunchedStartThatNoLongerCountsGivesWayToTheDrawnOne)
{
  // The entry runs on the punched start 2:07, while OrgStart1 keeps the drawn 2:00. Falling back
  // to that makes the run seven seconds longer, 1:00:07 - 2:00 = 58:07.
  const auto gestartet = [&](int chipNr) {
    const int idNr = Laeufer("0:02:07", "1:00:07", "0:58:00", {{"ChipNr1", chipNr}, {"OrgStart1", Zeit("0:02:00")}});
    TChipSatz satz = Karte(idNr, chipNr, {"0:20:00", "0:30:00", "0:50:00"}, "1:00:07");
    satz.StartStempel.CodeZeit = Zeit("0:02:07");
    Auslesen(satz);
    return idNr;
  };
  const int linie = gestartet(4711), gestempelt = gestartet(4712),
            funk = Laeufer("0:02:07", "", "", {{"ChipNr1", 4713}, {"OrgStart1", Zeit("0:02:00")}});
  Neu("SpPunch1", {{"TeilnIdNr", funk}, {"opTyp", 1}, {"WKZeit", Zeit("0:02:07,50")}});
  // Only this log entry backs a start at 2:07. The start punch on the card and the radio punch do
  // not, so the other two go back to 2:00.
  Neu("FinishLog1", {{"ChipNr", 4711}, {"ZTyp", 1}, {"Zeit", Zeit("0:02:07,50")}});
  WKDaten->CheckEtappeStempelZeiten(1);
  EXPECT_EQ(Zeiten(linie), "2:07,0 1:00:07,0 58:00,0"); // timed there in the same second
  EXPECT_EQ(Zeiten(gestempelt), "2:00,0 1:00:07,0 58:07,0");
  EXPECT_EQ(Zeiten(funk), "2:00,0 - -");
}

TEST_F(StempelZeitenTest, AnotherCardFillsTheGaps)
{
  const int anna = Laeufer("0:00:00", "1:00:00", "1:00:00", {{"StartNr", 7}, {"NCKen1", 3}}),
            zweite = Teiln("Res", ReserveKatNr, {}, {{"ChipNr1", 200}, {"NCKen1", 3}});
  TTable teiln = WKDaten->CreateWKTable("Teiln"), chip = WKDaten->CreateWKTable("Chip1"),
         club = WKDaten->CreateWKTable("Club");
  const TOpenDBTables open(teiln, chip, club);
  // The course must be set before CheckCode, and the missing controls are put in after it, so that
  // a gap has its place in the list.
  const auto geprueft = [](TChipSatz satz) {
    satz.Sollposten = {31, 32, 33};
    satz.CheckCode();
    satz.IncludeFehlendeCodes();
    return satz;
  };
  const TChipSatz backup = geprueft(Karte(zweite, 200, {"", "0:30:00", ""}, ""));
  Auslesen(backup);

  // Nothing is missing here, so the merge returns false, keeps 31:00 at control 32 and leaves both
  // entries alone.
  TChipSatz ganz = geprueft(Karte(anna, 100, {"0:20:00", "0:31:00", "0:50:00"}, "1:00:00"));
  EXPECT_FALSE(WKDaten->DoMergeChips(false, ganz, backup, 1, teiln, chip, club));
  EXPECT_TRUE(Wert("Teiln", zweite, "ClubNr").isNull());
  EXPECT_TRUE(Wert("Teiln", anna, "ChipNrBck1").isNull());

  // Each round starts again from a card with the gap and merges successfully, yet the text in
  // MergeText1 must not be added twice.
  for (int i = 1; i <= 2; ++i) { // the protocol has it once
    TChipSatz luecke = geprueft(Karte(anna, 100, {"0:20:00", "", "0:50:00"}, "1:00:00"));
    EXPECT_TRUE(WKDaten->DoMergeChips(false, luecke, backup, 1, teiln, chip, club));
  }
  EXPECT_EQ(Wert("Teiln", anna, "ChipNrBck1"), 200);
  EXPECT_EQ(Wert("Teiln", anna, "NCKen1"), 0);
  EXPECT_EQ(Wert("Teiln", anna, "MergeText1"), "Eingefuegt 200: 2(32)");
  EXPECT_EQ(Wert("Teiln", zweite, "ClubNr"), BckChipClubNr);
  // The reserve entry takes over number and name of the runner whose card it completed, and moves
  // to the club for additional cards.
  EXPECT_EQ(Wert("Teiln", zweite, "StartNr"), 7);
  EXPECT_EQ(Wert("Teiln", zweite, "Name"), "Berger");
  EXPECT_EQ(Wert("Teiln", zweite, "NCKen1"), 0);
  EXPECT_EQ(Wert("Teiln", zweite, "MergeText1"), "Gemischt mit Chipnr 100");
  EXPECT_EQ(Wert("Club", BckChipClubNr, "Ort"), "Additional Chip");
  TChipSatz stored(TChipSatzCfg(1), anna);
  ASSERT_TRUE(stored.ReadFromDB(chip));
  EXPECT_EQ(stored.Stempel.value(1).CodeZeit, Zeit("0:30:00"));
}

TEST_F(StempelZeitenTest, AnUnknownCardGetsAReserveEntry)
{
  const int anna = Laeufer("0:00:00", "", "");
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  // After each call teiln stands on the new entry, whose IdNr is one above the highest so far. The
  // entry is registered for stage 2, the one passed in, and not for stage 1.
  for (int i = 1; i <= 2; ++i) {
    WKDaten->CreateReserveTeiln(teiln, 2);
    EXPECT_EQ(teiln.Int("IdNr"), anna + i);
  }
  EXPECT_EQ(teiln.Int("KatNr"), ReserveKatNr);
  EXPECT_FALSE(teiln.Bool("MldKen1"));
  EXPECT_TRUE(teiln.Bool("MldKen2"));
}

} // namespace
